/*
 * Plays pushes and pulls of several devices against the sync's own route handlers and looks at
 * what each side gets to hear. Every test has a new platform from `openSync`, with one store
 * behind it; a push comes from the phone unless another device is named. `task` and `conversation`
 * use one fixed id, so repeated calls are about the same record, and the version given to them
 * tells what the device knew. Steps within a test build on each other, as versions and cursors of
 * earlier answers go into later calls.
 */
import { beforeEach, expect, test } from 'vitest';
import type { SyncChange, SyncPulledChange, SyncPushResult } from '../../../src/store/sync/protocol';
import type { Account } from '../accounts';
import { accountRecords } from '../records';
import { openStore } from '../store';
import { answeredTurns } from '../turns';
import { shareTurn } from './shared-turn';
import { syncRoutes } from './sync-routes';

/**
 * Both moments lie in the past, an hour apart, so the platform's clock cuts neither of them.
 */
const LONG_AGO = '2024-03-05T08:00:00.000Z';
const LATER = '2024-03-05T09:00:00.000Z';

let platform: ReturnType<typeof openSync>;

beforeEach(() => {
  platform = openSync();
});

test('a change goes out once to the other device, at the time that its user made it', () => {
  const [first] = platform.push([task({ title: 'خبز', updatedAt: LONG_AGO })]);
  expect(first).toMatchObject({ status: 'accepted', updatedAt: LONG_AGO });
  // The repeated push finds equal data that is no newer, so `write` returns the row unstamped: the
  // version stays at 2, and the answer is the same.
  expect(platform.push([task({ title: 'خبز', updatedAt: LONG_AGO })])).toEqual([first]);
  expect(platform.pull().changes).toEqual([
    {
      kind: 'task',
      op: 'upsert',
      clientId: 't',
      serverId: first?.serverId,
      version: first?.version,
      updatedAt: LONG_AGO,
      data: expect.objectContaining({ title: 'خبز', done: false, createdAt: LONG_AGO, updatedAt: LONG_AGO }),
    },
  ]);
  expect(platform.pull({ account: 'other' }).changes).toEqual([]);
});

// The time of tomorrow is cut down to now. The second change names the current version, so its old
// date brings no conflict, but it is dated one millisecond after the first.
test('no clock runs ahead of the platform, and each change comes after the one before', () => {
  const tomorrow = new Date(Date.now() + 86_400_000).toISOString();
  const [fast] = platform.push([task({ title: 'خبز', updatedAt: tomorrow })]);
  expect(Date.parse(fast?.updatedAt ?? '')).toBeLessThanOrEqual(Date.now());
  const [slow] = platform.push([task({ title: 'حليب', updatedAt: LONG_AGO }, fast?.version)]);
  expect(Date.parse(slow?.updatedAt ?? '')).toBe(Date.parse(fast?.updatedAt ?? '') + 1);
});

// The distinct times ahead, latest first, are 1000, 900 and 800, which become now, now - 1 and now
// - 2. Both messages at 900 get now - 1, and so still count as said at one time.
test('what a phone that is ahead has said keeps its order, and what it said at one time stays so', () => {
  const now = Date.now();
  const said = Object.entries({ second: 900, first: 800, 'second again': 900, third: 1000 });
  const results = platform.push(
    said.map(([id, ahead]) =>
      change('message', id, { conversationClientId: 'c', text: 'نعم', createdAt: new Date(now + ahead).toISOString() }),
    ),
  );
  const [second = 0, first = 0, again, third = 0] = results.map(({ updatedAt }) => Date.parse(updatedAt ?? ''));
  expect([first < second, second === again, second < third, third <= Date.now()]).toEqual([true, true, true, true]);
});

// The record stands at version 3 while the pushed change names version 2. The phone wrote version
// 3 itself and so counts as knowing it. The tablet doesn't: its other title is contested, and wins
// at 10:00 but not at 08:00 against the row's 09:00. With an equal title nothing is contested,
// whatever the time.
test.each([
  ['the same device', { device: 'phone', updatedAt: LONG_AGO }, 'accepted'],
  ['another device, later', { device: 'tablet', updatedAt: '2024-03-05T10:00:00.000Z' }, 'accepted'],
  ['another device, earlier', { device: 'tablet', updatedAt: LONG_AGO }, 'conflict'],
  ['another device, with equal content', { device: 'tablet', updatedAt: LONG_AGO, title: 'حليب' }, 'accepted'],
])('a change by %s to an older version', (_, { device, ...data }, status) => {
  const [made] = platform.push([task({ title: 'خبز', updatedAt: LONG_AGO })]);
  platform.push([task({ title: 'حليب', updatedAt: LATER }, made?.version)]);
  const [result] = platform.push([task({ title: 'جبن', ...data }, made?.version)], { device });
  expect(result?.status).toBe(status);
  if (status === 'conflict') expect(result?.serverData).toMatchObject({ title: 'حليب', updatedAt: LATER });
});

// The tablet knew version 2, and since then only the note has changed. Its edit is written as
// version 4 with its old note, then the phone's note is put back as version 5. The answer tells of
// version 4, dated 09:00:00.001, while the pull shows version 5 at 09:00:00.002, so the tablet
// takes the merged row as a later change.
test('two devices that change different fields keep both changes, and both hear of it', () => {
  const [made] = platform.push([task({ title: 'خبز', note: 'أبيض', updatedAt: LONG_AGO })]);
  platform.push([task({ title: 'خبز', note: 'أسمر', updatedAt: LATER }, made?.version)]);
  const mine = task({ title: 'خبز كثير', note: 'أبيض', updatedAt: LONG_AGO }, made?.version);
  const [result] = platform.push([mine], { device: 'tablet' });
  const [pulled] = platform.pull().changes;
  expect(result?.status).toBe('accepted');
  expect(pulled?.data).toMatchObject({ title: 'خبز كثير', note: 'أسمر' });
  expect(Date.parse(pulled?.updatedAt ?? '')).toBeGreaterThan(Date.parse(result?.updatedAt ?? ''));
});

test('a deletion lasts until a device that knows of it takes it back, and then the messages return', () => {
  const hello = change('message', 'm', { conversationClientId: 'c', role: 'user', text: 'مرحبا', createdAt: LONG_AGO });
  const [made] = platform.push([conversation({ title: 'سفر' }), hello, task({ title: 'خبز' })]);
  // With a version the conversation goes to the trash and can return; without one the task is
  // deleted for good.
  const [deleted] = platform.push([
    { ...conversation({}, made?.version), op: 'delete' },
    { ...task({}), op: 'delete' },
  ]);
  expect(deleted?.version).toBeGreaterThan(made?.version ?? 0);

  // The tablet knows the conversation's version 2, but the deletion made it 3. For a task no
  // version helps: once deleted, it is not taken back.
  const unaware = [conversation({ title: 'سفر جديد' }, made?.version), task({ title: 'خبز' }, 99)];
  expect(platform.push(unaware, { device: 'tablet' }).map(({ status }) => status)).toEqual(['conflict', 'conflict']);
  // The message is left out here, since pulls pass over what belongs to a deleted conversation.
  const trashed = platform.pull();
  expect(trashed.changes.map(({ op, clientId }) => [op, clientId])).toEqual([
    ['delete', 'c'],
    ['delete', 't'],
  ]);

  platform.push([conversation({ title: 'سفر' }, deleted?.version)]);
  // The message was written before this cursor. It comes again only because taking the
  // conversation back gives its messages a new `writtenAt`, after that of the conversation.
  expect(platform.pull({ cursor: trashed.cursor }).changes.map(({ clientId }) => clientId)).toEqual(['c', 'm']);
});

// The word is put in every place where it could remain: title, message, note, older versions and
// the answered turn, which is kept apart from the shared rows. The conversation is in the trash
// first, so deleting for good must also empty a row that is deleted already.
test('of what was deleted for good no word stays on the account, and none comes late', () => {
  const say = (clientId: string) =>
    change('message', clientId, { conversationClientId: 'c', role: 'user', text: 'سرّ آخر', createdAt: LONG_AGO });
  const turn = { messageId: 'm', conversationId: 'c', command: 'سرّ', replyTo: '', replyText: '', durationMs: 0 };
  platform.account.mine(answeredTurns).add({ ...turn, reply: { reply: 'سرّ', assistantMessageId: 'r' } });
  const [made] = platform.push([conversation({ title: 'سرّ' }), say('m'), task({ title: 'سرّ', note: 'سرّ' })]);
  platform.push([{ ...conversation({}, made?.version), op: 'delete' }]);
  platform.push([
    { ...conversation({}), op: 'delete' },
    { ...task({}), op: 'delete' },
  ]);
  // An emptied, deleted conversation row stays behind, and by it a late message is known to have
  // no home.
  expect(platform.push([say('late')])).toMatchObject([{ status: 'rejected' }]);
  expect(JSON.stringify(platform.account.everything())).not.toContain('سرّ');
});

// Deleting an unknown record still leaves a deleted row, at version 2. The late push names version
// 1, which a device gives to what was never here, and so doesn't know of the deletion.
test('a push that arrives after the deletion of what it makes revives nothing', () => {
  platform.push([{ ...conversation({}), op: 'delete' }]);
  expect(platform.push([conversation({ title: 'سفر' }, 1)])).toMatchObject([{ status: 'conflict' }]);
});

// The message knows the conversation only as `id-1`. Once the conversation brings both names, its
// old date gives way to one millisecond after the message, and the message goes out under `c`, the
// first name. The push as `c2` finds the same row through the shared local id.
test('a conversation stays one under its local id, and after its messages in time', () => {
  const at = new Date().toISOString();
  platform.push([change('message', 'm', { conversationClientId: 'id-1', text: 'مرحبا', createdAt: at })]);
  const [made] = platform.push([conversation({ localId: 'id-1', updatedAt: LONG_AGO })]);
  expect(Date.parse(made?.updatedAt ?? '')).toBeGreaterThan(Date.parse(at));
  const again = platform.push([change('conversation', 'c2', { localId: 'id-1' })]);
  expect(again).toMatchObject([{ status: 'accepted', serverId: made?.serverId }]);
  expect(platform.pull().changes).toMatchObject([
    { kind: 'message', data: { conversationClientId: 'c' } },
    { kind: 'conversation', clientId: 'c' },
  ]);
});

// After the first page, `a` is written again and moves behind `c`. Skipping two rows would now
// pass over `c`; the cursor, which names the write of `b`, gives `c` and then `a`.
test('pages miss nothing that changes between them, and skip nothing that is dated long ago', () => {
  platform.push(['a', 'b', 'c'].map((id) => change('task', id, { title: id, updatedAt: LONG_AGO })));
  const first = platform.pull({ limit: '2' });
  platform.push([change('task', 'a', { title: 'new', updatedAt: LONG_AGO })]);
  const second = platform.pull({ cursor: first.cursor, limit: '2' });
  expect([first, second].map(({ changes }) => changes.map(({ clientId }) => clientId))).toEqual([
    ['a', 'b'],
    ['c', 'a'],
  ]);
  expect([first.hasMore, second.hasMore]).toEqual([true, false]);
  // `since` is compared with the time of writing, so all three come although their users' dates
  // are before it.
  expect(platform.pull({ since: LATER }).changes).toHaveLength(3);
});

test('a chat turn and its device write the same messages, at the same times', () => {
  const turn = { conversationId: 'c', messageId: 'm', command: 'مرحبا', replyTo: '', replyText: '', askedAt: LONG_AGO };
  shareTurn(platform.account.shared, { ...turn, reply: { reply: 'أهلًا', assistantMessageId: 'r' } });
  const shared = platform.pull().changes;
  // The time differs from the turn's on purpose: a message that is here already keeps its own, and
  // the push changes nothing.
  const message = { conversationClientId: 'c', replyTo: null, replyText: null, attachments: [], createdAt: LATER };
  const results = platform.push([
    change('message', 'm', { ...message, role: 'user', text: 'مرحبا' }),
    change('message', 'r', { ...message, role: 'assistant', text: 'أهلًا' }),
  ]);
  expect(results.map(({ version, updatedAt }) => [version, updatedAt])).toEqual(
    shared.map(({ version, updatedAt }) => [version, updatedAt]),
  );
  expect(platform.pull().changes).toEqual(shared);

  // This command reaches the limit and may be cut off, so the turn shares only its answer and
  // leaves the question to the device.
  const long = { ...turn, messageId: 'long', command: 'ن'.repeat(4000) };
  shareTurn(platform.account.shared, { ...long, reply: { reply: 'طويل', assistantMessageId: 'r2' } });
  expect(platform.pull().changes.map(({ clientId }) => clientId)).toEqual(['m', 'r', 'r2']);
});

// The same words come three seconds later, near enough for the turn to take the time of the first
// question. Both rows stay, as their ids differ.
test('a question that is asked again, as the first got no answer, is no copy of it', () => {
  const first = { conversationClientId: 'c', role: 'user', text: 'نعم', createdAt: LONG_AGO };
  platform.push([change('message', 'm', first)]);
  const askedAt = '2024-03-05T08:00:03.000Z';
  const turn = { conversationId: 'c', messageId: 'again', command: 'نعم', replyTo: '', replyText: '', askedAt };
  shareTurn(platform.account.shared, { ...turn, reply: { reply: 'تم', assistantMessageId: 'r' } });
  const [asked, again] = platform.pull().changes;
  expect([asked?.updatedAt, again?.updatedAt]).toEqual([LONG_AGO, LONG_AGO]);
});

test('what no device sends is refused, and the rest of the push goes on', () => {
  // In order: no record at all, no operation or id, a kind that is only a name inherited by plain
  // objects, and a message without a conversation. The task added below has a title that cannot be
  // made into a string; it is still accepted, so reading it must not throw.
  const bad = [null, { kind: 'task' }, change('constructor', 'x', {}), change('message', 'x', { text: 'no home' })];
  const statuses = platform.push([...bad, task({ title: { toString: null } })]).map(({ status }) => status);
  expect(statuses).toEqual(['rejected', 'rejected', 'rejected', 'rejected', 'accepted']);
  expect(() => platform.push(Array.from({ length: 51 }, () => task({})))).toThrow('50');
  expect(() => platform.push([task({})], { readOnly: true })).toThrow(expect.objectContaining({ status: 403 }));
});

function task(data: object, baseVersion?: number) {
  return change('task', 't', data, baseVersion);
}

function conversation(data: object, baseVersion?: number) {
  return change('conversation', 'c', data, baseVersion);
}

/**
 * Makes an upsert; tests that delete spread the result and replace `op`. Without `baseVersion`
 * such a deletion is for good.
 */
function change(kind: string, clientId: string, data: object, baseVersion?: number): SyncChange {
  return { opId: '', kind, op: 'upsert', clientId, baseVersion, data: { ...data } };
}

function openSync() {
  // Saving does nothing here, so what the pushes write stays in this object for as long as the
  // test runs.
  const store = { ...openStore('kept in memory alone'), save() {} };
  const call = (path: string, { account = 'salma', readOnly = false, body = {}, query = {} }) => {
    const route = syncRoutes(store).find((one) => one.path === `/api/vorla/sync/${path}`);
    const signedIn = { id: account, readOnly } as Account;
    const answer = route?.handle({ account: () => signedIn, body, query: new URLSearchParams(query) } as never);
    return (answer as { body: unknown }).body;
  };
  // Works on the same store and account as the calls below, so what a test writes here directly
  // shows up in its pulls.
  return {
    account: accountRecords(store, 'salma'),
    push(changes: unknown[], { device = 'phone', readOnly = false } = {}) {
      const { results } = call('push', { readOnly, body: { deviceId: device, changes } }) as {
        results: SyncPushResult[];
      };
      return results;
    },
    pull({ account, ...query }: Record<string, string> = {}) {
      return call('pull', { account, query }) as { changes: SyncPulledChange[]; hasMore: boolean; cursor: string };
    },
  };
}
