import { isNumber } from '../../util/number';
import { recordsOf } from '../../util/record';
import { isFilled } from '../../util/text';
import type { ChatMessage } from '../app-state';
import { visibleConversations } from '../conversations';
import { state } from '../live-state';
import { save } from '../persistence';
import { noteConflict, settleConflict } from './conflicts';
import { settleDeletion } from './deletions';
import { editsSinceCollection, waitingChanges } from './local-changes';
import type { SyncPushResult } from './protocol';
import { noteSettingsPushed } from './settings';
import { momentOf, noteDeleted } from './sync-identity';
import { indexById, SYNC_KINDS, type SyncedRecord } from './sync-kinds';

/** Applies the platform's answers to the pushed changes. What was edited meanwhile goes out again. */
export function markSynced(results: unknown): void {
  if (!Array.isArray(results)) return;
  settleResults(results);
  save();
}

/** The same without the save, for a round that saves at its end. */
export function settleResults(results: unknown[]): void {
  const edits = editsSinceCollection();
  const find = recordFinder();
  for (const result of recordsOf(results) as unknown as SyncPushResult[]) {
    if (result.kind === 'settings') {
      if (result.status === 'accepted') noteSettingsPushed(edits.sent(result)?.data);
      continue;
    }
    const deleted = result.status === 'accepted' && result.op === 'delete';
    // From the trash, which names a version, it may have been deleted for good meanwhile: the platform still keeps it.
    const isForGood = edits.sent(result)?.baseVersion === undefined;
    if (deleted && isForGood) settleDeletion(result.kind, result.clientId);
    const record = find(result);
    if (record) settle(record, result, edits.isEdited(result));
  }
  state.sync.pendingCount = waitingChanges().length;
}

function settle(record: SyncedRecord | ChatMessage, result: SyncPushResult, edited: boolean): void {
  const { kind, clientId, status, serverData } = result;
  switch (status) {
    case 'accepted':
      if ('version' in record) takeVersion(record, result, edited);
      if (isNumber(result.serverId)) record.serverId = result.serverId;
      record.syncState = edited ? 'dirty' : 'clean';
      settleConflict(kind, clientId);
      break;
    case 'conflict':
      record.syncState = 'conflict';
      noteConflict({ kind, clientId, serverData: serverData ?? null });
      break;
    case 'rejected':
      record.syncState = 'error';
  }
}

/** The platform's time counts, since it puts the changes of all devices in order; an edit made since is later still. */
function takeVersion(record: SyncedRecord, { op, version, updatedAt }: SyncPushResult, edited: boolean): void {
  if (isNumber(version)) record.version = version;
  if (!isFilled(updatedAt)) return;
  if (op === 'delete') {
    if (record.deletedAt) noteDeleted(record, updatedAt);
  } else if (!edited || momentOf(updatedAt) > momentOf(record.updatedAt)) record.updatedAt = updatedAt;
}

/** Finds the records of many results. Each kind is indexed once, when the first of them comes. */
function recordFinder() {
  const indexes = new Map<string, Map<string, SyncedRecord | ChatMessage>>();
  return ({ kind, clientId }: SyncPushResult) => {
    const index = indexes.get(kind) ?? indexById<SyncedRecord | ChatMessage>(recordsOfKind(kind));
    indexes.set(kind, index);
    return index.get(clientId);
  };
}

function recordsOfKind(kind: string): (SyncedRecord | ChatMessage)[] {
  if (kind === 'message') return visibleConversations().flatMap(({ messages }) => messages);
  return SYNC_KINDS.get(kind)?.list() ?? [];
}
