/*
 * Puts one account answer and one stubbed authenticator at a time through the gate, checking its
 * outcome and whether the device was asked. The badge is tested apart, as it needs neither.
 */
import { afterEach, expect, test, vi } from 'vitest';
import '../store';
import { openControlPanel, roleBadge } from './control-panel';
import { type Answer, fakeHost } from './fake-host';

afterEach(() => {
  vi.restoreAllMocks();
});

const signedInAs = (role?: string): Answer => ({
  body: { user: { id: 7, name: 'سارة', email: 's@example.com', role } },
});
/**
 * An empty object will do, since the gate only looks whether a credential came back.
 */
const seen = async () => ({}) as Credential;
const refused = async () => {
  throw new DOMException('', 'NotAllowedError');
};

test.each<[string, Answer, () => Promise<Credential>, object]>([
  ['nobody', 401, seen, { allowed: false, reason: 'NOT_SIGNED_IN', message: 'HTTP 401' }],
  ['an ordinary account', signedInAs('client'), seen, { reason: 'NOT_ADMIN', message: /: client$/ }],
  ['an account without a role', signedInAs(), seen, { reason: 'NOT_ADMIN', message: /: غير معروف$/ }],
  ['an owner whom the device does not know', signedInAs('owner'), refused, { reason: 'WEBAUTHN_FAILED' }],
  ['the owner', signedInAs('owner'), seen, { allowed: true, user: { id: 7 }, biometric: { ok: true } }],
])('the control panel and %s', async (_, me, authenticator, outcome) => {
  fakeHost({ 'GET /api/auth/me': [me] });
  const asking = vi.spyOn(navigator.credentials, 'get').mockImplementation(authenticator);
  // Taken out because toMatchObject would compare a pattern with the text for equality.
  const { message, ...rest } = outcome as { message?: string | RegExp };
  const gate = await openControlPanel();
  expect(gate).toMatchObject(rest);
  if (message) expect(gate).toHaveProperty('message', expect.stringMatching(message));
  // The role comes first: 401 and "client" expect 0 prompts, an owner 1, even if the device then
  // refuses.
  expect(asking).toHaveBeenCalledTimes(JSON.stringify(me).includes('owner') ? 1 : 0);
});

test('the badge names the role as the platform does', () => {
  // "owner" has no entry among the badges, so it falls back to the ordinary user's text.
  expect([roleBadge({ role: 'leader' }), roleBadge({ role: 'owner' }), roleBadge()]).toEqual([
    'أنت داخل كقائد',
    'أنت داخل كمستخدم',
    null,
  ]);
});
