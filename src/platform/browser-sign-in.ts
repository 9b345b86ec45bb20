import { latest } from '../util/async';
import { parseJson } from '../util/record';
import { nativeBridge } from './host-app';
import { lastingMark } from './lasting-mark';
import { type OpenResult, openInBrowser, openInWindow } from './openers';
import { path } from './path';
import { PLATFORM_BASE_URL } from './transport';

export type SignInMode = 'signin' | 'signup';
export type Provider = 'google' | 'facebook' | 'github';

/** What the browser was opened for. */
export interface BrowserStart {
  provider: Provider;
  /** Null where a signed-in user links their data at Google. */
  mode: SignInMode | null;
  /** What such a link asks Google to allow: one permission, or several with commas between them. */
  need?: string;
}

const RETURN_WITHIN_MS = 15 * 60_000;

/** The providers that the plain start serves; Google has its own. */
export const OAUTH_PROVIDERS = ['facebook', 'github'] as const;

/**
 * What was started last, and has not come back yet. The phone may close the app while the user is in the browser, so it
 * outlives the page.
 */
const started = lastingMark('bexaro.browserSignInStarted.v1');
/** Of all that signs somebody in, the last word counts. */
const lastWord = latest();

/** Sends the user to sign in with Google; a new account opens by itself. */
export function loginWithGoogle(wanted?: string): OpenResult {
  const mode = modeOf(wanted);
  const start = { provider: 'google', mode } as const;
  const host = nativeBridge();
  if (!host?.startGoogleSignIn) {
    const opened = openInBrowser(`${PLATFORM_BASE_URL}/api/auth/google?mobile=1`, 'external-browser');
    return noteStart(start, { ...opened, mode });
  }
  const via = attempt(() => host.startGoogleSignIn?.());
  if (via === 'custom-tab' || via === 'external-browser') return noteStart(start, { opened: true, via, mode });
  const message = 'تعذّر فتح المتصفح لإكمال الدخول بواسطة Google';
  return { opened: false, reason: 'GOOGLE_BROWSER_FAILED', mode, message };
}

export function signUpWithGoogle(): OpenResult {
  return loginWithGoogle('signup');
}

/** Sends the user to sign in with Facebook or GitHub. */
export function loginWithProvider(wantedProvider: string, wanted?: string): OpenResult {
  const provider = OAUTH_PROVIDERS.find((known) => known === wantedProvider);
  if (!provider) {
    return {
      opened: false,
      reason: 'UNKNOWN_PROVIDER',
      provider: wantedProvider,
      message: 'مزود الدخول غير معروف',
    };
  }
  const mode = modeOf(wanted);
  const address = PLATFORM_BASE_URL + path`/api/auth/${provider}${{ mobile: 1 }}`;
  const opened =
    attempt(() => {
      nativeBridge()?.noteOAuthSignInStarted?.();
      return openInBrowser(address, 'external-browser');
    }) ?? attempt(() => openInWindow(address));
  if (opened) return noteStart({ provider, mode }, { ...opened, provider, mode });
  const message = 'تعذّر فتح المتصفح لإكمال الدخول';
  return { opened: false, reason: 'PROVIDER_BROWSER_FAILED', provider, mode, message };
}

export function signUpWithProvider(provider: string): OpenResult {
  return loginWithProvider(provider, 'signup');
}

/** Sends the user to grant the account access to data at Google, such as "gmail.read". */
export function openGoogleConnect(need = ''): OpenResult {
  const opened = openInBrowser(PLATFORM_BASE_URL + path`/api/google/connect${{ need }}`, 'external-browser');
  return noteStart({ provider: 'google', mode: null, need }, opened);
}

/** The host app's own sign-in dialog. */
export function openLogin(): OpenResult {
  const host = nativeBridge();
  if (!host?.showLogin) {
    return { opened: false, reason: 'NO_NATIVE_LOGIN', message: 'الدخول الأصلي غير متاح في هذا البناء' };
  }
  host.showLogin();
  return { opened: true, via: 'native-dialog' };
}

/**
 * What the browser is expected back from. A link that nobody asked for would sign the phone into the account behind its
 * code.
 */
export function awaitedStart(): BrowserStart | undefined {
  // A clock that was set back must not leave the way in open.
  if (Math.abs(Date.now() - started.since()) >= RETURN_WITHIN_MS) return undefined;
  return { provider: 'google', mode: null, ...(parseJson(started.note()) as Partial<BrowserStart>) };
}

/**
 * Ends the waiting for what was started, and tells what that was. The return counts until something else is started, or
 * somebody signs in by another way.
 */
export function takeStart(result?: string): { start: BrowserStart | undefined; stillCounts: () => boolean } {
  const start = awaitedStart();
  // People look up a code in another app before they finish in the browser.
  if (result !== 'resumed') started.clear();
  return { start, stillCounts: lastWord() };
}

/** From now on the browser is expected back from this, and from nothing that was started before. */
export function awaitReturn(start: BrowserStart): void {
  started.set(JSON.stringify(start));
  lastWord();
}

/** Somebody has signed in or out: what was begun before that would put another in their place. */
export function forgetStart(): void {
  started.clear();
  lastWord();
}

function noteStart(start: BrowserStart, result: OpenResult): OpenResult {
  awaitReturn(start);
  return result;
}

function modeOf(wanted?: string): SignInMode {
  return wanted === 'signup' ? 'signup' : 'signin';
}

function attempt<Result>(open: () => Result): Result | undefined {
  try {
    return open();
  } catch (error) {
    console.error(error);
    return undefined;
  }
}
