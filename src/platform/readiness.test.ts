/*
 * Checks how answers of the platform become "available", "unavailable" or "unknown" for the ways
 * to sign in, and how long they are remembered. The clock is faked so that the minute passes at
 * once, and the memory is cleared before each test, as it outlives a single one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type Answer, fakeHost } from './fake-host';
import { clearReadinessCache, googleMobileReady, providerAvailable } from './readiness';

const CONFIG = 'GET /api/auth/config';
const EXCHANGE = 'POST /api/auth/mobile-exchange';

beforeEach(() => {
  vi.useFakeTimers();
  clearReadinessCache();
});

afterEach(() => {
  vi.useRealTimers();
});

// Only a literal `true` counts, not the text "true". A 404 settles the question, while a 503
// leaves it open.
test.each<[Answer, string]>([
  [{ body: { github: true } }, 'available'],
  [{ body: { github: 'true' } }, 'unavailable'],
  [{ body: { facebook: true } }, 'unavailable'],
  [404, 'unavailable'],
  [503, 'unknown'],
])('when the configuration is %j, signing in with GitHub is %s', async (answer, readiness) => {
  fakeHost({ [CONFIG]: [answer] });
  expect(await providerAvailable('github')).toBe(readiness);
});

// A 401 refuses the empty code, which shows that the exchange is there. A 500 settles nothing and
// leads to one more request.
test.each<[Answer[], string, number]>([
  [[401], 'available', 1],
  [[501], 'unavailable', 1],
  [[500, 401], 'available', 2],
  [[500, 0], 'unknown', 2],
])('when an empty code is answered with %j, the exchange is %s', async (answers, readiness, requests) => {
  const sent = fakeHost({ [EXCHANGE]: answers });
  expect(await googleMobileReady()).toBe(readiness);
  expect(sent).toHaveLength(requests);
});

test('what the platform has said holds for a minute, or until somebody asks anew', async () => {
  const sent = fakeHost({ [CONFIG]: [{ body: { github: true } }] });
  const ask = async () => {
    await providerAvailable('github');
    return sent.length;
  };
  expect(await ask()).toBe(1);
  // At 59999 ms the old answer still holds; the next millisecond completes the minute and brings a
  // second request.
  vi.advanceTimersByTime(59999);
  expect(await ask()).toBe(1);
  vi.advanceTimersByTime(1);
  expect(await ask()).toBe(2);
  clearReadinessCache();
  expect(await ask()).toBe(3);
  expect(await providerAvailable('google')).toBe('unknown');
  // Asking about Google made no fourth request.
  expect(sent).toHaveLength(3);
});
