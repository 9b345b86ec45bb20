import { closeTopDialog } from '../shell/kit/dialog';
import { t } from '../shell/kit/language';
import { toastUntilAnswered } from '../shell/kit/toast';
import { openRoom } from '../shell/rooms';
import { accountMark } from '../store/account';
import { automations, isResting, isToCome } from './automations';

/** Holds while those to whom it was told last are still there. */
let isTold = () => false;

/** Who signs in may count on a reminder that they made as a guest. That it rests is told once. */
export function tellOfResting(): void {
  const resting = automations.entries().filter((one) => isResting(one) && isToCome(one) && !one.restIsTold);
  if (resting.length === 0 || isTold()) return;
  isTold = accountMark();
  const open = () => {
    closeTopDialog();
    openRoom('automations');
  };
  const noteTold = () => {
    for (const one of resting) one.restIsTold = true;
    automations.keepChanges();
  };
  toastUntilAnswered(t('automationsRest'), t('automations'), open, 'room automations', noteTold);
}
