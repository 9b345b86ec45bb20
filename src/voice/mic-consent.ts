import { saveSetting } from '../shell/kit/account/save-setting';
import { confirmDialog } from '../shell/kit/dialogs';
import { t } from '../shell/kit/language';
import { toast } from '../shell/kit/toast';
import { state } from '../store/live-state';
import { wait } from '../util/async';
import { finishDictation } from './dictation-place';
import { isMicClosing } from './listening';

const LOOK_MS = 50;
const MOST_LOOKS = 40;

/** Does what needs the microphone, the first time only after the user has agreed to it. Who is dictating elsewhere finishes before. */
export async function withMicConsent(work: () => void): Promise<void> {
  if (!state.settings.micConsent) {
    if (!(await confirmDialog(t('micConsentTitle'), t('micConsentBody'), t('micConsentAgree')))) {
      toast(t('micConsentDeclined'));
      return;
    }
    void saveSetting({ micConsent: true });
  }
  finishDictation();
  // A recogniser that is asked anew too soon gives nothing of what it has heard.
  for (let looks = 0; isMicClosing() && looks < MOST_LOOKS; looks++) await wait(LOOK_MS);
  work();
}
