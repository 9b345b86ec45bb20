/*
 * Runs the support channel against a platform whose chat and history are plain variables, so that
 * a test can let a message arrive, lose its answer, or both fail. Most of the checks turn on the
 * difference between the two: a message without an answer may still stand in the history. The last
 * tests cover the ticket store, the division of tickets between accounts, and the text of messages
 * and mail links. Storage, state, history and answers are set anew before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { noteAccountChange } from '../store/account';
import { replaceState, state } from '../store/live-state';
import { handRecordsOver } from '../store/owner';
import { blankState } from '../store/state-fields';
import { signInAs } from '../testing/account';
import { bringTicketOver, checkReplies, replyToTicket, sendTicket } from './channel';
import { buildSupportMessage, mailtoFor } from './support-message';
import { createTicket, deleteTicket, getTicket, LS_KEY, listTickets, setStatus, unreadCount } from './tickets';

/**
 * Read anew with each `getServerHistory` call, so a test may replace the whole array at any time.
 */
let history: { role: string; text: string }[];
/** What becomes of each message: an answer, or an error when nothing comes back. */
let answer: () => unknown;
/** Whether messages arrive at all. */
let arrives: boolean;

/**
 * The message enters the history before the answer is awaited; this is how a test gets a message
 * that arrived while its answer was lost.
 */
const sendChat = vi.fn(async (text: string, _options: unknown) => {
  if (arrives) history.push({ role: 'user', text });
  const reply = await answer();
  return { available: true, reply };
});

beforeEach(() => {
  localStorage.clear();
  replaceState(blankState());
  signInAs('a@example.com');
  sendChat.mockClear();
  history = [];
  arrives = true;
  answer = () => 'وصلت';
  window.BexaroPlatform = { sendChat, getServerHistory: async () => ({ messages: history }) } as never;
});

const input = { category: 'account', title: ' لا أدخل ', body: 'كلمة المرور لا تعمل' };

function make(more = {}) {
  const made = createTicket({ ...input, ...more });
  if (!made.ok) throw new Error(made.error);
  return made.ticket;
}

const fails = (message: string) => () => Promise.reject(new Error(message));

test('a ticket is sent as one text with its reference, and is confirmed by the account’s history', async () => {
  const { id, ref } = make({ attachments: [{ id: 'x', libraryId: null, name: 'صورة.png', size: 2048, type: '' }] });
  expect(await sendTicket(id)).toMatchObject({ ok: true, delivery: 'confirmed', reply: 'وصلت' });
  expect(sendChat.mock.lastCall).toEqual([
    `[دعم بكسارو فورلا] تذكرة ${ref}
الفئة: الحساب وتسجيل الدخول
العنوان: لا أدخل
نص التذكرة:
كلمة المرور لا تعمل
المرفقات (الأسماء والأحجام فقط — الملف نفسه يبقى على الجهاز، القناة نصية ولم يُرفَع أي ملف):
- صورة.png (2 KB)
الحالة المحلية للتذكرة: open — هذه رسالة دعم من داخل تطبيق بكسارو فورلا.`,
    { mode: 'task' },
  ]);
  const ticket = getTicket(id);
  expect(ticket).toMatchObject({
    status: 'waiting-on-user',
    unread: true,
    messages: [{ sent: true }, { text: 'وصلت' }],
  });
  // `deliver` notes the answer before the sending, both in one change, hence this order.
  expect(ticket?.history.map(({ action }) => action)).toEqual(['created', 'platform-reply', 'sent-to-platform']);
  expect(unreadCount()).toBe(1);
  setStatus(id, 'resolved');
  expect(unreadCount()).toBe(0);
});

// Each case breaks the platform after the ticket is made. The one with an error also keeps the
// message out of the history, as it would otherwise count as arrived.
test.each([
  ['no platform', () => delete window.BexaroPlatform, 'no-platform'],
  ['an error', () => ([arrives, answer] = [false, fails('BRIDGE_TIMEOUT')]), 'send-error'],
  ['a blank answer', () => (answer = () => ' '), 'empty-reply'],
])('%s leaves the ticket unsent, and says why', async (_, breakIt, reason) => {
  const { id } = make();
  breakIt();
  expect(await sendTicket(id)).toMatchObject({ ok: false, reason });
  expect(getTicket(id)).toMatchObject({ delivery: 'failed', messages: [{ sent: false }], status: 'open' });
  expect(getTicket(id)?.history.at(-1)).toMatchObject({ action: 'send-failed', note: reason });
});

test('a ticket that arrived is sent, though its answer got lost', async () => {
  // Only the answer fails here; the history still gets the message, and that alone confirms the
  // ticket.
  answer = fails('offline');
  const { id } = make();
  expect(await sendTicket(id)).toMatchObject({ ok: true, delivery: 'confirmed' });
  expect(getTicket(id)).toMatchObject({ delivery: 'confirmed', deliveryError: '', messages: [{ sent: true }] });
});

test('before a reply the ticket’s own text is brought over, once', async () => {
  const lost = make();
  arrives = false;
  answer = fails('offline');
  await sendTicket(lost.id);
  // Nothing has arrived yet, so this call sends the ticket once more, and that fails as well.
  expect(await bringTicketOver(lost.id)).toMatchObject({ ok: false });
  arrives = true;
  // This time only the answer is lost, and the history can't be read at first.
  const { getServerHistory } = window.BexaroPlatform as NonNullable<typeof window.BexaroPlatform>;
  // While the history can't be read, the arrived message can't be found, and the ticket is marked
  // as failed. Only with the history back does `bringTicketOver` find it.
  Object.assign(window.BexaroPlatform ?? {}, { getServerHistory: fails('offline') });
  await sendTicket(lost.id);
  Object.assign(window.BexaroPlatform ?? {}, { getServerHistory });
  sendChat.mockClear();
  expect(await bringTicketOver(lost.id)).toEqual({ ok: true });
  expect(sendChat).not.toHaveBeenCalled();
  expect(getTicket(lost.id)).toMatchObject({ delivery: 'confirmed', messages: [{ sent: true }] });

  // The first send is still under way.
  answer = () => 'وصلت';
  const { id } = make();
  const sending = sendTicket(id);
  // The send above has registered itself before its first wait ends, so this call waits for it and
  // finds the text sent, instead of sending a second one.
  expect(await bringTicketOver(id)).toEqual({ ok: true });
  await sending;
  expect(sendChat).toHaveBeenCalledTimes(1);
});

test('a reply that arrived is sent, though its answer got lost; the same words again are another', async () => {
  const { id } = make();
  await sendTicket(id);
  answer = fails('offline');
  expect(await replyToTicket(id, 'ما زالت')).toMatchObject({ ok: true, delivery: 'confirmed' });
  arrives = false;
  // The history still holds these words once, and one reply with them is already marked as sent: 1
  // is not more than 1, so this one hasn't arrived.
  expect(await replyToTicket(id, 'ما زالت')).toMatchObject({ ok: false });
  // Skips the ticket's own text and the first answer. The confirmed reply brought no answer with
  // it, so just the two replies are left.
  expect(
    getTicket(id)
      ?.messages.slice(2)
      .map(({ sent }) => sent),
  ).toEqual([true, false]);
});

test('a failed reply stays unsent, and a ticket deleted meanwhile stays deleted', async () => {
  const { id } = make();
  await sendTicket(id);
  [arrives, answer] = [false, fails('offline')];
  await replyToTicket(id, 'ما زالت');
  // A failed reply leaves `delivery` alone, which tells of the ticket's own text, and only records
  // the error.
  expect(getTicket(id)).toMatchObject({ delivery: 'confirmed', deliveryError: 'offline' });
  expect(getTicket(id)?.messages.at(-1)).toMatchObject({ text: 'ما زالت', sent: false });
  // The ticket is deleted while its answer is being fetched, so the late answer must not bring it
  // back.
  answer = () => deleteTicket(id) && 'متأخر';
  await replyToTicket(id, 'ثانية');
  expect(listTickets()).toEqual([]);
});

test('further answers are added once, however long they are', async () => {
  const { id, ref } = make();
  // Longer than what a ticket stores of a message. The two copies in the history differ only by a
  // space at the end and must count as one answer; the third lacks the reference and is passed
  // over.
  const long = ` ${ref} ${'ط'.repeat(5000)}`;
  history = [
    { role: 'assistant', text: `${long} ` },
    { role: 'assistant', text: long },
    { role: 'assistant', text: 'عن شيء آخر' },
  ];
  expect(await checkReplies(id)).toMatchObject({ ok: true, added: 1 });
  const { updatedAt } = getTicket(id) ?? {};
  // The same `updatedAt` shows that a check without a find doesn't write to the ticket.
  expect(await checkReplies(id)).toMatchObject({ ok: true, added: 0, ticket: { updatedAt } });
});

test('nobody reads another’s tickets, and a guest’s go to who signs in', () => {
  // Signs in and then does what goes with a change of account: records are handed over, and marks
  // taken earlier lose their hold.
  const change = (email: string) => {
    signInAs(email);
    handRecordsOver(state.lastSignedInEmail);
    noteAccountChange();
  };
  const { id } = make();
  change('');
  expect(listTickets()).toEqual([]);
  expect(getTicket(id)).not.toBeNull();
  make({ title: 'ضيف' });
  change('b@example.com');
  // The guest's ticket has passed to the account that signed in next, while the one of the first
  // account stays out of this list.
  expect(listTickets().map(({ title }) => title)).toEqual(['ضيف']);
  change('a@example.com');
  expect(listTickets().map(({ title }) => title)).toEqual(['لا أدخل']);
});

test('what can’t be stored is told, and what can’t be read is set aside', () => {
  // JSON that breaks off: reading it gives no tickets, and the next write first keeps the raw text
  // under the `.corrupt` key.
  localStorage.setItem(LS_KEY, '{"seq":4,"tick');
  expect(unreadCount()).toBe(0);
  make();
  expect(localStorage.getItem(`${LS_KEY}.corrupt`)).toBe('{"seq":4,"tick');
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError');
  });
  expect(createTicket(input)).toEqual({ ok: false, error: 'not-stored' });
  full.mockRestore();
  // The numbering began anew after the broken entry, and the ticket that couldn't be stored used
  // up no number: 0001 is followed by 0002.
  expect(make().ref).toMatch(/^KQ-\d{8}-0002$/);
  // Entries that aren't records are dropped, and a ticket with only a title gets its other fields
  // filled in. After 9999 the four digits go on with 0000.
  localStorage.setItem(LS_KEY, JSON.stringify({ seq: 9999, tickets: [null, 7, { title: 'قديمة' }] }));
  expect(listTickets()).toMatchObject([{ title: 'قديمة', status: 'open', messages: [] }]);
  expect(make().ref).toMatch(/-0000$/);
});

test('hostile text changes nothing in a message or a mail link', () => {
  const ticket = make({ title: '<img src=x>&body=x#\ud800', body: 'a&cc=b@example.com' });
  expect(buildSupportMessage(ticket)).toContain('<img src=x>&body=x#');
  const link = new URL(mailtoFor(ticket));
  // Just these two keys: the `&cc=` in the body has stayed text.
  expect([...link.searchParams.keys()]).toEqual(['subject', 'body']);
  expect(link.searchParams.get('subject')).toContain(`${ticket.ref} — <img src=x>&body=x#`);
});
