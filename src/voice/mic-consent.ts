import { confirmDialog } from '../shell/kit/dialogs';
import { t } from '../shell/kit/language';
import { saveSetting } from '../shell/kit/save-setting';
import { toast } from '../shell/kit/toast';

/** Asks before the microphone opens for the first time, and goes on only after a yes. */
export async function requestMicConsent(onGranted: () => void): Promise<void> {
  if (!(await confirmDialog(t('micConsentTitle'), t('micConsentBody'), t('micConsentAgree')))) {
    toast(t('micConsentDeclined'));
    return;
  }
  void saveSetting({ micConsent: true });
  onGranted();
}
