/*
 * Runs `collection` against an account that lives in this module: `goals` wires its calls to
 * `request`, which queues them in `waiting` until a test answers, loses or refuses them. The work
 * changes `rows`, while each phone's own list lies in `state`, so a test can compare both sides
 * after an order of events that it picks. `settled` lets pending promises run between the steps,
 * and fake timers take over where waits matter. The last test draws random steps for two phones
 * over the same rows, then checks counts, sums and fields.
 */
import * as fc from 'fast-check';
import { beforeEach, expect, test, vi } from 'vitest';
import { noteAccountChange } from '../../../store/account';
import { KEY } from '../../../store/key-value-store';
import { replaceState, state } from '../../../store/live-state';
import { handRecordsOver } from '../../../store/owner';
import { save, stateWritten, writeDue } from '../../../store/persistence';
import { type Goal, goal } from '../../../store/records/goals';
import { blankState } from '../../../store/state-fields';
import { signInAs } from '../../../testing/account';
import { roundCents } from '../../../util/number';
import { t } from '../language';
import { policies, type Sum } from './account-rows';
import { collection } from './collection';

/** Goals for which people also put money aside. */
interface SavedGoal extends Goal {
  saved: number;
}

/** The same as the account of these tests keeps it. */
interface Row {
  id: number;
  title: string;
  desc: string;
  progress: number;
  saved: number;
}

/**
 * A request has two ends that tests can move apart: the work on `rows` and the answer to the
 * phone. Lost means done but rejected; a number rejects without doing the work, though an earlier
 * `carryOut` still stands.
 */
interface Request {
  does: string;
  phone: Phone;
  /** The account does it now, and the answer may come later. */
  carryOut: () => void;
  /** Without an answer, or too late, or with a status, and then it is not carried out any more. */
  answer: (how?: 'lost' | 'late' | number) => Promise<void>;
}

/** The account's rows. Each request waits until the test answers it. */
let rows: Row[];
/**
 * Starts above 1 to 3, the ids of rows that tests lay out beforehand, so that a created goal gets
 * none of them.
 */
let nextId: number;
let waiting: Request[];

/**
 * When each phone changed a goal last, read the account and wrote there. Nothing helps against another phone that writes
 * between a reading and the write that follows it.
 */
let moment = 0;
/**
 * The moments come from one counter, so they compare across phones. They need no reset between
 * random runs: each run starts with a reading by both phones, which is later than whatever the
 * last run left.
 */
const last = { changed: new Map<string, number>(), read: new Map<Phone, number>(), wrote: new Map<Phone, number>() };
let hasRaced = false;

/** Called as a whole record leaves; the result runs when the account takes it. */
function watchWrite(phone: Phone, title: string): () => void {
  // Taken as the request leaves, because a later reading can't change what it already carries.
  // Zero stands for never.
  const [changedAt = 0, readAt = 0] = [last.changed.get(`${phone} ${title}`), last.read.get(phone)];
  return () => {
    // A change at 5, a reading at 6 and the other phone's write at 7 make a race. With the reading
    // at 5 and the change at 6 it is none: the phone then wrote without reading first, and the
    // last test must not excuse that.
    const isOvertaken = [...last.wrote].some(([other, at]) => other !== phone && at > readAt);
    if (isOvertaken && readAt > changedAt) hasRaced = true;
    last.wrote.set(phone, ++moment);
  };
}

/** The amounts that the account has taken. */
const deposits = new Set<number>();

/** Where each of two phones keeps its list. */
type Phone = 'goals' | 'onOtherPhone';
/**
 * Looked up anew with each call, since `beforeEach` replaces the state and `restart` puts another
 * array in place.
 */
const lists = () => state as unknown as Record<Phone, SavedGoal[]>;

beforeEach(() => {
  document.body.innerHTML = '<div id="toast"></div>';
  replaceState(Object.assign(blankState(), { onOtherPhone: [] }));
  signInAs('a@example.com');
  noteAccountChange();
  rows = [];
  nextId = 7;
  waiting = [];
  deposits.clear();
});

/**
 * Gives a promise that stays open until a test calls `answer`, so a test that awaits it before
 * answering hangs.
 */
function request<Reply>(phone: Phone, does: string, work: () => Reply): Promise<Reply> {
  let done: { reply: Reply } | undefined;
  return new Promise((resolve, reject) => {
    waiting.push({
      does,
      phone,
      carryOut() {
        // Runs the work at most once, also where `answer` follows `carryOut`. The wrapper object
        // tells done from not done even for a reply of undefined, as `remove` gives. The clone
        // freezes the reply at this moment, whatever happens to `rows` before it arrives.
        done ??= { reply: structuredClone(work()) };
      },
      async answer(how) {
        // Makes a new array instead of cutting the old one, so a loop over `waiting` that answers
        // as it goes skips nothing.
        waiting = waiting.filter((other) => other !== this);
        if (typeof how !== 'number') this.carryOut();
        // Only a call without `how` resolves. The others reject with a plain object: status 0 for
        // no answer, with `timeout` set for one that came too late.
        if (how === undefined && done) resolve(done.reply);
        else reject(typeof how === 'number' ? { status: how } : { status: 0, timeout: how === 'late' });
        await settled();
      },
    });
  });
}

/** Lets everything go on that waits for no request. */
function settled(): Promise<unknown> {
  // Browsers let nested timers wait, and there are many here.
  const { port1, port2 } = new MessageChannel();
  // A message arrives in a task of its own, after the promise callbacks that are already due. It
  // does not hang on timers, so `answer` also works while a test has fake ones.
  return new Promise((resolve) => {
    port1.onmessage = resolve;
    port2.postMessage(undefined);
  });
}

async function answer(does: string, how?: 'lost' | 'late' | number): Promise<void> {
  await settled();
  // Takes the oldest of that kind, from whichever phone it came.
  const asked = waiting.find((request) => request.does === does);
  if (!asked) throw new Error(`Nobody asked to ${does}; asked was: ${waiting.map((request) => request.does)}`);
  await asked.answer(how);
}

function goals(policy = policies.complete, phone: Phone = 'goals') {
  // For a goal that is gone this is a loose row outside `rows`: a late update or deposit still
  // gets a reply but brings nothing back.
  const rowOf = (id: number) => rows.find((each) => each.id === id) ?? row(id, '');
  return collection({
    list: () => lists()[phone],
    normalize: savedGoal,
    redraw: () => {},
    policy,
    notes: { created: 'goalSavedLocalOnly', changed: 'goalSyncFailed' },
    madeOf: ['title', 'desc', 'progress'],
    sameBy: ['title'],
    create: ({ title, desc, progress }) =>
      request(phone, 'create', () => {
        // `saved` starts at 0 whatever the phone shows, so money reaches the account through
        // deposits alone.
        const made = { id: nextId++, title, desc, progress, saved: 0 };
        rows.push(made);
        return made;
      }),
    changes: {
      update: {
        whole: true,
        // Sends the three fields together. A phone that has not read the other's `desc` would
        // therefore overwrite it with its own old one, even if it changed just `progress`.
        send(id: number, { title, desc, progress }: SavedGoal) {
          const noteWrite = watchWrite(phone, title);
          return request(phone, 'update', () => {
            noteWrite();
            return Object.assign(rowOf(id), { title, desc, progress });
          });
        },
      },
      deposit: {
        send: (id: number, _: unknown, { amount }: Sum) =>
          request(phone, 'deposit', () => {
            // Noted even where the goal is gone, so that `answerQuestions` doesn't have the sum
            // sent again.
            deposits.add(amount);
            return Object.assign(rowOf(id), { saved: rowOf(id).saved + amount });
          }),
        adds: { to: 'saved', total: (answer?: { saved: number }) => answer?.saved },
      },
    },
    remove: (id) =>
      request(phone, 'remove', () => {
        rows = rows.filter((each) => each.id !== id);
      }),
    pull: () =>
      request(phone, 'pull', () => {
        // Counts from when the account does the reading, not from when it was asked for, because
        // the reply shows the rows of this moment.
        last.read.set(phone, ++moment);
        return rows;
      }),
    fieldsOf: ({ title, desc, progress, saved }: Row) => ({ title, desc, progress, saved }),
  });
}

function savedGoal(fields: unknown): SavedGoal {
  // Fields without `saved`, such as a new goal's bare title, get 0.
  const { saved = 0 } = fields as Partial<SavedGoal>;
  return Object.assign(goal(fields), { saved });
}

const shown = (list: ReturnType<typeof goals>) => list.records().map(({ title, progress }) => `${title} ${progress}`);
const row = (id: number, title: string, progress = 0, saved = 0): Row => ({ id, title, desc: '', progress, saved });
/** What the platform says in the background, while another toast shows. */
const toasted = () => document.getElementById('toast')?.textContent;

async function pullInto(list: ReturnType<typeof goals>): Promise<SavedGoal[]> {
  // Not awaited, because it can't end before the next line answers the request.
  void list.pull();
  await answer('pull');
  return list.records();
}

test('what happens before the account has the record is sent when it does, once', async () => {
  const list = goals();
  const read = list.add({ title: 'قراءة' });
  list.change(read, { progress: 10 }, 'update');
  list.change(read, { progress: 20 }, 'update');
  expect(waiting.map(({ does }) => does)).toEqual(['create']);
  // The two changes made during the creation leave as one update with the last value, 20, and a
  // reading goes before it.
  for (const does of ['create', 'pull', 'update']) await answer(does);
  expect([rows, waiting]).toEqual([[row(7, 'قراءة', 20)], []]);
  const walk = list.add({ title: 'مشي' });
  // Deleted while its creation is still under way: it leaves the view at once, but its removal can
  // go out only when the answer has brought an id.
  list.remove(walk);
  expect(shown(list)).toEqual(['قراءة 20']);
  await answer('create');
  await answer('remove');
  expect([rows.length, state.goals.length]).toEqual([1, 1]);
});

test('an answer that was lost is looked up before anything is said, and only what is missing is sent again', async () => {
  const list = goals();
  // In the first round the row exists, and the pull gives its id to the record. In the second it
  // was never made; row 7 already belongs to the first goal, so `settleCreations` doesn't match it
  // and the creation is due again.
  for (const how of ['lost', 0] as const) {
    list.add({ title: 'قراءة' });
    await answer('create', how);
    await answer('pull');
  }
  expect([rows.length, toasted()]).toEqual([1, '']);
  await answer('create', 500);
  expect(toasted()).toContain(t('goalSavedLocalOnly'));
  await pullInto(list);
  await answer('create');
  // Two goals of one title are two rows, 7 and 8, since a known id is no candidate for the second.
  expect([rows, waiting, shown(list)]).toEqual([[row(7, 'قراءة'), row(8, 'قراءة')], [], ['قراءة 0', 'قراءة 0']]);
});

test('a row that a pull found before the answer of its creation was lost is not made again', async () => {
  const list = goals();
  void list.pull();
  await settled();
  list.add({ title: 'قراءة' });
  rows = [row(7, 'قراءة')];
  // The row has the title of a goal whose creation is still being sent, so `settleCreations` holds
  // it back. Without that the list would show the goal twice.
  await answer('pull');
  await answer('create', 0);
  await answer('pull');
  expect([rows.length, shown(list), waiting]).toEqual([1, ['قراءة 0'], []]);
});

test('what is added, changed or deleted during a pull is not undone by it', async () => {
  rows = [row(1, 'قراءة'), row(2, 'مشي'), row(3, 'سباحة')];
  const list = goals();
  const [read, walk, swim] = (await pullInto(list)) as [SavedGoal, SavedGoal, SavedGoal];
  rows[2] = row(3, 'سباحة', 50);
  void list.pull();
  // Freezes the reply before the deletion and the creation. It arrives last, still with the
  // deleted row and without the new one.
  waiting[0]?.carryOut();
  list.change(read, { progress: 30 }, 'update');
  list.remove(walk);
  list.add({ title: 'نوم' });
  for (const does of ['remove', 'create', 'pull']) await answer(does);
  expect(shown(list)).toEqual(['نوم 0', 'قراءة 30', 'سباحة 50']);
  // The new value goes into the same object, so whoever holds the record sees it.
  expect(list.records()[2]).toBe(swim);
});

test('a change and a deletion that got no answer go out again when the platform is back, also after a restart', async () => {
  rows = [row(1, 'قراءة'), row(2, 'مشي')];
  const list = goals();
  const [read, walk] = (await pullInto(list)) as [SavedGoal, SavedGoal];
  list.change(read, { progress: 40 }, 'update');
  list.remove(walk);
  await answer('pull');
  for (const does of ['update', 'remove', 'pull']) await answer(does, 0);
  // What is still owed has to come out of the stored list, as the new collection knows nothing of
  // the old one's requests.
  const next = restart('goals');
  await pullInto(next);
  for (const does of ['update', 'remove']) await answer(does);
  expect([shown(next), rows]).toEqual([['قراءة 40'], [row(1, 'قراءة', 40)]]);
});

test.each([
  { what: 'the reading before it', lost: 'pull', how: 503, asked: ['pull', 'update'] },
  { what: 'the change itself and what looks after it', lost: 'update', how: 0, asked: ['pull', 'update'] },
  { what: 'a reading that the account refused', lost: 'pull', how: 403, asked: [] },
] as const)(
  'after $what, a change goes out again by itself, and no failure is told of any more: $asked',
  async ({ lost, how, asked }) => {
    // What is told stays until it is taken back.
    state.settings.accessMode = true;
    rows = [row(1, 'قراءة')];
    const list = goals();
    const [read] = (await pullInto(list)) as [SavedGoal];
    vi.useFakeTimers();
    list.change(read, { progress: 10 }, 'update');
    if (lost === 'update') {
      await answer('pull');
      await answer('update', how);
    }
    await answer('pull', lost === 'pull' ? how : 0);
    expect([toasted(), waiting]).toEqual([expect.stringContaining(t('goalSyncFailed')), []]);
    const told = toasted();
    // Twice without an answer, and then with one.
    for (const how of asked.length ? [0, undefined] : []) {
      // Each new attempt begins with the reading; the update follows only when that has been
      // answered.
      await vi.advanceTimersByTimeAsync(15_000);
      await answer('pull', how);
    }
    expect(toasted()).toBe(told);
    if (asked.length) await answer('update');
    await vi.advanceTimersByTimeAsync(3_600_000);
    vi.useRealTimers();
    // After the late success the message is taken back. After the 403 it stays and the account
    // keeps 0, with nothing asked for a whole hour.
    expect([toasted(), waiting, rows[0]?.progress]).toEqual(asked.length ? ['', [], 10] : [told, [], 0]);
  },
);

test.each([
  ['is brought to an end after a minute', false],
  ['is left alone while a slow platform may be adding a sum', true],
])('a list in which a new and a deleted record got no answer in time %s', async (_, hasSum) => {
  rows = [row(1, 'عمرة'), row(2, 'مشي')];
  const list = goals();
  const [journey, walk] = (await pullInto(list)) as [SavedGoal, SavedGoal];
  vi.useFakeTimers();
  if (hasSum) void list.increase(journey, 'deposit', 10);
  list.add({ title: 'قراءة' });
  list.remove(walk);
  for (const does of ['create', 'remove', ...(hasSum ? ['deposit'] : [])]) await answer(does, 'late');
  await vi.advanceTimersByTimeAsync(59_000);
  expect(waiting).toEqual([]);
  await vi.advanceTimersByTimeAsync(6_000);
  // Nothing goes out after 59 seconds, and the reading is there by 65. An open sum holds back the
  // whole list.
  expect(waiting.map(({ does }) => does)).toEqual(hasSum ? [] : ['pull']);
  if (!hasSum) for (const does of ['pull', 'remove']) await answer(does);
  await vi.advanceTimersByTimeAsync(3_600_000);
  vi.useRealTimers();
  // Late requests were carried out: of two rows one was removed and one added, which leaves two.
  // The second `remove` finds nothing to delete.
  expect([waiting, rows.length, shown(list).length]).toEqual([[], 2, 2]);
});

test('the answer to a sum brings what another phone has added meanwhile', async () => {
  rows = [row(1, 'عمرة')];
  const list = goals(policies.mirror);
  const [journey] = (await pullInto(list)) as [SavedGoal];
  for (const account of rows) account.saved += 40;
  void list.increase(journey, 'deposit', 10);
  void list.increase(journey, 'deposit', 5);
  await answer('deposit');
  await settled();
  // The account answers 40 + 10 = 50, and the 5 that is still owed goes on top.
  expect(journey.saved).toBe(55);
  await answer('deposit');
});

test('an amount is not looked up while a slow platform may still be at work on it', async () => {
  rows = [row(1, 'عمرة')];
  const list = goals(policies.mirror);
  const [journey] = (await pullInto(list)) as [SavedGoal];
  vi.useFakeTimers();
  void list.increase(journey, 'deposit', 10);
  await answer('deposit', 'late');
  await vi.advanceTimersByTimeAsync(3_600_000);
  vi.useRealTimers();
  expect([waiting, journey.saved]).toEqual([[], 10]);
});

test.each([
  { what: 'never left the phone', isOnline: false, how: 0, other: 40, asked: 0, sum: 50 },
  { what: 'is missing on the account', isOnline: true, how: 0, other: 5, asked: 0, sum: 15 },
  { what: 'may be missing on the account', isOnline: true, how: 0, other: 10, asked: 1, sum: 20 },
  { what: 'may be on the account', isOnline: true, how: 'lost', other: 5, asked: 1, sum: 15 },
] as const)('an amount without an answer that $what is neither lost nor added twice', async (given) => {
  // Stays in place until the sum has failed, as that is when being offline must tell that it never
  // left.
  const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(given.isOnline);
  rows = [row(1, 'عمرة')];
  const [journey] = (await pullInto(goals(policies.mirror))) as [SavedGoal];
  void goals(policies.mirror).increase(journey, 'deposit', 10);
  await answer('deposit', given.how);
  await answer('pull', 0);
  online.mockRestore();
  // Another phone adds to the same goal.
  for (const account of rows) account.saved += given.other;
  const list = restart('goals', policies.mirror);
  await pullInto(list);
  // `addUp` compares the account with what the phone had before the sum plus the sum, here 0 + 10.
  // With 5 it is missing and goes again; 10, or 5 and the lost 10, could mean either, so the user
  // is asked. The sum that never left is not in doubt and simply goes on top of the 40.
  expect(list.records().flatMap((record) => list.unsure(record)).length).toBe(given.asked);
  answerQuestions(list);
  await settled();
  await waiting[0]?.answer();
  expect([rows[0]?.saved, list.records()[0]?.saved, waiting]).toEqual([given.sum, given.sum, []]);
});

test('a refused record is created again only where the account must have the list whole', async () => {
  for (const [policy, created] of [
    [policies.complete, 1],
    [policies.mirror, 0],
  ] as const) {
    // `beforeEach` runs once for the whole loop, so the second policy needs its own empty start.
    rows = [];
    state.goals = [];
    const list = goals(policy);
    list.add({ title: 'قراءة' });
    await answer('create', 400);
    await pullInto(list);
    if (created) await answer('create');
    expect([rows.length, waiting.length, shown(list)]).toEqual([created, 0, ['قراءة 0']]);
  }
});

test('notes of the device take from the account only what is new', async () => {
  rows = [row(1, 'قراءة')];
  const list = goals(policies.device);
  await pullInto(list);
  rows = [row(1, 'قراءة', 90), row(2, 'مشي')];
  await pullInto(list);
  rows = [];
  await pullInto(list);
  // The 90 is not taken over, the new row goes in front, and the empty account removes nothing.
  expect(shown(list)).toEqual(['مشي 0', 'قراءة 0']);
});

test.each([
  { what: 'deleted on another device leaves', policy: policies.complete, has: [], left: [], said: 'goneBefore' },
  { what: 'that is still listed stays', policy: policies.mirror, has: [1], left: ['قراءة 10'], said: 'goalSyncFailed' },
  { what: 'among the notes of the device stays', policy: policies.device, has: [], left: ['قراءة 10'], said: null },
] as const)('after a change that the account can’t place, a record $what', async ({ policy, has, left, said }) => {
  rows = [row(1, 'قراءة')];
  const list = goals(policy);
  const [read] = (await pullInto(list)) as [SavedGoal];
  // `includes` would not compile here, because the constant lists accept no plain number.
  rows = rows.filter(({ id }) => has.some((known) => known === id));
  list.change(read, { progress: 10 }, 'update');
  // This reading already lacks the deleted row, but a record with an owed change stays in the
  // list. The 404 to that change decides.
  await answer('pull');
  await answer('update', 404);
  if (said) await answer('pull');
  expect([shown(list), waiting]).toEqual([left, []]);
  expect(toasted()).toContain(said ? t(said, { name: 'قراءة' }) : '');
});

test('an account without rows empties only the list that mirrors it', async () => {
  for (const [policy, left] of [
    [policies.complete, 1],
    [policies.mirror, 0],
    [policies.device, 1],
  ] as const) {
    // The id makes it a record that the account once had; without one it would count as made here
    // and stay under each policy.
    state.goals = [Object.assign(goal({ title: 'قراءة' }), { serverId: 1 })];
    expect(await pullInto(goals(policy))).toHaveLength(left);
  }
});

test('a reply of one account reaches neither the next one’s list nor its screen', async () => {
  const list = goals();
  list.add({ title: 'لليان' });
  void list.pull();
  signInAs('b@example.com');
  handRecordsOver('a@example.com');
  noteAccountChange();
  await answer('create', 'lost');
  // The old pull is carried out only now, so it brings a row that would fit the new account. It
  // must still be dropped, because it was asked for by the one before.
  rows = [row(1, 'لسامر', 5)];
  await answer('pull');
  expect(shown(list)).toEqual([]);
  const own = list.pull();
  await answer('pull');
  // The first account's goal is still in `state`, hence 2, but the list shows just the one of the
  // account that is signed in.
  expect([await own, shown(list), state.goals.length, toasted()]).toEqual([true, ['لسامر 5'], 2, '']);
});

test('a guest’s records stay on the device and go along at the sign-in', async () => {
  signInAs('');
  const list = goals();
  list.change(list.add({ title: 'قراءة' }), { progress: 10 }, 'update');
  expect([await list.pull(), waiting]).toEqual([undefined, []]);
  signInAs('a@example.com');
  handRecordsOver('');
  noteAccountChange();
  list.pullOnce();
  list.pullOnce();
  await answer('pull');
  // The creation already carries the progress of 10, so no update follows.
  await answer('create');
  expect([rows, waiting]).toEqual([[row(7, 'قراءة', 10)], []]);
});

test('what a guest made stays below the account’s rows, also where it is changed during a pull', async () => {
  signInAs('');
  const list = goals(policies.mirror);
  const made = list.add({ title: 'مشي' });
  signInAs('a@example.com');
  handRecordsOver('');
  rows = [row(1, 'قراءة')];
  await pullInto(list);
  void list.pull();
  list.change(made, { progress: 10 }, 'update');
  await answer('pull');
  // The record has no id and owes no creation, so `follow` puts it below the rows even though it
  // was touched during the pull.
  expect(shown(list)).toEqual(['قراءة 0', 'مشي 10']);
});

test('a guest’s many records go out a few at a time, with one write for what came together', async () => {
  signInAs('');
  const list = goals();
  for (let number = 0; number < 50; number++) list.add({ title: `${number}` });
  signInAs('a@example.com');
  handRecordsOver('');
  void list.pull();
  await answer('pull');
  // Watches from here on, so that the writes for adding the 50 goals are not counted.
  const write = vi.spyOn(Storage.prototype, 'setItem');
  let most = 0;
  for (; waiting.length; await settled()) {
    most = Math.max(most, waiting.length);
    // Requests leave after the write that tells of them.
    await stateWritten();
    // Answers one batch. Requests that its answers set off land in a new array and wait for the
    // next round.
    for (const request of waiting) await request.answer();
  }
  const writes = write.mock.calls.filter(([key]) => key === KEY).length;
  write.mockRestore();
  expect([rows.map(({ title }) => title), most]).toEqual([Array.from({ length: 50 }, (_, number) => `${number}`), 4]);
  // With 4 at a time, 50 goals need 13 batches, and so at most 13 writes.
  expect(writes).toBeLessThanOrEqual(Math.ceil(50 / most));
});

/** The next start of a phone's app, with what the last one had saved. Nobody waits for the old answers any more. */
function restart(phone: Phone, policy = policies.complete): ReturnType<typeof goals> {
  writeDue();
  // Goes through JSON as a real start does, so records come back as new objects and tests must
  // fetch them again.
  lists()[phone] = JSON.parse(localStorage.getItem(KEY) ?? '{}')[phone].map(savedGoal);
  // Requests of this phone that were not carried out never will be; the other phone's stay open.
  waiting = waiting.filter((request) => request.phone !== phone);
  return goals(policy, phone);
}

test('whatever happens on two phones, in any order, nothing is lost or doubled and every amount adds up', async () => {
  const phone = fc.constantFrom<Phone>('goals', 'onOtherPhone');
  const place = fc.nat(3);
  const step = fc.oneof(
    fc.record({ does: fc.constant('add' as const), phone, title: fc.constantFrom('سفر', 'زواج', 'بيت') }),
    fc.record({ does: fc.constantFrom('change' as const, 'describe' as const), phone, place }),
    fc.record({ does: fc.constantFrom('deposit' as const, 'remove' as const), phone, place }),
    fc.record({ does: fc.constantFrom('pull' as const, 'restart' as const), phone }),
    fc.record({ does: fc.constant('carryOut' as const), place }),
    fc.record({ does: fc.constant('answer' as const), place, how: fc.constantFrom(undefined, 'lost' as const, 0) }),
  );
  const sequence = fc.asyncProperty(fc.array(step, { maxLength: 25 }), async (steps) => {
    // The runs share one test, so `beforeEach` doesn't clear up between them.
    Object.assign(state, { goals: [], onOtherPhone: [] });
    [rows, waiting] = [[], []];
    deposits.clear();
    noteAccountChange();
    // A restart reads from storage, which must not still hold the last run's lists.
    save();
    const phones = { goals: goals(), onOtherPhone: goals(policies.complete, 'onOtherPhone') };
    hasRaced = false;
    // Both begin with the same goal.
    rows = [row(1, 'عمرة')];
    for (const list of Object.values(phones)) await pullInto(list);
    const added = new Map([['عمرة', 1]]);
    const saved = new Map<string, number>();
    /** Titles of which something was deleted, and perhaps money with it. */
    const deleted = new Set<string>();
    /** Where one phone alone changed that field of the only goal of that title. */
    const changed = new Map<string, { by: Set<Phone>; latest: string | number }>();
    for (const [number, step] of steps.entries()) {
      const list = 'phone' in step ? phones[step.phone] : undefined;
      // A place beyond the end gives undefined, and the step does nothing. For `carryOut` and
      // `answer` there is no list here; their place points into `waiting`.
      const record = 'place' in step ? list?.records()[step.place] : undefined;
      const title = record?.title ?? '';
      if (step.does === 'add') {
        list?.add({ title: step.title });
        added.set(step.title, (added.get(step.title) ?? 0) + 1);
      }
      if ((step.does === 'change' || step.does === 'describe') && record) {
        const fields = step.does === 'change' ? { progress: number } : { desc: `${number}` };
        last.changed.set(`${step.phone} ${title}`, ++moment);
        void list?.change(record, fields, 'update');
        for (const [field, latest] of Object.entries(fields)) {
          // Collects the phones that changed this field. With two of them nobody can say whose
          // value should win, and the check at the end leaves it out.
          const by = new Set(changed.get(`${title} ${field}`)?.by).add(step.phone);
          changed.set(`${title} ${field}`, { by, latest });
        }
      }
      if (step.does === 'deposit' && record) {
        // No two are equal, so that the user's answer can be told.
        const amount = 5 + number / 100;
        void list?.increase(record, 'deposit', amount);
        saved.set(title, (saved.get(title) ?? 0) + amount);
      }
      if (step.does === 'remove' && record) {
        list?.remove(record);
        deleted.add(title);
      }
      if (step.does === 'pull') void list?.pull();
      if (step.does === 'restart') phones[step.phone] = restart(step.phone);
      if (step.does === 'carryOut') waiting[step.place]?.carryOut();
      if (step.does === 'answer') await waiting[step.place]?.answer(step.how);
      answerQuestions(...Object.values(phones));
      await settled();
    }
    // Several rounds, because what the second phone sends in one round reaches the first only with
    // its next reading.
    for (let pulls = 0; pulls < 4; pulls++) {
      for (const list of Object.values(phones)) {
        void list.pull();
        // Answers may set off further requests, from either phone, so this goes on until none is
        // left.
        for (await settled(); waiting.length; await settled()) await waiting[0]?.answer();
        answerQuestions(list);
      }
    }
    // Sorted on both sides, as a phone puts new goals in front while the account appends them.
    const kept = rows.map(({ title, progress, saved }) => `${title} ${progress} ${roundCents(saved)}`).sort();
    // An account without rows empties no list.
    for (const list of rows.length ? Object.values(phones) : []) {
      const onPhone = list.records().map(({ title, progress, saved }) => `${title} ${progress} ${roundCents(saved)}`);
      expect(onPhone.sort()).toEqual(kept);
    }
    for (const [title, times] of added) {
      const left = rows.filter((row) => row.title === title);
      // More rows than were added would mean that a creation was doubled. Fewer are allowed.
      expect(left.length).toBeLessThanOrEqual(times);
      if (deleted.has(title)) continue;
      expect(left.length).toBeGreaterThan(0);
      // Added up over the goals of one title, since deposits are counted by title and not by goal.
      expect(roundCents(left.reduce((sum, row) => sum + row.saved, 0))).toBe(roundCents(saved.get(title) ?? 0));
      for (const field of ['progress', 'desc'] as const) {
        const { by, latest } = changed.get(`${title} ${field}`) ?? {};
        if (times === 1 && by?.size === 1 && !hasRaced) expect(left[0]?.[field]).toBe(latest);
      }
    }
  });
  // Different fields of one goal, on one phone after the other.
  const inTurn = [
    { does: 'describe' as const, phone: 'onOtherPhone' as const, place: 0 },
    ...Array.from({ length: 2 }, () => ({ does: 'answer' as const, place: 0, how: undefined })),
    { does: 'change' as const, phone: 'goals' as const, place: 0 },
  ];
  // Mixes two open sums, 5 and 5.03, with whole updates from both phones. Nothing is answered
  // before the closing rounds.
  const besideSums = [
    { does: 'deposit' as const, phone: 'goals' as const, place: 0 },
    { does: 'describe' as const, phone: 'onOtherPhone' as const, place: 0 },
    { does: 'change' as const, phone: 'goals' as const, place: 0 },
    { does: 'deposit' as const, phone: 'goals' as const, place: 0 },
  ];
  // Each run tries the same, so that none fails by chance; another seed searches elsewhere.
  await fc.assert(sequence, { numRuns: 300, seed: 7, examples: [[inTurn], [besideSums]] });
}, 120_000);

/** The user adds again what they miss. */
function answerQuestions(...phones: ReturnType<typeof goals>[]): void {
  const questions = phones.flatMap((list) => list.records().flatMap(list.unsure));
  // True has a sum sent again that the account never took; false drops one that it has.
  for (const { amount, settle } of questions) settle(!deposits.has(amount));
}
