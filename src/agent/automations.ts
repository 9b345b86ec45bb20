import { accountList } from '../shell/kit/account-list';
import { onRedraw } from '../shell/redraw';
import { redrawScreen } from '../shell/screens';
import type { Automation } from '../store/app-state';
import { state } from '../store/live-state';
import { loadAutomations } from '../store/stored/automations';

const SAME_BY = ['action', 'kind', 'time', 'runAt', 'note'] as const;

/** The account's automations, and beside them those that a guest made on this device. */
export const automations = accountList<Automation>({
  list: () => state.automations,
  replace(next) {
    state.automations = next;
  },
  localPrefix: 'au-local-',
  pull: () => window.BexaroPlatform?.fetchAutomations(),
  clean: loadAutomations,
  isSame: (row, made) => SAME_BY.every((field) => row[field] === made[field]),
  redraw: redrawScreen,
});

onRedraw(automations.pullOnce);
