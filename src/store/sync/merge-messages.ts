import { uid } from '../../util/id';
import { takeOut } from '../../util/list';
import { isNumber } from '../../util/number';
import { isFilled, isText, textOf } from '../../util/text';
import { DAY_MS, localDay } from '../../util/time';
import type { ChatMessage, Conversation } from '../app-state';
import { blankConversation, insertConversation, visibleConversations } from '../conversations';
import { sharedNow } from './clock';
import type { Page, Pulled } from './merge';
import { SAME_MESSAGE_MS } from './message-times';
import { takeFile } from './shared-files';
import { later, momentOf } from './sync-identity';
import { indexById } from './sync-kinds';

/** Inserts a message that its conversation doesn't show yet, whichever way it came there. */
export function mergeMessage(page: Page, change: Pulled): void {
  const conversation = conversationOf(page, change);
  if (!conversation || conversation.trashed) {
    if (conversation) conversation.missedMessages = true;
    page.counts.skipped++;
    return;
  }
  const shown = page.messages.get(conversation) ?? indexById(conversation.messages);
  page.messages.set(conversation, shown);
  conversation.updatedAt = later(conversation.updatedAt, change.updatedAt);
  const message = pulledMessage(change);
  const known = shown.get(message.clientId);
  if (known) {
    // By these the messages stand in one order on every device, whatever the clock of the one that wrote it said.
    known.createdAt = message.createdAt;
    known.serverId = message.serverId ?? known.serverId;
  }
  if (conversation.removedMessages?.includes(message.clientId)) {
    page.counts.skipped++;
    return;
  }
  const same = known ?? conversation.messages.find((other) => isCopy(other, message, conversation));
  const bringsFile = takeFile(same ?? message, change.data.attachments);
  if (same) {
    page.counts[bringsFile ? 'applied' : 'skipped']++;
    return;
  }
  conversation.messages.push(message);
  shown.set(message.clientId, message);
  page.counts.applied++;
}

/**
 * Lets the messages of each conversation take their places in a page by their times: two equal ones are told from two
 * copies of one by what was said between them. All else keeps its place, and so does what the page also deletes.
 */
export function inOrderOfTalk(changes: Pulled[]): Pulled[] {
  const deleted = new Set(changes.filter(({ op }) => op === 'delete').map(({ clientId }) => clientId));
  const isSaid = ({ kind, clientId }: Pulled) => kind === 'message' && !deleted.has(clientId);
  const talks = new Map<unknown, Pulled[]>();
  for (const change of changes.filter(isSaid).sort((a, b) => momentOf(timeOf(a)) - momentOf(timeOf(b)))) {
    const home = change.data.conversationClientId;
    const talk = talks.get(home);
    if (talk) talk.push(change);
    else talks.set(home, [change]);
  }
  const next = ({ data }: Pulled) => talks.get(data.conversationClientId)?.shift();
  return changes.map((change) => (isSaid(change) && next(change)) || change);
}

export function removeMessage({ counts, messages }: Page, { clientId }: Pulled): void {
  for (const conversation of visibleConversations()) {
    const gone = conversation.messages.find((message) => message.clientId === clientId || message.id === clientId);
    if (!takeOut(conversation.messages, gone)) continue;
    if (messages.has(conversation)) messages.set(conversation, indexById(conversation.messages));
    counts.trashed++;
    return;
  }
}

/** Puts the messages of a conversation in the order of their times, once for all that a page brought. */
export function sortMessages({ messages }: Conversation): void {
  const moments = new Map(messages.map((message) => [message, momentOf(message.createdAt)]));
  const momentFor = (message: ChatMessage) => moments.get(message) ?? 0;
  messages.sort((a, b) => momentFor(a) - momentFor(b) || placeOf(a) - placeOf(b));
}

/** Of messages with one time, what the platform doesn't have yet comes last there too. */
function placeOf({ serverId }: ChatMessage): number {
  return serverId ?? Number.MAX_SAFE_INTEGER;
}

/** The message's conversation. One that the device doesn't have yet is made for it; its own fields come later. */
function conversationOf(page: Page, { data }: Pulled): Conversation | undefined {
  const clientId = data.conversationClientId;
  if (!isFilled(clientId)) return undefined;
  const conversations = page.index('conversation') as Map<string, Conversation>;
  const known = conversations.get(clientId);
  if (known || page.isDeleted('conversation', clientId)) return known;
  const since = isFilled(data.createdAt) ? data.createdAt : sharedNow();
  const made: Conversation = {
    ...blankConversation(),
    clientId,
    createdAt: since,
    updatedAt: since,
    syncState: 'clean',
    visibilityUnknown: true,
  };
  made.stub = true;
  insertConversation(made);
  conversations.set(clientId, made);
  return made;
}

function pulledMessage(change: Pulled): ChatMessage {
  const { clientId, serverId, data } = change;
  const { role, text, replyTo, replyText } = data;
  const written = timeOf(change) ?? sharedNow();
  const at = momentOf(written);
  return {
    id: uid(),
    role: role === 'assistant' ? 'bexaro' : 'user',
    text: textOf(text),
    ts: localDay(at),
    clientId,
    serverId: isNumber(serverId) ? serverId : null,
    createdAt: written,
    syncState: 'clean',
    at,
    replyTo: isText(replyTo) ? replyTo : null,
    replyText: isText(replyText) ? replyText : null,
  };
}

/** When it was written. */
function timeOf({ data, updatedAt }: Pulled): string | undefined {
  return [data.createdAt, updatedAt].find(isFilled);
}

/** The device and the platform may each have stored a message under an identity of their own. */
function isCopy(shown: ChatMessage, pulled: ChatMessage, conversation: Conversation): boolean {
  if (!isEqual(shown, pulled)) return false;
  const moments = [momentOf(shown.createdAt), momentOf(pulled.createdAt)] as const;
  // Copies were each dated by a clock of their own.
  if (moments[0] === moments[1]) return false;
  if (hasOnlyDay(shown, moments[0], conversation)) return shown.ts === localDay(moments[1]);
  const [first, last] = [Math.min(...moments), Math.max(...moments)];
  // Where something else was said between the two, the same was said twice: to quick questions, answers are often equal.
  const isBetween = (other: ChatMessage) => {
    const moment = momentOf(other.createdAt);
    return moment >= first && moment <= last && !isEqual(other, pulled);
  };
  return last - first <= SAME_MESSAGE_MS && !conversation.messages.some(isBetween);
}

function isEqual(one: ChatMessage, other: ChatMessage): boolean {
  return one.role === other.role && one.text === other.text;
}

function hasOnlyDay({ legacyDateOnly }: ChatMessage, moment: number, { createdAt }: Conversation): boolean {
  return legacyDateOnly === true || (moment !== 0 && moment % DAY_MS === 0 && moment === momentOf(createdAt));
}
