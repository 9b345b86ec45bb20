/*
 * Plays the return from a sign-in or a Google link in the browser. A case starts something, hands
 * the parameters of the return to `checkPendingGoogleReturn` and compares the outcome, the
 * requests in their order, what the app was told and whether the start is still awaited. The
 * pending start and the known account live in the modules, so both are reset before each test. The
 * tests after the big table cover how long a start is awaited, which later actions overrule it and
 * how the browser is opened.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { state } from '../store/live-state';
import { checkPendingGoogleReturn, type OAuthReturnParams } from './browser-return';
import {
  awaitedStart,
  forgetStart,
  loginWithGoogle,
  loginWithProvider,
  openGoogleConnect,
  signUpWithProvider,
} from './browser-sign-in';
import { type Answer, fakeBridge, fakeHost, lateAnswer } from './fake-host';
import { pushRole } from './session';
import { login } from './sign-in';
import { logout } from './sign-out';

const EXCHANGE = 'POST /api/auth/mobile-exchange';
const ME = 'GET /api/auth/me';
/**
 * An answer without role and email still has status 200 but counts as nobody signed in, which the
 * case of the unfinished return relies on.
 */
const account = (email: string, role?: string) => ({ body: { user: { role, name: 'سارة', email } } });
const SARA = account('sara@example.com', 'client');
const OMAR = account('omar@example.com', 'client');

beforeEach(() => {
  // Whatever the test before left open, the app knows who is signed in.
  fakeBridge();
  pushRole({ role: 'client', name: '', email: '' });
  forgetStart();
  // One case below changes the role to `user`, which would otherwise carry over into the next.
  state.role = 'guest';
  // With `noopener` a browser returns null even when the tab has opened, so null must not be taken
  // for a failure.
  vi.spyOn(window, 'open').mockReturnValue(null);
});

afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

/**
 * The starts are functions because the table is built before any test runs; called there, they
 * would be wiped out by the setup.
 */
const google = () => loginWithGoogle();
const facebook = () => signUpWithProvider('facebook');
const github = () => loginWithProvider('github');
const calendar = () => openGoogleConnect('calendar.read,calendar.write');

const GOOGLE = 'GET /api/google/status';

interface Return {
  start?: () => unknown;
  back?: OAuthReturnParams;
  exchange?: Answer;
  /** Who is signed in before, and each time after. */
  me?: Answer[];
  /** What the linked Google accounts may be used for. */
  needs?: string[];
  /**
   * Compared in part: a field that a case leaves out is not checked.
   */
  outcome: object;
  /**
   * The exact requests in their order, checked only where a case gives them.
   */
  asked?: string[];
  /** The browser may still come back. */
  open?: boolean;
}

// The account is read before the code is exchanged and again afterwards, and the two readings
// decide the outcome. With `[SARA, OMAR]` the first gives `previousEmail`, and as the second
// differs, `sessionPreserved` is false. With `[401, SARA]` there was no session to preserve, so it
// is null. With `[SARA]` the same answer comes twice, and the session counts as preserved. A link
// exchanges its code only when the first reading clearly says that nobody is signed in, so a 500
// there is not enough.
test.each<[string, Return]>([
  ['nothing was started', { outcome: { checked: false }, asked: [] }],
  [
    'the user declines',
    {
      start: google,
      back: { error: 'denied', code: 'c1' },
      outcome: { ok: false, reason: 'GOOGLE_CANCELLED', message: 'أُلغي الدخول بواسطة Google', mode: 'signin' },
      asked: [],
    },
  ],
  [
    'the user closes it, whatever else went wrong',
    { start: google, back: { result: 'cancelled', error: 'state' }, outcome: { reason: 'GOOGLE_CANCELLED' } },
  ],
  [
    'the platform does not offer the provider',
    {
      start: github,
      back: { error: 'disabled' },
      outcome: { reason: 'PROVIDER_FAILED', message: 'تسجيل الدخول من GitHub غير مفعّل على المنصة', provider: 'github' },
    },
  ],
  [
    'the account asks for a second step',
    {
      start: facebook,
      back: { result: 'totp_required' },
      outcome: { reason: 'PROVIDER_TOTP_REQUIRED', message: expect.stringContaining('Facebook'), mode: 'signup' },
    },
  ],
  [
    'the code opens a session',
    {
      start: google,
      back: { result: 'ok', error: 'unheard of', code: 'c1' },
      exchange: 200,
      me: [401, SARA],
      outcome: { ok: true, role: 'client', name: 'سارة', hadSession: false, previousEmail: '', sessionPreserved: null },
      asked: [ME, EXCHANGE, ME],
    },
  ],
  [
    'another account signs in',
    {
      start: google,
      back: { code: 'c1' },
      exchange: 200,
      me: [SARA, OMAR],
      outcome: { ok: true, hadSession: true, previousEmail: 'sara@example.com', sessionPreserved: false },
    },
  ],
  [
    'a link leaves the session alone, also with the code of another account',
    {
      start: calendar,
      back: { result: 'ok', code: 'c1' },
      me: [SARA],
      needs: ['calendar.read', 'calendar.write', 'gmail.read'],
      outcome: { ok: true, linkReturn: true, mode: null, sessionPreserved: true, linked: true },
      asked: [ME, ME, GOOGLE],
    },
  ],
  [
    'a link opens no session where nobody can tell who is signed in',
    {
      start: calendar,
      back: { result: 'ok', code: 'c1' },
      me: [500, SARA],
      outcome: { ok: true },
      asked: [ME, ME, GOOGLE],
    },
  ],
  [
    'a link whose session has ended opens a new one',
    {
      start: calendar,
      back: { result: 'ok', code: 'c1' },
      exchange: 200,
      me: [401, OMAR],
      outcome: { ok: true, linkReturn: true, sessionPreserved: null, accountsRefreshed: false },
    },
  ],
  [
    'a link that was given up at Google, for now',
    {
      // The link asked for reading and writing, but the platform reports only `calendar.read`, so
      // `linked` is false. As the user may still finish in the browser, the start stays open.
      start: () => {
        state.role = 'user';
        calendar();
      },
      back: { result: 'resumed' },
      me: [SARA],
      needs: ['calendar.read'],
      outcome: { ok: true, linked: false },
      open: true,
    },
  ],
  [
    'what was started last decides',
    { start: () => [facebook(), calendar(), google()], back: {}, outcome: { provider: 'google', linkReturn: false } },
  ],
  [
    'only the answer to the code is lost',
    { start: google, back: { code: 'c1' }, exchange: 0, me: [401, OMAR], outcome: { ok: true, hadSession: false } },
  ],
  [
    'the platform sleeps',
    {
      start: google,
      back: { code: 'c1' },
      exchange: 0,
      me: [SARA],
      outcome: { ok: false, reason: 'PLATFORM_UNREACHABLE', hadSession: true, sessionPreserved: null },
      open: true,
    },
  ],
  [
    'the platform has a fault at the code, which may still be good',
    {
      start: google,
      back: { code: 'c1' },
      exchange: 502,
      me: [401],
      outcome: { ok: false, reason: 'PLATFORM_UNREACHABLE' },
      open: true,
    },
  ],
  [
    'the platform knows no codes',
    { start: google, back: { code: 'c1' }, exchange: 404, me: [401], outcome: { reason: 'GOOGLE_NOT_PUBLISHED' } },
  ],
  [
    'the code is too old, and the same account goes on',
    {
      start: google,
      back: { code: 'c1' },
      exchange: 410,
      me: [SARA],
      outcome: {
        hadSession: true,
        sessionPreserved: true,
        message: expect.stringMatching(/بقيت جلستك السابقة كما هي$/),
      },
    },
  ],
  [
    'the code is too old, and the session is gone',
    {
      back: { code: 'c1' },
      exchange: 410,
      me: [SARA, 401],
      outcome: { reason: 'SESSION_LOST_ON_RETURN', hadSession: true, sessionPreserved: false },
    },
  ],
  [
    'the code is too old, and nobody was signed in',
    {
      back: { code: 'c1' },
      exchange: 410,
      me: [401],
      outcome: { reason: 'GOOGLE_SESSION_NOT_RECEIVED', hadSession: false },
    },
  ],
  [
    'no session follows the code',
    {
      start: google,
      back: { result: 'ok', code: 'c1' },
      exchange: 200,
      me: [401],
      outcome: { reason: 'GOOGLE_SESSION_NOT_RECEIVED', message: expect.stringMatching(/^اكتمل الدخول في المتصفح/) },
    },
  ],
  [
    'the user comes back without having finished',
    {
      start: github,
      back: { result: 'resumed' },
      me: [account('', undefined)],
      outcome: { reason: 'PROVIDER_SESSION_NOT_RECEIVED', message: expect.stringMatching(/^لم تصل الجلسة/) },
      open: true,
    },
  ],
  [
    'the session is lost on the way',
    { start: () => openGoogleConnect(), back: {}, me: [SARA, 0], outcome: { reason: 'SESSION_LOST_ON_RETURN' } },
  ],
  ['nobody can be asked', { back: {}, me: [0], outcome: { reason: 'PLATFORM_UNREACHABLE', hadSession: false } }],
  ['the platform has a fault', { back: {}, me: [500], outcome: { reason: 'GOOGLE_FAILED', message: 'HTTP 500' } }],
])('back from the browser: %s', async (_, { start, back, exchange = 404, me = [404], needs, outcome, asked, open }) => {
  // A new bridge, so that the `pushRole` of the setup is not among the counted calls.
  const { setRole } = fakeBridge();
  // The wanted uses stand in the second account, so looking at the first alone would miss them.
  // Without `needs` the platform has no such list and answers 404.
  const google = needs ? { body: { accounts: [{ needs: ['drive.app'] }, { needs }] } } : 404;
  const sent = fakeHost({ [EXCHANGE]: [exchange], [ME]: me, [GOOGLE]: [google] });
  start?.();
  const result = await checkPendingGoogleReturn(back);
  expect(result).toMatchObject(outcome);
  // The app is told of an account exactly once, and only when the return succeeded.
  expect(setRole).toHaveBeenCalledTimes('ok' in result && result.ok ? 1 : 0);
  if (asked) expect(sent.map(({ to }) => to)).toEqual(asked);
  // Most outcomes use up the start. It stays only where the browser or the same code may still
  // lead to a session, as after `resumed` or when the exchange got no usable answer.
  expect(awaitedStart() !== undefined).toBe(open ?? false);
});

test('only what was asked for is awaited, and not for long', async () => {
  vi.useFakeTimers();
  expect(awaitedStart()).toBeUndefined();
  github();
  vi.advanceTimersByTime(14 * 60_000);
  expect(awaitedStart()).toEqual({ provider: 'github', mode: 'signin' });
  // Fifteen minutes have now passed since the start, and it no longer counts.
  vi.advanceTimersByTime(60_000);
  expect(awaitedStart()).toBeUndefined();
  github();
  // The clock goes back by a day, which puts the start into the future. It must lapse then too, or
  // it would be awaited for a day longer.
  vi.setSystemTime(Date.now() - 86_400_000);
  expect(awaitedStart()).toBeUndefined();
});

// The last column tells whether a start is awaited at the end: a password or a sign-out leaves
// none, while another start leaves its own.
test.each<[string, () => unknown, boolean]>([
  ['a sign-in with a password', () => login('sara@example.com', 'secret'), false],
  ['a sign-out', () => logout(), false],
  ['another start', github, true],
])('%s is the last word, also over a return that is being followed', async (_, act, awaited) => {
  fakeBridge();
  // Holding back the first answer about the account keeps the return under way while the other
  // action happens.
  const late = lateAnswer();
  // This hides the imported function only inside the test body; the table above still calls the
  // real one.
  const login = { body: { role: 'client' } };
  const sent = fakeHost({
    [ME]: [late.promise, 401],
    'POST /api/auth/login': [login],
    'POST /api/auth/logout': [200],
  });
  google();
  // Not awaited here, since it hangs on the answer that is released only after the action.
  const following = checkPendingGoogleReturn({ result: 'ok', code: 'c1' });
  await act();
  late.resolve(401);
  await following;
  // Exchanging the code now would open a session over what the user did last.
  expect(sent.map(({ to }) => to)).not.toContain(EXCHANGE);
  expect(awaitedStart() !== undefined).toBe(awaited);
});

test('a sign-in with a password ends what was started before', async () => {
  fakeBridge();
  fakeHost({ 'POST /api/auth/login': [{ body: { role: 'client' } }] });
  google();
  await login('sara@example.com', 'secret');
  // Here no return is under way, so the sign-in alone has to clear the start.
  expect(awaitedStart()).toBeUndefined();
});

test.each([
  ['google', '/api/auth/google?mobile=1', { opened: true, via: 'external-browser', mode: 'signin' }, google],
  ['facebook', '/api/auth/facebook?mobile=1', { opened: true, mode: 'signup', provider: 'facebook' }, facebook],
  ['a link', '/api/google/connect?need=gmail%20send', { opened: true }, () => openGoogleConnect('gmail send')],
])('a sign-in starts in a real browser: %s', (_, address, result, start) => {
  const openUrl = vi.fn();
  fakeHost({});
  // Added to the fake host rather than put in its place, so its other functions remain.
  Object.assign(window.BexaroNative ?? {}, { openUrl });
  expect(start()).toMatchObject(result);
  expect(openUrl).toHaveBeenCalledWith(location.origin + address);
  // The same start is made again without a host app, and now a browser tab has to take the same
  // address.
  delete window.BexaroNative;
  expect(start()).toMatchObject({ opened: true, via: 'browser-tab' });
  expect(window.open).toHaveBeenCalledWith(location.origin + address, '_blank', 'noopener');
});

test('a sign-in that no browser took over is not pending', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.mocked(window.open).mockImplementation(() => {
    throw new Error('blocked');
  });
  // This host has no `openUrl`, and its own Google sign-in returns an empty text, so everything
  // falls to `window.open`, which throws.
  window.BexaroNative = { http: () => '', startGoogleSignIn: () => '' };
  expect(google()).toMatchObject({ opened: false, reason: 'GOOGLE_BROWSER_FAILED' });
  expect(facebook()).toMatchObject({ opened: false, reason: 'PROVIDER_BROWSER_FAILED' });
  // Google has its own start function and is unknown to this one, so it is refused before a
  // browser is tried.
  expect(loginWithProvider('google')).toMatchObject({ opened: false, reason: 'UNKNOWN_PROVIDER' });
  // None of the failed starts may be left behind, or a later return would be taken for theirs.
  expect(await checkPendingGoogleReturn()).toEqual({ checked: false });
});
