/*
 * Checks how a chat turn leaves for the platform and what comes back, against a fake host that
 * answers each route from a prepared list and records every request. Most tests look at the
 * recorded requests as well as at the result, because a turn that must not go out is as important
 * as one that must. Each begins as a signed-in user with a blank state; tests for guests change
 * the role themselves.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { noteAccountChange } from '../store/account';
import { newConversation } from '../store/conversations';
import { replaceState, state } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { previewCommand, sendChat } from './assistant-chat';
import { checkPendingGoogleReturn } from './browser-return';
import type { ChatSendOptions } from './chat-turn';
import { type Answer, fakeBridge, fakeHost, lateAnswer } from './fake-host';
import { clearRefreshEndpointCache } from './renewal';
import { login } from './sign-in';

const CHAT = 'POST /api/vorla/assistant';
const GUEST_CHAT = 'POST /api/vorla/guest-chat';
const REPLY = { body: { reply: 'أهلاً' } };

beforeEach(() => {
  replaceState({ ...blankState(), role: 'user' });
  clearRefreshEndpointCache();
});

afterEach(() => {
  // The last test needs a page without a host, and the others put up their own.
  delete window.BexaroNative;
});

async function bodyOf(command: string, options?: ChatSendOptions) {
  const [sent] = await sentBy(command, options);
  // When nothing was sent, parsing the empty text throws, so a test cannot pass on a missing
  // request.
  return JSON.parse(sent?.body ?? '');
}

async function sentBy(command: string, options?: ChatSendOptions) {
  // Both routes would answer, so the role in the state alone decides which one is taken.
  const sent = fakeHost({ [CHAT]: [REPLY], [GUEST_CHAT]: [REPLY] });
  await sendChat(command, options);
  return sent;
}

test('a plain turn carries only what it must', async () => {
  // Comparing entries also fixes their order and shows that `instructions`, `messageId`, `replyTo`
  // and `replyText` are absent when they have no value.
  expect(Object.entries(await bodyOf('  hello  '))).toEqual([
    ['command', 'hello'],
    ['lang', 'en'],
    ['mode', 'auto'],
    ['access', 'full'],
    ['route', ''],
    ['tab', ''],
    ['channel', 'chat'],
    ['conversationId', ''],
    ['expertRun', false],
    ['attachments', []],
  ]);
});

test('texts go out cut to their lengths, never with half a character', async () => {
  // The emoji takes two UTF-16 units, so `long(200)` has 201 and the limit of 200 falls between
  // its halves. The whole emoji has to go, which leaves 199 letters.
  const long = (length: number) => `${'a'.repeat(length - 1)}😀`;
  const kept = (length: number) => 'a'.repeat(length - 1);
  // The leading space is trimmed before the cut, otherwise it would use up one of the 2000 places
  // and one letter fewer would be kept.
  state.instructions = ` ${long(2000)}`;
  const ids = { conversationId: long(128), messageId: long(128), replyTo: long(128) };
  const body = await bodyOf(long(4000), { ...ids, replyText: long(200), mode: 'task', channel: 'buttons' });
  expect(body).toMatchObject({
    command: kept(4000),
    mode: 'task',
    channel: 'buttons',
    conversationId: kept(128),
    instructions: kept(2000),
    messageId: kept(128),
    replyTo: kept(128),
    replyText: kept(200),
  });
  expect(previewCommand(long(4000))).toEqual({ text: kept(4000), truncated: true, chars: 3999 });
});

test('a turn keeps to the language of its conversation until the user writes in another', async () => {
  const { id } = newConversation();
  const langOf = async (command: string, options = {}) =>
    (await bodyOf(command, { localConversationId: id, ...options })).lang;
  // Digits alone settle no language, so this turn takes the one the conversation begins with. The
  // English words then change it, and the next digits follow them.
  expect(await langOf('12345')).toBe('ar');
  expect(await langOf('good morning')).toBe('en');
  expect(await langOf('12345')).toBe('en');
  // A language given as an option counts for its own turn only: the following one is back to `en`.
  expect(await langOf('12345', { lang: 'ar' })).toBe('ar');
  expect(await langOf('12345')).toBe('en');
});

test('a guest takes the latest messages along, and is never asked for a session', async () => {
  state.role = 'guest';
  const said = Array.from({ length: 12 }, (_, index) => ({ role: 'user' as const, content: `${index}` }));
  said[10] = { role: 'user', content: ' ' };
  said[11] = { role: 'user', content: 'x'.repeat(3000) };
  // Seven messages remain: 4 to 9 and the last, cut from 3000 characters to 1200. The blank one at
  // 10 is dropped, and message 3 does not move up into its place.
  const { command, lang, history, ...rest } = await bodyOf('hi', { messages: said });
  expect([command, lang, rest]).toEqual(['hi', 'en', {}]);
  expect(history.map(({ content }: { content: string }) => content)).toEqual([
    ...['4', '5', '6', '7', '8', '9'],
    'x'.repeat(1200),
  ]);

  // For a guest a 401 is an ordinary refusal that keeps the platform's own words and starts no
  // renewal. An empty reply is an error too, although its status is fine.
  const sent = fakeHost({ [GUEST_CHAT]: [{ status: 401, body: { error: 'ممتلئ' } }, { body: { reply: '' } }] });
  await expect(sendChat('hi')).rejects.toMatchObject({ status: 401, message: 'ممتلئ' });
  await expect(sendChat('hi')).rejects.toThrow('لم يصل رد مكتمل');
  expect(sent.map(({ to }) => to)).toEqual([GUEST_CHAT, GUEST_CHAT]);
});

// The columns after the title are the answers to the chat requests, the answer to the renewal,
// whether the account changes on the way, and how many chat requests are expected.
test.each<[string, Answer[], Answer, boolean, number]>([
  ['is sent again after a renewal', [401, REPLY], 200, false, 2],
  ['is sent again only once', [401, 401], 200, false, 2],
  ['ends when the renewal fails', [401, REPLY], 401, false, 1],
  ['is not sent in the name of another account', [401, REPLY], 200, true, 1],
])('a turn whose session has run out %s', async (_, turns, renewal, otherAccount, requests) => {
  const { setRole } = fakeBridge();
  // The account counts as changed the moment the app is told its role, which happens between the
  // refused request and its repetition.
  if (otherAccount) setRole.mockImplementation(noteAccountChange);
  const sent = fakeHost({
    [CHAT]: turns,
    'POST /api/auth/refresh': [renewal],
    'GET /api/auth/me': [{ body: { user: { role: 'client' } } }],
  });
  const outcome = await sendChat('hi').catch((error: Error) => error);
  // The answer to the last expected request decides: with two requests `[401, REPLY]` ends in the
  // reply, with one it ends at the 401.
  const replied = turns[requests - 1] === REPLY;
  const ended = { status: 401, message: 'انتهت الجلسة، سجّل الدخول من جديد' };
  expect(outcome).toMatchObject(replied ? { reply: 'أهلاً' } : ended);
  expect(sent.filter(({ to }) => to === CHAT)).toHaveLength(requests);
});

// A 401 from the renewal settles that the session is over. A fault or no answer at all, given as
// 0, settles nothing, so the error says that the session may still live.
test.each<[Answer, true | undefined]>([
  [401, undefined],
  [503, true],
  [0, true],
])(
  'after a renewal answered with %o, a refused turn tells whether the session may be alive',
  async (renewal, alive) => {
    fakeHost({ [CHAT]: [401], 'POST /api/auth/refresh': [renewal] });
    await expect(sendChat('hi')).rejects.toMatchObject({ status: 401, sessionUnknown: alive });
  },
);

test('what was written while somebody else signs in does not reach their account', async () => {
  const signIn = lateAnswer();
  const sent = fakeHost({ 'POST /api/auth/login': [signIn.promise], [CHAT]: [REPLY] });
  fakeBridge().setRole.mockImplementation(noteAccountChange);
  const signedIn = login('omar@example.com', 'secret');
  // The expectation is attached before the sign-in is answered, so the rejection already has a
  // handler when it comes.
  const turn = expect(sendChat('hi')).rejects.toMatchObject({ status: 401 });
  signIn.resolve({ body: { role: 'client' } });
  await signedIn;
  await turn;
  // The turn waited for the sign-in and then found another account, so its text was never sent.
  expect(sent.map(({ to }) => to)).toEqual(['POST /api/auth/login']);
});

// The last column holds the account questions that the sign-in itself uses up. After them both
// cases stand alike: the first turn gets no answer, and the second learns of a new account and is
// refused.
test.each<[string, () => Promise<unknown>, Answer[]]>([
  ['the answer to a sign-in was lost', () => login('omar@example.com', 'secret'), []],
  ['nobody could be asked after a browser sign-in', () => checkPendingGoogleReturn({ code: 'c1' }), [0, 0]],
])('when %s, nothing goes out before it is known whose session this is', async (_, signIn, unheard) => {
  fakeBridge().setRole.mockImplementation(noteAccountChange);
  const sent = fakeHost({
    'POST /api/auth/login': [0],
    'POST /api/auth/mobile-exchange': [200],
    'GET /api/auth/me': [...unheard, 0, { body: { user: { role: 'client', email: 'omar@example.com' } } }],
    [CHAT]: [REPLY],
  });
  await signIn().catch(() => {});
  await expect(sendChat('hi')).rejects.toMatchObject({ status: 0 });
  await expect(sendChat('hi')).rejects.toMatchObject({ status: 401 });
  expect(sent.filter(({ to }) => to === CHAT)).toEqual([]);
});

test('without the host app nobody can chat, and nothing is sent', async () => {
  // An empty command is refused before the host is looked for, so it rejects even here, while a
  // written one resolves to an explanation.
  await expect(sendChat('  ')).rejects.toThrow('اكتب طلبك أولًا');
  expect(await sendChat(' hi ')).toMatchObject({
    available: false,
    reason: 'CHAT_NEEDS_NATIVE_TRANSPORT',
    command: 'hi',
  });
});
