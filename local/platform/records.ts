import { Refusal } from './refusal';
import { type OwnedRow, ownRows, type Store } from './store';
import { type SharedRecords, sharedRecords } from './sync/shared-records';

/** A kind of record, of which an account may have many. */
export interface Table<Row> {
  name: string;
  newId: (store: Store) => Id;
  /** Only tells the compiler what a record holds. */
  row?: Row;
}

/** A record that an account has once, such as its settings. */
export interface Single<Value> {
  name: string;
  blank: () => Value;
}

type Id = string | number;
/** What makes a record; its id and its time come by themselves unless given. */
export type New<Row> = Omit<Row, 'id' | 'createdAt'> & { [Name in keyof Row & ('id' | 'createdAt')]?: Row[Name] };

/** The records of one kind that belong to one account; nothing here reaches another's. */
export interface OwnRecords<Row> {
  /** Oldest first. */
  all(): Row[];
  /** Ends the request with status 404 when the account has no such record. */
  get(id: unknown): Row;
  add(fields: New<Row>): Row;
  remove(id: unknown): void;
  clear(): void;
}

/** All that the platform keeps of one account. */
export interface AccountRecords {
  mine: <Row>(table: Table<Row>) => OwnRecords<Row>;
  my: <Value>(single: Single<Value>) => Value;
  /** The records of all accounts, for the few things that concern everybody. */
  everybodys: <Row>(table: Table<Row>) => Row[];
  /** The tasks, memory items and conversations that the account's devices share. */
  shared: SharedRecords;
  /** A copy of everything, by the name of its kind. */
  everything: () => Record<string, unknown[]>;
  /** For what changes after the answer to a request, which saves by itself. */
  save: () => void;
}

interface Kept<Value> extends OwnedRow {
  record: Value;
}

/** The device keeps the ids of most records as numbers, and drops others; `newId` is for those that it takes as texts. */
export function table<Row extends { id: Id }>(
  name: string,
  ...[newId]: Row['id'] extends number ? [] : [newId: () => string]
): Table<Row> {
  return { name, newId: newId ?? ((store) => store.nextId()) };
}

export function single<Value>(name: string, blank: () => Value): Single<Value> {
  return { name, blank };
}

export function accountRecords(store: Store, owner: string): AccountRecords {
  return {
    mine: (table) => ownRecords(store, table, owner),
    my: (single) => ownSingle(store, single, owner),
    everybodys: <Row>({ name }: Table<Row>) => store.rows<Kept<Row>>(name).map(({ record }) => record),
    shared: sharedRecords(store, owner),
    everything: () => everythingOf(store, owner),
    save: store.save,
  };
}

export function ownRecords<Row>(store: Store, { name, newId }: Table<Row>, owner: string): OwnRecords<Row> {
  const all = () => ownRows<Kept<Row & { id: Id }>>(store, name, owner).map(({ record }) => record);
  const get = (id: unknown) => {
    const record = all().find((one) => String(one.id) === String(id));
    if (!record) throw new Refusal(404, 'السجل غير موجود', 'This record does not exist');
    return record;
  };
  return {
    all,
    get,
    add(fields) {
      const record = { id: newId(store), createdAt: new Date().toISOString(), ...fields } as Row;
      store.rows<Kept<Row>>(name).push({ owner, record });
      return record;
    },
    remove(id) {
      const leaving: unknown = get(id);
      store.remove<Kept<Row>>(name, ({ record }) => record === leaving);
    },
    clear: () => store.remove<Kept<Row>>(name, (row) => row.owner === owner),
  };
}

function ownSingle<Value>(store: Store, { name, blank }: Single<Value>, owner: string): Value {
  const [kept] = ownRows<Kept<Value>>(store, name, owner);
  if (kept) return kept.record;
  const record = blank();
  store.rows<Kept<Value>>(name).push({ owner, record });
  return record;
}

function everythingOf(store: Store, owner: string): Record<string, unknown[]> {
  const owned = store.names().map((name) => [name, ownRows<OwnedRow>(store, name, owner)] as const);
  const filled = owned.filter(([, rows]) => rows.length);
  return Object.fromEntries(filled.map(([name, rows]) => [name, rows.map(contentOf)]));
}

function contentOf({ owner, ...content }: OwnedRow & { record?: unknown }): unknown {
  return content.record ?? content;
}
