import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { loginWithGoogle } from '../platform/browser-sign-in';
import { t } from '../shell/kit/language';
import { showScreen } from '../shell/screens';
import '../shell/sign-in/sign-in-screen';
import { showPage } from '../testing/page';
import { onGoogleOAuthReturn } from './browser-return';

const check = vi.fn();

beforeEach(() => {
  showPage();
  showScreen('login');
  vi.spyOn(window, 'open').mockReturnValue(null);
  window.BexaroPlatform = { checkPendingGoogleReturn: check } as unknown as Window['BexaroPlatform'];
});

afterEach(() => {
  vi.restoreAllMocks();
  check.mockReset();
  delete window.BexaroPlatform;
});

test('a link that nobody asked for signs nobody in', async () => {
  await onGoogleOAuthReturn('ok', '', 'code-of-somebody');
  expect(check).not.toHaveBeenCalled();
});

test.each([
  [{ ok: true, mode: 'signin' }, t('googleSignedIn'), ''],
  [{ ok: true, mode: 'signup' }, t('googleAccountCreated'), ''],
  [{ ok: true, mode: null, linkReturn: true }, t('googleLinkKeptSession'), ''],
  [{ ok: false, message: 'أُلغي الدخول' }, 'أُلغي الدخول', 'أُلغي الدخول'],
])('the outcome %o is told', async (outcome, toast, status) => {
  check.mockResolvedValue({ checked: true, ...outcome });
  loginWithGoogle();
  await onGoogleOAuthReturn('ok', '', 'c1');
  expect(check).toHaveBeenCalledWith({ result: 'ok', error: '', code: 'c1' });
  expect(document.getElementById('toast')?.textContent).toContain(toast);
  expect(document.getElementById('loginGoogleStatus')?.textContent).toBe(status);
});

test('a link tapped twice is followed once, but again after the platform could not be reached', async () => {
  check.mockResolvedValueOnce({ checked: true, ok: false, reason: 'PLATFORM_UNREACHABLE', message: 'لا اتصال' });
  check.mockResolvedValue({ checked: true, ok: true, mode: null });
  loginWithGoogle();
  await Promise.all([onGoogleOAuthReturn('ok', '', 'c1'), onGoogleOAuthReturn('ok', '', 'c1')]);
  expect(check).toHaveBeenCalledTimes(1);
  await onGoogleOAuthReturn('ok', '', 'c1');
  await onGoogleOAuthReturn('ok', '', 'c1');
  expect(check).toHaveBeenCalledTimes(2);
});
