import { nativeBridge } from './host-app';
import { lastingMark } from './lasting-mark';
import { type OpenResult, openInBrowser, openInWindow } from './openers';
import { path } from './path';
import { PLATFORM_BASE_URL } from './transport';

export type SignInMode = 'signin' | 'signup';
export type Provider = 'google' | 'facebook' | 'github';

/** What was started in the browser and has not come back yet. */
interface Pending {
  googleMode: SignInMode | null;
  provider: { provider: Provider; mode: SignInMode } | null;
  googleConnect: boolean;
}

const RETURN_WITHIN_MS = 15 * 60_000;

/** The providers that the plain start serves; Google has its own. */
export const OAUTH_PROVIDERS = ['facebook', 'github'] as const;

/** The phone may close the app while the user is in the browser, so the time of the start outlives the page. */
const started = lastingMark('bexaro.browserSignInStarted.v1');
let pending = nothingPending();

/** Sends the user to sign in with Google; a new account opens by itself. */
export function loginWithGoogle(wanted?: string): OpenResult {
  const mode = modeOf(wanted);
  pending.googleMode = mode;
  const host = nativeBridge();
  if (!host?.startGoogleSignIn) {
    return noteStarted({ ...openInBrowser(`${PLATFORM_BASE_URL}/api/auth/google?mobile=1`, 'external-browser'), mode });
  }
  const via = attempt(() => host.startGoogleSignIn?.());
  if (via === 'custom-tab' || via === 'external-browser') return noteStarted({ opened: true, via, mode });
  pending.googleMode = null;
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
  pending.provider = { provider, mode };
  const address = PLATFORM_BASE_URL + path`/api/auth/${provider}${{ mobile: 1 }}`;
  const opened =
    attempt(() => {
      nativeBridge()?.noteOAuthSignInStarted?.();
      return openInBrowser(address, 'external-browser');
    }) ?? attempt(() => openInWindow(address));
  if (opened) return noteStarted({ ...opened, provider, mode });
  pending.provider = null;
  const message = 'تعذّر فتح المتصفح لإكمال الدخول';
  return { opened: false, reason: 'PROVIDER_BROWSER_FAILED', provider, mode, message };
}

export function signUpWithProvider(provider: string): OpenResult {
  return loginWithProvider(provider, 'signup');
}

/** Sends the user to grant the account access to data at Google, such as "gmail". */
export function openGoogleConnect(need = ''): OpenResult {
  pending.googleConnect = true;
  return noteStarted(openInBrowser(PLATFORM_BASE_URL + path`/api/google/connect${{ need }}`, 'external-browser'));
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
 * Whether a return from the browser ends what was started here. A link that nobody asked for would sign the phone into
 * the account behind its code.
 */
export function isAwaitedReturn(result: string): boolean {
  const awaited = Date.now() - started.since() < RETURN_WITHIN_MS;
  // People look up a code in another app before they finish in the browser.
  if (result !== 'resumed') started.clear();
  return awaited;
}

/** The platform could not be asked, so the same link may be followed once more. */
export function awaitReturnAgain(): void {
  started.set();
}

/** What was pending; from now on nothing is. */
export function takePending(): Pending {
  const taken = pending;
  pending = nothingPending();
  return taken;
}

function nothingPending(): Pending {
  return { googleMode: null, provider: null, googleConnect: false };
}

function noteStarted(result: OpenResult): OpenResult {
  started.set();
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
