import { retrySave, storage } from '../store/persistence';
import { isTechErrText, safeErrMsg } from './kit/failure-text';
import { t } from './kit/language';
import { failToast, toast } from './kit/toast';

storage.onSaveError = () => failToast(t('saveLocalFailed'), retrySave);

/** How other modules tell the user of a failure. */
export const failures = { safeErrMsg, failToast, isTechErrText, toast: (message: unknown) => toast(message) };
window.BexaroFail = failures;
