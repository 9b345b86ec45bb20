/*
 * These tests pin down what a page of pulled changes does to the live state. Each starts from a
 * blank state with one account signed in, puts records there, and sends changes through
 * applySyncChanges, mostly by way of two small helpers. The helpers give back just the counts
 * above zero, so an expected { skipped: 1 } also says that nothing was applied, restored or
 * trashed. What the counts can't show is read from the stored records themselves.
 */
import { beforeEach, expect, test } from 'vitest';
import { signInAs } from '../../testing/account';
import { waitingTask } from '../../testing/waiting-records';
import type { AnyRecord } from '../../util/record';
import type { ChatMessage, Conversation } from '../app-state';
import { addMessage, newConversation, restoreConversation, trashConversation } from '../conversations';
import { replaceState, state } from '../live-state';
import { blankState } from '../state-fields';
import { addMemoryItem, deleteRecord } from '../tasks-and-memory';
import { applySyncChanges } from './merge';
import type { SyncPulledChange } from './protocol';
import { closedElsewhere } from './round-news';

beforeEach(() => {
  replaceState(blankState());
  signInAs('a@example.com');
});

/** A time of one morning. */
const at = (time: string) => `2026-03-05T${time}.000Z`;
/**
 * With this flag a message is compared by the day in its ts, and its midnight time is not taken
 * for the moment of writing.
 */
const ONLY_DAY = { createdAt: at('00:00:00'), legacyDateOnly: true };

/**
 * The change may replace the identity "p", but data is set last and comes from its own parameter.
 */
function pull(kind: string, change: Partial<SyncPulledChange>, data: AnyRecord = {}) {
  const counts = applySyncChanges([{ kind, clientId: 'p', ...change, data }]);
  return Object.fromEntries(Object.entries(counts).filter(([, count]) => count > 0));
}

function pullMessage(data: AnyRecord, change: Partial<SyncPulledChange> = {}) {
  return pull('message', change, { conversationClientId: 'c', role: 'user', text: 'نعم', ...data });
}

/** A conversation that the platform knows as "c". */
function known(fields: Partial<Conversation> = {}): Conversation {
  // The fields are assigned to the stored conversation itself, so a test can keep the result and
  // see on it what a page did. Being clean, it has no edits that would hold against the platform's
  // copy.
  return Object.assign(newConversation(), { clientId: 'c', syncState: 'clean', updatedAt: at('09:00:00') }, fields);
}

// The copy here has version 2 and the time 10:00:00. Time is asked first: version 1 wins at
// 10:00:01, while version 9 loses at 09:59:59. Only at equal times do the versions count, and a
// change without a time is not later than anything.
test.each([
  ['a later time', at('10:00:01'), 1, 'applied'],
  ['an earlier time', at('09:59:59'), 9, 'skipped'],
  ['equal times and a higher version', at('10:00:00'), 3, 'applied'],
  ['a full tie', at('10:00:00'), 2, 'skipped'],
  ['no time', undefined, 9, 'skipped'],
])('%s decides between two copies', (_, updatedAt, version, outcome) => {
  const task = Object.assign(waitingTask({ title: 'هنا' }), { clientId: 'p', version: 2, updatedAt: at('10:00:00') });
  expect(pull('task', { version }, { title: 'هناك', updatedAt })).toEqual({ [outcome]: 1 });
  expect(task.title).toBe(outcome === 'applied' ? 'هناك' : 'هنا');
});

// Two times are asked one after the other. The change must be later than deletedAt (10:00) to
// bring the conversation back, and later than updatedAt to bring its fields. In the last row 10:01
// passes the first and fails against 10:02, so one change counts as both restored and skipped.
test.each([
  ['before it was trashed', at('09:59:00'), at('09:00:00'), { skipped: 1 }, true],
  ['after it', at('10:01:00'), at('09:00:00'), { restored: 1, applied: 1 }, false],
  ['after it, but before a change made here', at('10:01:00'), at('10:02:00'), { restored: 1, skipped: 1 }, false],
])('a conversation in the trash, changed elsewhere %s', (_, changedAt, updatedAt, counts, trashed) => {
  const conversation = known({ trashed: true, deletedAt: at('10:00:00'), updatedAt });
  expect(pull('conversation', { clientId: 'c' }, { updatedAt: changedAt })).toEqual(counts);
  expect(conversation.trashed).toBe(trashed);
});

// The first deletion has version 5 against 4 here and wins over the unsent edit. The conversation
// takes over that 5, so after the restore the same deletion is no longer newer than what the user
// has taken back.
test('a deletion from elsewhere wins, unless it comes again after the user has taken it back', () => {
  const conversation = known({ version: 4, syncState: 'dirty' });
  const deletion = { clientId: 'c', op: 'delete', version: 5, deletedAt: at('10:00:00') } as const;
  expect(pull('conversation', deletion)).toEqual({ trashed: 1 });
  expect(conversation).toMatchObject({ trashed: true, version: 5, deletedAt: at('10:00:00'), syncState: 'clean' });
  expect(state.activeConversationId).toBeNull();
  restoreConversation(conversation.id);
  expect(pull('conversation', deletion)).toEqual({ skipped: 1 });
  expect(conversation).toMatchObject({ trashed: false, syncState: 'dirty' });
});

test('who writes in a conversation that another phone puts aside hears of it', () => {
  const told: Conversation[] = [];
  closedElsewhere.add((conversation) => told.push(conversation));
  const trashed = known();
  pull('conversation', { clientId: 'c', op: 'delete' });
  const archived = known({ clientId: 'd' });
  pull('conversation', { clientId: 'd' }, { archived: true, updatedAt: at('10:00:00') });
  // Archiving "d" was told already, so its deletion afterwards must not add it to the list again.
  pull('conversation', { clientId: 'd', op: 'delete' });
  expect(told).toEqual([trashed, archived]);
});

test('what was deleted for good here never comes back', () => {
  const item = addMemoryItem('قديم');
  deleteRecord('memory', item);
  // The message below names its conversation "c", which matches only the localId of this deletion.
  // That is enough: no conversation is made to hold the message.
  state.sync.deleted.push({ kind: 'conversation', clientId: 'gone', localId: 'c', ownerEmail: 'a@example.com' });
  expect(pull('memory', { clientId: item.clientId }, { text: 'قديم' })).toEqual({ skipped: 1 });
  expect(pullMessage({})).toEqual({ skipped: 1 });
  expect([state.memory, state.conversations]).toEqual([[], []]);
});

// The pulled message is always a user's "نعم" of 10:00:00. "skipped" means that it was taken for
// the one here, "applied" that it stands beside it. Five seconds still make a copy, six don't.
// Exactly equal times speak against a copy, since two clocks would hardly agree. A message with
// the same clientId is the same one, even with another text.
test.each<[string, Partial<ChatMessage>, Partial<Conversation>, string]>([
  ['within five seconds', { createdAt: at('10:00:05') }, {}, 'skipped'],
  ['six seconds apart', { createdAt: at('10:00:06') }, {}, 'applied'],
  ['of another role', { role: 'sys', createdAt: at('10:00:00') }, {}, 'applied'],
  ['stored with the same time', { createdAt: at('10:00:00') }, {}, 'applied'],
  ['of which only this day is known', { ...ONLY_DAY, ts: '05/03/2026' }, {}, 'skipped'],
  ['of which only another day is known', { ...ONLY_DAY, ts: '04/03/2026' }, {}, 'applied'],
  [
    'dated like its old conversation',
    { createdAt: at('00:00:00'), ts: '05/03/2026' },
    { createdAt: at('00:00:00') },
    'skipped',
  ],
  ['under the same identity', { clientId: 'p', text: 'غيره' }, {}, 'skipped'],
])('an equal message %s: %s', (_, message, conversation, outcome) => {
  const { id } = known(conversation);
  Object.assign(addMessage(id, 'user', 'نعم') ?? {}, message);
  expect(pullMessage({ createdAt: at('10:00:00') })).toEqual({ [outcome]: 1 });
});

const photo = { id: 'f', name: 'قطة.png', mime: 'image/png', size: 9, url: '/f' };

// The last column is the id of the file that the message holds in the end. The photo goes with a
// message whose text is the photo's name, and not with a question. A message that already has an
// attachment without a server file is left as it is.
test.each<[string, Partial<ChatMessage> | undefined, AnyRecord, string | undefined]>([
  ['comes with its message', undefined, { text: 'قطة.png' }, 'f'],
  ['comes to a message that is there', { text: 'قطة.png' }, { text: 'قطة.png' }, 'f'],
  [
    'stays away from a message whose own one was deleted',
    { text: 'قطة.png', attach: { name: 'قطة.png', type: 'image/png', size: 9 } },
    { text: 'قطة.png' },
    undefined,
  ],
  ['takes no question’s place', undefined, { text: 'ما هذه؟' }, undefined],
])('a file that another phone names %s', (_, here, data, file) => {
  // The merge adds to this array and sorts it in place, so it still shows the messages after both
  // pulls.
  const { id, messages } = known();
  if (here) Object.assign(addMessage(id, 'user', '') ?? {}, { clientId: 'p' }, here);
  pullMessage({ createdAt: at('10:00:00'), attachments: [photo], ...data });
  // The same message comes again without attachments. It must neither take the file away nor add a
  // second message, as the single entry expected below shows.
  pullMessage({ createdAt: at('10:00:00'), attachments: [], ...data });
  expect(messages.map(({ attach }) => attach?.serverFile?.id)).toEqual([file]);
  // No question here takes it along.
  if (file) expect(messages[0]?.attach?.delivered).toBe(true);
});

// These messages share the midnight of their conversation, so by their day alone the equal texts
// would all pass for copies. Equal times rule that out before the day is looked at. With no time
// to sort by, the serverIds 0 to 4 keep the order.
test('of an old conversation whose messages all have one time, none is lost', () => {
  known({ createdAt: at('00:00:00') });
  const texts = ['نعم', 'لا', 'نعم', 'نعم', 'لا'];
  for (const [serverId, text] of texts.entries()) {
    expect(pullMessage({ text, createdAt: at('00:00:00') }, { clientId: `m${serverId}`, serverId })).toEqual({
      applied: 1,
    });
  }
  expect(state.conversations[0]?.messages.map(({ text }) => text)).toEqual(texts);
});

// The two answers are equal and two seconds apart, well within the limit for copies. The question
// at second 2 lies between them and shows that they are two.
test('an equal answer to the next question is an answer of its own', () => {
  known();
  const talk = [
    ['user', 'هل؟'],
    ['assistant', 'نعم'],
    ['user', 'وهل؟'],
    ['assistant', 'نعم'],
  ];
  for (const [second, [role, text]] of talk.entries()) {
    const message = { role, text, createdAt: at(`10:00:0${second}`) };
    expect(pullMessage(message, { clientId: `m${second}` })).toEqual({ applied: 1 });
  }
});

test('what was said twice within seconds comes twice, in whatever order a page brings the talk, and nothing deleted returns', () => {
  known();
  const said = (second: number) => {
    const role = second % 2 ? 'assistant' : 'user';
    const data = { conversationClientId: 'c', role, text: 'تمام', createdAt: at(`10:00:0${second}`) };
    return { kind: 'message', op: 'upsert', clientId: `m${second}`, data };
  };
  // Merged as listed, m0 would meet m2 with nothing between them yet and be dropped as its copy.
  // By time, m1 is there before m2 comes.
  applySyncChanges([said(2), said(0), said(3), said(1)]);
  // Here m5 must stay ahead of its own deletion. Sorted by time with m4 it would land behind the
  // deletion, where nothing would remove it any more.
  applySyncChanges([said(5), { kind: 'message', op: 'delete', clientId: 'm5' }, said(4)]);
  expect(state.conversations[0]?.messages.map(({ clientId }) => clientId)).toEqual(['m0', 'm1', 'm2', 'm3', 'm4']);
});

test('messages stand in the order of their times, also when they come before their conversation', () => {
  // The first of these makes the conversation as a stub, and every page sorts the messages anew.
  for (const [clientId, time] of Object.entries({ third: '10:00:09', first: '09:00:00', second: '10:00:01' })) {
    pullMessage({ text: clientId, createdAt: at(time) }, { clientId, updatedAt: at(time) });
  }
  // This change is no later than the stub, which has taken 10:00:09 from its messages. The title
  // comes through because a stub gives way to the platform whatever the times say.
  expect(pull('conversation', { clientId: 'c' }, { title: 'عنوان', updatedAt: at('10:00:09') })).toEqual({
    applied: 1,
  });
  expect(state.conversations).toMatchObject([
    {
      title: 'عنوان',
      ownerEmail: 'a@example.com',
      messages: [{ text: 'first' }, { text: 'second' }, { text: 'third' }],
    },
  ]);
  expect(pull('message', { clientId: 'first', op: 'delete' })).toEqual({ trashed: 1 });
  expect(state.conversations[0]?.messages).toHaveLength(2);
});

test('the newest conversation stands first, in whatever order they come', () => {
  for (const [clientId, time] of Object.entries({ second: '10:00:00', third: '11:00:00', first: '09:00:00' }))
    pull('conversation', { clientId }, { createdAt: at(time) });
  // Nothing but this message names the conversation "between", so it is placed by the message's
  // time.
  pullMessage({ conversationClientId: 'between', createdAt: at('10:30:00') });
  expect(state.conversations.map(({ clientId }) => clientId)).toEqual(['third', 'between', 'second', 'first']);
});

// The index holds the signed-in account's records only, so "c" isn't found there and a second
// conversation with that id is made. The time far ahead would win any comparison, which shows that
// none takes place.
test('another account’s records are left alone, whatever a page names', () => {
  const others = known({ ownerEmail: 'b@example.com', title: 'لسامر' });
  pull('conversation', { clientId: 'c' }, { title: 'لليان', updatedAt: '2099-01-01T00:00:00.000Z' });
  expect(others.title).toBe('لسامر');
  expect(state.conversations).toMatchObject([{ title: 'لليان', ownerEmail: 'a@example.com' }, { title: 'لسامر' }]);
});

// After the first page the platform's theme is known to be light, so dark counts as a switch made
// here and stays. The language wasn't touched here and follows to "ar". What the platform sent is
// noted in settingsSynced either way. The dialect "constructor" is a name that plain objects
// inherit, and must not pass as a known one.
test('settings follow the account, but not over a switch made here since', () => {
  pull('settings', {}, { lang: 'en', theme: 'light', dialect: 'constructor' });
  expect(state).toMatchObject({ lang: 'en', theme: 'light', settings: { dialect: null } });
  state.theme = 'dark';
  pull('settings', {}, { lang: 'ar', theme: 'light' });
  expect(state).toMatchObject({ lang: 'ar', theme: 'dark', sync: { settingsSynced: { lang: 'ar', theme: 'light' } } });
});

test('a page may hold anything', () => {
  const odd = [null, 7, [], {}, { kind: 'constructor', clientId: 'x' }, { kind: 'task', clientId: 7 }];
  const broken = {
    kind: 'task',
    clientId: '__proto__',
    version: 'x',
    serverId: {},
    data: { title: {}, updatedAt: [], done: 'yes' },
  };
  // The first six have no usable clientId or no known kind and aren't even counted. The first
  // broken one adds a task from empty data. The second finds that task by its id, has no usable
  // time, and is skipped.
  expect(applySyncChanges([...odd, { ...broken, data: null }, broken])).toMatchObject({ applied: 1, skipped: 1 });
  expect(state.tasks).toMatchObject([{ clientId: '__proto__', title: '', version: 1, serverId: null }]);
  expect(Number.isNaN(Date.parse(state.tasks[0]?.updatedAt ?? ''))).toBe(false);
});

test('messages that a conversation in the trash did not take come after its restore', () => {
  const conversation = known();
  trashConversation(conversation.id);
  expect(pullMessage({})).toEqual({ skipped: 1 });
  // The message itself isn't kept. This mark is all that remains of it.
  expect(conversation.missedMessages).toBe(true);
});

// The new message is pushed behind the two that are there, and the deletion follows in the same
// page. The conversation must still be sorted at the end, or 09:00 would stand after 10:00.
test('a page that also deletes a message leaves the others in the order of their times', () => {
  const { id } = known();
  Object.assign(addMessage(id, 'user', 'الثاني') ?? {}, { clientId: 'second', createdAt: at('10:00:00') });
  Object.assign(addMessage(id, 'user', 'يُحذف') ?? {}, { clientId: 'gone', createdAt: at('11:00:00') });
  const data = { conversationClientId: 'c', role: 'user', text: 'الأول', createdAt: at('09:00:00') };
  applySyncChanges([
    { kind: 'message', op: 'upsert', clientId: 'first', data },
    { kind: 'message', op: 'delete', clientId: 'gone' },
  ]);
  expect(state.conversations[0]?.messages.map(({ text }) => text)).toEqual(['الأول', 'الثاني']);
});
