import { busy } from '../../shell/kit/busy';
import { safeErrMsg } from '../../shell/kit/failure-text';
import { t } from '../../shell/kit/language';
import { toast } from '../../shell/kit/toast';
import type { TextKey } from '../../shell/strings';
import { accountMark } from '../../store/account';
import { pageMark, redrawCentre } from './view';

/** Work on a service: one at a time for each, whichever control of its page began it. */
export const working = busy(redrawCentre);

/** What the page that is open says of its last work. */
let note = { isHere: () => false, text: () => '' };

export function pageNote(serviceId: string): string {
  if (working.isRunning(serviceId)) return t('intChecking');
  return note.isHere() ? note.text() : '';
}

export function sayOnPage(text: () => string, isHere = pageMark()): void {
  if (isHere()) note = { isHere, text };
  redrawCentre();
}

/** Carries out what a control asks for. Its page says why it failed, a toast that it is done. */
export function workOn(serviceId: string, work: () => Promise<unknown>, done?: TextKey): void {
  const sameAccount = accountMark();
  const isHere = pageMark();
  void working.run(async () => {
    sayOnPage(() => '', isHere);
    try {
      await work();
      if (done && sameAccount()) toast(t(done));
    } catch (error) {
      sayOnPage(() => safeErrMsg(error), isHere);
    }
  }, serviceId);
}
