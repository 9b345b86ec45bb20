/*
 * Checks how a sleeping or unreachable platform is reported, against a fake host and a faked
 * clock. The first test runs whole series of health checks and compares both the outcome and the
 * simulated time they took. The second lets the network go while a check is under way.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type Answer, fakeHost, SILENCE } from './fake-host';
import { health, healthWithRetry } from './health';

beforeEach(() => {
  vi.useFakeTimers();
});

afterEach(() => {
  vi.useRealTimers();
});

// The seconds add up timeouts of 30 and gaps of 5, then 10: 5 + 30 + 10 = 45 for the platform that
// wakes, 3 × 30 + 5 + 10 = 105 for the silent one. An attempts value of 0 means the default of
// three.
test.each([
  ['wakes up', [503, SILENCE, 200], undefined, { reachable: true, status: 200, attempts: 3, wokeUp: true }, 45],
  ['stays asleep', [SILENCE], 0, { reachable: false, status: 0, attempts: 3, wokeUp: false }, 105],
  ['is asked once', [503], 1, { reachable: false, status: 503, attempts: 1, wokeUp: false }, 0],
])('a platform that %s', async (_, answers, attempts, outcome, seconds) => {
  fakeHost({ 'GET /api/v1/health': answers });
  const start = Date.now();
  const result = healthWithRetry(attempts);
  // The call must already be running here: awaiting it first would hang, as the faked clock moves
  // only when told.
  await vi.runAllTimersAsync();
  expect(await result).toMatchObject(outcome);
  expect(Date.now() - start).toBe(seconds * 1000);
});

test('an answer from before the network went tells nothing until it is back', async () => {
  const answer = new Promise<Answer>((resolve) => setTimeout(() => resolve(200), 1000));
  fakeHost({ 'GET /api/v1/health': [answer, 200] });
  const before = health();
  // The check took its network mark when it was called, so this loss counts against its answer,
  // which comes a second later.
  window.dispatchEvent(new Event('offline'));
  await vi.runAllTimersAsync();
  expect((await before).reachable).toBe(false);
  // A newer check may find the platform all the same: the device can't know.
  expect((await health()).reachable).toBe(true);
  // The loss is kept in module state, which would otherwise reach into later tests.
  window.dispatchEvent(new Event('online'));
});
