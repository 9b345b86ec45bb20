/*
 * Checks that a task stays one and the same while it travels both by direct requests and by the
 * sync, and that neither undoes what the other brought. The fake platform holds the account's
 * tasks in `rows` and logs writes in `sent`; the sync is played by collecting and applying changes
 * by hand. `meanwhile` runs once a reply has been copied but before the caller has it, which opens
 * the gap where the two can collide. Further tests cover the screen and the count of achievements.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { UserTask } from '../platform/endpoints/tasks';
import { byId } from '../shell/kit/page';
import { showScreen } from '../shell/screens';
import { noteAccountChange } from '../store/account';
import type { Task } from '../store/app-state';
import { replaceState, state } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { collectSyncChanges } from '../store/sync/local-changes';
import { applySyncChanges } from '../store/sync/merge';
import { signInAs } from '../testing/account';
import { showPage } from '../testing/page';
import { waitingTask } from '../testing/waiting-records';
import { localAchievements } from './achievements';
import { addTask, changeTask, removeTask, tasks } from './tasks';
import './tasks-screen';

let rows: UserTask[];
/** What happens while the rows are on their way. */
let meanwhile: () => void;
const sent: string[] = [];

beforeEach(() => {
  replaceState(blankState());
  signInAs('a@example.com');
  noteAccountChange();
  rows = [];
  meanwhile = () => {};
  sent.length = 0;
  window.BexaroPlatform = {
    async fetchUserTasks() {
      // Copied before `meanwhile` runs, so the reply shows the account as it was when asked.
      const listed = structuredClone(rows);
      meanwhile();
      return { tasks: listed };
    },
    async saveUserTask({ title, clientId }: UserTask) {
      sent.push(`create ${title}`);
      // The `clientId` decides whether a create is new, so a repeated one adds no second row.
      const task = rows.find((row) => row.clientId === clientId) ?? row(title, { clientId: clientId ?? '' });
      if (!rows.includes(task)) rows.push(task);
      return { task };
    },
    async updateUserTask(id: number, changes: Partial<UserTask>) {
      sent.push(`update ${changes.title}`);
      return { task: Object.assign(rows.find((task) => task.id === id) ?? {}, changes) };
    },
    deleteUserTask: async (id: number) => sent.push(`delete ${id}`),
    fetchTaskAchievements: async () => null,
  } as unknown as NonNullable<Window['BexaroPlatform']>;
});

function row(title: string, fields: Partial<UserTask> = {}): UserTask {
  // The id follows from the rows already there: 7 for the first, 8 for the next. Within one array
  // literal `rows` is still the old list, so a second row must name its own id.
  const id = 7 + rows.length;
  const blank = { date: '', note: '', done: false, doneAt: null, evidence: '', createdAt: '2027-01-01T10:00:00.000Z' };
  return { ...blank, id, clientId: `c${id}`, title, ...fields };
}

const titles = () => tasks.records().map(({ title }) => title);
const settled = () => new Promise((resolve) => setTimeout(resolve));

test('a task that another device has deleted leaves with the next change of it', async () => {
  rows = [row('خبز'), row('حليب', { id: 8, clientId: 'c8' })];
  await tasks.pull();
  const platform = window.BexaroPlatform as NonNullable<Window['BexaroPlatform']>;
  platform.updateUserTask = () => Promise.reject({ status: 404 });
  // The account loses the bread row while the device still lists it, so the update meets a 404 and
  // the local task has to go.
  rows.shift();
  changeTask(state.tasks[0] as Task, { done: true });
  await vi.waitFor(() => expect(titles()).toEqual(['حليب']));
});

test('what was done before there was an account keeps its day', async () => {
  // A create sends title, date, note and `clientId`, not that the task is done. That follows as an
  // update, to which `sendChange` adds the day because it lies before today.
  waitingTask({ title: 'خبز', done: true, doneAt: '2024-12-30' });
  await tasks.pull();
  await vi.waitFor(() => expect(rows).toMatchObject([{ done: true, doneAt: '2024-12-30' }]));
  expect(state.tasks).toMatchObject([{ doneAt: '2024-12-30' }]);
});

test('a list that was read a moment ago is read again with the account’s count above it', async () => {
  showPage();
  rows = [row('خبز')];
  showScreen('tasks');
  await vi.waitFor(() => expect(byId('screen-tasks').textContent).toContain('خبز'));
  showScreen('home');
  // Changed in the account while another screen is shown; the receipt can appear just if the
  // second opening reads the rows again.
  Object.assign(rows[0] as UserTask, { done: true, evidence: 'وصل 77' });
  showScreen('tasks');
  await vi.waitFor(() => expect(byId('screen-tasks').textContent).toContain('وصل 77'));
});

test('a task is one on both of its roads', async () => {
  waitingTask({ title: 'من الأخبار' });
  const { clientId } = state.tasks[0] as Task;
  // The first row carries the waiting task's own `clientId`, so the pull joins the two instead of
  // adding a task. The sync then names the second row by `other`, which must not add one either.
  rows = [row('من الأخبار', { clientId }), row('من جهاز آخر', { id: 8, clientId: 'other' })];
  await tasks.pull();
  applySyncChanges([
    { kind: 'task', op: 'upsert', clientId: 'other', serverId: 8, version: 3, data: { title: 'من جهاز آخر' } },
  ]);
  expect(titles()).toEqual(['من الأخبار', 'من جهاز آخر']);
  addTask({ title: 'خبز', date: '', note: '' });
  await settled();
  // Two rows were given and one was created. No create went out for the waiting task, since the
  // pull had found it in the account.
  expect([rows.length, sent]).toEqual([3, ['create خبز']]);
});

test('what the account has taken at once does not go with the next sync, where it could undo another phone’s change', async () => {
  addTask({ title: 'خبز', date: '', note: '' });
  const [task] = tasks.records() as [Task];
  // Until the account answers, the next sync would still carry the task; `noteTaken` clears the
  // mark.
  expect(task.syncState).toBe('dirty');
  await vi.waitFor(() => expect(task.syncState).toBe('clean'));
  // Two changes in a row: an answer to the first must not clear the mark of the second.
  // `noteTaken` therefore compares `updatedAt` with the value that was sent.
  changeTask(task, { done: true });
  changeTask(task, { title: 'خبز وحليب' });
  await vi.waitFor(() => expect([task.syncState, rows[0]?.title]).toEqual(['clean', 'خبز وحليب']));
});

test('what the rows bring during a sync round is no change of this phone, which would undo the next one elsewhere', async () => {
  rows = [row('خبز')];
  await tasks.pull();
  collectSyncChanges();
  Object.assign(rows[0] as UserTask, { done: true });
  // This pull falls between collecting and applying. It must leave the task clean, or the
  // account's own `done` would pass for a change made on this phone.
  await tasks.pull();
  const change = { kind: 'task', op: 'upsert', clientId: 'c7', serverId: 7, version: 5 };
  applySyncChanges([{ ...change, updatedAt: '2099-01-02T10:00:00.000Z', data: { title: 'خبز', done: true } }]);
  expect(state.tasks).toMatchObject([{ done: true, syncState: 'clean' }]);
});

test('a change that waits for the task’s own road goes out there alone, and the sync brings what others changed', async () => {
  rows = [row('خبز')];
  await tasks.pull();
  const platform = window.BexaroPlatform as NonNullable<Window['BexaroPlatform']>;
  // With the reading failing, the change is expected to stay owed to the direct road, and the sync
  // must not collect it as well.
  platform.fetchUserTasks = () => Promise.reject(new Error('offline'));
  changeTask(state.tasks[0] as Task, { done: true, evidence: 'وصل 77' });
  await settled();
  expect(collectSyncChanges().changes.map(({ kind }) => kind)).not.toContain('task');
  const change = { kind: 'task', op: 'upsert', clientId: 'c7', serverId: 7, version: 5 };
  const data = { title: 'خبز وحليب', done: false, evidence: '' };
  // The sync brings a new title but also an old `done` and empty evidence. The title is taken
  // over, while the two fields still owed keep their local values.
  applySyncChanges([{ ...change, updatedAt: '2099-01-02T10:00:00.000Z', data }]);
  expect(state.tasks).toMatchObject([{ title: 'خبز وحليب', done: true, evidence: 'وصل 77' }]);
});

test('a pull gives way to what the sync still has to send or has just brought', async () => {
  // Place, id and `clientId` agree: c0 changes in the account, c1 here, c2 through the sync, c3 is
  // deleted here and c4 through the sync.
  rows = ['قديمة', 'تغيّرت هنا', 'تغيّرت هناك', 'حُذفت هنا', 'حُذفت هناك'].map((title, place) =>
    row(title, { id: place, clientId: `c${place}` }),
  );
  await tasks.pull();
  const [, here, , deleted] = tasks.records() as [Task, Task, Task, Task];
  const change = { kind: 'task', serverId: 0, version: 9, updatedAt: '2027-01-02T10:00:00.000Z' };
  // All this happens after the rows were copied, so the reply still shows c1 to c4 as they were.
  // The pull must neither restore the old titles nor bring back the deleted tasks.
  meanwhile = () => {
    waitingTask({ title: 'جديدة' });
    changeTask(here, { title: 'جديد هنا' });
    removeTask(deleted);
    applySyncChanges([
      { ...change, op: 'upsert', clientId: 'c2', serverId: 2, data: { title: 'جديد هناك' } },
      { ...change, op: 'delete', clientId: 'c4', serverId: 4 },
    ]);
  };
  (rows[0] as UserTask).title = 'أحدث';
  await tasks.pull();
  // Both sides are sorted, as the order is not what is tested.
  expect(titles().sort()).toEqual(['أحدث', 'جديد هنا', 'جديد هناك', 'جديدة'].sort());
  meanwhile = () => {};
  // The deletion itself may still wait for the sync.
  rows = rows.filter(({ id }) => id !== 4);
  // The account still lists c3, since the fake delete just logs. It was gone before this pull
  // began, so comparing the lists before and after cannot show its deletion; `ownDeletions` has
  // to.
  await tasks.pull();
  expect(titles()).not.toContain('حُذفت هنا');
});

// Counts are the streak, then today's tasks, by UTC day. December 31 is missing, so the streak is
// January 1 to 3. Late on the 3rd that gives 3 and 1; on the 4th the streak holds though nothing
// is done yet; on the 5th a whole day was missed and it is 0.
test.each([
  ['2027-01-03T23:30:00.000Z', [3, 1]],
  ['2027-01-04T00:30:00.000Z', [3, 0]],
  ['2027-01-05T00:30:00.000Z', [0, 0]],
])('at %s the streak and the day’s count are %o', (now, counts) => {
  vi.useFakeTimers({ now: new Date(now) });
  for (const doneAt of ['2026-12-30', '2027-01-01', '2027-01-02', '2027-01-03'])
    waitingTask({ title: doneAt, done: true, doneAt });
  const { streakDays, doneToday } = localAchievements();
  // Real time returns before the check, so a failing one does not leave the fake clock to the next
  // test.
  vi.useRealTimers();
  expect([streakDays, doneToday]).toEqual(counts);
});
