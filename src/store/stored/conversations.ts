import { uuid } from '../../util/id';
import { isNumber } from '../../util/number';
import { type AnyRecord, isRecord, recordsOf } from '../../util/record';
import { isFilled, isText, oneOf, textOf } from '../../util/text';
import { type Conversation, SYNC_STATES } from '../app-state';
import { normalizeConvDate, stampSyncFields } from '../sync/sync-identity';
import { repairExtras } from './message-extras';

/** Repairs the stored conversations and their messages in place. */
export function loadConversations(value: unknown, stored: AnyRecord): Conversation[] {
  // Conversations from before owners existed belong to the last account signed in on the device.
  const legacyOwner = isFilled(stored.lastSignedInEmail) ? stored.lastSignedInEmail : textOf(stored.userEmail);
  const conversations = recordsOf(value);
  for (const conversation of conversations) repairConversation(conversation, legacyOwner);
  return conversations as unknown as Conversation[];
}

function repairConversation(conversation: AnyRecord, legacyOwner: string): void {
  const created = normalizeConvDate(conversation.createdAt);
  const updated = normalizeConvDate(conversation.updatedAt);
  const messages = recordsOf(conversation.messages);
  Object.assign(conversation, {
    title: textOf(conversation.title),
    messages,
    archived: conversation.archived === true,
    trashed: conversation.trashed === true,
    pinned: conversation.pinned === true,
    categoryId: textOf(conversation.categoryId),
    ownerEmail: isText(conversation.ownerEmail) ? conversation.ownerEmail : legacyOwner,
    chatLang: oneOf(conversation.chatLang, ['ar', 'en'], ''),
    workspaceId: textOf(conversation.workspaceId),
    visibility: oneOf(conversation.visibility, ['public'], 'private'),
    createdAt: created.value,
    updatedAt: updated.value,
  });
  if (created.legacy || updated.legacy) conversation.legacyDateOnly = true;
  stampSyncFields(conversation, conversation.ownerEmail);
  for (const message of messages) repairMessage(message, conversation);
}

function repairMessage(message: AnyRecord, conversation: AnyRecord): void {
  message.text = textOf(message.text);
  repairExtras(message);
  if (!isFilled(message.createdAt)) {
    message.createdAt = conversation.createdAt;
    if (conversation.legacyDateOnly) message.legacyDateOnly = true;
  }
  if (!isNumber(message.serverId)) message.serverId = null;
  if (!isFilled(message.clientId)) message.clientId = uuid();
  message.syncState = oneOf(message.syncState, SYNC_STATES, conversation.syncState === 'never' ? 'never' : 'dirty');
  if (message.underWay) returnToQueue(message);
  if (message.status === 'uploading') breakOff(message);
}

/** The page closed during the upload. It goes again with the question that waits for it, or by its Retry. */
function breakOff(message: AnyRecord): void {
  message.status = 'failed';
  if (isRecord(message.attach)) message.attach.unreached = true;
}

/** The page closed before this message's reply came: it waits again, under the identity that the platform knows. */
function returnToQueue(message: AnyRecord): void {
  message.underWay = undefined;
  message.status = 'waiting';
  message.waitingSince = Date.now();
  message.waitExpired = false;
}
