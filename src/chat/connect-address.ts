import { t } from '../shell/kit/language';
import { toast } from '../shell/kit/toast';
import { openAddress } from '../shell/open-address';
import { PLATFORM_ORIGIN } from '../util/platform-origin';

const GOOGLE_CONNECT = `${PLATFORM_ORIGIN}/api/google/connect`;

/** Where the platform asks for Google's consent to one permission. */
export function consentAddress(need: string): string {
  return `${GOOGLE_CONNECT}?need=${encodeURIComponent(need)}`;
}

/** Opens the page behind a connect button in a real browser. */
export function openConnectAction({ dataset }: HTMLElement): void {
  const { connectUrl = '', connectNeed = '' } = dataset;
  const platform = window.BexaroPlatform;
  // The platform client then expects the user back with a new permission. A foreign page may have the same path.
  if (platform && connectNeed && connectUrl.startsWith(GOOGLE_CONNECT)) platform.openGoogleConnect(connectNeed);
  else if (!openAddress(connectUrl)) toast(t('intConnectUnavailable'));
}
