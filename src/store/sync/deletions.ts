import { isRecord } from '../../util/record';
import { isFilled, isText } from '../../util/text';
import type { SyncTombstone } from '../app-state';
import { state } from '../live-state';
import { currentOwnerEmail, isOwn, ownRecords } from '../owner';
import { save } from '../persistence';
import { settleConflict } from './conflicts';

/**
 * Notes that a record is deleted for good, just before it leaves its list, so that the next sync deletes it on the
 * platform too. False for one that the platform never had.
 */
export function recordSyncDelete(kind: string, item: unknown): boolean {
  const listed = noteSyncDelete(kind, item);
  if (listed) save();
  return listed;
}

/** The same without the save, for a caller that saves its own change right after. */
export function noteSyncDelete(kind: string, item: unknown): boolean {
  if (!isRecord(item) || !isFilled(item.clientId) || item.syncState === 'never') return false;
  const { clientId } = item;
  if (!ownDeletions().some((deleted) => deleted.kind === kind && deleted.clientId === clientId)) {
    const ownerEmail = isText(item.ownerEmail) ? item.ownerEmail : currentOwnerEmail();
    state.sync.deleted.push({ kind, clientId, localId: isText(item.id) ? item.id : null, ownerEmail });
  }
  settleConflict(kind, clientId);
  return true;
}

/** The account's deletions that the platform has not accepted yet. */
export function ownDeletions(): SyncTombstone[] {
  return ownRecords(state.sync.deleted);
}

export function settleDeletion(kind: string, clientId: string): void {
  state.sync.deleted = state.sync.deleted.filter(
    (deleted) => deleted.kind !== kind || deleted.clientId !== clientId || !isOwn(deleted),
  );
}
