import { automations, deleteAutomation } from '../../agent/automations';
import { act } from '../../shell/kit/account/act';
import { busy } from '../../shell/kit/busy';
import { t } from '../../shell/kit/language';
import { toastUntilAnswered } from '../../shell/kit/toast';
import { redrawScreen } from '../../shell/screens';
import type { TextKey } from '../../shell/strings';
import type { Automation } from '../../store/app-state';

interface Needless {
  /** Those of the account's daily reminders that have lost their reason. */
  among: (daily: Automation[]) => Automation[];
  told: (needless: Automation[]) => string;
  end: TextKey;
}

const ending = busy(redrawScreen);

/** What reminds of something that has changed or gone goes on, and may be deleted with a tap. */
export async function offerToEnd({ among, told, end }: Needless): Promise<void> {
  if (!(await automations.pull())) return;
  const isDaily = (one: Automation) => !automations.isLocal(one) && one.kind === 'recurring';
  const needless = among(automations.entries().filter(isDaily));
  if (needless.length === 0) return;
  const remove = () =>
    act(ending, {
      send: () => Promise.all(needless.map(deleteAutomation)),
      done: 'automationDeleted',
      failed: 'automationDeleteFailed',
    });
  toastUntilAnswered(told(needless), t(end), remove, 'room automations');
}
