/*
 * Checks that `login` and `register` replace the session in the right order and tell the host
 * app's bridge the right role. The fake host scripts the platform's answers and records the
 * requests, while `setRole` shows what the app was told. Session state lives in the imported
 * modules, so a lost or late answer influences the calls that follow it.
 */
import { expect, test } from 'vitest';
import { sessionMark } from '../store/account';
import { fakeBridge, fakeHost, lateAnswer } from './fake-host';
import { checkSessionSignedIn, me } from './session';
import { login, register } from './sign-in';
import { logout } from './sign-out';

const user = (role?: string) => ({ body: { user: { role, name: 'سارة', email: 'sara@example.com' } } });

test('a sign-in ends the session before it, then tells the role', async () => {
  const sent = fakeHost({ 'POST /api/auth/login': [{ body: { ok: true, role: 'admin' } }, 200] });
  const { setRole } = fakeBridge();
  const before = sessionMark();
  // `pushRole` calls this mark, which tells whether the session is still the same; false on the
  // first call proves that `login` noted the change before telling the role.
  setRole.mockImplementation(before);

  expect(await login(' Sara@Example.com ', ' secret ')).toEqual({ ok: true, role: 'admin' });
  expect(await login('sara@example.com', 'secret', '123456')).toEqual({ ok: true, role: null });

  expect(sent.map(({ body }) => JSON.parse(body ?? ''))).toEqual([
    { email: 'sara@example.com', password: ' secret ' },
    { email: 'sara@example.com', password: 'secret', totp: '123456' },
  ]);
  // The bridge gets the address as typed, though the request carried it trimmed and in lower case;
  // a reply without a role is told as `user`.
  expect(setRole.mock.calls).toEqual([
    ['admin', '', ' Sara@Example.com '],
    ['user', '', 'sara@example.com'],
  ]);
  expect(setRole).toHaveNthReturnedWith(1, false);
});

test('a session check that was asked before a sign-in does not bring the old role back', async () => {
  const { setRole } = fakeBridge();
  const late = lateAnswer();
  fakeHost({ 'POST /api/auth/login': [{ body: { role: 'admin' } }], 'GET /api/auth/me': [late.promise] });
  const check = checkSessionSignedIn();
  await login('owner@example.com', 'secret');
  // The check took its mark before the login, so this answer no longer matches the session and
  // `client` is not told.
  late.resolve(user('client'));
  await check;
  expect(setRole.mock.calls).toEqual([['admin', '', 'owner@example.com']]);
});

test('a new account counts once its session is seen', async () => {
  const { setRole } = fakeBridge();
  fakeHost({ 'POST /api/auth/register': [201], 'GET /api/auth/me': [user(), user('client')] });
  const open = () => register(' سارة ', 'sara@example.com', 'secret-1', 'صالون');
  await expect(open()).rejects.toMatchObject({ status: 401, message: expect.stringContaining('أُنشئ الحساب') });
  expect(setRole).not.toHaveBeenCalled();
  // The first try left the owner unknown, so this one reads the session first, finds the same
  // address and sends no second registration.
  expect(await open()).toEqual({ ok: true, role: 'client' });
  expect(setRole).toHaveBeenCalledWith('client', 'سارة', 'sara@example.com');
});

test('an account whose answer was lost is not opened a second time, nor ended in the place of the one before', async () => {
  fakeBridge();
  // The 409 waits for a second registration, which must not be sent: the retry recognises the
  // account by its address in lower case.
  const sent = fakeHost({
    'POST /api/auth/logout': [0],
    'POST /api/auth/register': [0, 409],
    'GET /api/auth/me': [user('client')],
  });
  await logout();
  const open = () => register('سارة', 'Sara@example.com', 'secret-1', 'صالون');
  await expect(open()).rejects.toMatchObject({ status: 0 });
  expect(await open()).toEqual({ ok: true, role: 'client' });
  // `me` would first repeat a sign-out still owed, so the list below also proves that the retry
  // cleared that mark.
  await me();
  const [, ...afterSignOut] = sent.map(({ to }) => to);
  expect(afterSignOut).toEqual(['POST /api/auth/register', 'GET /api/auth/me', 'GET /api/auth/me']);
});
