import { confirmDialog } from '../shell/kit/dialogs';
import { t } from '../shell/kit/language';
import { saveSetting } from '../shell/kit/save-setting';
import { toast } from '../shell/kit/toast';
import { state } from '../store/live-state';

/** Does what needs the microphone, the first time only after the user has agreed to it. */
export async function withMicConsent(work: () => void): Promise<void> {
  if (!state.settings.micConsent) {
    if (!(await confirmDialog(t('micConsentTitle'), t('micConsentBody'), t('micConsentAgree')))) {
      toast(t('micConsentDeclined'));
      return;
    }
    void saveSetting({ micConsent: true });
  }
  work();
}
