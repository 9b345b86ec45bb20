import { owned, ownRecords } from '../../../store/owner';
import { pushFront } from '../../../util/list';
import { roundCents } from '../../../util/number';
import { type AnyRecord, pick } from '../../../util/record';
import type { Debt, debtsOf, Listed, Notes, Taking } from './debts';

/** Whose word counts between the device's list and the account's. */
interface Policy {
  /** Known records take the account's values, and leave with its rows. */
  follows: boolean;
  /** Rows that are new here are taken in. */
  adds: boolean;
  /** An account without rows empties the list too. */
  followsEmpty: boolean;
  /** A pull also creates what a guest made, and what the account once refused. */
  creates: boolean;
}

export const policies: Record<'complete' | 'mirror' | 'device' | 'copied', Policy> = {
  /** Lists that the account must have whole. */
  complete: { follows: true, adds: true, followsEmpty: false, creates: true },
  /** Lists that mirror the account's; a guest's records stay on the device. */
  mirror: { follows: true, adds: true, followsEmpty: true, creates: false },
  /** Notes of the device, of which the account has copies. */
  device: { follows: false, adds: true, followsEmpty: false, creates: false },
  /** The same, where the account's others are fetched one by one. */
  copied: { follows: false, adds: false, followsEmpty: false, creates: false },
};

/** What the account's rows say of a list's records. */
export interface RowRules<Entry extends Listed, Row extends { id: number }> {
  /** Puts a record in order, in place. */
  normalize: (fields: unknown) => Entry;
  policy: Policy;
  /** By these a record whose creation got no answer is found among the rows, where buttons change what it is made of. */
  sameBy?: (keyof Entry)[];
  /** Whether a record holds more than its creation brings to the account. An `update` follows then. */
  outgrows?: (record: Entry) => boolean;
  /** What a row says of its record. */
  fieldsOf: (row: Row) => Partial<Entry>;
}

/** What was added to an amount. */
export interface Sum {
  amount: number;
}

interface Surroundings<Entry extends Listed, Made extends keyof Entry> {
  list: () => (Entry & Notes)[];
  debts: Pick<ReturnType<typeof debtsOf<Entry, Made>>, 'changeOf' | 'isSending' | 'strike'>;
  drop: (record: Entry & Notes) => void;
}

/** What the account's rows do to a list that is kept on the device first. */
export function accountRows<Entry extends Listed, Row extends { id: number }, Made extends keyof Entry>(
  rules: RowRules<Entry, Row> & Pick<Taking<Entry, Made>, 'madeOf' | 'belongsTo'>,
  { list, debts, drop }: Surroundings<Entry, Made>,
) {
  type Kept = Entry & Notes;
  const { policy, belongsTo } = rules;
  /**
   * What happened here since a pull asked: the older rows that it brings must not undo it. Of a record that is the fields
   * of each change, or undefined for all.
   */
  let touched = new Map<Kept, (string[] | undefined)[]>();
  let removed = new Set<number>();

  /** A pull asks. */
  function begin(): void {
    touched = new Map();
    removed = new Set();
  }

  function touch(record: Kept, fields?: string[]): void {
    touched.set(record, [...(touched.get(record) ?? []), fields]);
  }

  function noteRemoved(serverId: number): void {
    removed.add(serverId);
  }

  /** Gives whether the list has changed. */
  function takeIn(rows: Row[]): boolean {
    const known = settleCreations(rows.filter(({ id }) => !removed.has(id)));
    const hasNews = policy.follows ? follow(known) : policy.adds && addNew(known);
    if (policy.creates) ownRecords(list()).forEach(oweCreation);
    return hasNews;
  }

  /** What the rows say of a record may be older than what was done to it since they were asked for. */
  function isNewer(record: Kept): boolean {
    return touched.has(record) || debts.isSending(record);
  }

  /**
   * A record whose creation got no answer was taken, and then shows in the rows, or it is due again. Gives the rows but
   * those that may be of a record whose own answer is still to come.
   */
  function settleCreations(rows: Row[]): Row[] {
    const own = ownRecords(list());
    const inDoubt = own.filter((record) => {
      const debt = record.owed?.[0];
      return debt?.does === 'create' && record.serverId === null && (debt.unanswered || debts.isSending(record));
    });
    if (inDoubt.length === 0) return rows;
    const awaited = new Set(inDoubt.filter(isNewer).map(identityOf));
    const ids = new Set(own.map(({ serverId }) => serverId));
    const unknown = new Map(rows.filter(({ id }) => !ids.has(id)).map((row) => [row, identityOf(fromRow(row))]));
    // The oldest first, as they were made.
    for (const record of inDoubt.reverse()) {
      const identity = identityOf(record);
      if (awaited.has(identity) || belongsTo?.unread?.has(record[belongsTo.by])) continue;
      const row = [...unknown.keys()].find((each) => unknown.get(each) === identity);
      // The row may be another phone's, and is not deleted for this one.
      if (record.removed) drop(record);
      else if (row) {
        unknown.delete(row);
        record.serverId = row.id;
        debts.strike(record);
      } else (record.owed?.[0] as Debt).unanswered = undefined;
    }
    return rows.filter((row) => !awaited.has(unknown.get(row) ?? ''));
  }

  function identityOf(record: Kept): string {
    const fields = [...(rules.sameBy ?? rules.madeOf), ...(belongsTo ? [belongsTo.by] : [])];
    return JSON.stringify(fields.map((field) => record[field]));
  }

  /** Gives whether the list has changed. */
  function follow(rows: Row[]): boolean {
    if (rows.length === 0 && !policy.followsEmpty) return false;
    const before = [...list()];
    const own = new Set(ownRecords(before));
    const known = new Map([...own].map((record) => [record.serverId, record]));
    const listed = new Set(rows.map((row) => known.get(row.id) ?? fromRow(row)));
    const news = rows.filter((row) => {
      const record = known.get(row.id);
      return record && takeValues(record, row);
    });
    const rest = [...own].filter((record) => !listed.has(record));
    // What was added here stays in view above the account's rows until they hold it; what a guest made stands below.
    const firstRow = before.findIndex(({ serverId }) => serverId !== null);
    const isAwaited = (record: Kept) =>
      record.owed?.[0]?.does === 'create' && (firstRow < 0 || before.indexOf(record) < firstRow);
    const made = rest.filter((record) => (record.serverId === null ? isAwaited(record) : touched.has(record)));
    const older = rest.filter((record) => !made.includes(record) && (record.serverId === null || record.owed));
    // The account says itself that it no longer has a record, when it hears of a change to it.
    for (const { serverId, owed } of older) if (serverId !== null && owed?.[0]) owed[0].unanswered = undefined;
    const others = before.filter((record) => !own.has(record));
    const next = [...made, ...listed, ...older, ...others];
    list().splice(0, before.length, ...next);
    return news.length > 0 || next.length !== before.length || next.some((record, place) => record !== before[place]);
  }

  function addNew(rows: Row[]): boolean {
    const known = new Set(ownRecords(list()).map(({ serverId }) => serverId));
    const unknown = rows.filter(({ id }) => !known.has(id));
    for (const row of unknown) pushFront(list(), fromRow(row));
    return unknown.length > 0;
  }

  function fromRow(row: Row): Kept {
    return Object.assign(owned(rules.normalize(rules.fieldsOf(row))), { serverId: row.id }) as Kept;
  }

  /** Gives whether the row told anything new. What was changed here, and is owed or newer than the row, stays. */
  function takeValues(record: Kept, row: Row): boolean {
    const changes = [...(record.owed ?? []).map(({ fields }) => fields), ...(touched.get(record) ?? [])];
    if (record.owed && !isNewer(record)) addUp(record, row);
    if (changes.includes(undefined)) return false;
    const own = changes.flatMap((fields) => fields ?? []);
    const said = besides(own, record, rules.fieldsOf(row));
    const values = rules.normalize({ ...said });
    const news = (Object.keys(said) as (keyof Entry)[]).filter((name) => {
      return record[name] !== values[name] && JSON.stringify(record[name]) !== JSON.stringify(values[name]);
    });
    if (news.length) rules.normalize(Object.assign(record, pick(values, ...news)));
    return news.length > 0;
  }

  /**
   * An amount is what the account has, and on top of it what it is still owed. What was added without an answer is missing
   * where the account has too little for it; else nobody knows, and it stays out until the user says so.
   */
  function addUp(record: Kept, row: Row): void {
    const sums = (record.owed ?? []).filter((debt) => debts.changeOf(debt)?.adds);
    const [first] = sums;
    const adds = first && debts.changeOf(first)?.adds;
    if (!adds) return;
    const amountOf = ({ value }: Debt) => (value as Sum).amount;
    const total = () => sums.reduce((sum, debt) => sum + amountOf(debt), 0);
    const onAccount = Number(rules.fieldsOf(row)[adds.to]);
    const isMissing = onAccount < roundCents(Number(record[adds.to]) - total() + amountOf(first));
    const isUnclear = first.unanswered && !isMissing;
    first.unanswered = undefined;
    if (isUnclear) {
      record.unsure = [...(record.unsure ?? []), first];
      record.owed = without(record.owed, first);
      sums.shift();
    }
    Object.assign(record, { [adds.to]: roundCents(onAccount + total()) });
  }

  function oweCreation(record: Kept): void {
    if (record.serverId !== null || record.owed) return;
    record.owed = [{ does: 'create' }, ...(rules.outgrows?.(record) ? [{ does: 'update' }] : [])];
  }

  return { begin, touch, noteRemoved, takeIn, fromRow };
}

export function without(debts: Debt[] | undefined, debt: Debt): Debt[] | undefined {
  const others = debts?.filter((other) => other !== debt);
  return others?.length ? others : undefined;
}

/** What a row says of a record, but for the fields that were changed here. */
function besides<Fields extends object>(own: string[], record: object, said: Fields): Fields {
  const here = record as AnyRecord;
  const rest = Object.entries(said).filter(([name]) => !own.includes(name));
  const whole = rest.map(([name, value]) => {
    const parts = own.filter((part) => part.startsWith(`${name}.`)).map((part) => part.slice(name.length + 1));
    return [name, parts.length ? { ...value, ...pick(here[name] as AnyRecord, ...parts) } : value];
  });
  return Object.fromEntries(whole) as Fields;
}
