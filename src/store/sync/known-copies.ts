import { type AnyRecord, pick, recordsOf } from '../../util/record';
import { SYNC_KINDS, type SyncedRecord, type SyncKind } from './sync-kinds';

/** What each record held when this device and the platform last compared it. What differs now was edited since. */
let known = new Map<SyncedRecord, AnyRecord>();

/** At the beginning of a round: everything from here on reaches the platform with the next one. */
export function noteCopies(): void {
  const copies = [...SYNC_KINDS.values()].flatMap((kind) =>
    kind.list().map((record) => [record, kind.push(record)] as const),
  );
  known = new Map(copies);
}

/**
 * The fields of a task that were changed here and that the account is still owed on the tasks' own road. They go out there
 * alone: a whole task, or a copy from before the change, would undo one or the other.
 */
export function owedFields(record: object): string[] {
  return recordsOf((record as AnyRecord).owed).flatMap(({ fields }) => (Array.isArray(fields) ? fields : []));
}

/** Takes over the platform's copy, but for the fields that were edited meanwhile. True when there are such fields. */
export function takeCopy(kind: SyncKind, record: SyncedRecord, data: AnyRecord): boolean {
  // What is clean was not edited here, though the tasks' other road may have changed it since.
  const before = record.syncState === 'clean' ? undefined : known.get(record);
  const edits = Object.entries(kind.push(record)).filter(
    ([name, value]) => before && name !== 'updatedAt' && value !== before[name],
  );
  const owed = pick(record as unknown as AnyRecord, ...owedFields(record));
  kind.apply(record, data);
  known.set(record, kind.push(record));
  if (edits.length || Object.keys(owed).length) kind.apply(record, { ...data, ...Object.fromEntries(edits), ...owed });
  return edits.length > 0;
}
