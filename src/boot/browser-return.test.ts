import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { forgetStart, loginWithGoogle, openGoogleConnect } from '../platform/browser-sign-in';
import { t, useLang } from '../shell/kit/language';
import { showScreen } from '../shell/screens';
import '../shell/sign-in/sign-in-screen';
import type { TextKey } from '../shell/strings';
import { signInAs } from '../testing/account';
import { showPage } from '../testing/page';
import { onGoogleOAuthReturn } from './browser-return';

const LAYLA = 'layla@example.com';
const OMAR = 'omar@example.com';

const check = vi.fn();
const toast = () => document.getElementById('toast');

beforeEach(() => {
  showPage();
  signInAs('');
  forgetStart();
  showScreen('login');
  vi.spyOn(window, 'open').mockReturnValue(null);
  window.BexaroPlatform = { checkPendingGoogleReturn: check } as unknown as Window['BexaroPlatform'];
});

afterEach(() => {
  useLang('ar');
  vi.restoreAllMocks();
  check.mockReset();
  delete window.BexaroPlatform;
});

test.each([
  ['', t('browserReturnLate')],
  [OMAR, t('stillSignedInAs', { name: OMAR })],
])('a link that nobody asked for signs nobody in, and "%s" is told so', async (email, text) => {
  signInAs(email);
  await onGoogleOAuthReturn('resumed');
  expect(toast()?.textContent).not.toContain(text);
  await onGoogleOAuthReturn('ok', '', 'code-of-somebody');
  expect(check).not.toHaveBeenCalled();
  expect(toast()?.textContent).toContain(text);
});

const signedIn = { checked: true, ok: true, role: 'client', mode: 'signin', linkReturn: false };
const link = {
  ...signedIn,
  mode: null,
  linkReturn: true,
  accountsRefreshed: true,
  need: 'calendar.read,calendar.write',
};
const as = (email: string) => t('signedInAs', { name: email });

/** What is told, by who was in before, who is after, and what the platform client found out. */
test.each<[before: string, after: string, outcome: object, told: string[]]>([
  ['', LAYLA, { ...signedIn, sessionPreserved: null }, [t('googleSignedIn'), as(LAYLA)]],
  ['', LAYLA, { ...signedIn, mode: 'signup', sessionPreserved: null }, [t('googleAccountCreated'), as(LAYLA)]],
  [OMAR, LAYLA, { ...signedIn, sessionPreserved: false }, [as(LAYLA), t('accountComesBack', { name: OMAR }), t('ok')]],
  [
    OMAR,
    OMAR,
    { ...link, linked: true, sessionPreserved: true },
    [t('googleLinkKeptSession', { name: 'Google Calendar' })],
  ],
  [OMAR, OMAR, { ...link, linked: true, sessionPreserved: null }, ['Google Calendar', as(OMAR)]],
  [OMAR, OMAR, { ...link, linked: false, sessionPreserved: true }, [t('googleNotLinked')]],
  [OMAR, OMAR, { ...link, accountsRefreshed: false, sessionPreserved: true }, [t('googleLinkUnknown')]],
  ['', '', { ...signedIn, role: 'viewer' }, [t('accountNotForApp')]],
  ['', '', { checked: true, ok: false, message: 'أُلغي الدخول' }, ['أُلغي الدخول']],
])('from "%s" to "%s" by %o', async (before, after, outcome, told) => {
  signInAs(before);
  check.mockImplementation(async () => {
    signInAs(after);
    return outcome;
  });
  loginWithGoogle();
  await onGoogleOAuthReturn('ok', '', 'c1');
  expect(check).toHaveBeenCalledWith({ result: 'ok', error: '', code: 'c1' });
  for (const text of told) expect(toast()?.textContent).toContain(text);
  const failure = 'message' in outcome ? outcome.message : '';
  expect(document.getElementById('loginGoogleStatus')?.textContent).toBe(failure);
});

test.each<[start: () => unknown, reason: string, text: TextKey]>([
  [loginWithGoogle, 'GOOGLE_TOTP_REQUIRED', 'browserSignInTwoSteps'],
  [loginWithGoogle, 'PLATFORM_UNREACHABLE', 'platformDown'],
  [loginWithGoogle, 'GOOGLE_FAILED', 'googleFailed'],
  [openGoogleConnect, 'GOOGLE_CANCELLED', 'googleNotLinked'],
  [openGoogleConnect, 'GOOGLE_FAILED', 'googleLinkUnknown'],
])('in English too, %o is told what helps after %s', async (start, reason, text) => {
  useLang('en');
  const linkReturn = start === openGoogleConnect;
  check.mockResolvedValue({ checked: true, ok: false, provider: 'google', linkReturn, reason, message: 'بالعربية' });
  start();
  await onGoogleOAuthReturn('ok');
  expect(toast()?.textContent).toContain(t(text));
});
