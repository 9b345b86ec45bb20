import { storage } from '../store/persistence';
import { isTechErrText, safeErrMsg } from './kit/failure-text';
import { failToast, toast, toastIfUnsaved } from './kit/toast';

storage.onSaveError = toastIfUnsaved;

/** How other modules tell the user of a failure. */
export const failures = { safeErrMsg, failToast, isTechErrText, toast: (message: unknown) => toast(message) };
window.BexaroFail = failures;
