import type { TextKey } from '../strings';
import { t } from './language';
import { toast } from './toast';

/** Says of a file that the device did not take it. Then the phone is full, as a rule. */
export function toastUnkept(failed: TextKey): void {
  toast(`${t(failed)} — ${t('storageFull')}`);
}
