import { receiptsCame } from '../platform/receipts';
import { accountList } from '../shell/kit/account/account-list';
import { KnownFailure } from '../shell/kit/account/act';
import { onRedraw } from '../shell/redraw';
import { redrawScreen } from '../shell/screens';
import { accountMark } from '../store/account';
import type { Automation } from '../store/app-state';
import { automationNextRunAt } from '../store/automation-schedule';
import { state } from '../store/live-state';
import { isGuest } from '../store/roles';
import { loadAutomations } from '../store/stored/automations';
import { pick } from '../util/record';
import { nowIso } from '../util/time';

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
  emptyCounts: true,
  clean: loadAutomations,
  isSame,
  redraw: redrawScreen,
});

onRedraw(automations.pullOnce);
// A reminder that the assistant has made may be due in a minute.
receiptsCame.add(() => void automations.pull());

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

/** What a guest made does not run any more once somebody has signed in. */
export function isResting(automation: Automation): boolean {
  return !isGuest() && automations.isLocal(automation);
}

/** Whether it still has a turn before it. */
export function isToCome(automation: Automation): boolean {
  return Date.parse(automationNextRunAt(automation) ?? '') > Date.now();
}

type Outcome = Automation | 'automationDuplicate' | 'automationCreateFailed';

/** Those that are just being made. */
const underWay = new Map<NewAutomation, Promise<Outcome>>();

/** Makes an automation, or gives the text that says why there is none. */
export async function addAutomation(asked: NewAutomation): Promise<Outcome> {
  // The same again waits for the first one's answer, and is then there or not.
  const [, earlier] = [...underWay].findLast(([one]) => isSame(one, asked)) ?? [];
  const sameAccount = accountMark();
  const making = Promise.resolve(earlier)
    .then(() => (sameAccount() ? make(asked) : 'automationCreateFailed'))
    .finally(() => underWay.delete(asked));
  underWay.set(asked, making);
  return making;
}

async function make(asked: NewAutomation): Promise<Outcome> {
  const isThere = () => automations.entries().some((one) => !isResting(one) && isSame(one, asked));
  // Another phone may have deleted it, and with it the last one of the account.
  if (isThere() && !isGuest() && !(await automations.pull())) return 'automationCreateFailed';
  if (isThere()) return 'automationDuplicate';
  const { action, time, note, kind, runAt } = asked;
  const once = kind === 'once' ? { kind, runAt } : undefined;
  const made = await automations.create({ ...asked, ...neverRan, runs: [], createdAt: nowIso() }, () =>
    window.BexaroPlatform?.createAutomation(action, time, note, once).then((reply) => reply?.automation),
  );
  return made ?? 'automationCreateFailed';
}

/** The rows of what has moved to the account, by its new ids. */
const movedRows = new Map<string, string>();

/** What has moved to the account keeps its row, and with it the place of those below. */
export function rowOf({ id }: Automation): string {
  return movedRows.get(id) ?? id;
}

/** Makes on the account what a guest made here. */
export async function moveToAccount(automation: Automation): Promise<void> {
  const made = await addAutomation(pick(automation, ...SAME_BY));
  if (made === 'automationCreateFailed') throw new KnownFailure(made);
  if (made === 'automationDuplicate') {
    automations.drop(automation.id);
    return;
  }
  movedRows.set(made.id, automation.id);
  automations.replaceLocal(automation, made);
}

/** The account may make or delete automations by itself with this request, so its list is read after it. */
export function thenAutomations<Reply>(request: Promise<Reply> | undefined): Promise<Reply> | undefined {
  const read = () => void automations.pull();
  request?.then(read, read);
  return request;
}

export function deleteAutomation(automation: Automation): Promise<void> {
  return automations.remove(automation, () => window.BexaroPlatform?.deleteAutomation(automation.id));
}

const neverRan = { lastRunAt: null, lastRunStatus: null, lastRunDate: null, lastRunDetail: '' };

function isSame(one: NewAutomation, other: NewAutomation): boolean {
  return SAME_BY.every((field) => one[field] === other[field]);
}
