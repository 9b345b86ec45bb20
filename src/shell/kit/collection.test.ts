import * as fc from 'fast-check';
import { beforeEach, expect, test } from 'vitest';
import { noteAccountChange } from '../../store/account';
import { KEY } from '../../store/key-value-store';
import { replaceState, state } from '../../store/live-state';
import { handRecordsOver } from '../../store/owner';
import { save, writeDue } from '../../store/persistence';
import { type Goal, goal } from '../../store/records/goals';
import { blankState } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { collection, policies } from './collection';
import { notePlatformBack } from './platform-back';

/** A goal as the account of these tests keeps it. */
interface Row {
  id: number;
  title: string;
  progress: number;
}

/** The account's rows. Each request waits until the test answers it, and is carried out then, or not. */
let rows: Row[];
let nextId: number;
let waiting: { does: string; answer: (how?: 'lost' | number) => Promise<void> }[];

beforeEach(() => {
  replaceState(blankState());
  signInAs('a@example.com');
  noteAccountChange();
  rows = [];
  nextId = 7;
  waiting = [];
});

function request<Reply>(does: string, work: () => Reply): Promise<Reply> {
  return new Promise((resolve, reject) => {
    waiting.push({
      does,
      async answer(how) {
        waiting = waiting.filter((other) => other !== this);
        if (typeof how === 'number') reject({ status: how });
        else {
          const reply = work();
          if (how === 'lost') reject({ status: 0, timeout: true });
          else resolve(reply);
        }
        await settled();
      },
    });
  });
}

/** Lets everything go on that waits for no request. */
function settled(): Promise<unknown> {
  // Browsers let nested timers wait, and there are many here.
  const { port1, port2 } = new MessageChannel();
  return new Promise((resolve) => {
    port1.onmessage = resolve;
    port2.postMessage(undefined);
  });
}

async function answer(does: string, how?: 'lost' | number): Promise<void> {
  await settled();
  const asked = waiting.find((request) => request.does === does);
  if (!asked) throw new Error(`Nobody asked to ${does}; asked was: ${waiting.map((request) => request.does)}`);
  await asked.answer(how);
}

function goals(policy = policies.complete) {
  const row = (id: number) => rows.find((each) => each.id === id);
  return collection({
    list: () => state.goals,
    normalize: goal,
    redraw: () => {},
    policy,
    notes: { created: 'goalSavedLocalOnly', changed: 'goalSyncFailed' },
    create: ({ title, progress }: Goal) =>
      request('create', () => {
        const made = { id: nextId++, title, progress };
        rows.push(made);
        return made;
      }),
    changes: {
      update: {
        send: (id: number, { title, progress }: Goal) =>
          request('update', () => Object.assign(row(id) ?? {}, { title, progress })),
      },
      advance: {
        send: (id: number, _: Goal, { by }: { by: number; from: number }) =>
          request('advance', () => Object.assign(row(id) ?? {}, { progress: (row(id)?.progress ?? 0) + by })),
        isDue: ({ progress }: Row, { from }: { by: number; from: number }) => progress === from,
      },
    },
    remove: (id) =>
      request('remove', () => {
        rows = rows.filter((each) => each.id !== id);
      }),
    pull: () => request('pull', () => rows.map((each) => ({ ...each }))),
    fieldsOf: ({ title, progress }: Row) => ({ title, progress }),
    sameBy: ['title'],
  });
}

const shown = (list: ReturnType<typeof goals>) => list.records().map(({ title, progress }) => `${title} ${progress}`);

test('what happens before the account has the record is sent when it does, once', async () => {
  const list = goals();
  const read = list.add({ title: 'قراءة' });
  list.change(read, { progress: 10 }, 'update');
  list.change(read, { progress: 20 }, 'update');
  expect(waiting.map(({ does }) => does)).toEqual(['create']);
  await answer('create');
  await answer('update');
  expect(waiting).toEqual([]);
  expect(rows).toEqual([{ id: 7, title: 'قراءة', progress: 20 }]);
  const walk = list.add({ title: 'مشي' });
  list.remove(walk);
  expect(shown(list)).toEqual(['قراءة 20']);
  await answer('create');
  await answer('remove');
  expect(rows).toHaveLength(1);
  expect(state.goals).toHaveLength(1);
});

test('a creation whose answer was lost makes neither a second row nor a second record', async () => {
  const list = goals();
  list.add({ title: 'قراءة' });
  await answer('create', 'lost');
  const again = list.pull();
  await answer('pull');
  expect(await again).toBe(true);
  expect([rows.length, shown(list), waiting]).toEqual([1, ['قراءة 0'], []]);
  expect(state.goals[0]?.serverId).toBe(7);
});

test('what was under way when the phone ended the app is done once', async () => {
  const restart = () => {
    state.goals = JSON.parse(JSON.stringify(state.goals)).map(goal);
    return goals(policies.mirror);
  };
  goals(policies.mirror).add({ title: 'قراءة' });
  const second = restart();
  await answer('create');
  void second.pull();
  await answer('pull');
  second.change(second.records()[0] as Goal, { progress: 20 }, 'advance', { by: 20, from: 0 });
  const third = restart();
  await answer('advance');
  void third.pull();
  await answer('pull');
  expect([rows, waiting, shown(third)]).toEqual([[{ id: 7, title: 'قراءة', progress: 20 }], [], ['قراءة 20']]);
});

test('a row that a pull found before the answer of its creation was lost is not made again', async () => {
  const list = goals();
  void list.pull();
  await settled();
  list.add({ title: 'قراءة' });
  rows = [{ id: 7, title: 'قراءة', progress: 0 }];
  await answer('pull');
  await answer('create', 0);
  void list.pull();
  await answer('pull');
  expect([rows.length, shown(list), waiting]).toEqual([1, ['قراءة 0'], []]);
});

test('what is added, changed or deleted during a pull is not undone by it', async () => {
  rows = [
    { id: 1, title: 'قراءة', progress: 0 },
    { id: 2, title: 'مشي', progress: 0 },
    { id: 3, title: 'سباحة', progress: 0 },
  ];
  const list = goals();
  void list.pull();
  await answer('pull');
  const [read, walk, swim] = list.records() as [Goal, Goal, Goal];
  rows[2] = { id: 3, title: 'سباحة', progress: 50 };
  const before = rows.map((row) => ({ ...row }));
  void list.pull();
  await settled();
  list.change(read, { progress: 30 }, 'update');
  list.remove(walk);
  list.add({ title: 'نوم' });
  for (const does of ['update', 'remove', 'create']) await answer(does);
  rows = before;
  await answer('pull');
  expect(shown(list)).toEqual(['نوم 0', 'قراءة 30', 'سباحة 50']);
  expect(list.records()[2]).toBe(swim);
});

test('a change that the account did not take goes first at the next pull, also after a restart', async () => {
  rows = [{ id: 1, title: 'قراءة', progress: 0 }];
  const list = goals();
  void list.pull();
  await answer('pull');
  list.change(list.records()[0] as Goal, { progress: 40 }, 'update');
  await answer('update', 'lost');
  rows = [{ id: 1, title: 'قراءة', progress: 0 }];
  state.goals = JSON.parse(JSON.stringify(state.goals)).map(goal);
  const next = goals();
  notePlatformBack();
  await answer('update');
  await answer('pull');
  expect([shown(next), rows[0]?.progress]).toEqual([['قراءة 40'], 40]);
});

test.each([
  ['was taken', 'lost', 30],
  ['was not', 0, 30],
] as const)('a step that must not be taken twice, whose answer was lost after it %s', async (_, how, progress) => {
  rows = [{ id: 1, title: 'قراءة', progress: 10 }];
  const list = goals(policies.mirror);
  void list.pull();
  await answer('pull');
  list.change(list.records()[0] as Goal, { progress: 30 }, 'advance', { by: 20, from: 10 });
  await answer('advance', how);
  void list.pull();
  await answer('pull');
  if (how === 0) await answer('advance');
  expect([waiting, rows[0]?.progress, shown(list)]).toEqual([[], progress, ['قراءة 30']]);
});

test('a refused record is created again only where the account must have the list whole', async () => {
  for (const [policy, created] of [
    [policies.complete, 1],
    [policies.mirror, 0],
  ] as const) {
    rows = [];
    state.goals = [];
    const list = goals(policy);
    list.add({ title: 'قراءة' });
    await answer('create', 400);
    void list.pull();
    if (created) await answer('create');
    await answer('pull');
    expect([rows.length, waiting.length, shown(list)]).toEqual([created, 0, ['قراءة 0']]);
  }
});

test('notes of the device keep what the account did not take, and send it to nobody later', async () => {
  rows = [{ id: 1, title: 'قراءة', progress: 0 }];
  const list = goals(policies.device);
  void list.pull();
  await answer('pull');
  const [read] = list.records() as [Goal];
  list.change(read, { progress: 10 }, 'update');
  list.change(list.add({ title: 'مشي' }), { progress: 20 }, 'update');
  await answer('update', 0);
  await answer('create', 500);
  void list.pull();
  await answer('pull');
  expect([waiting, shown(list), rows[0]?.progress]).toEqual([[], ['مشي 20', 'قراءة 10'], 0]);
});

test('an account without rows empties only the list that mirrors it', async () => {
  for (const [policy, left] of [
    [policies.complete, 1],
    [policies.mirror, 0],
    [policies.device, 1],
  ] as const) {
    state.goals = [Object.assign(goal({ title: 'قراءة' }), { serverId: 1 })];
    const list = goals(policy);
    void list.pull();
    await answer('pull');
    expect(list.records()).toHaveLength(left);
  }
});

test('a reply of one account reaches neither the next one’s list nor its screen', async () => {
  const surface = Object.assign(document.createElement('div'), { id: 'toast' });
  document.body.append(surface);
  const list = goals();
  list.add({ title: 'لليان' });
  void list.pull();
  signInAs('b@example.com');
  handRecordsOver('a@example.com');
  noteAccountChange();
  await answer('create', 'lost');
  rows = [{ id: 1, title: 'لسامر', progress: 5 }];
  const own = list.pull();
  await answer('pull');
  expect([await own, shown(list), state.goals.length, surface.textContent]).toEqual([true, ['لسامر 5'], 2, '']);
});

test('a guest’s records stay on the device and go along at the sign-in', async () => {
  signInAs('');
  const list = goals();
  list.change(list.add({ title: 'قراءة' }), { progress: 10 }, 'update');
  expect([await list.pull(), waiting]).toEqual([false, []]);
  signInAs('a@example.com');
  handRecordsOver('');
  noteAccountChange();
  list.pullOnce();
  list.pullOnce();
  await answer('pull');
  await answer('create');
  await answer('update');
  expect([rows, waiting]).toEqual([[{ id: 7, title: 'قراءة', progress: 10 }], []]);
});

/** The next start of the app, with what the last one had saved. What was on its way was carried out, or not. */
async function restart(isDone: boolean): Promise<ReturnType<typeof goals>> {
  await settled();
  writeDue();
  const stored = JSON.parse(localStorage.getItem(KEY) ?? '{}').goals.map(goal);
  let how: 'lost' | 0 = isDone ? 'lost' : 0;
  for (; waiting.length; how = 0) for (const request of [...waiting]) await request.answer(how);
  state.goals = stored;
  save();
  return goals();
}

test('whatever happens, in any order, device and account end alike', async () => {
  const place = fc.nat(3);
  const step = fc.oneof(
    fc.record({ does: fc.constant('add' as const) }),
    fc.record({ does: fc.constantFrom('change' as const, 'remove' as const, 'elsewhere' as const), place }),
    fc.record({ does: fc.constant('pull' as const) }),
    fc.record({ does: fc.constant('answer' as const), place, how: fc.constantFrom(undefined, 'lost' as const, 0) }),
    fc.record({ does: fc.constant('restart' as const), isDone: fc.boolean() }),
  );
  const sequence = fc.asyncProperty(fc.array(step, { maxLength: 20 }), async (steps) => {
    state.goals = [];
    rows = [];
    waiting = [];
    noteAccountChange();
    save();
    let list = goals();
    const latest = new Map<string, number | undefined>();
    for (const [number, step] of steps.entries()) {
      const record = 'place' in step ? list.records()[step.place] : undefined;
      if (step.does === 'add') latest.set(list.add({ title: `${number}` }).title, 0);
      if (step.does === 'change' && record) {
        latest.set(record.title, number);
        list.change(record, { progress: number }, 'update');
      }
      if (step.does === 'remove' && record) {
        latest.delete(record.title);
        list.remove(record);
      }
      if (step.does === 'elsewhere' && rows[step.place]) {
        const row = Object.assign(rows[step.place] as Row, { progress: number });
        latest.delete(row.title);
      }
      if (step.does === 'pull') void list.pull();
      if (step.does === 'answer') await waiting[step.place]?.answer(step.how);
      if (step.does === 'restart') list = await restart(step.isDone);
    }
    for (let pulls = 0; pulls < 3; pulls++) {
      void list.pull();
      for (await settled(); waiting.length; await settled()) await waiting[0]?.answer();
    }
    const kept = rows.map(({ title, progress }) => `${title} ${progress}`);
    expect(shown(list).sort()).toEqual(kept.sort());
    expect(new Set(rows.map(({ title }) => title)).size).toBe(rows.length);
    for (const [title, progress] of latest) expect(kept).toContain(`${title} ${progress}`);
  });
  await fc.assert(sequence, { numRuns: 200 });
}, 60_000);
