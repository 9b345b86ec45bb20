/*
 * Follows changes through a whole push: records are edited, collected, answered by a pretended
 * platform through markSynced, and collected again to see what still waits. The helper accept
 * plays the platform and can let edits happen between collection and answer, which is where most
 * of the rules lie. An empty list from waiting means that everything is settled.
 */
import { beforeEach, expect, test } from 'vitest';
import { signInAs } from '../../testing/account';
import { waitingChange, waitingTask } from '../../testing/waiting-records';
import { addMessage, newConversation, restoreConversation, trashConversation } from '../conversations';
import { replaceState, state } from '../live-state';
import { blankState } from '../state-fields';
import { addMemoryItem, deleteRecord } from '../tasks-and-memory';
import { deleteForGood } from '../trash';
import { collectSyncChanges } from './local-changes';
import { markSynced } from './push-results';

const LATER = '2099-01-01T00:00:00.000Z';

beforeEach(() => {
  replaceState(blankState());
  signInAs('a@example.com');
  // These are the values the devices agreed on. Without them settingsToPush would return a change
  // each time, and every list below would hold a settings entry.
  state.sync.settingsSynced = { lang: 'ar', theme: 'dark' };
});

/** What waits for the next push, in short. */
function waiting(): string[] {
  // A deletion has neither title nor text here, so trim leaves just its operation and kind.
  return collectSyncChanges().changes.map(({ kind, op, data }) =>
    `${op} ${kind} ${data?.title ?? data?.text ?? ''}`.trim(),
  );
}

/** The platform takes everything that waits, as its next version. */
function accept(meanwhile = () => {}): void {
  // The changes are collected before meanwhile runs, so its edits are missing from what the
  // platform answers, and markSynced has to notice them.
  const { changes } = collectSyncChanges();
  meanwhile();
  // A record first sent with version 1 comes back as version 2. A change that carries no time of
  // its own is answered with LATER.
  markSynced(
    changes.map(({ kind, op, clientId, baseVersion = 0, data }, place) => ({
      kind,
      op,
      clientId,
      status: 'accepted',
      serverId: place + 1,
      version: baseVersion + 1,
      updatedAt: data?.updatedAt ?? data?.createdAt ?? LATER,
    })),
  );
}

test('only the account’s own changes go out, each conversation before its messages, and no empty one', () => {
  signInAs('');
  addMessage(newConversation().id, 'user', 'كضيف');
  waitingTask({ title: 'كضيف' });
  expect(collectSyncChanges()).toEqual({ changes: [], reason: 'GUEST_NO_SYNC' });
  signInAs('b@example.com');
  waitingTask({ title: 'لسامر' });
  deleteRecord('task', waitingTask({ title: 'محذوفة' }));
  signInAs('a@example.com');
  const { id } = newConversation();
  addMessage(id, 'user', 'سؤال');
  addMessage(id, 'sys', 'تنبيه');
  const trashed = newConversation();
  addMessage(trashed.id, 'user', 'في السلة');
  trashConversation(trashed.id);
  newConversation();
  addMemoryItem(' ');
  addMemoryItem('ق'.repeat(300));
  deleteRecord('memory', addMemoryItem('حُذفت'));
  // The trashed conversation goes out as a deletion without its message, the empty conversation
  // and the blank memory item leave nothing, and 300 letters of memory are cut to 180. Nothing
  // made as a guest or under the other account appears, not even the deletion.
  expect(waiting()).toEqual([
    'delete conversation',
    'upsert conversation سؤال',
    'upsert message سؤال',
    'upsert message تنبيه',
    `upsert memory ${'ق'.repeat(180)}`,
    'delete memory',
  ]);
  accept();
  expect(waiting()).toEqual([]);
});

test('a message whose file came to the account after it goes out once more, and names the file', () => {
  const message = addMessage(newConversation().id, 'user', 'قطة.png', {
    attach: { libraryId: 'l', name: 'قطة.png', type: 'image/png', size: 9 },
  });
  accept();
  expect(waiting()).toEqual([]);
  // Nothing marks the message as changed here; collecting alone must notice the file. The name
  // stays the one it was picked under, because takeFile on another phone compares it with the
  // message's text.
  Object.assign(message?.attach ?? {}, { serverFile: { id: 'f', name: 'renamed.png', url: '/f' } });
  expect(collectSyncChanges().changes.map(({ data }) => data?.attachments)).toEqual([
    [{ id: 'f', name: 'قطة.png', mime: 'image/png', size: 9, url: '/f' }],
  ]);
  // Once attachments are filled, nameFile leaves the message alone, so it does not go out a third
  // time.
  accept();
  expect(waiting()).toEqual([]);
});

test('what is edited while its push is under way goes out again', () => {
  const task = waitingTask({ title: 'قبل' });
  const conversation = newConversation();
  const trashed = newConversation();
  addMessage(trashed.id, 'user', 'رجعت');
  trashConversation(trashed.id);
  const untouched = waitingTask({ title: 'كما هي' });
  // Four things happen before the answer comes: a sent task is edited, a conversation too empty to
  // be sent gets its first message, a trashed one is restored, and the theme is switched.
  accept(() => {
    waitingChange(task, { title: 'بعد' });
    addMessage(conversation.id, 'user', 'سؤال');
    restoreConversation(trashed.id);
    state.theme = 'light';
  });
  expect(untouched).toMatchObject({ syncState: 'clean', serverId: expect.any(Number), version: 2 });
  expect(waiting()).toEqual([
    'upsert conversation رجعت',
    'upsert message رجعت',
    'upsert conversation سؤال',
    'upsert message سؤال',
    'upsert task بعد',
    'upsert settings',
  ]);
  // The edited task still takes the version from the answer, so its next change is based on 2 and
  // not on the 1 it was first sent with.
  expect(collectSyncChanges().changes.find(({ kind }) => kind === 'task')?.baseVersion).toBe(2);
});

test('a refused change is kept with the platform’s copy, goes out again, and is settled with its acceptance', () => {
  const tasks = Array.from({ length: 25 }, (_, number) => waitingTask({ title: `${number}` }));
  const refused = tasks.map(({ clientId }) => ({
    kind: 'task',
    op: 'upsert',
    clientId,
    status: 'conflict',
    serverData: 7,
  }));
  // Answers that fit no record must pass without harm: a null, and a kind that SYNC_KINDS does not
  // list, for which recordsOfKind gives an empty list.
  markSynced([...refused, null, { kind: 'constructor', clientId: '__proto__', status: 'accepted' }]);
  // All 25 refused tasks still wait, but the list of conflicts keeps 20, with the last refusal in
  // front.
  expect(state.sync).toMatchObject({ conflictsCount: 20, pendingCount: 25 });
  expect(state.sync.conflicts[0]).toEqual({ kind: 'task', clientId: tasks[24]?.clientId, serverData: 7 });
  accept();
  expect(state.sync).toMatchObject({ conflictsCount: 0, pendingCount: 0, conflicts: [] });
});

test('a change is later than the copy that it was made to, also where this device’s clock is slow', () => {
  const task = waitingTask({ title: 'من جهاز آخر' });
  task.updatedAt = LATER;
  waitingChange(task, { done: true });
  // One millisecond past the copy's time is enough, as the merge goes by these times.
  expect(task.updatedAt).toBe('2099-01-01T00:00:00.001Z');
});

test('what is deleted for good while the trash is told of it is told once more', () => {
  const { id } = newConversation();
  addMessage(id, 'user', 'سرّ');
  accept();
  trashConversation(id);
  // The answer belongs to the trash's deletion, which named a version. settleResults therefore
  // leaves the final deletion unsettled, and it goes out by itself.
  accept(() => deleteForGood(id));
  expect(waiting()).toEqual(['delete conversation']);
  accept();
  expect(waiting()).toEqual([]);
});
