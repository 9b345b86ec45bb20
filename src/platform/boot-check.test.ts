/*
 * Runs the boot check against a fake host and a fake clock, so that minutes of waiting pass at
 * once. The cases script what the platform answers about the account, the renewal and its health,
 * then compare the outcome, what the app was told and often the requests or the time taken. The
 * last answer of a list is repeated for further questions, which is why a single `SILENCE` can
 * stand for a platform that never wakes.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { noteSessionChange } from '../store/account';
import { load, prepareLoad } from '../store/persistence';
import { refreshSessionAsync } from './boot-check';
import { type Answer, fakeBridge, fakeHost, SILENCE } from './fake-host';
import { clearRefreshEndpointCache, refreshSession } from './renewal';

const SARA = { body: { user: { role: 'client', name: 'سارة', email: 'sara@example.com' } } };

beforeEach(() => {
  vi.useFakeTimers();
  // What one test learned about the renewal endpoint would otherwise let the next skip its refresh
  // request.
  clearRefreshEndpointCache();
});

afterEach(() => {
  vi.useRealTimers();
});

// The times hit the moment named in each title. Health answers after 1000 ms, so 500 falls into
// that wait. A silent question lasts 20 s and is followed by a gap of 8 s, so the fifth runs from
// 112 s to 132 s, and 115 s lies within it.
test.each([
  ['while it asks for the platform’s health', { me: [401], after: 500 }],
  ['while its last question hangs', { me: Array(5).fill(SILENCE), after: 115_000 }],
])('who signs in %s is read by the check, and the platform counts as reachable', async (_, { me, after }) => {
  const bridge = fakeBridge();
  const health = new Promise<Answer>((resolve) => setTimeout(() => resolve(200), 1000));
  fakeHost({ 'GET /api/auth/me': [...me, SARA], 'POST /api/auth/refresh': [401], 'GET /api/v1/health': [health] });
  const check = refreshSessionAsync();
  await vi.advanceTimersByTimeAsync(after);
  // This makes the running round outdated, so the check begins another one, which meets the
  // signed-in account.
  noteSessionChange();
  await vi.runAllTimersAsync();
  expect(await check).toMatchObject({ me: { ok: true }, health: { reachable: true } });
  expect(bridge.setRole).toHaveBeenCalledWith('client', 'سارة', 'sara@example.com');
  // The outdated round must not reach the app: in the second case it would have reported the
  // platform as offline.
  expect(bridge.setPlatformOnline.mock.calls).toEqual([[true]]);
});

test('an app that asks for the account’s name again, while it is told of it, starts no second check', async () => {
  const again = vi.fn(refreshSessionAsync);
  // The app calls back from inside the check, while that one still counts as running.
  fakeBridge().setRole.mockImplementation(again);
  const sent = fakeHost({ 'GET /api/auth/me': [SARA], 'GET /api/v1/health': [200] });
  await refreshSessionAsync();
  expect(await again.mock.results[0]?.value).toEqual({ alreadyRunning: true });
  expect(sent).toHaveLength(2);
});

test('a platform without renewals is asked for one only once', async () => {
  const sent = fakeHost({ 'GET /api/auth/me': [401], 'POST /api/auth/refresh': [501] });
  await refreshSession();
  expect(await refreshSession()).toMatchObject({ ok: false, reason: 'SESSION_EXPIRED' });
  // The first call tries the renewal and then asks for the account; the second goes straight to
  // the account, because the 501 is remembered.
  expect(sent.map(({ to }) => to)).toEqual(['POST /api/auth/refresh', 'GET /api/auth/me', 'GET /api/auth/me']);
});

/**
 * Only a 401 leads to a renewal, so `refreshAttempted` is true here and false for a platform that
 * is silent or has a fault.
 */
const NOT_SIGNED_IN = { ok: false, reason: 'NOT_SIGNED_IN', refreshAttempted: true };
const UNREACHABLE = { ok: false, reason: 'PLATFORM_UNREACHABLE', refreshAttempted: false };

interface Road {
  me: (Answer | Promise<Answer>)[];
  refresh?: Answer;
  session: object;
  /** The role that the app learns. */
  role?: string;
  online?: boolean;
  /**
   * Time by the fake clock. Two silent questions of 20 s with a gap of 8 s after each make 56;
   * five questions with four gaps make 132.
   */
  seconds?: number;
}

test.each<[string, Road]>([
  ['a session that stands', { me: [SARA], session: { ok: true, attempts: 1 }, role: 'client' }],
  ['a guest', { me: [{ body: {} }], session: { ok: true, attempts: 1 } }],
  [
    'a platform that wakes up',
    { me: [SILENCE, SILENCE, SARA], session: { ok: true, attempts: 3 }, role: 'client', seconds: 56 },
  ],
  [
    'a platform that stays asleep',
    { me: [SILENCE], session: { ...UNREACHABLE, attempts: 5 }, online: false, seconds: 132 },
  ],
  ['a platform with a fault', { me: [503], session: { ...UNREACHABLE, attempts: 1 }, online: false }],
  [
    'a session that can be renewed',
    { me: [401, SARA], refresh: 200, session: { ok: true, attempts: 2 }, role: 'client' },
  ],
  [
    'a session that has ended',
    { me: [401], refresh: 401, session: { ...NOT_SIGNED_IN, attempts: 1, refreshReason: 'SESSION_EXPIRED' } },
  ],
  [
    'a platform without renewals',
    { me: [401], refresh: 404, session: { ...NOT_SIGNED_IN, attempts: 1, refreshReason: 'SESSION_EXPIRED' } },
  ],
  [
    'a renewal that fails',
    { me: [401], refresh: 500, session: { ...NOT_SIGNED_IN, attempts: 1, refreshReason: 'REFRESH_FAILED' } },
  ],
])('the start meets %s', async (_, { me, refresh = 404, session, role, online = true, seconds = 0 }) => {
  const bridge = fakeBridge();
  const sent = fakeHost({ 'GET /api/auth/me': me, 'POST /api/auth/refresh': [refresh], 'GET /api/v1/health': [200] });
  const start = Date.now();

  const check = refreshSessionAsync();
  // Asked while the first check is still under way, so it must not start another or wait for it.
  expect(await refreshSessionAsync()).toEqual({ alreadyRunning: true });
  await vi.runAllTimersAsync();

  expect(await check).toMatchObject({ me: { checked: true, ...session }, health: { reachable: online } });
  expect(Date.now() - start).toBe(seconds * 1000);
  expect(bridge.setPlatformOnline.mock.calls).toEqual([[online]]);
  // Where a case names no role, undefined fits an app that was told nothing as well as one that
  // was told of no role.
  expect(bridge.setRole.mock.lastCall?.[0]).toBe(role);
  // A platform already found unreachable is not asked for its health as well.
  expect(sent.some(({ to }) => to === 'GET /api/v1/health')).toBe(online);
});

test('who is signed in is told to the stored state, not to the blank one before it', async () => {
  const bridge = fakeBridge();
  fakeHost({ 'GET /api/auth/me': [SARA], 'GET /api/v1/health': [200] });
  const prepared = prepareLoad();
  const check = refreshSessionAsync();
  await vi.runAllTimersAsync();
  await prepared;
  // All timers have run, yet the check still waits for the stored state; only `load` lets it go
  // on.
  expect(bridge.setRole).not.toHaveBeenCalled();
  load();
  await vi.runAllTimersAsync();
  expect(await check).toMatchObject({ me: { ok: true } });
  expect(bridge.setRole).toHaveBeenCalledOnce();
});
