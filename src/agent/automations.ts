import { accountList } from '../shell/kit/account-list';
import { onRedraw } from '../shell/redraw';
import { redrawScreen } from '../shell/screens';
import type { Automation } from '../store/app-state';
import { state } from '../store/live-state';
import { isGuest } from '../store/roles';
import { loadAutomations } from '../store/stored/automations';
import { nowIso } from '../util/time';

export const NOTE_LENGTH = 200;

const SAME_BY = ['action', 'kind', 'time', 'runAt', 'note'] as const;

/** What the user decides about an automation. Of `time` and `runAt` its kind has one; only a reminder has a note. */
export type NewAutomation = Pick<Automation, (typeof SAME_BY)[number]>;

/** The account's automations, and beside them those that a guest made on this device. */
export const automations = accountList<Automation>({
  list: () => state.automations,
  replace(next) {
    state.automations = next;
  },
  localPrefix: 'au-local-',
  pull: () => window.BexaroPlatform?.fetchAutomations(),
  clean: loadAutomations,
  isSame,
  redraw: redrawScreen,
});

onRedraw(automations.pullOnce);

/** The same where a form asks whether the account shows what was saved. */
export const listedAutomations = {
  get reply() {
    return automations.entries();
  },
  get failure() {
    return automations.hasFailed() ? { error: undefined } : undefined;
  },
  load: automations.pull,
};

/** Those that the account is just being asked to make. */
const underWay = new Set<NewAutomation>();

/** Makes an automation, or gives the text that says why there is none. */
export async function addAutomation(
  asked: NewAutomation,
): Promise<Automation | 'automationDuplicate' | 'automationCreateFailed'> {
  // A guest's automations don't run any more once somebody has signed in, so the account may have the same.
  const running = automations.entries().filter((one) => isGuest() || !automations.isLocal(one));
  if ([...running, ...underWay].some((one) => isSame(one, asked))) return 'automationDuplicate';
  const { action, kind, time, runAt, note } = asked;
  const once = kind === 'once' ? { kind, runAt } : undefined;
  underWay.add(asked);
  try {
    const made = await automations.create({ ...asked, ...neverRan, runs: [], createdAt: nowIso() }, () =>
      window.BexaroPlatform?.createAutomation(action, time, note, once).then((reply) => reply?.automation),
    );
    return made ?? 'automationCreateFailed';
  } finally {
    underWay.delete(asked);
  }
}

export function deleteAutomation(automation: Automation): Promise<void> {
  return automations.remove(automation, () => window.BexaroPlatform?.deleteAutomation(automation.id));
}

const neverRan = { lastRunAt: null, lastRunStatus: null, lastRunDate: null, lastRunDetail: '' };

function isSame(one: NewAutomation, other: NewAutomation): boolean {
  return SAME_BY.every((field) => one[field] === other[field]);
}
