import type { TextKey } from '../strings';
import { t } from './language';
import { wayOn } from './rows';

/** What leads to the sign-in from the kit's own notes; its screen fills it in. */
export const signInDoor = { open: () => {} };

/** What stands where an account is needed. */
export function signInNote(text: TextKey) {
  return wayOn(t(text), t('login'), signInDoor.open);
}
