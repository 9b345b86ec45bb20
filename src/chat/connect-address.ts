import { t } from '../shell/kit/language';
import { toast } from '../shell/kit/toast';
import { openAddress, platformAddress } from '../shell/open-address';
import { isGuest } from '../store/roles';
import { foreignHost, PLATFORM_ORIGIN } from '../util/platform-origin';
import { offerSignIn } from './offer-sign-in';

const GOOGLE_CONNECT = `${PLATFORM_ORIGIN}/api/google/connect`;

/** Where the platform asks for Google's consent to one permission. */
export function consentAddress(need: string): string {
  return `${GOOGLE_CONNECT}?need=${encodeURIComponent(need)}`;
}

/** Accounts are connected to an account. */
export function askToSignIn(): void {
  offerSignIn('connectNeedLogin', 'connectNeedLoginWhy', 'connectNeedLoginWhen');
}

/** Opens the page behind a connect button in a real browser. */
export function openConnectAction({ dataset }: HTMLElement): void {
  const { connectUrl = '', connectNeed = '' } = dataset;
  const platform = window.BexaroPlatform;
  const address = platformAddress(connectUrl);
  // The platform's page would show a guest nothing but raw data.
  if (isGuest() && address && !foreignHost(address)) {
    askToSignIn();
    return;
  }
  // The platform client then expects the user back with a new permission. A foreign page may have the same path.
  if (platform && connectNeed && connectUrl.startsWith(GOOGLE_CONNECT)) platform.openGoogleConnect(connectNeed);
  else if (!openAddress(connectUrl)) toast(t('intConnectUnavailable'));
}
