import { awaitReturnAgain, isAwaitedReturn } from '../platform/browser-sign-in';
import { t } from '../shell/kit/language';
import { toast } from '../shell/kit/toast';
import { noteBrowserReturn } from '../shell/sign-in/by-browser';
import type { TextKey } from '../shell/strings';

/** The host app brings what the browser came back with, or "resumed" when the user came back by themselves. */
export async function onGoogleOAuthReturn(result = '', error = '', code = ''): Promise<void> {
  const check = window.BexaroPlatform?.checkPendingGoogleReturn;
  if (!check || !isAwaitedReturn(result)) return;
  noteBrowserReturn(() => t('signinWorking'));
  const outcome = await check({ result, error, code });
  const failure = outcome.checked && !outcome.ok ? outcome.message : '';
  noteBrowserReturn(() => failure);
  if (!outcome.checked) return;
  if (!outcome.ok && outcome.reason === 'PLATFORM_UNREACHABLE') awaitReturnAgain();
  toast(outcome.ok ? t(successText(outcome)) : failure || t('googleFailed'));
}

function successText({ linkReturn, mode }: { linkReturn: boolean; mode: string | null }): TextKey {
  if (linkReturn) return 'googleLinkKeptSession';
  return mode === 'signup' ? 'googleAccountCreated' : 'googleSignedIn';
}
