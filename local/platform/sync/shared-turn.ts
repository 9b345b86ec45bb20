import { CHAT_MAX_CHARS } from '../../../src/platform/chat-turn';
import { SAME_MESSAGE_MS } from '../../../src/store/sync/message-times';
import { sharedFields } from './shared-fields';
import type { SharedData, SharedRecords } from './shared-records';

interface SharedTurn {
  conversationId: string;
  messageId: string;
  command: string;
  replyTo: string;
  replyText: string;
  askedAt: string;
  reply: { reply: string; assistantMessageId: string };
}

/** Keeps an answered turn under the ids that its device uses, so that the device's own push of it makes no second row. */
export function shareTurn(records: SharedRecords, turn: SharedTurn): void {
  const { conversationId: conversationClientId, messageId, command, reply } = turn;
  if (!conversationClientId || !messageId) return;

  function add(name: string, data: SharedData, madeAt?: string): void {
    // What the device has pushed already is the whole message.
    if (records.find('message', [name])) return;
    records.write('message', [name], sharedFields('message', { conversationClientId, ...data }), { madeAt });
  }

  const quoted = turn.replyTo && { replyTo: turn.replyTo, replyText: turn.replyText || null };
  // A command at the limit may be the beginning of a longer message.
  if (command.length < CHAT_MAX_CHARS)
    add(messageId, { role: 'user', text: command, ...quoted }, timeOf(records, turn));
  add(reply.assistantMessageId, { role: 'assistant', text: reply.reply });
}

/**
 * Who asks the same again after a question that got no answer asks at one time, as on the phones: by that the account's
 * others tell two questions from two copies of one.
 */
function timeOf(records: SharedRecords, { conversationId, command, askedAt }: SharedTurn): string {
  const said = records.all('message').filter(({ data }) => data.conversationClientId === conversationId);
  const newest = said.sort((one, other) => one.updatedAt.localeCompare(other.updatedAt)).at(-1);
  if (newest?.data.role !== 'user' || newest.data.text !== command) return askedAt;
  return Date.parse(askedAt) - Date.parse(newest.updatedAt) <= 2 * SAME_MESSAGE_MS ? newest.updatedAt : askedAt;
}
