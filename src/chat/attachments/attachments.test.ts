/*
 * Follows attachments from being added to being delivered with a question, through failures,
 * restarts, conversations and changes of account. The store, the preview strip and the turn logic
 * are the app's own, while the platform and the model are replaced by objects whose promises stay
 * open until a test settles them. An upload is ended through end(), a turn through its answer, so
 * each test decides which comes first. The three records of uploads, turns and deletions are made
 * anew before each test, and afterEach settles what is still open.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import '../../avatar/avatar-circle';
import '../../boot/bridge';
import type { ChatMessage } from '../../store/app-state';
import { activeConversation, newConversation } from '../../store/conversations';
import { libraryWipe } from '../../store/file-library';
import { replaceState, state } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { applySyncChanges } from '../../store/sync/merge';
import { showPage } from '../../testing/page';
import { restart } from '../../testing/restart';
import type { ChatTurnOptions, ModelChatResult } from '../model-component';
import { noteModelComponent, sendMessage } from '../turn';
import { addAttachmentToChat, addLinkToChat } from './add-attachment';
import './preview-strip';
import { openAttachment } from './save-attachment';
import { removePendingAttachment, restorePendingAttachments, retryAttachmentUpload } from './uploads';

/** Uploads that the test ends as it likes, by the names of their files. */
let uploads: Map<string, { succeed: () => void; fail: (message: string) => void }>;
/**
 * In the order in which the model was asked, so turns[1] is the second request, whether it is a
 * new question or another try of the same one.
 */
let turns: { text: string | undefined; files: string[]; answer: (result: ModelChatResult) => void }[];
let deleted: string[];

beforeEach(async () => {
  showPage();
  vi.spyOn(console, 'info').mockReturnValue();
  replaceState(blankState());
  signIn('salma@example.com');
  uploads = new Map();
  turns = [];
  deleted = [];
  const upload = (name: string) =>
    new Promise((resolve, reject) => {
      // Set at the moment the app asks for an upload. A second upload of the same name replaces
      // the entry, so the map shows what was asked for last.
      uploads.set(name, {
        succeed: () => resolve({ id: `id of ${name}`, name, mime: '', size: 1, created_at: '', url: '/f' }),
        fail: (message) => reject(new Error(message)),
      });
    });
  window.BexaroPlatform = {
    // Members that a test needs to behave otherwise are replaced on this object with
    // Object.assign, which lasts until the next beforeEach.
    __uploadCheck: () => null,
    uploadFile: (_: Blob, name: string) => upload(name),
    uploadLink: upload,
    listSessionFiles: async () => [],
    deleteSessionFile: async (id: string) => deleted.push(id),
    healthWithRetry: async () => ({ reachable: true }),
    refreshSessionAsync: async () => ({ alreadyRunning: true }),
  } as unknown as Window['BexaroPlatform'];
  window.BexaroModel = {
    sendChat: (history, { attachments = [] }: ChatTurnOptions) =>
      new Promise((resolve) => {
        // The last entry of the history is the question itself; the files are noted by name, so
        // that a test can compare them with what it attached.
        turns.push({ text: history.at(-1)?.content, files: attachments.map(({ name }) => name), answer: resolve });
      }),
  };
  noteModelComponent();
});

afterEach(async () => {
  // Uploads that a test left open are rejected, so that no question goes on waiting for them.
  for (const upload of uploads.values()) upload.fail('');
  replaceState(blankState());
  // Settling an upload may let a further turn start, so every try answers all turns known by then.
  // Answering one twice does no harm, as a promise settles once. The send button being free again
  // shows that nothing is running.
  await vi.waitFor(() => {
    for (const turn of turns) turn.answer({ text: 'نهاية' });
    expect(document.getElementById('sendBtn')).toHaveProperty('disabled', false);
  });
});

function signIn(email: string): void {
  window.BexaroBridge.setRole('user', 'سلمى', email);
}

const attach = (name: string) => addAttachmentToChat(new File(['x'], name, { type: 'image/png' }));
const messages = (): ChatMessage[] => activeConversation()?.messages ?? [];
/**
 * The message of an attachment has the file's name, or the link's address, as its text, and is
 * found by it.
 */
const message = (name: string) => messages().find(({ text }) => text === name);
const uidOf = (name: string) => message(name)?.attach?.pendingUid ?? '';
/** What stands above the composer, the files that were not uploaded first. */
const cards = () => {
  // Opens the strip first if it is folded, so that all cards are counted.
  document.querySelector<HTMLElement>('#attachPreview [aria-expanded=false]')?.click();
  return [...document.querySelectorAll('.attach-card .name')].map((name) => name.textContent?.trim());
};
/**
 * For steps that leave nothing to wait for, above all where a test expects that something does not
 * happen.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve, 20));

/**
 * Waits until the upload has been asked for, so a test may call it before the app has come that
 * far. The reason is of use to fail alone.
 */
async function end(name: string, how: 'succeed' | 'fail' = 'succeed', why = 'الخادم مشغول'): Promise<void> {
  await vi.waitFor(() => expect([...uploads.keys()]).toContain(name));
  const upload = uploads.get(name);
  // Taken out before it is settled: a new try under the same name may be asked for during the wait
  // below, and deleting later would lose that entry.
  uploads.delete(name);
  upload?.[how](why);
  await settled();
}

test('a question waits for its photo, and leaves to the next one what was attached after it', async () => {
  await attach('before.png');
  await attach('broken.png');
  sendMessage('ما هذه؟');
  await attach('after.png');
  await end('before.png');
  // One of the two photos attached before the question has arrived, the other is still on its way,
  // so nothing may be sent yet.
  expect(turns).toEqual([]);
  await end('broken.png', 'fail');
  await end('after.png');
  // The failed photo no longer holds the question back, and after.png stays out although it has
  // arrived by now.
  expect(turns).toMatchObject([{ text: 'ما هذه؟', files: ['before.png'] }]);
  turns[0]?.answer({ text: 'قطة' });
  await settled();
  expect(cards()).toEqual(['broken.png', 'after.png']);
  sendMessage('وهذه؟');
  // Read without waiting: with no upload left open, the turn starts within sendMessage. The broken
  // photo is not taken along.
  expect(turns[1]?.files).toEqual(['after.png']);
});

test('a photo stays with its conversation, and its card says so in another one', async () => {
  sendMessage('صور المخبز');
  await attach('oven.png');
  await end('oven.png');
  // Hides the imported state within this test; it reads the line below the card's name.
  const state = () => document.querySelector('.attach-card .upload')?.textContent?.trim();
  expect(state()).toBe('أُرسل إلى المنصة ✓');
  newConversation();
  sendMessage('ما هذه؟');
  // The card names the conversation by its first question.
  expect(state()).toBe('يبقى مع محادثة «صور المخبز»');
  turns[0]?.answer({ text: 'جميلة' });
  await settled();
  // The first question left before the photo was attached, the second belongs to another
  // conversation, so neither carries it.
  expect(turns.map(({ files }) => files)).toEqual([[], []]);
});

test('a turn carries six files; a failed turn delivers none, and the seventh follows', async () => {
  const names = Array.from({ length: 7 }, (_, place) => `${place}.png`);
  for (const name of names) {
    await attach(name);
    // Each upload ends before the next file is attached, so the order of arrival is that of the
    // names.
    await end(name);
  }
  sendMessage('سؤال');
  // Files 0 to 5 go, and 6.png waits.
  expect(turns[0]?.files).toEqual(names.slice(0, 6));
  turns[0]?.answer({ error: 'BUSY', message: 'الخادم مشغول' });
  await settled();
  // After the error all seven are still above the composer; the next turn takes the same six
  // again, and only its answer frees the place for 6.png.
  expect(cards()).toEqual(names);
  sendMessage('مرة أخرى');
  expect(turns[1]?.files).toEqual(names.slice(0, 6));
  turns[1]?.answer({ text: 'وصلت' });
  await settled();
  sendMessage('والأخيرة');
  expect(turns[2]?.files).toEqual(['6.png']);
});

test('an attachment taken out during its upload frees the question, leaves the platform and stays away', async () => {
  await attach('slow.png');
  // Noted now, since the message is gone once the attachment is removed, and the sync change below
  // needs both.
  const { clientId = '', createdAt } = message('slow.png') ?? {};
  sendMessage('سؤال');
  removePendingAttachment(uidOf('slow.png'));
  await settled();
  expect(turns).toMatchObject([{ text: 'سؤال', files: [] }]);
  // The upload was not cut short by the removal. It still arrives, and its copy on the platform
  // has to be deleted then.
  await end('slow.png');
  expect(deleted).toEqual(['id of slow.png']);
  const data = { conversationClientId: activeConversation()?.clientId, role: 'user', text: 'slow.png', createdAt };
  // Plays another device's copy of the removed message coming in by sync. Under the same clientId
  // it must not appear again.
  applySyncChanges([{ kind: 'message', op: 'upsert', clientId, serverId: 7, updatedAt: createdAt, data }]);
  expect(messages().map(({ text }) => text)).toEqual(['سؤال']);
  expect(cards()).toEqual([]);
});

test('after a restart files and links that had not arrived go again by Retry, unless the device lost them', async () => {
  await attach('photo.png');
  addLinkToChat('https://example.com/');
  restart();
  // Drops the entries from before the restart, so that end() below waits for the upload that the
  // retry asks for.
  uploads.clear();
  await restorePendingAttachments();
  expect(cards()).toEqual(['photo.png', 'https://example.com/']);
  for (const name of ['photo.png', 'https://example.com/']) {
    expect(message(name)?.status).toBe('failed');
    retryAttachmentUpload(uidOf(name));
    await end(name);
    expect(message(name)).toMatchObject({ status: 'uploaded', attach: { serverFile: { name } } });
  }

  await attach('lost.png');
  restart();
  // The wipe takes the bytes from the device before the restoring looks for them, so there is
  // nothing left to send.
  await libraryWipe();
  await restorePendingAttachments();
  expect(message('lost.png')).toMatchObject({ status: 'failed', attach: { retryExpired: true } });
  expect(cards()).not.toContain('lost.png');
});

test('a photo that may be on the account goes up again only once that can be read', async () => {
  await attach('far.png');
  // A lost answer leaves open whether the file arrived. While the list of the account's files
  // can't be read either, a second upload might double it.
  const list = vi.fn().mockRejectedValue({ status: 502 });
  Object.assign(window.BexaroPlatform ?? {}, { listSessionFiles: list });
  await end('far.png', 'fail', 'Failed to fetch');
  // Still no new upload, unlike in the next test, where the list can be read.
  expect([message('far.png')?.status, uploads.size]).toEqual(['failed', 0]);
  list.mockResolvedValue([]);
  sendMessage('ما هذه؟');
  await end('far.png');
  expect(turns).toMatchObject([{ files: ['far.png'] }]);
});

test('what failed for want of a network goes up again at once, then with one question at each of its tries, and with no later one', async () => {
  const lost = 'Failed to fetch';
  await attach('far.png');
  // The first upload and the one that follows by itself both fail; after that the app rests until
  // a question is sent.
  for (const _ of ['at first', 'at once']) await end('far.png', 'fail', lost);
  expect([message('far.png')?.status, uploads.size]).toEqual(['failed', 0]);
  sendMessage('ما هذه؟');
  await end('far.png');
  expect(turns[0]).toMatchObject({ text: 'ما هذه؟', files: ['far.png'] });
  turns[0]?.answer({ text: 'قطة' });
  await settled();

  await attach('farther.png');
  restart();
  uploads.clear();
  sendMessage('وهذه؟');
  // This upload belongs to the question's first try. The turn then fails for want of a network
  // too, the question is tried again, and with it the file once more.
  await end('farther.png', 'fail', lost);
  turns[1]?.answer({ error: lost });
  await end('farther.png', 'fail', lost);
  expect(turns[2]).toMatchObject({ text: 'وهذه؟', files: [] });
  turns[2]?.answer({ text: 'لا أرى شيئاً' });
  await settled();
  sendMessage('شكراً');
  await settled();
  // Four turns: the first question, two tries of the second, and the thanks, which no longer bring
  // up the lost file.
  expect([turns.length, uploads.size]).toEqual([4, 0]);
});

test('a file that the platform does not take offers no further try, and an empty one is not attached', async () => {
  const refuse = async () => Promise.reject({ status: 415, message: 'نوع الملف غير مدعوم من المنصة' });
  Object.assign(window.BexaroPlatform ?? {}, { uploadFile: refuse });
  await attach('photo.heic');
  await vi.waitFor(() => expect(cards()).toEqual(['photo.heic']));
  // Both selectors are counted together: a retry button next to the card's one control would make
  // two.
  expect(document.querySelectorAll('[data-retry-attach], .attach-card .tap')).toHaveLength(1);
  await addAttachmentToChat(new File([], 'gone.png'));
  // The one message is that of photo.heic; the empty file added none.
  expect(messages()).toHaveLength(1);
});

test('a file that this phone still has is saved without the platform, also once another phone has deleted it there', async () => {
  const saveFile = vi.fn(() => '{"ok":true}');
  window.BexaroNative = { saveFile };
  await attach('عقد.pdf');
  await end('عقد.pdf');
  const { libraryId, serverFile } = message('عقد.pdf')?.attach ?? {};
  await openAttachment(String(libraryId), String(serverFile?.id));
  // The type is image/png in spite of the name, because attach() gives it to every file.
  expect(saveFile).toHaveBeenCalledWith(btoa('x'), 'عقد.pdf', 'image/png');
  delete window.BexaroNative;
});

test('what a guest attached is uploaded once they have signed in, also after a restart', async () => {
  window.BexaroBridge.setRole('guest');
  await attach('guest.png');
  expect([message('guest.png')?.status, uploads.size]).toEqual(['need-login', 0]);
  restart();
  signIn('salma@example.com');
  // Signing in is enough to start it; nobody taps Retry.
  await vi.waitFor(() => expect(uploads.size).toBe(1));
  await end('guest.png');
  expect(message('guest.png')?.status).toBe('uploaded');
});

test('an upload that outlives its session reaches its own conversation, and the question goes in nobody else’s name', async () => {
  await attach('mine.png');
  sendMessage('سؤال سلمى');
  signIn('omar@example.com');
  await settled();
  // For the second account there is neither a question sent nor a card, although the upload of the
  // first is still open.
  expect([turns, cards()]).toEqual([[], []]);
  // Ends while the other account is signed in; the result has to find its way to the conversation
  // it came from.
  await end('mine.png');
  signIn('salma@example.com');
  await vi.waitFor(() => expect(turns).toMatchObject([{ text: 'سؤال سلمى', files: ['mine.png'] }]));
  // Searches all conversations, so a second copy made by the change of account would be noticed.
  expect(state.conversations.flatMap((one) => one.messages).filter(({ text }) => text === 'mine.png')).toHaveLength(1);
});

test('a failed upload can be sent again after another account used the app', async () => {
  await attach('mine.png');
  await end('mine.png', 'fail');
  expect(message('mine.png')?.errorDetail).toBe('الخادم مشغول');
  signIn('omar@example.com');
  signIn('salma@example.com');
  // From here the map holds nothing but what the retry asks for.
  uploads.clear();
  retryAttachmentUpload(uidOf('mine.png'));
  await vi.waitFor(() => expect(uploads.size).toBe(1));
});
