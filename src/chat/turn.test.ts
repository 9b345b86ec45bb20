import { html } from 'lit-html';
import { guard } from 'lit-html/directives/guard.js';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import '../avatar/avatar-circle';
import '../boot/bridge';
import { noteAccountChange, noteSessionChange } from '../store/account';
import type { ChatMessage } from '../store/app-state';
import {
  addMessage,
  archiveConversation,
  getConversation,
  newConversation,
  restoreConversation,
  trashConversation,
  unarchiveConversation,
} from '../store/conversations';
import { KEY } from '../store/key-value-store';
import { replaceState, state } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { applySyncChanges } from '../store/sync/merge';
import { pageMerged } from '../store/sync/round-news';
import { showPage } from '../testing/page';
import { homeStrips } from './home-strips';
import { onLogTap } from './log-taps';
import type { ChatHistoryEntry, ChatTurnOptions, ModelChatResult } from './model-component';
import { setPendingReply } from './pending-reply';
import { flushWaitingOnReconnect, noteModelComponent, resendMessage, sendMessage, setModelReady } from './turn';

/** A turn that the model component was given, to be answered by the test. */
interface Asked {
  text: string | undefined;
  history: ChatHistoryEntry[];
  options: Partial<ChatTurnOptions>;
  answer: (result: ModelChatResult | undefined) => Promise<void>;
  fail: (error: unknown) => Promise<void>;
}

let asked: Asked[];
let reachable: boolean;

beforeEach(() => {
  vi.useFakeTimers();
  showPage();
  replaceState(blankState());
  asked = [];
  reachable = true;
  window.BexaroModel = {
    sendChat: (history, options) =>
      new Promise((resolve, reject) => {
        const settled = async (settle: () => void) => {
          settle();
          await vi.advanceTimersByTimeAsync(0);
        };
        asked.push({
          text: history.at(-1)?.content,
          history,
          options,
          answer: (result) => settled(() => resolve(result)),
          fail: (error) => settled(() => reject(error)),
        });
      }),
  };
  window.BexaroPlatform = {
    healthWithRetry: async () => ({ reachable }),
    refreshSessionAsync: async () => ({ alreadyRunning: true }),
  } as unknown as Window['BexaroPlatform'];
  noteModelComponent();
});

/** Lets whatever is under way come to its end, so that the next test begins with an idle app. */
afterEach(async () => {
  replaceState(blankState());
  reachable = true;
  for (const turn of asked) await turn.answer({ text: 'نهاية' });
  document.getElementById('composerInput')?.blur();
  await vi.advanceTimersByTimeAsync(300000);
  vi.useRealTimers();
});

function messages(): ChatMessage[] {
  return state.conversations[0]?.messages ?? [];
}

function told(): string[] {
  return messages().map(({ role, text, status }) => `${role}: ${text}${status === 'waiting' ? ' …' : ''}`);
}

function signIn(email: string): void {
  window.BexaroBridge.setRole('client', 'ليان', email);
}

const offline = { status: 0, timeout: true, message: 'المنصة في وضع السكون' };

test('each message has a turn of its own, in order, and the history leaves out what waits', async () => {
  sendMessage('أول');
  sendMessage('ثان');
  sendMessage('ثالث');
  expect(asked).toHaveLength(1);
  expect(asked[0]?.history).toEqual([{ role: 'user', content: 'أول' }]);
  await asked[0]?.answer({ text: 'رد أول' });
  expect(asked[1]?.history.map(({ content }) => content)).toEqual(['أول', 'رد أول', 'ثان']);
  await asked[1]?.answer({ text: 'رد ثان' });
  await asked[2]?.answer({ text: 'رد ثالث' });
  expect(asked.map(({ options }) => options.messageId)).toEqual(
    messages()
      .slice(0, 3)
      .map(({ clientId }) => clientId),
  );
  expect(told()).toEqual([
    'user: أول',
    'user: ثان',
    'user: ثالث',
    'bexaro: رد أول',
    'bexaro: رد ثان',
    'bexaro: رد ثالث',
  ]);
});

test('the history holds only what the two have said, also when a file brought other lines', async () => {
  addMessage(newConversation().id, 'system' as ChatMessage['role'], 'سطر حالة');
  sendMessage('سؤال');
  expect(asked[0]?.history).toEqual([{ role: 'user', content: 'سؤال' }]);
});

test('a refused message steps aside for the next one and goes again only by its own button', async () => {
  sendMessage('مرفوضة');
  sendMessage('التالية');
  await asked[0]?.fail({ status: 500, message: 'الخادم مشغول' });
  expect(asked[1]?.text).toBe('التالية');
  await asked[1]?.answer({ text: 'تم' });
  expect(messages()[2]).toMatchObject({ role: 'sys', errorDetail: 'الخادم مشغول' });
  flushWaitingOnReconnect();
  await vi.advanceTimersByTimeAsync(60000);
  expect(asked).toHaveLength(2);
  expect(told()[0]).toBe('user: مرفوضة …');
  resendMessage(messages()[0]?.id ?? '');
  expect(asked[2]?.text).toBe('مرفوضة');
  await asked[2]?.answer({ text: 'تم' });
  expect(messages()[0]).toMatchObject({ status: 'sent' });
});

test('a refused message that is sent again without a model component is remembered as waiting', async () => {
  sendMessage('سؤال');
  await asked[0]?.fail({ status: 500 });
  setModelReady(false);
  reachable = false;
  sendMessage('آخر');
  resendMessage(messages()[0]?.id ?? '');
  expect(localStorage.getItem(KEY)).not.toContain('"refused":true');
});

test.each([
  ['an empty text', { text: '' }],
  ['nothing', undefined],
  ['a code without words', { error: 'NO_ROUTE_AVAILABLE' }],
])('%s is no answer: the message waits and the user is told', async (_, result) => {
  sendMessage('سؤال');
  await asked[0]?.answer(result);
  expect(told()).toEqual(['user: سؤال …', expect.stringContaining('sys: تعذّر إرسال رسالتك الآن')]);
});

test('a platform that answers health but no turn is asked every 8 seconds until the first deadline, then once more', async () => {
  sendMessage('سؤال');
  const failEach = async (ms: number) => {
    for (const end = Date.now() + ms; Date.now() < end; await vi.advanceTimersByTimeAsync(4000)) {
      const open = asked.at(-1);
      await open?.fail(offline);
    }
  };
  await failEach(149000);
  // The first turn, the one after the first health check, and one for each pause.
  expect(asked.length).toBeGreaterThan(15);
  expect(asked.length).toBeLessThan(22);
  await failEach(10000);
  const first = asked.length;
  expect(messages()[0]).toMatchObject({ status: 'waiting', waitExpired: true });
  expect(document.getElementById('connBadge')?.className).toContain('st-offline');
  await failEach(15000);
  expect(asked).toHaveLength(first);
  await failEach(170000);
  const second = asked.length;
  expect(second).toBeGreaterThan(first + 10);
  await failEach(300000);
  expect(asked).toHaveLength(second);
});

test('a platform that sleeps is woken: one note, the message goes out once, the answer comes', async () => {
  reachable = false;
  sendMessage('سؤال');
  await asked[0]?.fail(new TypeError('Failed to fetch'));
  sendMessage('وآخر');
  expect(document.getElementById('connBadge')?.textContent).toBe('جاري تجهيز بكسارو…');
  await asked[1]?.fail(offline);
  await vi.advanceTimersByTimeAsync(20000);
  expect(told().filter((line) => line.startsWith('sys'))).toHaveLength(1);
  reachable = true;
  await vi.advanceTimersByTimeAsync(8000);
  expect(asked.slice(2).map(({ text }) => text)).toEqual(['سؤال']);
  await asked[2]?.answer({ text: 'رد' });
  await asked[3]?.answer({ text: 'رد آخر' });
  expect(told()).toEqual(['user: سؤال', 'user: وآخر', 'bexaro: رد', 'bexaro: رد آخر']);
});

test('after the deadline one line tells of the connection, and nobody seems to type', async () => {
  reachable = false;
  sendMessage('سؤال');
  await asked[0]?.fail(offline);
  await vi.advanceTimersByTimeAsync(160000);
  expect(told()).toEqual(['user: سؤال …', expect.stringContaining('sys: بكسارو غير متصل بعد')]);
  expect(document.querySelector('.typing')).toBeNull();
});

test('a refused message that is sent again during another turn goes next, and its failure line goes with its answer', async () => {
  sendMessage('مرفوضة');
  await asked[0]?.fail({ status: 500, message: 'الخادم مشغول' });
  sendMessage('التالية');
  resendMessage(messages()[0]?.id ?? '');
  expect(asked).toHaveLength(2);
  await asked[1]?.answer({ text: 'رد' });
  expect(asked[2]?.text).toBe('مرفوضة');
  await asked[2]?.answer({ text: 'تم' });
  expect(told()).toEqual(['user: مرفوضة', 'user: التالية', 'bexaro: رد', 'bexaro: تم']);
});

test('a missing route is told in its own words, also when they speak of the network', async () => {
  sendMessage('سؤال');
  await asked[0]?.answer({ error: 'NO_ROUTE_AVAILABLE', message: 'No network route to a model' });
  await vi.advanceTimersByTimeAsync(60000);
  expect(asked).toHaveLength(1);
  expect(told()).toEqual(['user: سؤال …', 'sys: No network route to a model']);
});

test('a reply of the platform ends the word of a failed connection', async () => {
  sendMessage('سؤال');
  window.BexaroBridge.setPlatformOnline(false);
  await asked[0]?.answer({ text: 'رد', full: {} });
  expect(document.getElementById('connBadge')?.className).toContain('st-online');
});

test('a text longer than the assistant takes stays in the composer, and is said to be too long until a shorter one goes out', () => {
  const composer = document.querySelector<HTMLTextAreaElement>('#composerInput');
  if (!composer) throw new Error('no composer');
  composer.value = 'ن'.repeat(4001);
  sendMessage(composer.value);
  expect(composer.value).toHaveLength(4001);
  expect([asked.length, messages().length]).toEqual([0, 0]);
  expect(document.querySelector('#toast.show')?.textContent).toContain('4001');
  sendMessage('نعم');
  expect(document.querySelector('#toast.show')).toBeNull();
});

test('where everything is answered, nothing is said to wait, also when the health check never answers', async () => {
  reachable = false;
  sendMessage('سؤال');
  await asked[0]?.fail(offline);
  resendMessage(messages()[0]?.id ?? '');
  await asked[1]?.answer({ text: 'رد' });
  await vi.advanceTimersByTimeAsync(200000);
  expect(told().at(-1)).toBe('bexaro: رد');
});

test('a guest who signs in during the turn keeps the conversation, and its reply acts', async () => {
  sendMessage('سؤال');
  signIn('a@example.com');
  await vi.advanceTimersByTimeAsync(0);
  expect(document.getElementById('sendBtn')).toHaveProperty('disabled', true);
  await asked[0]?.answer({ text: 'رد', full: { approval: { title: 'ورقة' } } });
  expect(state.conversations[0]?.ownerEmail).toBe('a@example.com');
  expect(messages()).toHaveLength(2);
  expect(state.decisions).toHaveLength(1);
});

test('the reply to another account is kept in its conversation and touches nothing else', async () => {
  signIn('a@example.com');
  sendMessage('سؤال');
  sendMessage('وآخر');
  signIn('b@example.com');
  const actions = [{ type: 'navigate', route: 'settings' }];
  await asked[0]?.answer({ text: 'رد', full: { approval: { title: 'ورقة' }, actions } });
  const first = state.conversations.find(({ ownerEmail }) => ownerEmail === 'a@example.com');
  expect(first?.messages.map(({ text }) => text)).toEqual(['سؤال', 'وآخر', 'رد']);
  expect(state.decisions).toEqual([]);
  expect(document.body.dataset.screen).not.toBe('settings');
  expect(window.BexaroAvatarUI?.state).toBe('waiting');
  // The second message belongs to the first account as well: it waits for it.
  expect(asked).toHaveLength(1);
  signIn('a@example.com');
  await vi.advanceTimersByTimeAsync(0);
  expect(asked[1]?.text).toBe('وآخر');
});

test.each<[shown: string, before: string[], behind: string[], isAnswered: boolean]>([
  ['an answer right behind it', [], ['assistant'], true],
  ['another phone’s question and its answer', [], ['user', 'assistant'], false],
  ['an answer for which another phone waited longer', ['user'], ['assistant'], false],
  ['only a reminder', [], [], false],
])(
  'whether a question that failed has its answer, and its photo been delivered, when the account shows %s',
  async (...given) => {
    const [, before, behind, isAnswered] = given;
    const { id, clientId: conversationClientId } = newConversation();
    const serverFile = { id: 7, name: 'letter.png', mime: 'image/png', url: '/f/7' };
    const attach = { name: 'letter.png', type: 'image/png', size: 1, serverFile };
    addMessage(id, 'user', 'letter.png', { status: 'uploaded', attach });
    sendMessage('سؤال');
    const syncNow = vi.fn(async () => ({ ok: false }));
    Object.assign(window.BexaroPlatform ?? {}, { syncNow });
    await asked[0]?.fail({ status: 502 });
    expect(syncNow).toHaveBeenCalledOnce();
    Object.assign(addMessage(id, 'bexaro', 'تذكير', { requestId: '' }) ?? {}, { serverId: 9 });

    const { clientId, createdAt = '' } = messages()[1] ?? {};
    const shown = [...before, 'own', ...behind].map((role, place) => {
      const time = new Date(Date.parse(createdAt) + 1000 * (place - before.length)).toISOString();
      const data = { conversationClientId, role, text: role, createdAt: time };
      return { kind: 'message', clientId: role === 'own' ? clientId : role, serverId: place, data };
    });
    applySyncChanges(shown);
    pageMerged.tell();
    expect(told().includes('user: سؤال')).toBe(isAnswered);
    expect(told().some((line) => line.startsWith('sys'))).toBe(!isAnswered);
    sendMessage('وبعده');
    expect(asked.at(-1)?.options.attachments?.length).toBe(isAnswered ? undefined : 1);
  },
);

test('once the account shows the words of a reply that was cut off, its question brings what came with them', async () => {
  sendMessage('سؤال');
  await asked[0]?.fail({ status: 504 });
  expect(told()).toEqual(['user: سؤال …', expect.stringContaining('sys: ')]);
  const { clientId, createdAt = '' } = messages()[0] ?? {};
  const shown = Object.entries({ [clientId ?? '']: 'user', reply: 'assistant' }).map(([name, role], place) => {
    const time = new Date(Date.parse(createdAt) + 1000 * place).toISOString();
    const data = { conversationClientId: state.conversations[0]?.clientId, role, text: 'رد', createdAt: time };
    return { kind: 'message', clientId: name, serverId: place, data };
  });
  applySyncChanges(shown);
  pageMerged.tell();
  pageMerged.tell();
  await asked[1]?.answer({ text: 'رد', full: { assistantMessageId: 'reply', approval: { title: 'ورقة' } } });
  expect(asked.map(({ options }) => options.messageId)).toEqual([clientId, clientId]);
  expect([told(), state.decisions.length]).toEqual([['user: سؤال', 'bexaro: رد'], 1]);
});

test('what is told of the connection makes a conversation no newer, or another phone’s way to the trash would be undone', async () => {
  reachable = false;
  sendMessage('سؤال');
  await asked[0]?.fail(offline);
  const [question, note] = messages();
  expect([note?.role, state.conversations[0]?.updatedAt]).toEqual(['sys', question?.createdAt]);
});

test.each([
  ['the trash', trashConversation, restoreConversation],
  ['the archive', archiveConversation, unarchiveConversation],
  ['the trash, on another phone,', trashConversation, restoreElsewhere],
])('what waits in a conversation goes out when that comes back from %s', async (_, close, reopen) => {
  reachable = false;
  sendMessage('سؤال');
  await asked[0]?.fail(offline);
  const { id } = state.conversations[0] ?? {};
  close(id);
  reachable = true;
  await vi.advanceTimersByTimeAsync(60_000);
  expect(asked).toHaveLength(1);
  reopen(id);
  await vi.advanceTimersByTimeAsync(0);
  expect(asked[1]?.text).toBe('سؤال');
});

function restoreElsewhere(id: unknown): void {
  const { clientId = '' } = getConversation(id) ?? {};
  const updatedAt = new Date(Date.now() + 1000).toISOString();
  applySyncChanges([{ kind: 'conversation', clientId, data: { updatedAt } }]);
}

test('each account has a turn of its own, and a late answer frees nobody else’s button', async () => {
  const isBusy = () => ['#sendBtn:disabled', '#engineNote:not([hidden])'].map((busy) => !!document.querySelector(busy));
  signIn('a@example.com');
  sendMessage('سؤال');
  expect(isBusy()).toEqual([true, true]);
  signIn('b@example.com');
  await vi.advanceTimersByTimeAsync(0);
  expect(isBusy()).toEqual([false, false]);
  sendMessage('سؤال آخر');
  await asked[0]?.answer({ text: 'رد' });
  expect(isBusy()).toEqual([true, true]);
  sendMessage('وبعده');
  expect(asked.map(({ text }) => text)).toEqual(['سؤال', 'سؤال آخر']);
});

test('the reply to an account whose data was wiped meanwhile does nothing', async () => {
  signIn('a@example.com');
  sendMessage('سؤال');
  replaceState(blankState());
  noteAccountChange();
  await asked[0]?.answer({ text: 'رد', full: { approval: { title: 'ورقة' } } });
  expect(state.decisions).toEqual([]);
});

test('a message written during the turn of another account goes out, also when that turn gets no answer', async () => {
  signIn('a@example.com');
  sendMessage('سؤال');
  signIn('b@example.com');
  sendMessage('سؤال آخر');
  await asked[0]?.fail(offline);
  expect(asked[1]?.text).toBe('سؤال آخر');
});

test('a question that is asked again takes its photo and its quote along, and nothing else does', async () => {
  const conversation = newConversation();
  const letter = addMessage(conversation.id, 'bexaro', 'وصلت رسالة من البنك');
  const serverFile = { id: 7, name: 'letter.png', mime: 'image/png', url: '/f/7' };
  const attach = { name: 'letter.png', type: 'image/png', size: 1, serverFile };
  addMessage(conversation.id, 'user', 'letter.png', { status: 'uploaded', attach });
  if (letter) setPendingReply(letter);
  sendMessage('ماذا يريدون؟');
  sendMessage('وكم الساعة؟');
  const { attachments, replyTo, replyText } = asked[0]?.options ?? {};
  expect([attachments?.length, replyTo]).toEqual([1, letter?.id]);
  await asked[0]?.answer({ text: 'لم يكتمل قراءة البريد الآن. أعد المحاولة بعد قليل.' });
  await asked[1]?.answer({ text: 'العاشرة' });
  expect(asked[1]?.options).not.toHaveProperty('attachments');

  const chatLog = document.getElementById('chatLog');
  chatLog?.addEventListener('click', onLogTap);
  chatLog?.querySelector<HTMLElement>('[data-retry-cmd]')?.click();
  expect(asked[2]).toMatchObject({ text: 'ماذا يريدون؟', options: { attachments, replyTo, replyText } });
});

test('an ended session makes the user a guest, and the saved message goes out after signing in again', async () => {
  signIn('a@example.com');
  sendMessage('سؤال');
  await asked[0]?.fail({ status: 401, timeout: true, message: 'انتهت الجلسة' });
  expect(state.role).toBe('guest');
  expect(document.querySelector('.modal')?.textContent).toContain('انتهت جلستك');
  signIn('a@example.com');
  await vi.advanceTimersByTimeAsync(0);
  expect(asked.map(({ text }) => text)).toEqual(['سؤال', 'سؤال']);
  expect(asked[1]?.options.messageId).toBe(asked[0]?.options.messageId);
});

test('an ended session interrupts nobody who writes the next message', async () => {
  signIn('a@example.com');
  const composer = document.getElementById('composerInput') as HTMLTextAreaElement;
  composer.focus();
  sendMessage('أول');
  composer.value = 'والثا';
  await asked[0]?.fail({ status: 401 });
  expect(document.querySelector('.modal')).toBeNull();
  expect(document.activeElement).toBe(composer);
  composer.blur();
  await vi.advanceTimersByTimeAsync(1000);
  expect(document.querySelector('.modal')?.textContent).toContain('انتهت جلستك');
});

test('a message that every session is refused for signs the user out only once', async () => {
  signIn('a@example.com');
  sendMessage('سؤال');
  await asked[0]?.fail({ status: 401, message: 'انتهت الجلسة' });
  signIn('a@example.com');
  await vi.advanceTimersByTimeAsync(0);
  await asked[1]?.fail({ status: 401, message: 'انتهت الجلسة' });
  expect(state.role).toBe('user');
  const own = state.conversations.find(({ ownerEmail }) => ownerEmail);
  expect(own?.messages[0]).toMatchObject({ status: 'waiting', refused: true });
});

test('nobody is signed out while it is unknown whether the session is over: the message goes again', async () => {
  signIn('a@example.com');
  sendMessage('سؤال');
  await asked[0]?.fail({ status: 401, sessionUnknown: true });
  expect(state.role).toBe('user');
  expect(asked[1]?.text).toBe('سؤال');
});

test('the refusal of an old session signs nobody out: the message goes again under the new one', async () => {
  signIn('a@example.com');
  sendMessage('سؤال');
  noteSessionChange();
  await asked[0]?.fail({ status: 401 });
  expect(state.role).toBe('user');
  expect(asked[1]?.text).toBe('سؤال');
});

test('a message or a strip that can not be drawn stops no turn', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  // Some faults show only when what was made is put into the page.
  const inDrawing = () => {
    throw new Error('faulty');
  };
  homeStrips.modesBar = () => html`${guard([], inDrawing)}`;
  const { id } = newConversation();
  const faulty = addMessage(id, 'bexaro', 'رد');
  if (faulty) Object.defineProperty(faulty, 'steps', { get: inDrawing });
  sendMessage('سؤال');
  await asked[0]?.answer({ text: 'رد' });
  expect(document.querySelectorAll('[data-msg-id]')).toHaveLength(2);
  delete homeStrips.modesBar;
  log.mockRestore();
});

test('without a reply the question waits again with its button, but an answered one stays sent', async () => {
  sendMessage('سؤال');
  await asked[0]?.answer({ text: 'رد' });
  window.BexaroBridge.onReply(state.conversations[0]?.id ?? '');
  expect(told()).toEqual(['user: سؤال', 'bexaro: رد']);
  // Sent before the app was closed.
  addMessage(state.conversations[0]?.id ?? '', 'user', 'آخر', { status: 'sent' });
  window.BexaroBridge.onReply(state.conversations[0]?.id ?? '');
  expect(told().slice(2)).toEqual(['user: آخر …', expect.stringContaining('sys: تعذّر إرسال رسالتك الآن')]);
  expect(document.querySelectorAll('[data-resend-msg]')).toHaveLength(1);
  expect(asked).toHaveLength(1);
});

test('a message waits for a model component that says it is ready before it takes turns', () => {
  const model = window.BexaroModel;
  delete window.BexaroModel;
  setModelReady(true);
  sendMessage('سؤال');
  expect(told()[0]).toBe('user: سؤال …');
  window.BexaroModel = model;
});

test('a ready text leaves the draft in the composer', async () => {
  const composer = document.querySelector<HTMLTextAreaElement>('#composerInput');
  if (!composer) throw new Error('no composer');
  composer.value = 'مسودة';
  sendMessage('اقتراح');
  expect(composer.value).toBe('مسودة');
  sendMessage(composer.value);
  expect(composer.value).toBe('');
});

test('an Arabic question around an English text, and thanks in English, leave their conversation an Arabic one', async () => {
  sendMessage('شو معنى insufficient funds on your account هون؟');
  await asked[0]?.answer({ text: 'رصيدك لا يكفي' });
  sendMessage('ok, thanks!');
  expect(asked.map(({ options }) => options.lang)).toEqual(['ar', 'en']);
  expect(state.conversations[0]?.chatLang).toBe('ar');
});
