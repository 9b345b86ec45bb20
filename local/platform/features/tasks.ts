/*
 * Serves the account's tasks from the shared records of the kind `task`. Field readers turn a
 * request into data, `shared` stores it under the row's names, and `toClient` makes the reply from
 * the row. A change or removal arrives with the row's id, so it first looks up the names.
 * Achievements and the list of open tasks are counted from the rows at each call.
 */
import { randomUUID } from 'node:crypto';
import type { TaskAchievements, UserTask } from '../../../src/platform/endpoints/tasks';
import { cut, textOf } from '../../../src/util/text';
import { dayAfter } from '../days';
import { type Asked, type Feature, get, patch, post, remove } from '../feature';
import { day, flag, needed, readChanges, readFields, text, written } from '../fields';
import type { SharedRow } from '../sync/shared-records';

const path = '/api/vorla/user-tasks';
/** As much of a title as tells which task it is. */
const TITLE_CHARS = 100;

/**
 * A date that is missing or not real becomes empty text, which `openTasks` takes as no day.
 */
const fields = { title: needed(written), date: (value: unknown) => day(value, 'date') ?? '', note: written };

/** The tasks, which the account's devices share as well. */
export const taskFeatures: Feature[] = [
  get<{ tasks: UserTask[] }>(path, ({ shared }) => ({ tasks: shared.all('task').reverse().map(toClient) })),
  post<{ task: UserTask }>(path, ({ shared, body }) => {
    // The client's id becomes the name of the row instead of part of its data; without one, a
    // random name is made.
    const { clientId, ...task } = readFields(body, { ...fields, clientId: text(128) });
    return { task: toClient(shared.write('task', [clientId || randomUUID()], task)) };
  }),
  patch<{ task: UserTask }>(`${path}/:id`, ({ shared, param, body }) => {
    const { names } = shared.get('task', param('id'));
    // Reads only what the body brings. `readFields` would refuse `{ done: true }` for its missing
    // title.
    const changes = readChanges(body, { ...fields, done: flag, doneAt: day, evidence: written });
    return { task: toClient(shared.write('task', names, changes)) };
  }),
  remove(`${path}/:id`, ({ shared, param }) => shared.erase('task', shared.get('task', param('id')).names)),

  get<TaskAchievements>(`${path}/achievements`, ({ shared }) => {
    const tasks = shared.all('task').map(toClient);
    const done = tasks.filter((task) => task.done);
    const today = new Date().toISOString().slice(0, 10);
    const doneToday = done.filter(({ doneAt }) => doneAt === today).length;
    // Several tasks done on one day count as one day.
    const days = new Set(done.map(({ doneAt }) => doneAt));
    return { total: tasks.length, done: done.length, doneToday, streakDays: streakUpTo(today, days) };
  }),
];

/** The first of the open tasks, by the day on which they are due. */
export function openTasks({ shared }: Pick<Asked, 'shared'>, most: number): string[] {
  const open = shared.all('task').filter(({ data }) => !data.done);
  const due = open.map(({ data }) => ({ title: cut(textOf(data.title), TITLE_CHARS), day: textOf(data.date) }));
  // A task without a day sorts as `z`, behind the dates, because digits come before letters.
  return due
    .sort((one, other) => (one.day || 'z').localeCompare(other.day || 'z'))
    .slice(0, most)
    .map(({ title, day }) => `${title} ${day}`.trim());
}

/** The days in a row up to today; today itself may still come. */
function streakUpTo(today: string, days: Set<string | null>): number {
  // If today has nothing yet but the two days before it do, counting starts yesterday and gives 2.
  // If yesterday is empty too, it gives 0.
  let last = days.has(today) ? today : dayAfter(today, -1);
  let length = 0;
  while (days.has(last)) {
    length += 1;
    last = dayAfter(last, -1);
  }
  return length;
}

function toClient({ id, names: [clientId = ''], createdAt, data }: SharedRow): UserTask {
  // The defaults come first to fill what the data lacks; the row's own id, name and creation time
  // come last so that data can't replace them.
  return { title: '', date: '', note: '', done: false, doneAt: null, evidence: '', ...data, id, clientId, createdAt };
}
