/*
 * Checks the way of a conversation out to a file and back in, and the saving of that file on the
 * device. The first tests export and import through the shared state, which starts blank each
 * time, and feed the import malformed entries. The later ones read the transcript and its file
 * name, then save it through a host object on the window or, without one, as a browser download.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { signInAs } from '../testing/account';
import { exportConversation, exportConversationText } from './conversation-export';
import { importConversations } from './conversation-import';
import { addMessage, newConversation } from './conversations';
import { replaceState, state } from './live-state';
import { blankState } from './state-fields';

beforeEach(() => replaceState(blankState()));

// The host hangs on the window, outside the state that is replaced, so one left behind would take
// the saves of the next test.
afterEach(() => {
  window.BexaroNative = undefined;
});

test('an exported conversation comes back as a new one of whoever imports it, each message at its own time', () => {
  signInAs('a@example.com');
  const mine = newConversation();
  // Two equal texts, so that only their times and ids tell the copies apart.
  for (const text of ['نعم', 'نعم']) addMessage(mine.id, 'user', text);
  // Of these marks the copy may keep the pin alone. The trash, the category and the ids and sync
  // state of the account belong to the original.
  Object.assign(mine, { trashed: true, pinned: true, categoryId: 'c', serverId: 7, syncState: 'clean' });
  Object.assign(mine.messages[0] ?? {}, { createdAt: '2024-03-05T08:00:00.000Z', ts: '05/03/2024' });
  const file = exportConversationText(mine.id, 'json');

  // An empty address makes the importer a guest, whose conversations and messages start as "never"
  // synced.
  signInAs('');
  expect(importConversations(file?.text)).toEqual({ imported: 1, skipped: 0, error: null });
  const copy = state.conversations[0];
  expect(copy).toMatchObject({ title: 'نعم', trashed: false, pinned: true, categoryId: '', serverId: null });
  expect(copy).toMatchObject({ ownerEmail: '', syncState: 'never', createdAt: mine.createdAt });
  expect(copy?.messages.map(({ createdAt }) => createdAt)).toEqual(mine.messages.map(({ createdAt }) => createdAt));
  expect(copy?.messages[0]).toMatchObject({ role: 'user', ts: '05/03/2024', syncState: 'never' });
  const identities = [mine, copy]
    .flatMap((one) => [one, ...(one?.messages ?? [])])
    .flatMap((one) => [one?.id, one?.clientId]);
  // Two conversations with two messages each are six objects, and each has an id and a clientId:
  // twelve values, none shared between original and copy.
  expect(new Set(identities).size).toBe(12);
});

test('whatever a file holds, texts stay texts and the rest falls back', () => {
  // Parsed back from JSON, this has a toString that can't be called, so turning it into a string
  // with String() would throw.
  const unwritable = { toString: null };
  // The first message stays although its text is empty; its unknown role becomes "user" and its
  // unreadable time that of the conversation. The second has no text and the last is no record, so
  // both are dropped.
  const good = {
    title: unwritable,
    createdAt: '05/03/2024',
    updatedAt: 'soon',
    messages: [
      { role: '__proto__', text: '', ts: 5, createdAt: 'constructor' },
      { role: 'bexaro', text: unwritable },
      { role: 'bexaro', text: '<b>' },
      null,
    ],
  };
  const result = importConversations(JSON.stringify({ conversations: ['text', { title: 'no messages' }, good] }));
  // The counts are of conversations: the string and the entry without messages are skipped, while
  // messages dropped inside a good entry don't show.
  expect(result).toEqual({ imported: 1, skipped: 2, error: null });
  // The date is read with the day first, so 05/03/2024 is 5 March.
  const createdAt = '2024-03-05T00:00:00.000Z';
  expect(state.conversations).toMatchObject([
    {
      title: '',
      createdAt,
      updatedAt: expect.stringMatching(/^20\d\d-.*Z$/),
      messages: [
        { role: 'user', text: '', ts: expect.stringContaining('/'), createdAt },
        { role: 'bexaro', text: '<b>', createdAt },
      ],
    },
  ]);
  expect(importConversations('{').error).toBe('INVALID_JSON');
  expect(importConversations('[]').error).toBe('INVALID_FORMAT');
});

test('a transcript names who wrote what, under a name that a file can have', () => {
  const { id } = newConversation();
  expect(exportConversationText(id, 'txt')).toMatchObject({ filename: 'bexaro-chat.txt' });
  addMessage(id, 'user', 'كم؟\n1/2: "نصف"');
  addMessage(id, 'sys', 'انقطع الاتصال');
  addMessage(id, 'bexaro', 'نعم');
  const file = exportConversationText(id, 'txt');
  // The line break, the slash, the colon and both quotes each became a dash; the Arabic question
  // mark is allowed and stays.
  expect(file?.filename).toBe('كم؟-1-2- -نصف-.txt');
  expect(file?.text.split('\n').slice(-5)).toEqual(['', 'أنت: كم؟', '1/2: "نصف"', 'انقطع الاتصال', 'بكسارو: نعم']);
});

test.each([
  ['{"ok":true}', true],
  ['{"ok":false}', false],
  ['', false],
  ['no JSON', false],
])('the host that answers "%s" has the last word: %s', async (answer, saved) => {
  const { id } = newConversation();
  const download = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => {});
  const saveFile = vi.fn<(content: string, name: string, type: string) => string>(() => answer);
  window.BexaroNative = { saveFile };
  expect(await exportConversation(id, 'txt')).toBe(saved);
  const [content = '', name, type] = saveFile.mock.calls[0] ?? [];
  // The host gets base64 of UTF-8 bytes. atob gives one character for each byte, so Arabic text is
  // readable only after decoding.
  const bytes = Uint8Array.from(atob(content), (letter) => letter.charCodeAt(0));
  expect(new TextDecoder().decode(bytes)).toBe(exportConversationText(id, 'txt')?.text);
  expect([name, type]).toEqual(['bexaro-chat.txt', 'text/plain;charset=utf-8']);
  // A host that refuses must not set off a download as well.
  expect(download).not.toHaveBeenCalled();

  window.BexaroNative = undefined;
  expect(await exportConversation(id, 'txt')).toBe(true);
  expect(download).toHaveBeenCalledOnce();
  download.mockRestore();
});
