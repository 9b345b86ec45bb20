import { storage } from '../store/persistence';
import { isTechErrText, safeErrMsg } from './kit/failure-text';
import { failToast, toast, toastUnsaved } from './kit/toast';

storage.onSaveError = toastUnsaved;

/** How other modules tell the user of a failure. */
export const failures = { safeErrMsg, failToast, isTechErrText, toast: (message: unknown) => toast(message) };
window.BexaroFail = failures;
