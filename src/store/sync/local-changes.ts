import { uuid } from '../../util/id';
import { isNumber } from '../../util/number';
import { isFilled, isText, textOf } from '../../util/text';
import type { ChatMessage, Conversation, SyncState } from '../app-state';
import { awaitsReply, visibleConversations } from '../conversations';
import { currentOwnerEmail } from '../owner';
import { sharedNow } from './clock';
import { ownDeletions } from './deletions';
import { noteCopies, owedFields } from './known-copies';
import { dateMessages } from './message-times';
import type { SyncChange } from './protocol';
import { settingsToPush } from './settings';
import { nameFile } from './shared-files';
import { stampSyncFields } from './sync-identity';
import { SYNC_KINDS, type SyncedRecord } from './sync-kinds';

/** What the last collection gave out, by record: an edit made while it is under way has to go out after it. */
let sent = new Map<string, SyncChange>();

/** Every change of the account that the platform has not taken yet, in the order in which it takes them. */
export function collectSyncChanges(): { changes: SyncChange[]; reason: '' | 'GUEST_NO_SYNC' } {
  if (!currentOwnerEmail()) return { changes: [], reason: 'GUEST_NO_SYNC' };
  for (const { messages } of visibleConversations())
    dateMessages(messages, (message) => waits(message) && !isNumber(message.serverId));
  const changes = waitingChanges();
  sent = byRecord(changes);
  noteCopies();
  return { changes, reason: '' };
}

export function waitingChanges(): SyncChange[] {
  const owner = currentOwnerEmail();
  return owner ? [...recordChanges(owner), ...ownDeletions().map(deletion), ...settingsChange()] : [];
}

/** Tells which records were edited after their change was collected, and what went out for them. */
export function editsSinceCollection() {
  const waiting = byRecord(waitingChanges());
  return {
    sent: (change: RecordKey) => sent.get(keyOf(change)),
    isEdited(change: RecordKey): boolean {
      const before = sent.get(keyOf(change));
      const now = waiting.get(keyOf(change));
      return before !== undefined && now !== undefined && contentOf(before) !== contentOf(now);
    },
  };
}

type RecordKey = Pick<SyncChange, 'kind' | 'clientId'>;

function* recordChanges(owner: string): Iterable<SyncChange> {
  for (const [kind, { list }] of SYNC_KINDS) {
    for (const record of list()) {
      record.createdAt ||= sharedNow();
      stampSyncFields(record, owner);
      if (waits(record) && !staysHere(record)) yield recordChange(kind, record);
      if (kind === 'conversation') yield* messageChanges(record as Conversation);
    }
  }
}

/** A conversation goes out with its first message, and not before a pull has brought what the platform knows of it. */
function staysHere(record: SyncedRecord): boolean {
  if (!('messages' in record)) return owedFields(record).length > 0;
  const conversation = record as Conversation;
  return conversation.stub || (conversation.serverId === null && settledMessages(conversation).length === 0);
}

let isLeaving = false;

/** Who signs out leaves nothing behind: in these rounds also what awaits its answer goes out. */
export async function sendingAll(rounds: () => Promise<void>): Promise<void> {
  isLeaving = true;
  await rounds().finally(() => {
    isLeaving = false;
  });
}

/**
 * The messages before the first that awaits its answer. The platform dates that one by its turn, and what stands after it
 * comes later, or the other phones would show it above.
 */
function settledMessages({ messages }: Conversation): ChatMessage[] {
  const first = isLeaving ? -1 : messages.findIndex(awaitsReply);
  return first < 0 ? messages : messages.slice(0, first);
}

function recordChange(kind: string, record: SyncedRecord): SyncChange {
  const { clientId, version: baseVersion } = record;
  if ('trashed' in record && record.trashed) return { opId: uuid(), kind, op: 'delete', clientId, baseVersion };
  const data = SYNC_KINDS.get(kind)?.push(record);
  return { opId: uuid(), kind, op: 'upsert', clientId, baseVersion, data };
}

/** The deletion of a conversation covers its messages. */
function* messageChanges(conversation: Conversation): Iterable<SyncChange> {
  if (conversation.trashed) return;
  for (const message of settledMessages(conversation)) {
    if (!isNumber(message.serverId)) message.serverId = null;
    if (!isFilled(message.clientId)) message.clientId = uuid();
    message.createdAt ||= conversation.createdAt;
    nameFile(message);
    if (waits(message)) yield messageChange(message, conversation);
  }
}

function messageChange(message: ChatMessage, conversation: Conversation): SyncChange {
  const { clientId, role, text, createdAt, replyTo, replyText, attachments } = message;
  return {
    opId: uuid(),
    kind: 'message',
    op: 'upsert',
    clientId,
    data: {
      conversationClientId: conversation.clientId,
      role: role === 'user' ? 'user' : 'assistant',
      text: textOf(text),
      createdAt,
      replyTo: isText(replyTo) ? replyTo : null,
      replyText: isText(replyText) ? replyText : null,
      attachments: Array.isArray(attachments) ? attachments : [],
    },
  };
}

function deletion({ kind, clientId, localId }: ReturnType<typeof ownDeletions>[number]): SyncChange {
  return { opId: uuid(), kind, op: 'delete', clientId, ...(localId && { data: { localId } }) };
}

function settingsChange(): SyncChange[] {
  const data = settingsToPush();
  return data ? [{ opId: uuid(), kind: 'settings', op: 'upsert', clientId: 'settings', data }] : [];
}

function waits({ syncState }: { syncState?: SyncState }): boolean {
  return syncState !== 'clean' && syncState !== 'never';
}

function byRecord(changes: SyncChange[]): Map<string, SyncChange> {
  return new Map(changes.map((change) => [keyOf(change), change]));
}

function keyOf({ kind, clientId }: RecordKey): string {
  return `${kind} ${clientId}`;
}

function contentOf({ op, data }: SyncChange): string {
  return JSON.stringify([op, { ...data, updatedAt: undefined }]);
}
