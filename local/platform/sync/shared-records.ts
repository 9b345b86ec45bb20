import { isDeepStrictEqual } from 'node:util';
import { pushFront } from '../../../src/util/list';
import { Refusal } from '../refusal';
import { type OwnedRow, ownRows, type Store } from '../store';

/*
 * What all devices of an account share: one current row for each record, whoever writes it. Devices write through the
 * sync; chat turns and the tasks' and the memory's own addresses write here on the platform. All of it goes out with
 * the next pull.
 */

export interface SharedRow extends OwnedRow {
  /** What the devices call `serverId`. */
  id: number;
  kind: SharedKind;
  /** The ids by which devices know the record. The first one goes out; a conversation's local id can be another. */
  names: string[];
  version: number;
  createdAt: string;
  /** When the user made the change: devices show it, and compare by it. Never later than the platform's own clock. */
  updatedAt: string;
  deletedAt: string | null;
  /** When the platform wrote the row. Rises with every write, whatever the clock does, and pulls go by it alone. */
  writtenAt: number;
  data: SharedData;
  /** The latest versions, by which a device that comes late can be asked for its own changes alone. */
  versions: Version[];
}

interface Version {
  version: number;
  /** Who wrote it; empty for the platform. */
  deviceId: string;
  data: SharedData;
}

export type SharedKind = 'conversation' | 'message' | 'task' | 'memory' | 'settings';
export type SharedData = Record<string, unknown>;

/** Which device makes a change, and when by its own clock; on the platform itself, nobody and now. */
export interface Writer {
  deviceId?: string;
  madeAt?: unknown;
}

export interface SharedRecords {
  /** All rows of the account, deleted ones too, in the order of their writes. */
  rows(): SharedRow[];
  /** The records of a kind that are not deleted, oldest first. */
  all(kind: SharedKind): SharedRow[];
  /** Ends the request with status 404 when the account has no such record. */
  get(kind: SharedKind, id: unknown): SharedRow;
  /** The row that has any of the names, also a deleted one. */
  find(kind: SharedKind, names: string[]): SharedRow | undefined;
  /** Makes the record, or changes the one that has any of the names. Fields that `data` leaves out stay. */
  write(kind: SharedKind, names: string[], data: SharedData, writer?: Writer): SharedRow;
  remove(kind: SharedKind, names: string[], writer?: Writer): SharedRow;
  /** Removes the record for good: only that there was one stays. */
  erase(kind: SharedKind, names: string[]): SharedRow;
  /** Whether a conversation is deleted, and its content with it. */
  isErased(conversation: string): boolean;
}

const COLLECTION = 'shared';
const VERSIONS_KEPT = 20;

export function sharedRecords(store: Store, owner: string): SharedRecords {
  const rowsOf = (kind: SharedKind) => ownRows<SharedRow>(store, COLLECTION, owner).filter((row) => row.kind === kind);
  const messagesOf = ({ names }: SharedRow) =>
    rowsOf('message').filter(({ data }) => names.includes(String(data.conversationClientId)));

  function find(kind: SharedKind, names: string[]): SharedRow | undefined {
    return store
      .rows<SharedRow>(COLLECTION)
      .find((row) => row.kind === kind && row.owner === owner && row.names.some((name) => names.includes(name)));
  }

  function add(kind: SharedKind, names: string[]): SharedRow {
    const row: SharedRow = {
      owner,
      id: store.nextId(),
      kind,
      names,
      // The version that a device gives to what was never here; the first write raises it.
      version: 1,
      createdAt: '',
      updatedAt: '',
      deletedAt: null,
      writtenAt: 0,
      data: {},
      versions: [],
    };
    store.rows<SharedRow>(COLLECTION).push(row);
    return row;
  }

  /** The latest moment that devices connect with the row. They date a conversation by its messages too. */
  function lastChange(row: SharedRow): number {
    const messages = row.kind === 'conversation' ? messagesOf(row) : [];
    return Math.max(...[row.updatedAt, row.deletedAt, ...messages.map(({ updatedAt }) => updatedAt)].map(momentOf));
  }

  function stamp(row: SharedRow, { deviceId = '' }: Writer): SharedRow {
    row.version += 1;
    // Only one device ever changes a message.
    if (row.kind !== 'message')
      pushFront(row.versions, { version: row.version, deviceId, data: row.data }, VERSIONS_KEPT);
    row.writtenAt = nextWrite(store);
    return row;
  }

  function remove(kind: SharedKind, names: string[], writer: Writer = {}): SharedRow {
    // Also what never came here: the push that brings it may still be on its way.
    const row = find(kind, names) ?? add(kind, names);
    if (row.deletedAt) return row;
    row.deletedAt = timeOfChange({}, lastChange(row));
    return stamp(row, writer);
  }

  return {
    rows: () => ownRows<SharedRow>(store, COLLECTION, owner).sort((one, other) => one.writtenAt - other.writtenAt),
    all: (kind) => rowsOf(kind).filter((row) => !row.deletedAt),
    find,

    get(kind, id) {
      const row = rowsOf(kind).find((one) => String(one.id) === String(id) && !one.deletedAt);
      if (!row) throw new Refusal(404, 'السجل غير موجود', 'This record does not exist');
      return row;
    },

    write(kind, names, given, writer = {}) {
      const row = find(kind, names) ?? add(kind, names);
      if (row.deletedAt && kind !== 'conversation') throw new Refusal(409, 'حُذف هذا السجل', 'This record was deleted');
      row.names = [...new Set([...row.names, ...names])];
      const data = settled(kind, row.data, given);
      // A message keeps the time at which it was written, whatever changes about it.
      const keepsTime = kind === 'message' && row.updatedAt !== '';
      const isRepeated = row.writtenAt > 0 && !row.deletedAt && isDeepStrictEqual(data, row.data);
      if (isRepeated && (keepsTime || !isNewer(writer, row))) return row;

      if (!keepsTime) row.updatedAt = timeOfChange(writer, lastChange(row));
      row.createdAt ||= row.updatedAt;
      // A device takes no messages for a conversation in its trash, so they come once more after it.
      const returning = row.deletedAt ? messagesOf(row) : [];
      Object.assign(row, { data, deletedAt: null });
      stamp(row, writer);
      for (const message of returning) message.writtenAt = nextWrite(store);
      return row;
    },

    remove,

    erase(kind, names) {
      const row = remove(kind, names);
      row.data = {};
      // By their numbers a device that has the conversation in its own trash can still take it back.
      for (const version of row.versions) version.data = {};
      // Not as deleted: that device would lose them too.
      const leaving = new Set(kind === 'conversation' ? messagesOf(row) : []);
      store.remove<SharedRow>(COLLECTION, (one) => leaving.has(one));
      return row;
    },

    isErased(conversation) {
      const row = find('conversation', [conversation]);
      return Boolean(row?.deletedAt) && Object.keys(row?.data ?? {}).length === 0;
    },
  };
}

/** Whether a device made its change after the one that the row holds. */
export function isNewer({ madeAt }: Writer, row: SharedRow): boolean {
  return Math.min(momentOf(madeAt), Date.now()) > momentOf(row.updatedAt);
}

/** A device's own time of a change as all devices will see it: never in the future, and after the last change. */
function timeOfChange({ madeAt }: Writer, lastChange: number): string {
  const now = Date.now();
  return new Date(Math.max(Math.min(momentOf(madeAt) || now, now), lastChange + 1)).toISOString();
}

function momentOf(time: unknown): number {
  return Date.parse(String(time)) || 0;
}

/** What follows from the given fields: a task that is done has its day, and one that is open has no proof. */
function settled(kind: SharedKind, before: SharedData, given: SharedData): SharedData {
  const data = { ...before, ...given };
  // A device that does not know a message's file takes it away from no other.
  if (kind === 'message' && isDeepStrictEqual(given.attachments, []) && before.attachments)
    data.attachments = before.attachments;
  if (kind !== 'task') return data;
  if (!data.done) return { ...data, doneAt: null, evidence: '' };
  return { evidence: '', ...data, doneAt: data.doneAt ?? new Date().toISOString().slice(0, 10) };
}

function nextWrite(store: Store): number {
  const clocks = store.rows<{ last: number }>('writes');
  const [clock = { last: 0 }] = clocks;
  if (!clocks.length) clocks.push(clock);
  clock.last = Math.max(Date.now(), clock.last + 1);
  return clock.last;
}
