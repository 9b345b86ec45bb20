import { uid, uuid } from '../util/id';
import { pushFront, takeOut } from '../util/list';
import { listeners } from '../util/listeners';
import { isRecord } from '../util/record';
import { cut, textOf } from '../util/text';
import { todayNum } from '../util/time';
import type { ChatMessage, Conversation, MessageExtras } from './app-state';
import { noteAudit } from './audit';
import { state } from './live-state';
import { currentOwnerEmail } from './owner';
import { save } from './persistence';
import { sharedNow } from './sync/clock';
import { timeAfter } from './sync/message-times';
import { later, markDirty, nowAfter } from './sync/sync-identity';

const TITLE_LENGTH = 40;

/** Every account on the device sees its own conversations only. */
export function conversationVisible(conversation: unknown): boolean {
  return isRecord(conversation) && textOf(conversation.ownerEmail) === currentOwnerEmail();
}

export function visibleConversations(): Conversation[] {
  return state.conversations.filter(conversationVisible);
}

/** The visible conversations that are neither in the trash nor in the archive. */
export function openConversations(): Conversation[] {
  return visibleConversations().filter(isOpen);
}

export function isOpen(conversation: Conversation): boolean {
  return !conversation.trashed && !conversation.archived;
}

/** Tells that a conversation has come back from the trash or the archive. */
export const reopened = listeners();

export function getConversation(id: unknown): Conversation | null {
  return state.conversations.find((conversation) => conversation.id === id) ?? null;
}

export function activeConversation(): Conversation | null {
  const active = getConversation(state.activeConversationId);
  return active && isOpen(active) && conversationVisible(active) ? active : null;
}

export function newConversation(): Conversation {
  const conversation = blankConversation();
  pushFront(state.conversations, conversation);
  state.activeConversationId = conversation.id;
  save();
  return conversation;
}

/** Opens an empty conversation: one in which nobody has written yet, before it makes another. */
export function openUnused(): Conversation {
  const unused = openConversations().find(isUntouched);
  if (!unused) return newConversation();
  takeOut(state.conversations, unused);
  pushFront(state.conversations, unused);
  unused.updatedAt = later(unused.updatedAt, sharedNow());
  state.activeConversationId = unused.id;
  save();
  return unused;
}

/** As it was made here. One that has become public, say, must not take up what begins as private. */
function isUntouched(conversation: Conversation): boolean {
  const { messages, serverId, title, pinned, categoryId, workspaceId, visibility } = conversation;
  return (
    !messages.length &&
    serverId === null &&
    !title &&
    !pinned &&
    !categoryId &&
    !workspaceId &&
    visibility === 'private'
  );
}

/** A conversation of the current owner that stands in no list yet. */
export function blankConversation(): Conversation {
  const now = sharedNow();
  const ownerEmail = currentOwnerEmail();
  return {
    id: uid(),
    title: '',
    createdAt: now,
    updatedAt: now,
    archived: false,
    trashed: false,
    pinned: false,
    categoryId: '',
    workspaceId: '',
    visibility: 'private',
    chatLang: '',
    clientId: uuid(),
    serverId: null,
    version: 1,
    deletedAt: null,
    ownerEmail,
    messages: [],
    syncState: ownerEmail ? 'dirty' : 'never',
  };
}

/** Puts one from elsewhere in its place: the newest stand first, in whatever order they come. */
export function insertConversation(conversation: Conversation): void {
  const { conversations } = state;
  const place = conversations.findIndex(({ createdAt }) => createdAt <= conversation.createdAt);
  conversations.splice(place < 0 ? conversations.length : place, 0, conversation);
}

export function addMessage(
  conversationId: unknown,
  role: ChatMessage['role'],
  text: string,
  extra?: MessageExtras,
): ChatMessage | null {
  const conversation = getConversation(conversationId);
  if (!conversation) return null;
  const message = appendMessage(conversation, role, text, extra);
  save();
  return message;
}

/** Adds a message without saving, for a caller that changes more before its one save. */
export function appendMessage(
  conversation: Conversation,
  role: ChatMessage['role'],
  text: string,
  extra?: MessageExtras,
): ChatMessage {
  const message = pushMessage(conversation, role, text, extra);
  conversation.updatedAt = later(conversation.updatedAt, message.createdAt);
  if (!conversation.title && role === 'user') conversation.title = cut(text, TITLE_LENGTH);
  markDirty(conversation);
  return message;
}

/** Adds a line of the app that no other device has to know. It makes the conversation no newer than it is elsewhere. */
export function appendNote(conversation: Conversation, text: string, extra?: MessageExtras): void {
  pushMessage(conversation, 'sys', text, extra).syncState = 'never';
}

function pushMessage(
  conversation: Conversation,
  role: ChatMessage['role'],
  text: string,
  extra?: MessageExtras,
): ChatMessage {
  const at = Date.now();
  const message: ChatMessage = {
    id: uid(),
    role,
    text,
    ts: todayNum(),
    clientId: uuid(),
    serverId: null,
    createdAt: timeAfter(conversation.messages.at(-1), { role, text, at }),
    syncState: conversation.syncState === 'never' ? 'never' : 'dirty',
    at,
    ...extra,
  };
  conversation.messages.push(message);
  return message;
}

/** A reply will come without the user's doing. */
export function awaitsReply({ status, underWay, refused, waitExpired }: ChatMessage): boolean {
  return underWay === true || (status === 'waiting' && !refused && !waitExpired);
}

interface ChangeRules {
  /** The audit label; without one the change leaves no entry. */
  audit?: string;
  /** The platform keeps the changed field too, so the change goes out with the next sync. */
  synced?: boolean;
  /** A conversation in the trash refuses the change. */
  notInTrash?: boolean;
  /** The conversation can't stay the open one. */
  closes?: boolean;
}

/** Changes one conversation by the rules that every such change shares, and saves. False when it was refused. */
export function changeConversation(id: unknown, change: Partial<Conversation>, rules: ChangeRules = {}): boolean {
  const conversation = getConversation(id);
  if (!conversation || (rules.notInTrash && conversation.trashed)) return false;
  const wasOpen = isOpen(conversation);
  Object.assign(conversation, change);
  if (rules.synced) markDirty(conversation);
  if (rules.closes) closeConversation(conversation);
  if (rules.audit) noteAudit(rules.audit, conversation.title || conversation.id);
  save();
  if (!wasOpen && isOpen(conversation)) reopened.tell();
  return true;
}

export function closeConversation({ id }: Conversation): void {
  if (state.activeConversationId === id) state.activeConversationId = null;
}

export function trashConversation(id: unknown): boolean {
  return changeConversation(
    id,
    { trashed: true, pinned: false, deletedAt: nowAfter(getConversation(id)?.updatedAt) },
    { audit: 'نقل محادثة إلى السلة', synced: true, closes: true },
  );
}

export function restoreConversation(id: unknown): boolean {
  // Another phone may have deleted it for good, and the account keeps nothing of what that held.
  for (const message of getConversation(id)?.messages ?? []) markDirty(message);
  return changeConversation(
    id,
    { trashed: false, deletedAt: null },
    { audit: 'استعادة محادثة من السلة', synced: true },
  );
}

export function archiveConversation(id: unknown): boolean {
  return changeConversation(
    id,
    { archived: true },
    { audit: 'أرشفة محادثة', synced: true, notInTrash: true, closes: true },
  );
}

export function unarchiveConversation(id: unknown): boolean {
  return changeConversation(id, { archived: false }, { audit: 'إلغاء أرشفة محادثة', synced: true, notInTrash: true });
}

export function pinConversation(id: unknown, pinned?: boolean): boolean {
  const pin = pinned !== false;
  return changeConversation(
    id,
    { pinned: pin },
    { audit: pin ? 'تثبيت محادثة على الحيط' : 'إزالة تثبيت محادثة', synced: true, notInTrash: true },
  );
}

export function setConversationVisibility(id: unknown, visibility: unknown): boolean {
  const open = visibility === 'public';
  return changeConversation(
    id,
    { visibility: open ? 'public' : 'private' },
    { audit: open ? 'جعل محادثة عامة' : 'جعل محادثة خاصة', notInTrash: true },
  );
}

export function setConversationOwner(id: unknown, email: unknown): boolean {
  return changeConversation(id, { ownerEmail: textOf(email) });
}

export function setConversationLang(id: unknown, lang: unknown): boolean {
  if (lang !== 'ar' && lang !== 'en') return false;
  if (getConversation(id)?.chatLang === lang) return true;
  return changeConversation(id, { chatLang: lang }, { synced: true });
}

export function getConversationLang(id: unknown): Conversation['chatLang'] {
  return getConversation(id)?.chatLang || '';
}
