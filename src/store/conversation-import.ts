/*
 * Turns the text of an export file into new conversations at the front of the list. The text is
 * parsed and checked first, then each usable entry is laid over a blank conversation and its
 * messages are rebuilt one by one. Ids, owner and sync state come from here and not from the file.
 * One save follows after all entries are in.
 */
import { uid, uuid } from '../util/id';
import { pushFront } from '../util/list';
import { type AnyRecord, isRecord, parseJson, recordsOf } from '../util/record';
import { asText, cut, isFilled, isText, oneOf, textOf } from '../util/text';
import { nowIso, todayNum } from '../util/time';
import type { ChatMessage, Conversation } from './app-state';
import { blankConversation } from './conversations';
import { state } from './live-state';
import { save } from './persistence';
import { normalizeConvDate } from './sync/sync-identity';

/**
 * Both counts are of conversations, not messages. With an error both are 0 and the state is
 * untouched.
 */
interface ImportResult {
  imported: number;
  skipped: number;
  error: 'INVALID_JSON' | 'INVALID_FORMAT' | null;
}

const TITLE_LENGTH = 80;

/** Adds the conversations of an export file as new ones of whoever imports it, so that none is overwritten. */
export function importConversations(jsonText: unknown): ImportResult {
  const file = parseJson(textOf(jsonText));
  // No JSON text parses to undefined, so that value can only mean unreadable text; a plain null
  // goes on and fails as INVALID_FORMAT.
  if (file === undefined) return { imported: 0, skipped: 0, error: 'INVALID_JSON' };
  const entries: unknown = isRecord(file) ? file.conversations : undefined;
  if (!Array.isArray(entries)) return { imported: 0, skipped: 0, error: 'INVALID_FORMAT' };
  const usable = recordsOf(entries).filter((entry) => Array.isArray(entry.messages));
  // Each goes to the front, so entries A, B of the file end up as B, A.
  for (const entry of usable) pushFront(state.conversations, conversationFrom(entry));
  save();
  return { imported: usable.length, skipped: entries.length - usable.length, error: null };
}

function conversationFrom(entry: AnyRecord): Conversation {
  // What the assignment below doesn't name keeps its blank value: not in the trash, private,
  // without category or serverId.
  const conversation = blankConversation();
  // Settled before the messages are built, since one without a readable time of its own takes this
  // one.
  const createdAt = readableTime(entry.createdAt) ?? nowIso();
  return Object.assign(conversation, {
    title: cut(asText(entry.title), TITLE_LENGTH),
    createdAt,
    updatedAt: readableTime(entry.updatedAt) ?? nowIso(),
    archived: Boolean(entry.archived),
    pinned: Boolean(entry.pinned),
    messages: recordsOf(entry.messages).flatMap((message) =>
      isText(message.text) ? [messageFrom(message, message.text, createdAt, conversation.syncState)] : [],
    ),
  });
}

/** Each message keeps its own time: by it the account's other devices tell two equal answers apart. */
function messageFrom(
  { role, ts, createdAt }: AnyRecord,
  text: string,
  conversationTime: string,
  syncState: ChatMessage['syncState'],
): ChatMessage {
  return {
    id: uid(),
    role: oneOf(role, ['user', 'bexaro', 'sys'], 'user'),
    text,
    ts: isFilled(ts) ? ts : todayNum(),
    clientId: uuid(),
    serverId: null,
    createdAt: readableTime(createdAt) ?? conversationTime,
    syncState,
  };
}

/**
 * Undefined for a time that can't be read, such as "soon", so that each caller chooses its own
 * fallback.
 */
function readableTime(value: unknown): string | undefined {
  const time = normalizeConvDate(value).value;
  return Number.isNaN(Date.parse(time)) ? undefined : time;
}
