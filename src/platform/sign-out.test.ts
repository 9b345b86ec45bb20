/*
 * Checks that a sign-out holds on the device whatever the platform answers, and that it is made
 * good later. An unheard sign-out stays owed, and `me` repeats it before asking who is signed in,
 * unless a new session has come first. The recorded order of requests and the calls of `setRole`
 * show whether the former user could come back.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { refreshSessionAsync } from './boot-check';
import { type Answer, fakeBridge, fakeHost, lateAnswer } from './fake-host';
import { clearRefreshEndpointCache } from './renewal';
import { checkSessionSignedIn, me } from './session';
import { login } from './sign-in';
import { logout } from './sign-out';

const LOGIN = 'POST /api/auth/login';
const LOGOUT = 'POST /api/auth/logout';
const ME = 'GET /api/auth/me';
const SARA = { body: { user: { role: 'client', name: 'سارة', email: 'sara@example.com' } } };

let setRole: ReturnType<typeof fakeBridge>['setRole'];

beforeEach(() => {
  localStorage.clear();
  // The endpoint's state is kept in module memory, so one test's finding would otherwise steer the
  // next.
  clearRefreshEndpointCache();
  ({ setRole } = fakeBridge());
});

test.each<[string, Answer, boolean]>([
  ['hears it', 200, false],
  ['knows no session any more', 401, true],
  ['has a fault', 503, true],
])('a sign-out empties the device when the platform %s', async (_, answer, unreachable) => {
  fakeHost({ [LOGOUT]: [answer] });
  localStorage.setItem('bexaro.vorla.v2', '{}');
  const done = await logout();
  expect(done).toMatchObject({ ok: true, wiped: { conversations: 0, localKeysRemoved: expect.any(Array) } });
  // A 401 ends the debt, since no session is left, but the request still rejects; so `logout`
  // reports it like the 503, after which the sign-out stays owed.
  expect(done.platformUnreachable === true).toBe(unreachable);
  expect(localStorage.getItem('bexaro.vorla.v2')).toBeNull();
});

test('a sign-out that the platform did not hear is repeated before anybody is asked for', async () => {
  // The 0 answers `logout`, the 503 stops the first check before it can ask for the user, and the
  // 200 settles the debt, so only then do the two `ME` requests go out.
  const sent = fakeHost({ [LOGOUT]: [0, 503, 200], [ME]: [401], 'POST /api/auth/refresh': [401] });
  await logout();
  expect(await checkSessionSignedIn()).toEqual({ signedIn: false, unknown: true });
  expect(await refreshSessionAsync()).toMatchObject({ me: { ok: false, reason: 'NOT_SIGNED_IN' } });
  await expect(me()).rejects.toMatchObject({ status: 401 });
  expect(sent.map(({ to }) => to).filter((to) => to === LOGOUT || to === ME)).toEqual([LOGOUT, LOGOUT, LOGOUT, ME, ME]);
  expect(setRole).not.toHaveBeenCalled();
});

test('a platform that refuses a sign-out is still there, and nobody comes back by that', async () => {
  const sent = fakeHost({ [LOGOUT]: [403], [ME]: [SARA], 'GET /api/v1/health': [200] });
  await logout();
  expect(await refreshSessionAsync()).toMatchObject({ me: { ok: true }, health: { reachable: true } });
  expect(await checkSessionSignedIn()).toEqual({ signedIn: false, unknown: false });
  // `ME` would have answered with the old user; a refused sign-out makes `me` give null without
  // asking, which reads as nobody signed in.
  expect(sent.map(({ to }) => to)).not.toContain(ME);
  expect(setRole).not.toHaveBeenCalled();
});

test('a new session is not ended in the place of the old one', async () => {
  const late = lateAnswer();
  const sent = fakeHost({ [LOGOUT]: [0], [LOGIN]: [late.promise], [ME]: [SARA] });
  await logout();
  const signIn = login('sara@example.com', 'secret');
  await vi.waitFor(() => expect(sent.at(-1)?.to).toBe(LOGIN));
  // The login is still unanswered, so the owed sign-out queues behind it. By its turn the login
  // has cleared the mark, and the check goes straight on to `ME`.
  const check = checkSessionSignedIn();
  late.resolve({ body: { role: 'client' } });
  await signIn;
  expect(await check).toMatchObject({ signedIn: true });
  expect(sent.map(({ to }) => to)).toEqual([LOGOUT, LOGIN, ME]);
});

test('who was signed in when a sign-out began does not come back with a late answer', async () => {
  const late = lateAnswer();
  fakeHost({ [ME]: [late.promise], [LOGOUT]: [200] });
  const check = checkSessionSignedIn();
  await logout();
  // The check passed the sign-out step before anything was owed, so only its outdated session mark
  // keeps this answer from reaching `setRole`.
  late.resolve(SARA);
  await check;
  expect(setRole).not.toHaveBeenCalled();
});
