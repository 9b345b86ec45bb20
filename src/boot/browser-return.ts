import { refresh } from '../agent/integrations/live-state';
import { serviceOfNeed } from '../agent/integrations/services';
import type { OAuthReturnResult } from '../platform/browser-return';
import { awaitedStart } from '../platform/browser-sign-in';
import { clientFailure } from '../shell/kit/failure-text';
import { t } from '../shell/kit/language';
import { failToast, toast, toastUntilOk } from '../shell/kit/toast';
import { currentScreen } from '../shell/screens';
import { noteBrowserReturn } from '../shell/sign-in/by-browser';
import type { TextKey } from '../shell/strings';
import { state } from '../store/live-state';
import { stateLoaded } from '../store/persistence';
import { canUseApp, isGuest } from '../store/roles';

type Proven = Extract<OAuthReturnResult, { ok: true }>;

/** Returns that are being followed. */
let underWay = 0;

/** The host app brings what the browser came back with, or "resumed" when the user came back by themselves. */
export async function onGoogleOAuthReturn(result = '', error = '', code = ''): Promise<void> {
  // The link may have opened the app, and who used it last stands in the stored state.
  await stateLoaded;
  const check = window.BexaroPlatform?.checkPendingGoogleReturn;
  const start = awaitedStart();
  if (!check || !start) {
    // The second tap on a link that is being followed has nothing to add.
    if (code && !underWay) tellNothingChanged();
    return;
  }
  const before = accountInUse();
  if (start.mode) noteBrowserReturn(() => t('signinWorking'));
  underWay++;
  const outcome = await check({ result, error, code });
  underWay--;
  noteBrowserReturn(() => failureText(outcome));
  if (!outcome.checked) return;
  if (outcome.linkReturn && currentScreen === 'integrations') void refresh();
  if (!outcome.ok) toast(failureText(outcome));
  else if (!canUseApp(outcome.role)) failToast(t('accountNotForApp'));
  else tellWhoIsIn(outcome, before, code === '');
}

/** Reasons that say how to go on. The platform client words them in Arabic, with its name of the provider. */
const reasons: [end: string, text: TextKey][] = [
  ['_CANCELLED', 'browserSignInCancelled'],
  ['_TOTP_REQUIRED', 'browserSignInTwoSteps'],
  ['PLATFORM_UNREACHABLE', 'platformDown'],
  ['SESSION_LOST_ON_RETURN', 'sessionLostOnReturn'],
];

function failureText(outcome: OAuthReturnResult): string {
  if (!outcome.checked || outcome.ok) return '';
  const { linkReturn, message, provider, reason } = outcome;
  // Whoever links their data signs in nowhere, and gives up no sign-in.
  if (linkReturn && reason?.endsWith('_CANCELLED')) return t('googleNotLinked');
  const known = reasons.find(([end]) => reason?.endsWith(end))?.[1];
  const general = provider === 'google' ? 'googleFailed' : 'providerFailed';
  return clientFailure(message, known ?? (linkReturn ? 'googleLinkUnknown' : general));
}

/** The browser may have signed in somebody else than the user meant, so whoever is in is named. */
function tellWhoIsIn(outcome: Proven, before: string, cameBackAlone: boolean): void {
  const { linkReturn, linked, mode, sessionPreserved } = outcome;
  const now = accountInUse();
  const account = { name: now || outcome.name };
  if (sessionPreserved && cameBackAlone && !linkReturn) {
    toast(t('stillSignedInAs', account));
    return;
  }
  const done = linkReturn ? linkText(outcome) : t(mode === 'signup' ? 'googleAccountCreated' : 'googleSignedIn');
  const text = linkReturn && sessionPreserved ? done : `${done} — ${t('signedInAs', account)}`;
  if (before && before !== now) toastUntilOk(`${text}. ${t('accountComesBack', { name: before })}`);
  else if (linkReturn && !linked) failToast(text);
  else toast(text);
}

function linkText({ accountsRefreshed, linked, need, sessionPreserved }: Proven): string {
  if (!accountsRefreshed) return t('googleLinkUnknown');
  if (!linked) return t('googleNotLinked');
  return t(sessionPreserved ? 'googleLinkKeptSession' : 'googleLinked', { name: serviceOfNeed(need) });
}

/** What came back was begun too long ago, or not here, or somebody has signed in since. */
function tellNothingChanged(): void {
  if (isGuest()) failToast(t('browserReturnLate'));
  else toast(t('stillSignedInAs', { name: state.userEmail }));
}

function accountInUse(): string {
  return isGuest() ? '' : state.userEmail;
}
