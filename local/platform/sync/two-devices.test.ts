import { setTimeout as pause } from 'node:timers/promises';
import fc from 'fast-check';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Conversation } from '../../../src/store/app-state';
import { openStore } from '../store';
import { shareTurn } from './shared-turn';
import { type App, type Device, openDevices } from './two-devices';

let world: Awaited<ReturnType<typeof openDevices>>;
/** Nobody does two things in less, or takes up the other phone. */
const ACT_MS = 1000;
const CHANGE_MS = 7000;

beforeAll(async () => {
  world = await openDevices();
});

afterAll(() => world.close());

/** What people do, each to one of the records that they see. */
const acts = {
  begin: ({ conversations }: App, choice: number) =>
    conversations.addMessage(conversations.newConversation().id, 'user', fileName(choice)),
  attach: toOpen(({ conversations }, { id }, choice) => conversations.addMessage(id, 'user', fileName(choice))),
  /** The question waits, as it does without a network. */
  ask: toOpen(({ conversations }, { id }, choice) =>
    conversations.addMessage(id, 'user', word(choice), { status: 'waiting' }),
  ),
  answer: toOpen(({ conversations }, { id, clientId, messages }, choice) => {
    const asked = messages.find(({ status }) => status === 'waiting');
    if (!asked) return;
    const reply = { reply: word(choice), assistantMessageId: crypto.randomUUID() };
    const question = { messageId: asked.clientId, command: asked.text, replyTo: '', replyText: '' };
    world.onPlatform((records) =>
      shareTurn(records, { conversationId: clientId, ...question, askedAt: new Date().toISOString(), reply }),
    );
    asked.status = 'sent';
    conversations.addMessage(id, 'bexaro', reply.reply, { clientId: reply.assistantMessageId, requestId: asked.id });
  }),
  pin: toOpen(({ conversations }, { id, pinned }) => conversations.pinConversation(id, !pinned)),
  archive: toOpen(({ conversations }, { id, archived }) =>
    archived ? conversations.unarchiveConversation(id) : conversations.archiveConversation(id),
  ),
  trash: toOpen(({ conversations }, { id }) => conversations.trashConversation(id)),
  restore: toTrashed(({ conversations }, { id }) => conversations.restoreConversation(id)),
  erase: toTrashed(({ deleteForGood }, { id }) => deleteForGood(id)),
  addTask: ({ tasks }: App, choice: number) => tasks.addTask({ title: word(choice), date: '', note: '' }),
  changeTask: toOne('tasks', ({ tasks }, task, choice) => tasks.changeTask(task, { title: word(choice) })),
  finishTask: toOne('tasks', ({ tasks }, task) => tasks.changeTask(task, { done: !task.done })),
  readTasks: ({ tasks }: App) => void tasks.tasks.pull(),
  deleteTask: toOne('tasks', ({ tasks }, task) => tasks.removeTask(task)),
  remember: ({ memory }: App, choice: number) => memory.addMemoryItem(word(choice)),
  correct: toOne('memory', ({ waitingChange }, item, choice) => waitingChange(item, { text: word(choice) })),
  forget: toOne('memory', ({ memory }, item) => memory.deleteRecord('memory', item)),
  switchTheme({ live: { state } }: App) {
    state.theme = state.theme === 'dark' ? 'light' : 'dark';
  },
  switchLanguage({ live: { state } }: App) {
    state.lang = state.lang === 'ar' ? 'en' : 'ar';
  },
  restart({ live, migrate, tasks }: App) {
    live.replaceState(migrate(JSON.parse(JSON.stringify(live.state))));
    void tasks.tasks.pull();
  },
};

type Act = (app: App, choice: number) => unknown;

function toOpen(act: (app: App, conversation: Conversation, choice: number) => unknown): Act {
  return (app, choice) => toChosen(app, act, openConversations(app), choice);
}

function toTrashed(act: (app: App, conversation: Conversation) => unknown): Act {
  const isTrashed = ({ trashed }: Conversation) => trashed;
  return (app, choice) => toChosen(app, act, app.conversations.visibleConversations().filter(isTrashed), choice);
}

function toOne<Name extends 'tasks' | 'memory'>(
  name: Name,
  act: (app: App, record: App['live']['state'][Name][number], choice: number) => unknown,
): Act {
  return (app, choice) => toChosen(app, act, app.live.state[name], choice);
}

function toChosen<Entry>(
  app: App,
  act: (app: App, entry: Entry, choice: number) => unknown,
  list: Entry[],
  choice: number,
): void {
  const chosen = list[choice % list.length];
  if (chosen) act(app, chosen, choice);
}

function openConversations({ conversations }: App): Conversation[] {
  return conversations.visibleConversations().filter(({ trashed }) => !trashed);
}

/** People say the same again and again, so nothing can be told by its words. */
function word(choice: number): string {
  return ['نعم', 'لا', 'شكرًا'][choice % 3] ?? '';
}

/** A file goes to the account without an answer. */
function fileName(choice: number): string {
  return choice ? 'صورة.png' : 'فاتورة.pdf';
}

interface Edit {
  device: 0 | 1;
  act: keyof typeof acts;
  choice: number;
  after: number;
}

interface Round {
  device: 0 | 1;
  /** While this request is answered, the edits happen, and perhaps the other device's round. */
  busyRequest: number;
  edits: Edit[];
  otherRound: boolean;
  lostAnswer: number;
}

const device = fc.constantFrom(0 as const, 1 as const);
/** Few kinds of edits at a time meet in more ways than all of them at once. */
const days = fc
  .uniqueArray(fc.constantFrom(...(Object.keys(acts) as (keyof typeof acts)[])), { minLength: 1, maxLength: 4 })
  .chain((kinds) => {
    const edit: fc.Arbitrary<Edit> = fc.record({
      device,
      act: fc.constantFrom(...kinds),
      choice: fc.nat(2),
      after: fc.oneof(fc.constant(0), fc.nat(3000), fc.nat(20 * 60_000)),
    });
    const round: fc.Arbitrary<Round> = fc.record({
      device,
      busyRequest: fc.nat(5),
      edits: fc.array(edit, { maxLength: 2 }),
      otherRound: fc.boolean(),
      lostAnswer: fc.nat(6),
    });
    return fc.array(fc.oneof(edit, round), { maxLength: 12 });
  });

/** Where something got lost once. */
const onceLost: [(Edit | Round)[]][] = [
  // A change of one device under a later message of the other.
  [[doing(1, 'pin'), syncing(1), doing(0, 'attach'), syncing(0)]],
  [[doing(0, 'attach'), syncing(0), doing(1, 'pin'), syncing(1)]],
  // A change while the other device's message comes in.
  [[doing(1, 'attach'), syncing(1), syncing(0, doing(0, 'archive'))]],
  // A conversation that came back from the trash before the answer to its deletion, which never came.
  [[doing(0, 'trash'), { ...syncing(0, doing(0, 'restore')), lostAnswer: 1 }]],
  // A change that was taken back before the answer to it, which never came, while the other device wrote.
  [[doing(0, 'pin'), doing(1, 'ask'), { ...syncing(0, doing(0, 'pin')), otherRound: true, lostAnswer: 1 }]],
  // A conversation that came back from the trash of one device while the other, with a fast clock, went on in it.
  [[doing(1, 'trash'), syncing(1), doing(1, 'restore'), doing(0, 'ask')]],
  // A language that was switched while the other device had no answer about its theme.
  [[doing(1, 'switchTheme'), { ...syncing(1), lostAnswer: 3 }, syncing(0, doing(0, 'switchLanguage'))]],
  // A conversation that comes back from one device's trash after the other has deleted it for good.
  [
    [
      doing(0, 'attach'),
      syncing(0),
      syncing(1),
      doing(0, 'trash'),
      doing(0, 'erase'),
      syncing(0),
      syncing(1),
      doing(1, 'restore'),
    ],
  ],
  // Messages that are written ahead of the platform's clock while others are on their way.
  [[syncing(0, doing(0, 'begin')), syncing(0, doing(0, 'ask'))]],
];

function doing(device: 0 | 1, act: keyof typeof acts): Edit {
  return { device, act, choice: 0, after: 0 };
}

function syncing(device: 0 | 1, ...edits: Edit[]): Round {
  return { device, busyRequest: 1, edits, otherRound: false, lostAnswer: 0 };
}

/** What people did, to compare with what is left of it. */
const done = {
  /** By record: who changed it, and what the last change made of it. */
  changes: new Map<string, { by: Set<Device>; last: string | undefined }>(),
  deleted: new Set<string>(),
  /** By conversation, in the order in which they were written. */
  messages: new Map<string, Map<string, { role: string; by: Device }>>(),
  /** Conversations that a device deleted for good: what that one alone had is gone. */
  erased: new Set<string>(),
  /** What a conversation held when it came back from the trash. */
  restored: new Map<string, string[]>(),
};
let lastUsed: Device | undefined;

async function doEdit({ device: place, act, choice, after }: Edit): Promise<void> {
  const one = world.devices[place];
  world.pass(after + (one === lastUsed ? ACT_MS : CHANGE_MS));
  lastUsed = one;
  world.on(one, () => {
    const all = () => new Map([...contents(one.app), ...settings(one.app)]);
    const before = all();
    acts[act](one.app, choice);
    const now = all();
    for (const key of new Set([...before.keys(), ...now.keys()])) {
      if (before.get(key) === now.get(key)) continue;
      const by = done.changes.get(key)?.by ?? new Set();
      done.changes.set(key, { by: by.add(one), last: now.get(key) || undefined });
      if (now.has(key)) continue;
      if (key.startsWith('conversation ')) done.erased.add(key.slice('conversation '.length));
      else done.deleted.add(key);
    }
    for (const { clientId, messages } of openConversations(one.app)) {
      const written = done.messages.get(clientId) ?? new Map();
      done.messages.set(clientId, written);
      if (before.get(`conversation ${clientId}`) === '') {
        done.restored.set(
          clientId,
          messages.map((message) => message.clientId),
        );
      }
      for (const { clientId: id, role } of messages) if (!written.has(id)) written.set(id, { role, by: one });
    }
  });
  // What a task owes on its own road has arrived by then.
  await pause(0);
}

async function answerAll(): Promise<void> {
  for (const device of [0, 1] as const) {
    for (const [choice, { messages }] of openConversations(world.devices[device].app).entries()) {
      const waiting = messages.filter(({ status }) => status === 'waiting');
      for (const _ of waiting) await doEdit({ device, act: 'answer', choice, after: 0 });
    }
  }
}

async function doRound({ device: place, busyRequest, edits, otherRound, lostAnswer }: Round): Promise<void> {
  await world.sync(world.devices[place], async (request) => {
    if (request === busyRequest) {
      for (const edit of edits) await doEdit(edit);
      if (otherRound) await world.sync(world.devices[place === 0 ? 1 : 0]);
    }
    return request === lostAnswer;
  });
}

/** What people made of each record, without the times; nothing of a conversation in the trash. */
function contents({ SYNC_KINDS }: App): Map<string, string> {
  const records = [...SYNC_KINDS].flatMap(([kind, { list, push }]) =>
    list().map((record) => {
      const { localId: _, updatedAt: __, ...content } = push(record);
      const isTrashed = 'trashed' in record && record.trashed;
      return [`${kind} ${record.clientId}`, isTrashed ? '' : JSON.stringify(content)] as const;
    }),
  );
  return new Map(records);
}

function settings({ live: { state } }: App): Map<string, string> {
  return new Map((['lang', 'theme'] as const).map((name) => [`setting ${name}`, state[name]]));
}

/** Everything that the devices share, as one of them shows it. */
function view(app: App) {
  const { tasks, memory } = app.live.state;
  const conversations = openConversations(app);
  const records = [...conversations, ...tasks, ...memory];
  return {
    settings: Object.fromEntries(settings(app)),
    count: records.length,
    contents: Object.fromEntries([...contents(app)].filter(([, content]) => content).sort()),
    // The tasks' own road names no time.
    times: Object.fromEntries([...conversations, ...memory].map(({ clientId, updatedAt }) => [clientId, updatedAt])),
    messages: Object.fromEntries(
      conversations.map(({ clientId, messages }) => [
        clientId,
        messages.map(({ clientId, role, text, createdAt }) => ({ clientId, role, text, createdAt })),
      ]),
    ),
  };
}

test('two devices of one account end equal, and nothing is doubled, revived or lost', async () => {
  await fc.assert(
    fc.asyncProperty(days, async (steps) => {
      world.reset({ ...openStore('kept in memory alone'), save() {} });
      for (const facts of Object.values(done)) facts.clear();
      for (const act of ['begin', 'addTask', 'remember'] as const)
        await doEdit({ device: 0, act, choice: 0, after: 0 });
      for (const one of world.devices) await world.sync(one);
      for (const step of steps) {
        if ('act' in step) await doEdit(step);
        else await doRound(step);
      }
      await answerAll();
      for (const one of [...world.devices, ...world.devices, ...world.devices]) {
        world.pass(60_000);
        await world.sync(one);
      }

      const [first, second] = world.devices.map(({ app }) => view(app)) as [View, View];
      expect(first).toEqual(second);
      expect(first.count).toBe(Object.keys(first.contents).length);
      expect(Object.keys(first.contents).filter((key) => done.deleted.has(key))).toEqual([]);
      for (const [key, { by, last }] of done.changes) {
        const shown = { ...first.contents, ...first.settings };
        if (by.size === 1) expect({ [key]: shown[key] }).toEqual({ [key]: last });
      }
      for (const [id, messages] of Object.entries(first.messages)) {
        const written = done.messages.get(id) ?? new Map();
        const kept = done.erased.has(id) ? done.restored.get(id) : [...written.keys()];
        expect(messages.map(({ clientId }) => clientId)).toEqual(expect.arrayContaining(kept ?? []));
        expect(messages.length).toBeLessThanOrEqual(written.size);
        for (const one of world.devices) {
          const isOwn = (message: string) => written.get(message)?.by === one && written.get(message)?.role === 'user';
          // What somebody wrote on one phone keeps its order.
          const shown = messages.map(({ clientId }) => clientId).filter(isOwn);
          expect(shown).toEqual([...written.keys()].filter((message) => isOwn(message) && shown.includes(message)));
        }
      }
    }),
    // RUNS=5000 SEED=1 searches longer, and elsewhere.
    { numRuns: Number(process.env.RUNS ?? 150), seed: Number(process.env.SEED ?? 7), examples: onceLost },
  );
}, 600_000);

type View = ReturnType<typeof view>;
