import { beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { PlatformError, timedOut } from '../../platform/platform-error';
import { noteAccountChange } from '../../store/account';
import { replaceState, state } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { showPage } from '../../testing/page';
import { restart } from '../../testing/restart';
import { t } from '../kit/language';
import { byId } from '../kit/page';
import { currentScreen, redrawScreen, showScreen } from '../screens';
import type { TextKey } from '../strings';
import './sign-in-screen';

const login = vi.fn();
const register = vi.fn();
const googleMobileReady = vi.fn();
const providerAvailable = vi.fn();
const checkSessionSignedIn = vi.fn();

const signIn = { loginEmail: ' layan@example.com ', loginPass: ' secret ', loginTotp: ' 123456 ' };
const registration = {
  loginRegName: ' ليان ',
  loginRegEmail: ' layan@example.com ',
  loginRegPass: ' secret ',
  loginRegBiz: ' مخبز ',
};

beforeEach(() => {
  showPage();
  replaceState(blankState());
  noteAccountChange();
  vi.resetAllMocks();
  login.mockResolvedValue({ ok: true, role: 'client' });
  googleMobileReady.mockResolvedValue('available');
  providerAvailable.mockResolvedValue('available');
  checkSessionSignedIn.mockResolvedValue({ signedIn: false, unknown: true });
  const platform = { login, register, googleMobileReady, providerAvailable, checkSessionSignedIn };
  window.BexaroPlatform = platform as unknown as Window['BexaroPlatform'];
  showScreen('login');
});

function send(button: 'loginEmailGo' | 'loginRegGo', typed: Record<string, string>): void {
  for (const [id, text] of Object.entries(typed)) input(id).value = text;
  byId(button).click();
}

function input(id: string): HTMLInputElement {
  return byId(id) as HTMLInputElement;
}

function says(id: string, text: string): Promise<void> {
  return vi.waitFor(() => expect(byId(id).textContent).toBe(text));
}

test('what was typed is sent without stray spaces, but the password as it stands', async () => {
  send('loginEmailGo', signIn);
  await says('loginEmailStatus', t('loginSuccess'));
  send('loginRegGo', registration);
  await says('loginRegStatus', t('registerSuccess'));
  expect(login.mock.calls).toEqual([['layan@example.com', ' secret ', '123456']]);
  expect(register.mock.calls).toEqual([['ليان', 'layan@example.com', ' secret ', 'مخبز']]);
  expect(byId('toast').textContent).toContain(t('accountCreated'));
});

test.each<[error: unknown, signIn: TextKey | string, registration: TextKey | string]>([
  [new PlatformError('HTTP 400', 400), 'loginFailed', 'registerInvalid'],
  [new PlatformError('HTTP 401', 401), `${t('loginWrong')} ${t('loginWrongCode')}`, 'registerFailed'],
  [new PlatformError('HTTP 409', 409), 'loginFailed', 'registerConflict'],
  [new PlatformError('HTTP 412', 412), 'loginNeedVerification', 'registerFailed'],
  [new PlatformError('HTTP 423', 423), 'loginLocked', 'registerFailed'],
  [new PlatformError('HTTP 429', 429), 'loginRateLimited', 'registerRateLimited'],
  [timedOut(), 'bridgeTimeout', 'bridgeTimeout'],
  [new PlatformError('المنصة تحت الصيانة', 503), 'المنصة تحت الصيانة', 'المنصة تحت الصيانة'],
])('a failure by "%s" is told in plain words', async (error, signInText, registrationText) => {
  login.mockRejectedValue(error);
  register.mockRejectedValue(error);
  send('loginEmailGo', signIn);
  send('loginRegGo', registration);
  await says('loginEmailStatus', t(signInText as TextKey));
  await says('loginRegStatus', t(registrationText as TextKey));
});

test.each<[typed: Record<string, string>, wrong: string, text: TextKey]>([
  [{ ...signIn, loginEmail: 'layan@example' }, 'loginEmail', 'emailInvalid'],
  [{ ...registration, loginRegName: ' ' }, 'loginRegName', 'nameEmpty'],
  [{ ...registration, loginRegEmail: '' }, 'loginRegEmail', 'emailInvalid'],
  [{ ...registration, loginRegBiz: ' ' }, 'loginRegBiz', 'businessNameRequired'],
  [{ ...signIn, loginPass: '' }, 'loginPass', 'loginMissing'],
  [{ ...registration, loginRegPass: '' }, 'loginRegPass', 'registerMissing'],
])('%o is not sent; #%s gets the focus and the words', async (typed, wrong, text) => {
  const isSignIn = 'loginEmail' in typed;
  byId(isSignIn ? 'loginEmailSigninToggle' : 'loginEmailRegisterToggle').click();
  send(isSignIn ? 'loginEmailGo' : 'loginRegGo', typed);
  await vi.waitFor(() => expect(input(wrong).ariaInvalid).toBe('true'));
  expect(document.activeElement).toBe(byId(wrong));
  await says(input(wrong).getAttribute('aria-describedby') ?? '', t(text));
  await says(isSignIn ? 'loginEmailStatus' : 'loginRegStatus', t(text));
  expect(login).not.toHaveBeenCalled();
  expect(register).not.toHaveBeenCalled();
});

test('after a refusal, a short password is marked, and so is a wrong one, or the code beside it', async () => {
  login.mockRejectedValue(new PlatformError('', 401));
  register.mockRejectedValue(new PlatformError('', 400));
  byId('loginEmailSigninToggle').click();
  send('loginEmailGo', { ...signIn, loginTotp: '' });
  await says('loginPassNote', `${t('loginWrong')} ${t('loginNeedsCode')}`);
  expect(document.activeElement).toBe(byId('loginPass'));
  send('loginEmailGo', { loginTotp: '111111' });
  await says('loginTotpNote', `${t('loginWrong')} ${t('loginWrongCode')}`);
  send('loginRegGo', { ...registration, loginRegPass: '1234567' });
  await says('loginRegPassNote', t('passwordTooShort'));
});

test.each([
  ['\u200flayan٢@example.com', '١٢٣ ٤٥٦', 'layan2@example.com', '123456'],
  ['layan@example.com،', '\u2066123456\u2069', 'layan@example.com', '123456'],
  [' layan@example.com. ', '', 'layan@example.com', ''],
  ['<layan@example.com>', '', 'layan@example.com', ''],
  ['layan@مثال.com', '', 'layan@xn--mgbh0fb.com', ''],
])('“%s” with the code “%s” signs in as it was meant', async (typedEmail, typedCode, email, code) => {
  send('loginEmailGo', { ...signIn, loginEmail: typedEmail, loginTotp: typedCode });
  await says('loginEmailStatus', t('loginSuccess'));
  expect(login.mock.calls).toEqual([[email, ' secret ', code]]);
  send('loginRegGo', { ...registration, loginRegEmail: typedEmail });
  await says('loginRegStatus', t('registerSuccess'));
  expect(register.mock.calls[0]?.[1]).toBe(email);
});

test('an account that was opened under an address as it was pasted still opens, by one further try', async () => {
  login.mockRejectedValueOnce(new PlatformError('', 401));
  send('loginEmailGo', { ...signIn, loginEmail: 'layan@example.com،' });
  await says('loginEmailStatus', t('loginSuccess'));
  expect(login.mock.calls.map(([email]) => email)).toEqual(['layan@example.com', 'layan@example.xn--com-nwe']);
  login.mockRejectedValue(new PlatformError('', 401));
  send('loginEmailGo', signIn);
  await says('loginTotpNote', `${t('loginWrong')} ${t('loginWrongCode')}`);
  expect(login).toHaveBeenCalledTimes(3);
});

test('an account of another program does not pass for signed in', async () => {
  login.mockResolvedValue({ ok: true, role: 'viewer' });
  send('loginEmailGo', signIn);
  await says('loginEmailStatus', t('accountNotForApp'));
});

test('without the platform client both forms say so', async () => {
  delete window.BexaroPlatform;
  send('loginEmailGo', signIn);
  send('loginRegGo', registration);
  await says('loginEmailStatus', t('loginUnavailable'));
  await says('loginRegStatus', t('registerFailed'));
});

test('Enter sends the form, once while the answer is on its way', async () => {
  let refuse = (_: Error) => {};
  login.mockReturnValue(
    new Promise((_, reject) => {
      refuse = reject;
    }),
  );
  byId('loginEmailSigninToggle').click();
  Object.assign(input('loginEmail'), { value: 'layan@example.com' });
  await userEvent.type(byId('loginPass'), 'secret{Enter}');
  byId('loginEmailGo').click();
  expect(login).toHaveBeenCalledOnce();
  expect(byId('loginEmailGo')).toMatchObject({ ariaDisabled: 'true', textContent: t('signinWorking') });
  refuse(new PlatformError('', 401));
  await says('loginEmailGo', t('login'));
  expect(input('loginPass').value).toBe('secret');
});

test('the eye shows the password until it is tapped again, through every redraw', () => {
  const eye = byId('loginPass').parentElement?.querySelector('button');
  input('loginPass').value = 'secret';
  eye?.click();
  redrawScreen();
  expect(input('loginPass')).toMatchObject({ type: 'text', value: 'secret' });
  eye?.click();
  expect(input('loginPass')).toMatchObject({ type: 'password', value: 'secret' });
});

test('a signed-in user is offered no new account, and the next one finds nothing typed', () => {
  byId('loginEmailRegisterToggle').click();
  Object.assign(input('loginPass'), { value: 'secret' });
  state.role = 'user';
  redrawScreen();
  for (const control of document.querySelectorAll('[data-signup]')) expect(control).not.toBeVisible();
  state.role = 'guest';
  noteAccountChange();
  redrawScreen();
  expect(byId('loginRegCard').hidden).toBe(true);
  expect(input('loginPass').value).toBe('');
});

test('a guest goes on to the home screen, leaves no secret behind, and is not asked again', () => {
  Object.assign(input('loginPass'), { value: 'secret', type: 'text' });
  Object.assign(input('loginTotp'), { value: '123456' });
  Object.assign(input('loginEmail'), { value: 'layan@example.com' });
  byId('loginGuest').click();
  expect(input('loginPass')).toMatchObject({ value: '', type: 'password' });
  expect([input('loginTotp').value, input('loginEmail').value]).toEqual(['', 'layan@example.com']);
  expect(currentScreen).toBe('home');
  expect(state.seenLogin).toBe(true);
  expect(restart().seenLogin).toBe(true);
});

test('whoever goes on as a guest after a session has ended leaves its account', async () => {
  const setRole = vi.fn();
  window.BexaroBridge = { setRole } as unknown as Window['BexaroBridge'];
  signInAs('layan@example.com');
  byId('loginGuest').click();
  expect(setRole).not.toHaveBeenCalled();
  checkSessionSignedIn.mockResolvedValue({ signedIn: false, unknown: false });
  showScreen('login');
  await vi.waitFor(() => expect(byId('loginGoogle').hidden).toBe(false));
  byId('loginGuest').click();
  expect(setRole).toHaveBeenCalledExactlyOnceWith('guest');
});
