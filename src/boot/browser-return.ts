import { isAwaitedReturn } from '../platform/browser-sign-in';
import { t } from '../shell/kit/language';
import { toast } from '../shell/kit/toast';
import { currentScreen, redrawScreen } from '../shell/screens';
import type { TextKey } from '../shell/strings';

/** Where the sign-in screen and the account room keep the last word on a sign-in through the browser. */
const STATUS_LINES = ['googleStatus', 'loginGoogleStatus'];

/** The host app brings what the browser came back with, or "resumed" when the user came back by themselves. */
export async function onGoogleOAuthReturn(result = '', error = '', code = ''): Promise<void> {
  const check = window.BexaroPlatform?.checkPendingGoogleReturn;
  if (!check || !isAwaitedReturn(result)) return;
  const outcome = await check({ result, error, code });
  if (!outcome.checked) return;
  if (!outcome.ok) {
    toast(outcome.message || t('googleFailed'));
    showStatus(outcome.message);
    return;
  }
  toast(t(successText(outcome)));
  showStatus('');
  if (currentScreen === 'settings') redrawScreen();
}

function successText({ linkReturn, mode }: { linkReturn: boolean; mode: string | null }): TextKey {
  if (linkReturn) return 'googleLinkKeptSession';
  return mode === 'signup' ? 'googleAccountCreated' : 'googleSignedIn';
}

function showStatus(text: string): void {
  for (const id of STATUS_LINES) {
    const line = document.getElementById(id);
    if (line) line.textContent = text;
  }
}
