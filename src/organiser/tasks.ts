import { syncQuietly } from '../chat/quiet-sync';
import type { UserTask } from '../platform/endpoints/tasks';
import { policies } from '../shell/kit/account/account-rows';
import { collection } from '../shell/kit/account/collection';
import type { Notes } from '../shell/kit/account/debts';
import { withSecondTry } from '../shell/kit/account/lost-answer';
import { unlessGone } from '../shell/kit/account/unless-gone';
import { t } from '../shell/kit/language';
import { toastNote } from '../shell/kit/toast';
import { onRedraw } from '../shell/redraw';
import { currentScreen, redrawScreen } from '../shell/screens';
import { accountMark } from '../store/account';
import type { Task } from '../store/app-state';
import { state } from '../store/live-state';
import { currentOwnerEmail, ownRecords } from '../store/owner';
import { defineRecord } from '../store/records/define';
import { flag, optionalText } from '../store/records/fields';
import { isGuest } from '../store/roles';
import { sharedNow } from '../store/sync/clock';
import { ownDeletions } from '../store/sync/deletions';
import { markDirty, nowAfter, stampSyncFields } from '../store/sync/sync-identity';
import { deleteRecord } from '../store/tasks-and-memory';
import { textOf } from '../util/text';
import { displayDate, utcDay } from '../util/time';
import { achievements } from './achievements';

/*
 * Tasks reach the account on two roads: each change is sent from here at once, and the sync brings the account's devices
 * together. A task is the same one on both by its `clientId`.
 */

const taskFields = defineRecord({
  title: textOf,
  date: textOf,
  note: textOf,
  done: flag,
  doneAt: optionalText(),
  evidence: textOf,
});

export const tasks = collection({
  list: () => state.tasks,
  normalize: (fields): Task => stampSyncFields(taskFields(fields), currentOwnerEmail()),
  redraw: redrawTasks,
  forget: (task) => deleteRecord('task', task),
  policy: policies.complete,
  notes: { created: 'trvSavedLocalOnly', changed: 'goalSyncFailed' },
  madeOf: ['title', 'date', 'note', 'clientId'],
  sameBy: ['clientId'],
  create: (made, task) => {
    const { done, updatedAt } = task;
    return window.BexaroPlatform?.saveUserTask(made).then((reply) => {
      // That it is done goes after it.
      if (reply?.task && !done) noteTaken(task, updatedAt);
      return reply?.task;
    });
  },
  outgrows: ({ done }) => done,
  taken: countAnew,
  changes: { update: { send: sendChange, whole: true } },
  pull: () => window.BexaroPlatform && pullRows(window.BexaroPlatform.fetchUserTasks),
  fieldsOf: ({ id: _, ...fields }: PulledTask) => fields,
});
onRedraw(tasks.pullOnce);

export function addTask(fields: Pick<Task, 'title' | 'date' | 'note'>): void {
  tasks.add({ ...fields, updatedAt: sharedNow() });
}

export function changeTask(task: Task, fields: Partial<Task>): void {
  markDirty(task);
  tasks.change(task, { ...fields, updatedAt: nowAfter(task.updatedAt) }, 'update');
}

/** Deletes a task on all devices. What is not told to the account at once goes out with the next sync. */
export function removeTask(task: Task): void {
  const { serverId } = task;
  deleteRecord('task', task);
  redrawTasks();
  if (isGuest()) return;
  if (serverId === null) {
    void syncQuietly();
    return;
  }
  const sameAccount = accountMark();
  withSecondTry(async () => unlessGone(window.BexaroPlatform?.deleteUserTask(serverId))).then(countAnew, () => {
    if (sameAccount()) toastNote(t('goalSyncFailed'));
  });
}

/** The account's own count, where it is on view. */
function countAnew(): void {
  if (currentScreen === 'tasks') void achievements.load();
}

function redrawTasks(): void {
  if (currentScreen === 'tasks') redrawScreen();
}

async function sendChange(serverId: number, task: Task): Promise<void> {
  const { title, date, note, done, evidence = '', updatedAt } = task;
  // Done without the account, perhaps weeks ago.
  const doneBefore = done && task.doneAt && task.doneAt < utcDay() ? { doneAt: task.doneAt } : {};
  const changes = { title, date, note, done, evidence, ...doneBefore };
  const reply = await window.BexaroPlatform?.updateUserTask(serverId, changes);
  if (reply?.task) noteTaken(task, updatedAt);
  const doneAt = reply?.task?.doneAt;
  // Unless it was reopened or finished since.
  if (doneAt !== undefined && task.done === done) task.doneAt = doneAt || null;
}

/**
 * What the account has taken does not go with the next sync again: another phone may have changed it by then, and would
 * lose that to a phone whose clock is fast.
 */
function noteTaken(task: Task, updatedAt: string): void {
  if (task.updatedAt === updatedAt && task.syncState === 'dirty') task.syncState = 'clean';
}

/** What the account says of a task; nothing where this device knows better. */
type PulledTask = { id: number } & Partial<Omit<Task, 'id'>>;

async function pullRows(read: () => Promise<{ tasks: UserTask[] } | null>): Promise<PulledTask[] | undefined> {
  const before = new Map(ownRecords(state.tasks).map((task) => [task.clientId, task.version]));
  const rows = (await read())?.tasks;
  if (!Array.isArray(rows)) return undefined;
  const known = ownRecords(state.tasks);
  const left = new Set(known.map(({ clientId }) => clientId));
  const deleted = new Set([...before.keys()].filter((clientId) => !left.has(clientId)));
  for (const { clientId } of ownDeletions()) deleted.add(clientId);
  return rows
    .filter(({ clientId = '' }) => !deleted.has(clientId))
    .map((row) => {
      const task = known.find(({ clientId, serverId }) => clientId === row.clientId || serverId === row.id);
      if (!task) return { ...fieldsOf(row), ...(row.clientId && { clientId: row.clientId }) };
      task.serverId = row.id;
      const { syncState, ...fields } = fieldsOf(row);
      // The sync has brought a newer one since the rows were asked for.
      if (task.version !== before.get(task.clientId)) return { id: row.id };
      if (task.syncState === 'clean') return { ...fields, syncState };
      // What was changed here and is still owed is known by its fields; any other change waits for the sync.
      return (task as Notes).owed ? fields : { id: row.id };
    });
}

function fieldsOf({ id, title, date, note, done, doneAt, evidence, createdAt }: UserTask) {
  return {
    id,
    title,
    date,
    note,
    done,
    doneAt,
    evidence,
    createdAt: displayDate(createdAt),
    syncState: 'clean' as const,
  };
}
