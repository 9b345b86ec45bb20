/*
 * Passes finished replies to `handleModelReply` and checks what becomes of them in the
 * conversation, on the page, in storage, in speech and in the avatar. Each test starts with a new
 * page, a blank state and an empty conversation on the home screen. Spies and fake timers outlive
 * that reset, so the tests that set them undo them at their end.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import '../platform';
import { t } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import { toast } from '../shell/kit/toast';
import { currentRoom } from '../shell/rooms';
import { currentScreen, showScreen } from '../shell/screens';
import { onWaitingChange } from '../shell/waiting-changes';
import { noteAccountChange } from '../store/account';
import type { Conversation } from '../store/app-state';
import { addMessage, newConversation } from '../store/conversations';
import { KEY } from '../store/key-value-store';
import { replaceState, state } from '../store/live-state';
import { writeDue } from '../store/persistence';
import { blankState } from '../store/state-fields';
import { signInAs } from '../testing/account';
import { showPage } from '../testing/page';
import { afterFrame } from '../util/async';
import { speech } from '../voice/speech';
import { openConnectAction } from './connect-address';
import { renderChat } from './conversation-view';
import { handleModelReply } from './reply';

let conversation: Conversation;

// The state is replaced before the conversation is made, or the conversation would be lost with
// the old state. The tests then read `conversation.messages` directly, so this has to stay the
// very object that the store changes.
beforeEach(() => {
  showPage();
  replaceState(blankState());
  showScreen('home');
  conversation = newConversation();
});

const ask = (text: string) => addMessage(conversation.id, 'user', text)?.id;
/**
 * Finds the first reply only; a test with several looks at the message list itself.
 */
const reply = () => conversation.messages.find(({ role }) => role === 'bexaro');

test('a reply brings what the user sees of it, and no more', () => {
  // Each part is trimmed in its own way: the label of 130 letters is cut to 120, the blank one is
  // dropped, and any status but 'failed' becomes 'done'. Of the memories only their number stays,
  // and a translation without a name is called by its language code.
  const full = {
    thinking: {
      activityId: 'a1',
      steps: [{ label: 'س'.repeat(130), status: 'skipped' }, { label: ' ' }, { label: 'x', status: 'failed' }],
    },
    memoryUsed: [{}, {}],
    translation: { targetLang: 'fr' },
    media: { kind: 'image', source: 'model', dataUrl: 'data:image/png;base64,AAAA' },
  };
  handleModelReply(conversation.id, { text: 'رد', full }, ask('سؤال'));
  expect(reply()).toMatchObject({
    thinking: {
      activityId: 'a1',
      steps: [
        { label: 'س'.repeat(120), status: 'done' },
        { label: 'x', status: 'failed' },
      ],
    },
    memoryUsedCount: 2,
    translation: { targetLang: 'fr', targetName: 'fr' },
    media: { kind: 'image', source: 'model' },
  });
  // A picture from the model is kept apart under the message's id, so the state stays small while
  // the page can still show it.
  expect(JSON.stringify(state)).not.toContain('base64');
  expect(document.querySelector('.msg img')?.getAttribute('src')).toBe('data:image/png;base64,AAAA');
});

// Another site's video gets 'none', so nothing is loaded from there before it is played. Where no
// address comes out, no video element is drawn, and both expected values are undefined.
test.each([
  ['/clips/1.webm', `${location.origin}/clips/1.webm`, 'metadata'],
  ['https://elsewhere.example/1.webm', 'https://elsewhere.example/1.webm', 'none'],
  ['//elsewhere.example/1.webm', undefined, undefined],
  ['file:///sdcard/1.webm', undefined, undefined],
])('a video at %s is looked for at %s, and before anybody plays it: %s', (url, source, preload) => {
  handleModelReply(conversation.id, { text: 'رد', full: { media: { kind: 'video', url } } }, ask('سؤال'));
  const video = document.querySelector<HTMLVideoElement>('#chatLog video');
  expect([video?.getAttribute('src'), video?.preload]).toEqual([source, preload]);
});

test('no picture is fetched from anywhere, also not for a stored message', () => {
  const media = { kind: 'image' as const, source: 'artwork', dataUrl: 'https://elsewhere.example/?secret' };
  handleModelReply(conversation.id, { text: 'رد', full: { media } }, ask('سؤال'));
  expect(reply()?.media).toBeUndefined();
  // Added past `handleModelReply`, which would have dropped the media. So this checks the drawing
  // by itself: it tests the picture data again and shows a line of text instead of an image.
  addMessage(conversation.id, 'bexaro', 'من قبل', { media });
  renderChat();
  expect(document.querySelector('#chatLog img')).toBeNull();
});

// The synced copy has the platform's id but no `requestId` yet, so it counts as the answer to this
// request. It is filled in where it stands, and the conversation keeps two messages instead of
// three.
test('a reply that the sync brought first is completed', () => {
  const requestId = ask('سؤال');
  addMessage(conversation.id, 'bexaro', 'رد', { clientId: 'platform-1' });
  handleModelReply(
    conversation.id,
    { text: 'رد', assistantMessageId: 'platform-1', full: { memoryUsed: [{}] } },
    requestId,
  );
  expect(conversation.messages).toHaveLength(2);
  expect(reply()).toMatchObject({ clientId: 'platform-1', memoryUsedCount: 1, requestId });
});

test('a reply completes no message but its own', () => {
  const request = addMessage(conversation.id, 'user', 'سؤال', { clientId: 'taken' });
  // The id belongs to the user's own message, so the reply is added as a new one and does not take
  // that id.
  handleModelReply(conversation.id, { text: 'رد', assistantMessageId: 'taken' }, request?.id);
  handleModelReply(conversation.id, { text: 'رد أول', assistantMessageId: 'platform-1' }, ask('أول'));
  // The same platform id again, but the message that holds it answers another request. It must
  // keep its text, and the second reply gets an id of its own.
  handleModelReply(conversation.id, { text: 'رد ثان', assistantMessageId: 'platform-1' }, ask('ثان'));
  expect(conversation.messages.map(({ text }) => text)).toEqual(['سؤال', 'رد', 'أول', 'رد أول', 'ثان', 'رد ثان']);
  // Six messages with six different ids: neither clash has left a duplicate.
  expect(new Set(conversation.messages.map(({ clientId }) => clientId)).size).toBe(6);
});

test('a reply opens one page of the platform and no other site: that waits for a tap, and tells where it leads', () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  const secret = 'https://elsewhere.example/?secret';
  // With 66 pages, the first is opened and the other 65 each fail with the same text key. Failures
  // are gathered in a set, so a single line tells of them all.
  const pages = Array.from({ length: 66 }, (_, place) => ({ type: 'open', url: `/page/${place}` }));
  const actions = [{ type: 'open', url: secret }, ...pages, { type: 'open', url: secret }];
  handleModelReply(conversation.id, { text: 'تم', full: { actions } }, ask('سؤال'));
  expect(open.mock.calls.map(([address]) => address)).toEqual([`${location.origin}/page/0`]);
  expect(conversation.messages.filter(({ role }) => role === 'sys')).toHaveLength(1);
  const buttons = [...document.querySelectorAll<HTMLElement>('.msg [data-connect-url]')];
  // The foreign address came twice and gives one button, which shows the host without the query.
  expect(buttons.map(({ textContent }) => textContent?.trim())).toEqual(['افتح elsewhere.example']);
  openConnectAction(buttons[0] as HTMLElement);
  // A tap opens the full address, query included.
  expect(open.mock.lastCall?.[0]).toBe(secret);
  open.mockRestore();
});

test('the offer to build a skill speaks of the request that was answered, not of the last one', () => {
  // Long enough for an offer, which needs at least 10 characters; 'قصير' below has four and gets
  // none, although the reply holds the same marker.
  const requestId = ask('احجز لي طاولة للعشاء');
  ask('وشيئاً آخر لا علاقة له');
  handleModelReply(conversation.id, { text: 'لا أستطيع الحجز بعد.' }, requestId);
  expect(reply()?.skillBuildOffer).toEqual({ description: 'احجز لي طاولة للعشاء' });
  handleModelReply(conversation.id, { text: 'لا أستطيع' }, ask('قصير'));
  expect(conversation.messages.at(-1)?.skillBuildOffer).toBeUndefined();
});

test('what the device can not do leaves a line, and nothing is claimed', () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  // 'skills' leads to the room 'workshop'. 'constructor' has no entry in the map of destinations,
  // where a plain object would have found an inherited member. The unknown last type is passed
  // over without a line.
  const actions = [
    { type: 'navigate', route: 'skills' },
    { type: 'navigate', route: 'constructor' },
    { type: 'open', url: '/plans' },
    { type: 'open', url: 'javascript:alert(1)' },
    { type: 'close-modal' },
    { type: 'export' },
    { type: 'done-on-the-platform' },
  ];
  handleModelReply(conversation.id, { text: 'تم', full: { actions } }, ask('سؤال'));
  expect([currentScreen, currentRoom]).toEqual(['room', 'workshop']);
  expect(open.mock.calls.map(([address]) => address)).toEqual([`${location.origin}/plans`]);
  // The unknown route and the unusable address share one line; the other two are for nothing to
  // close and nothing to export.
  expect(conversation.messages.filter(({ role }) => role === 'sys')).toHaveLength(3);
  open.mockRestore();
});

test('what the platform asks is told of at once, and named by the alert', async () => {
  signInAs('a@example.com');
  // A conversation made before the sign-in may belong to the account before it, and a reply to one
  // that is not visible is saved without going on to the requests.
  conversation = newConversation();
  const told = vi.fn();
  onWaitingChange(told);
  handleModelReply(conversation.id, { text: 'أحتاج موافقتك', full: { requests: [{ id: 1 }] } }, ask('أرسل البريد'));
  expect(told).toHaveBeenCalledOnce();
  document.querySelector<HTMLElement>('#toast.show .toast-action')?.click();
  expect(currentScreen).toBe('approvals');
});

test('an action that fails takes nothing else of the reply with it', () => {
  // Opening the page throws here. The error is caught for that one action and becomes a line in
  // the conversation, and the steps after it still run: saving, drawing and filing the approval.
  window.BexaroNative = {
    http: () => '',
    openUrl() {
      throw new Error('no browser');
    },
  };
  const full = { actions: [{ type: 'open', url: '/plans' }], approval: { title: 'ورقة' } };
  handleModelReply(conversation.id, { text: 'رد', full }, ask('سؤال'));
  // Removed at once, or later tests would open pages through the throwing bridge.
  delete window.BexaroNative;
  expect(conversation.messages.map(({ role }) => role)).toEqual(['user', 'bexaro', 'sys']);
  writeDue();
  expect(localStorage.getItem(KEY)).toContain(reply()?.id);
  expect(state.decisions).toHaveLength(1);
});

test('a reply that is not read aloud leaves the reading of another alone', () => {
  const speak = vi.spyOn(speechSynthesis, 'speak').mockImplementation(() => {});
  speech.read('رد طويل', () => {}, 'm1');
  // A bare string without a request id. Reading aloud is off, so the path that stops an earlier
  // reading is not taken.
  handleModelReply(conversation.id, 'رد');
  expect(speech.reading).toBe('m1');
  speech.stop();
  speak.mockRestore();
});

test('what is read aloud is not announced as well, unless nobody could hear it', async () => {
  renderChat();
  const speak = vi.spyOn(speechSynthesis, 'speak').mockImplementation(() => {});
  state.settings.readAloud = true;
  handleModelReply(conversation.id, 'رد مسموع');
  // Waits a frame, so that an announcement would have had time to appear; checked at once, the
  // empty text would prove little.
  await new Promise((shown) => afterFrame(() => shown(undefined)));
  expect(byId('said').textContent).toBe('');
  const [[utterance] = []] = speak.mock.calls;
  if (!utterance) throw new Error('Nothing was read');
  // Ends the reading as a browser without a working voice does. Only now is the text announced,
  // because nobody has heard it.
  utterance.dispatchEvent(new SpeechSynthesisErrorEvent('error', { error: 'synthesis-failed', utterance }));
  await vi.waitFor(() => expect(byId('said').textContent).toBe('رد مسموع'));
  speak.mockRestore();
});

test('a reply that comes while somebody speaks is read after them, unless a newer message has come', () => {
  vi.useFakeTimers();
  const read = vi.spyOn(speech, 'read').mockImplementation(() => {});
  const mayRead = vi.spyOn(speech, 'mayRead').mockReturnValue(false);
  state.settings.readAloud = true;
  // Each reply looks every 500 ms whether it may be read. At its first look this one is no longer
  // the newest message and gives up, while the second keeps looking.
  handleModelReply(conversation.id, 'رد أول');
  handleModelReply(conversation.id, 'رد ثانٍ');
  vi.advanceTimersByTime(5000);
  expect(read).not.toHaveBeenCalled();
  mayRead.mockReturnValue(true);
  // One more look is enough once reading is allowed.
  vi.advanceTimersByTime(500);
  expect(read.mock.calls.map(([text]) => text)).toEqual(['رد ثانٍ']);
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('a phone without a voice says once why every reply is silent', async () => {
  const speak = vi.spyOn(speechSynthesis, 'speak');
  const told: boolean[] = [];
  // The first round expects the notice, so speech must not count as mute from a failed reading in
  // an earlier test.
  noteAccountChange();
  // The notice comes with the first failure and stays away at the second. The undefined round ends
  // well, so the failure after it is news again.
  for (const error of ['synthesis-failed', 'synthesis-failed', undefined, 'synthesis-failed'] as const) {
    speak.mockImplementation((utterance) => {
      const end = error
        ? new SpeechSynthesisErrorEvent('error', { error, utterance })
        : new SpeechSynthesisEvent('end', { utterance });
      // Sent after `speak` has returned, as a real utterance also ends later and not within the
      // call.
      queueMicrotask(() => utterance.dispatchEvent(end));
    });
    // Clears the notice of the round before, which would otherwise be counted again.
    toast('');
    state.settings.readAloud = true;
    handleModelReply(conversation.id, 'رد');
    await vi.waitFor(() => expect(speech.isReading()).toBe(false));
    told.push(byId('toast').textContent?.includes(t('voiceReadUnavailable')) === true);
  }
  expect(told).toEqual([true, false, false, true]);
  speak.mockRestore();
});

test('a reading ends when another conversation opens', () => {
  const speak = vi.spyOn(speechSynthesis, 'speak').mockImplementation(() => {});
  renderChat();
  speech.read('رد طويل', () => {}, 'm1');
  // Drawing the same conversation again must not cut the reading off; only the change of
  // conversation below does.
  renderChat();
  expect(speech.reading).toBe('m1');
  newConversation();
  renderChat();
  expect(speech.reading).toBeUndefined();
  speak.mockRestore();
});

test('a reply that comes under another screen is read until the next one opens, unless that shows it', () => {
  const speak = vi.spyOn(speechSynthesis, 'speak').mockImplementation(() => {});
  state.settings.readAloud = true;
  // Home shows the conversation, so the reading goes on there; tasks does not, so it ends.
  for (const next of ['home', 'tasks'] as const) {
    showScreen('library');
    handleModelReply(conversation.id, 'رد طويل');
    showScreen(next);
    expect(speech.isReading()).toBe(next === 'home');
  }
  speak.mockRestore();
});

test('the avatar speaks for a moment, and a stopped reading lets it rest too', async () => {
  // Loaded before `BexaroAvatarUI` is read, since the import is what puts it on `window`.
  await import('../avatar/avatar-circle');
  vi.useFakeTimers();
  const avatar = window.BexaroAvatarUI;
  handleModelReply(conversation.id, 'رد');
  expect(avatar?.state).toBe('speaking');
  // Stands for a turn that starts within the three seconds. When the timer fires, the avatar is no
  // longer 'speaking', so it is left at work.
  avatar?.setState('working');
  vi.advanceTimersByTime(3000);
  expect(avatar?.state).toBe('working');

  state.settings.readAloud = true;
  const speak = vi.spyOn(speechSynthesis, 'speak').mockImplementation(() => {});
  // A reply that is read aloud sets no timer, so the avatar can come to rest only through the end
  // of the reading, which the toggle brings about.
  handleModelReply(conversation.id, 'رد طويل');
  expect(avatar?.state).toBe('speaking');
  const { toggleReadAloud } = await import('../voice/read-aloud');
  toggleReadAloud();
  expect(avatar?.state).toBe('waiting');
  speak.mockRestore();
  vi.useRealTimers();
});
