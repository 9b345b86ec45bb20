/*
 * Brings pulled changes into the records on this device. Each page is reduced to entries with a
 * usable id, its messages are put in the order of their talk, and every change then goes the way
 * of settings, messages or records. All of them share one Page with its counts, indexes and the
 * deletions made here. Sorting messages and telling listeners wait until the last change is in,
 * since only then is it settled what stands where and what is open.
 */
import { isNumber } from '../../util/number';
import { type AnyRecord, isRecord, recordsOf } from '../../util/record';
import { isFilled, isText } from '../../util/text';
import type { ChatMessage, Conversation } from '../app-state';
import { activeConversation, isOpen, reopened, visibleConversations } from '../conversations';
import { save } from '../persistence';
import { sharedNow } from './clock';
import { settleConflict } from './conflicts';
import { ownDeletions } from './deletions';
import { takeCopy } from './known-copies';
import { inOrderOfTalk, mergeMessage, removeMessage, sortMessages } from './merge-messages';
import type { SyncMergeCounts, SyncPulledChange } from './protocol';
import { closedElsewhere } from './round-news';
import { mergeSettings } from './settings';
import { momentOf, noteDeleted } from './sync-identity';
import { indexById, SYNC_KINDS, type SyncedRecord, type SyncKind } from './sync-kinds';

/**
 * Merges a page of changes from the platform. The later copy of a record wins, and nothing leaves this device because a
 * page doesn't mention it.
 */
export function applySyncChanges(changes: unknown): SyncMergeCounts {
  const counts = mergePage(changes);
  // An empty list is saved too. Only what is no list at all goes without.
  if (Array.isArray(changes)) save();
  return counts;
}

/** The same without the save, for a round that saves once for all its pages. */
export function mergePage(changes: unknown): SyncMergeCounts {
  const page = openPage();
  // Both must be taken before the first change is merged, as they are compared with what is open
  // afterwards.
  const open = activeConversation();
  const closed = visibleConversations().filter((conversation) => !isOpen(conversation));
  const pulled = recordsOf(changes).filter(({ clientId }) => isText(clientId));
  // Only clientId and data are checked here. Version, serverId and the fields in data may still
  // hold anything, so whoever reads them has to test them.
  const sound = pulled.map((change) => ({ ...change, data: isRecord(change.data) ? change.data : {} }) as Pulled);
  for (const change of inOrderOfTalk(sound)) mergeChange(page, change);
  for (const conversation of page.messages.keys()) sortMessages(conversation);
  if (open && !isOpen(open)) closedElsewhere.tell(open);
  if (closed.some(isOpen)) reopened.tell();
  return page.counts;
}

export type Pulled = SyncPulledChange & { data: AnyRecord };

/** What the changes of one page share. */
export interface Page {
  /**
   * One change can count twice, as restored and as applied or skipped. Unknown kinds and deletions
   * of records that aren't here count nowhere.
   */
  counts: SyncMergeCounts;
  /** The account's records of a kind, by their ids. */
  index(kind: string): Map<string, SyncedRecord>;
  /** Deleted for good on this device. */
  isDeleted(kind: string, id: string): boolean;
  /** The messages of each conversation that the page speaks of, by their ids. */
  messages: Map<Conversation, Map<string, ChatMessage>>;
}

function openPage(): Page {
  const indexes = new Map<string, Map<string, SyncedRecord>>();
  const deletions = ownDeletions();
  return {
    counts: { applied: 0, skipped: 0, restored: 0, trashed: 0 },
    // Built at the first use and then kept for the page. Whoever adds a record must also enter it
    // here, or a second change for the same id would add it again.
    index(kind) {
      const index = indexes.get(kind) ?? indexById(SYNC_KINDS.get(kind)?.list() ?? []);
      indexes.set(kind, index);
      return index;
    },
    isDeleted: (kind, id) =>
      deletions.some((deleted) => deleted.kind === kind && (deleted.clientId === id || deleted.localId === id)),
    messages: new Map(),
  };
}

function mergeChange(page: Page, change: Pulled): void {
  if (change.kind === 'settings') {
    mergeSettings(change.data);
    page.counts.applied++;
    return;
  }
  const isDelete = change.op === 'delete';
  if (change.kind === 'message') {
    if (isDelete) removeMessage(page, change);
    else mergeMessage(page, change);
    return;
  }
  const kind = SYNC_KINDS.get(change.kind);
  // Kinds are looked up in a Map, so a name such as "constructor" finds nothing.
  if (!kind) return;
  const known = page.index(change.kind).get(change.clientId);
  if (known) page.counts[isDelete ? removeRecord(kind, known, change) : mergeRecord(page, kind, known, change)]++;
  else if (page.isDeleted(change.kind, change.clientId)) page.counts.skipped++;
  else if (!isDelete) addRecord(page, kind, change);
}

function addRecord({ counts, index }: Page, kind: SyncKind, change: Pulled): void {
  const record = kind.blank();
  const { createdAt, updatedAt } = change.data;
  // The identity is the platform's from the start. Without a createdAt the time of the last change
  // serves, and without that the present.
  Object.assign(record, { clientId: change.clientId, createdAt: [createdAt, updatedAt].find(isFilled) ?? sharedNow() });
  takeOver(kind, record, change);
  if ('visibility' in record) (record as Conversation).visibilityUnknown = true;
  kind.add(record);
  index(change.kind).set(record.clientId, record);
  counts.applied++;
}

function mergeRecord({ counts }: Page, kind: SyncKind, record: SyncedRecord, change: Pulled): 'applied' | 'skipped' {
  if (isTrashed(record)) {
    // A change as late as the deletion leaves the record in the trash.
    if (momentOf(timeOf(change)) <= momentOf(record.deletedAt ?? record.updatedAt)) return 'skipped';
    Object.assign(record, { trashed: false, deletedAt: null });
    counts.restored++;
  }
  if (!platformWins(record, change)) return 'skipped';
  takeOver(kind, record, change);
  return 'applied';
}

/** The later copy wins, of two equally late ones the one with the higher version, and on a full tie the device's. */
function platformWins(record: SyncedRecord, change: Pulled): boolean {
  // A stub was made for a message and has no fields of its own to defend.
  if ('stub' in record && record.stub) return true;
  const ahead = momentOf(timeOf(change)) - momentOf(record.updatedAt);
  return ahead === 0 ? (change.version || 1) > (record.version || 1) : ahead > 0;
}

/**
 * The order matters: takeCopy reads syncState to find the edits made here, then takeVersion sets
 * it to clean, and only after that can the record be marked dirty again so that those edits still
 * go out.
 */
function takeOver(kind: SyncKind, record: SyncedRecord, change: Pulled): void {
  const isEdited = takeCopy(kind, record, change.data);
  takeVersion(record, change);
  if (isEdited) record.syncState = 'dirty';
  const updatedAt = timeOf(change);
  // An unusable time, such as an empty list, leaves the record with the one it has.
  if (momentOf(updatedAt)) record.updatedAt = updatedAt as string;
  if ('stub' in record) record.stub = undefined;
}

function removeRecord(kind: SyncKind, record: SyncedRecord, change: Pulled): 'trashed' | 'skipped' {
  // Pulls overlap, and bring a deletion again after the user has taken it back.
  const takenBack = 'trashed' in record && !record.trashed && record.syncState !== 'clean';
  // With version 5 here, a deletion of version 5 is an old one and is skipped, while version 6 was
  // made later and wins. A deletion without a version always goes through.
  if (takenBack && isNumber(change.version) && record.version >= change.version) return 'skipped';
  kind.remove(record);
  noteDeleted(record, isFilled(change.deletedAt) ? change.deletedAt : sharedNow());
  // Comes last so that the record ends up clean: the platform knows of this deletion already, and
  // it need not be sent back.
  takeVersion(record, change);
  return 'trashed';
}

function takeVersion(record: SyncedRecord, { kind, serverId, version }: Pulled): void {
  if (isNumber(serverId)) record.serverId = serverId;
  // A missing or odd version leaves the present one, which later comparisons rely on.
  if (isNumber(version) && version > 0) record.version = version;
  record.syncState = 'clean';
  settleConflict(kind, record.clientId);
}

function timeOf({ data, updatedAt }: Pulled): unknown {
  // The time in the data goes before that of the change, even when it is unusable; only null or
  // undefined falls through.
  return data.updatedAt ?? updatedAt;
}

function isTrashed(record: SyncedRecord): record is Conversation {
  return 'trashed' in record && record.trashed === true;
}
