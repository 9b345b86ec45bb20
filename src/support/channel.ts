/*
 * Sends tickets and replies through the platform's chat and records on the stored ticket what
 * became of them. `sendTicket` and `replyToTicket` both end in `deliver`, which sends, looks into
 * the chat history where that can settle the matter, and writes the outcome. `bringTicketOver`
 * makes sure that the first text is there before a reply, and `checkReplies` collects later
 * answers. Since a ticket can change or vanish during each wait, changes are made through
 * `updateTicket` on the stored ticket, not on a copy read earlier.
 */
import { messageOf } from '../platform/platform-error';
import { t } from '../shell/kit/language';
import { accountMark } from '../store/account';
import { recordsOf } from '../util/record';
import { cut, textOf } from '../util/text';
import { buildSupportMessage, ownText } from './support-message';
import { message, note, type SupportTicket, TEXT_LENGTH, type TicketMessage } from './ticket-record';
import { getTicket, updateTicket } from './tickets';

/*
 * The platform has no inbox for tickets: they go through its chat, whose assistant answers them. "Sent" means that an
 * answer came, "confirmed" that the account's chat history holds the message.
 */

export interface Undelivered {
  ok: false;
  ticket?: SupportTicket;
  reason?: string;
  error: string;
}

export type Delivered = { ok: true; ticket: SupportTicket; delivery: SupportTicket['delivery']; reply: string };
export type Delivery = Delivered | Undelivered;

type ChannelResult = { ok: true; reply: string } | { ok: false; reason: string; error: string };

const NOT_FOUND: Undelivered = { ok: false, error: 'not-found' };

/** First sends under way, by their tickets. */
const underWay = new Map<string, Promise<Delivery>>();

export function sendTicket(id: string): Promise<Delivery> {
  const ticket = getTicket(id);
  if (!ticket) return Promise.resolve(NOT_FOUND);
  const sending = deliver(ticket, itself(ticket));
  // `deliver` has only run to its first wait by now, so the send is registered before other code
  // can ask for it. The entry goes when the send has settled, whatever its outcome.
  underWay.set(id, sending);
  return sending.finally(() => underWay.delete(id));
}

/** `onStored` runs once the device keeps the reply, before it is sent. One that can't be kept is not sent. */
export async function replyToTicket(id: string, text: string, onStored?: () => void): Promise<Delivery> {
  const words = textOf(text).trim();
  if (!words) return { ok: false, error: 'required' };
  const reply = message('user', words);
  // Stored before it is sent, so the words are kept on the ticket when sending fails; `markSent`
  // finds them again by the id.
  const stored = updateTicket(id, ({ messages }) => messages.push(reply));
  if (!stored.ok) return stored;
  onStored?.();
  return deliver(stored.ticket, { kind: 'reply', text: words, messageId: reply.id });
}

/** Sees to it that the platform has the ticket's own text, without which a reply says nothing there. */
export async function bringTicketOver(id: string): Promise<{ ok: true } | Undelivered> {
  // Taken before the first wait, as the account may change during either of the two waits below.
  const sameAccount = accountMark();
  await underWay.get(id);
  const ticket = getTicket(id);
  if (!ticket) return NOT_FOUND;
  // The first message is the ticket's own text. If it is marked as sent, the history needn't be
  // asked.
  if (ticket.messages[0]?.sent) return { ok: true };
  const isThere = await hasArrived(ticket, itself(ticket));
  // Nobody's ticket goes into the history of the next.
  if (!sameAccount()) return { ok: false, error: t('supSendFailed') };
  if (!isThere) return sendTicket(id);
  updateTicket(id, (now) => confirmArrival(now, itself(now)));
  return { ok: true };
}

/** Looks for answers that came later than the first. */
export async function checkReplies(
  id: string,
): Promise<{ ok: true; added: number; ticket: SupportTicket } | Undelivered> {
  const ticket = getTicket(id);
  if (!ticket) return NOT_FOUND;
  const platform = window.BexaroPlatform;
  if (!platform?.getServerHistory) return { ok: false, reason: 'no-history', error: t('supCheckFailed') };
  try {
    const history = await platform.getServerHistory();
    // Read again after the wait: answers may have been added meanwhile, which must count as known,
    // or the ticket may be gone.
    const now = getTicket(id);
    const known = new Set(now?.messages.map(({ text }) => comparable(text)));
    const found = recordsOf(history?.messages).filter(({ role, text }) => {
      const words = textOf(text);
      // Only answers that name the ticket's reference belong to it. Each find joins `known` at
      // once, so the same answer standing twice in the history is added once.
      const isNew = role === 'assistant' && words.includes(ticket.ref) && !known.has(comparable(words));
      if (isNew) known.add(comparable(words));
      return isNew;
    });
    if (!now || found.length === 0) return { ok: true, added: 0, ticket: now ?? ticket };
    const changed = updateTicket(id, (stored) => {
      for (const { text } of found) addAnswer(stored, textOf(text));
      note(stored, 'platform', 'reply-found', String(found.length));
    });
    if (!changed.ok) return { ok: false, error: t('saveLocalFailed') };
    return { ok: true, added: found.length, ticket: changed.ticket };
  } catch (error) {
    return { ok: false, reason: 'history-error', error: messageOf(error) };
  }
}

interface Outgoing {
  kind: 'new' | 'reply';
  text: string;
  /** The message of the ticket that this is. */
  messageId: string | undefined;
}

function itself({ messages }: SupportTicket): Outgoing {
  return { kind: 'new', text: '', messageId: messages[0]?.id };
}

/**
 * `kind` decides which failures touch the ticket's `delivery`, and `messageId` which message is
 * marked. `change` also renews `ticket`, so the result carries the stored state; if the ticket was
 * deleted meanwhile, the last known copy is returned.
 */
async function deliver(ticket: SupportTicket, outgoing: Outgoing): Promise<Delivery> {
  const { id, ref } = ticket;
  const { kind, text, messageId } = outgoing;
  const isReply = kind === 'reply';
  const result = await sendViaChannel(ticket, text, kind);
  const change = (make: (now: SupportTicket) => void) => {
    const changed = updateTicket(id, make);
    if (changed.ok) ticket = changed.ticket;
  };
  if (!result.ok) {
    const { reason, error } = result;
    // After a thrown error it is open whether the message arrived, so the history decides. The
    // other reasons count as failures without asking.
    if (reason === 'send-error' && (await hasArrived(ticket, outgoing))) {
      change((now) => confirmArrival(now, outgoing));
      return { ok: true, ticket, delivery: 'confirmed', reply: '' };
    }
    change((now) => {
      // `delivery` speaks of the ticket's own text, so a reply that fails must not turn a
      // delivered ticket into a failed one.
      if (!isReply) now.delivery = 'failed';
      now.deliveryError = error || reason;
      note(now, 'user', isReply ? 'reply-not-sent' : 'send-failed', reason);
    });
    return { ok: false, ticket, reason, error };
  }
  change((now) => {
    now.delivery = 'sent';
    now.deliveryError = '';
    markSent(now, messageId);
    addAnswer(now, result.reply);
    note(now, 'platform', 'platform-reply');
    note(now, 'user', isReply ? 'reply-sent' : 'sent-to-platform', ref);
  });
  // An answer has already come, so looking for the reference is enough. If the history can't be
  // read, the count is 0 and the ticket stays at `sent`.
  if (await countInHistory((words) => words.includes(ref))) {
    change((now) => {
      now.delivery = 'confirmed';
    });
  }
  ticket = getTicket(id) ?? ticket;
  return { ok: true, ticket, delivery: ticket.delivery, reply: result.reply };
}

async function sendViaChannel(ticket: SupportTicket, text: string, kind: Outgoing['kind']): Promise<ChannelResult> {
  const platform = window.BexaroPlatform;
  if (!platform?.sendChat) return { ok: false, reason: 'no-platform', error: t('supNoPlatform') };
  try {
    const result = await platform.sendChat(buildSupportMessage(ticket, { kind, text }), { mode: 'task' });
    if (!result?.available) {
      return { ok: false, reason: result?.reason || 'no-transport', error: result?.message || t('supSendFailed') };
    }
    const reply = textOf(result.reply);
    // A blank answer counts as a failure, so no empty message is added to the ticket.
    return reply.trim() ? { ok: true, reply } : { ok: false, reason: 'empty-reply', error: t('supSendFailed') };
  } catch (error) {
    return { ok: false, reason: 'send-error', error: messageOf(error) };
  }
}

/** What got no answer may have arrived all the same. A reply whose words were sent before stands there once more. */
async function hasArrived(ticket: SupportTicket, outgoing: Outgoing): Promise<boolean> {
  // The line break closes the words, so that a message which goes on after them in the same line
  // doesn't match.
  const own = `${ownText(ticket, outgoing)}\n`;
  const before = outgoing.kind === 'new' ? [] : ticket.messages.slice(1).filter(isSentReply(outgoing.text));
  // For a ticket's own text one match is enough. For a reply, those already sent with the same
  // words are taken off: with one sent before, one match proves nothing, while two show that this
  // one arrived too.
  return (await countInHistory((text) => text.includes(ticket.ref) && text.includes(own))) > before.length;
}

function isSentReply(words: string) {
  return ({ from, sent, text }: TicketMessage) => from === 'user' && sent && text === words;
}

/**
 * Unlike a normal delivery this adds no answer, so status and unread mark stay as they are.
 */
function confirmArrival(ticket: SupportTicket, { kind, messageId }: Outgoing): void {
  ticket.delivery = 'confirmed';
  ticket.deliveryError = '';
  markSent(ticket, messageId);
  note(ticket, 'user', kind === 'reply' ? 'reply-sent' : 'sent-to-platform', ticket.ref);
}

/** How many such messages of the user's the account's chat history holds. */
async function countInHistory(isMeant: (text: string) => boolean): Promise<number> {
  try {
    const history = await window.BexaroPlatform?.getServerHistory?.();
    return recordsOf(history?.messages).filter(({ role, text }) => role === 'user' && isMeant(textOf(text))).length;
  } catch {
    // An unreadable history counts as holding nothing; a message is thus never taken as arrived
    // without proof.
    return 0;
  }
}

function addAnswer(ticket: SupportTicket, text: string): void {
  ticket.messages.push(message('platform', text));
  ticket.status = 'waiting-on-user';
  ticket.unread = true;
}

function markSent({ messages }: SupportTicket, id: string | undefined): void {
  // With no messages on the ticket there is no id to find, and nothing is marked.
  const sent = messages.findLast((one) => one.id === id);
  if (sent) sent.sent = true;
}

/** An answer is stored cut, while the history holds it whole. */
function comparable(text: string): string {
  // Both sides are cut to the same length before they are compared; otherwise a long answer would
  // look new at each check and be added again.
  return cut(text, TEXT_LENGTH).trim();
}
