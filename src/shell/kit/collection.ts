import { accountMark } from '../../store/account';
import type { Owned } from '../../store/app-state';
import { isOwn, owned, ownRecords } from '../../store/owner';
import { save } from '../../store/persistence';
import { isGuest } from '../../store/roles';
import { pushFront } from '../../util/list';
import { isNumber } from '../../util/number';
import { isRefusal } from '../../util/refusal';
import type { TextKey } from '../strings';
import { t } from './language';
import { once } from './once';
import { onPlatformBack } from './platform-back';
import { toastNote } from './toast';
import { unlessGone } from './unless-gone';
import { roads } from './unsent';

/** A record as every list keeps it. */
interface Listed {
  id: string;
  serverId: number | null;
}

/** What a collection notes on its records; it is stored with them and so outlives a restart. */
interface Notes extends Owned {
  /** What the account has not taken yet, in the order in which it was done. */
  owed?: Debt[] | undefined;
  /** Deleted here. The record leaves its list when the account has heard of it. */
  removed?: true;
}

interface Debt {
  does: string;
  value?: unknown;
  /** It went out and no answer came, so the account may have taken it. */
  unanswered?: true | undefined;
  /** The account refused it once. The second time its word stands. */
  refused?: true;
}

/** Whose word counts between the device's list and the account's. */
interface Policy {
  /** Known records take the account's values, and leave with its rows. Else a pull only adds what is new. */
  follows: boolean;
  /** An account without rows empties the list too. */
  followsEmpty: boolean;
  /** A pull creates what the account never got. */
  creates: boolean;
  /** What was done to a record while it was being created, or while the account could not be reached, is sent after. */
  catchesUp: boolean;
}

export const policies: Record<'complete' | 'mirror' | 'device', Policy> = {
  /** Lists that the account must have whole. */
  complete: { follows: true, followsEmpty: false, creates: true, catchesUp: true },
  /** Lists that mirror the account's; what it never got stays on the device. */
  mirror: { follows: true, followsEmpty: true, creates: false, catchesUp: true },
  /** Notes of the device, of which the account has copies. */
  device: { follows: false, followsEmpty: false, creates: false, catchesUp: false },
};

interface Change<Record_, Row> {
  send: (serverId: number, record: Record_, value: never) => Promise<unknown> | undefined;
  /** For a change that must not be sent twice: whether the account's row still lacks it. */
  isDue?: (row: Row, value: never) => boolean;
}

interface Rules<Entry extends Listed, Row extends { id: number }, Changes> {
  /** The live list in the app state, newest first. */
  list: () => Entry[];
  /** Puts a record in order, in place. */
  normalize: (fields: unknown) => Entry;
  /** What the user sees of the list is drawn again. */
  redraw: () => void;
  policy: Policy;
  /** Told when the account did not take a new record, or a change. */
  notes: { created: TextKey; changed: TextKey };
  /** Without a request the record stays on the device, as a child does whose parent the account doesn't have. */
  create: (record: Entry) => Promise<{ id: number } | undefined> | undefined;
  /** What can be done to a record that the account has. */
  changes: Changes & { [name: string]: Change<Entry, Row> };
  remove?: (serverId: number) => Promise<unknown> | undefined;
  /** The account's rows; nothing when the reply has none. */
  pull?: () => Promise<Row[] | undefined> | undefined;
  /** What a row says of its record. */
  fieldsOf: (row: Row) => Partial<Entry>;
  /** The fields by which a record whose creation got no answer is found among the account's rows. */
  sameBy: (keyof Entry)[];
}

/**
 * A list that is kept on the device first and sent to the account after. Every change is made in place, saved and drawn
 * before it is sent, and what the account did not take stays noted on the record until a pull has settled it.
 */
export function collection<Entry extends Listed, Row extends { id: number }, Changes>(
  rules: Rules<Entry, Row, Changes>,
) {
  type Kept = Entry & Notes;
  const { policy } = rules;
  const list = () => rules.list() as Kept[];
  const sending = new Map<Kept, Promise<boolean>>();
  /** What is known to be due. An older debt may have gone out just before the phone ended the app. */
  const due = new WeakSet<Debt>();
  /** What happened here since a pull asked: the older rows that it brings must not undo it. */
  let sincePull = { touched: new Set<Kept>(), removed: new Set<number>() };

  /** The records of who uses the app. */
  function records(): Entry[] {
    return ownRecords(list()).filter(({ removed }) => !removed);
  }

  function add(fields: Partial<Entry>): Entry {
    const record = owned(rules.normalize({ ...fields })) as Kept;
    pushFront(list(), record);
    if (!isGuest()) owe(record, { does: 'create' });
    void settle(record);
    return record;
  }

  /** Takes in a row that the account made by itself and told of in another reply. */
  function take(row: Row): void {
    if (ownRecords(list()).some(({ serverId }) => serverId === row.id)) return;
    const record = fromRow(row);
    pushFront(list(), record);
    void settle(record);
  }

  /**
   * Changes a record, and tells the account by the change of that name. Who is asked first may answer when another
   * account uses the app, and then nothing happens. Gives whether nothing is left to tell the account.
   */
  async function change(
    record: Entry,
    fields: Partial<Entry>,
    does: keyof Changes & string,
    value?: unknown,
  ): Promise<boolean> {
    const kept: Kept = record;
    if (!isOwn(kept)) return false;
    rules.normalize(Object.assign(kept, fields));
    if (reaches(kept)) owe(kept, { does, ...(value !== undefined && { value }) });
    return settle(kept);
  }

  function remove(record: Entry): void {
    const kept: Kept = record;
    if (!isOwn(kept)) return;
    if (rules.remove && reaches(kept)) {
      kept.removed = true;
      owe(kept, { does: 'remove' });
    } else drop(kept);
    void settle(kept);
  }

  /** The account has the record, or is about to. */
  function reaches({ serverId, owed }: Kept): boolean {
    if (isGuest()) return false;
    return isNumber(serverId) || (policy.catchesUp && owed?.[0]?.does === 'create');
  }

  function owe(record: Kept, debt: Debt): void {
    const owed = record.owed ?? [];
    // The request takes the record's values of its moment, so one that still waits says it all.
    const waits = owed.some(({ does, value }, place) => {
      return (
        does === debt.does && value === undefined && debt.value === undefined && !(place === 0 && sending.has(record))
      );
    });
    if (!waits) record.owed = [...owed, nowDue(debt)];
  }

  function nowDue(debt: Debt): Debt {
    debt.unanswered = undefined;
    due.add(debt);
    return debt;
  }

  /** The account may have taken it, and nobody was told. */
  function isDoubtful(debt: Debt): boolean {
    return debt.unanswered === true || !due.has(debt);
  }

  function settle(record: Kept): Promise<boolean> {
    sincePull.touched.add(record);
    save();
    rules.redraw();
    return send(record, (text) => toastNote(t(text)));
  }

  /** One request at a time for each record: what is done meanwhile follows. Gives whether the account took it all. */
  function send(record: Kept, tell: (text: TextKey) => void = () => {}): Promise<boolean> {
    const running = sending.get(record) ?? payDebts(record, tell).finally(() => sending.delete(record));
    if (record.owed) sending.set(record, running);
    return running;
  }

  async function payDebts(record: Kept, tell: (text: TextKey) => void): Promise<boolean> {
    const sameAccount = accountMark();
    let tookAll = true;
    for (let debt = record.owed?.[0]; debt && !(isDoubtful(debt) && mustNotRepeat(debt)); debt = record.owed?.[0]) {
      const failure = await pay(record, debt).then(
        () => undefined,
        (error: unknown) => ({ error }),
      );
      if (!failure || isSettledBy(failure.error, record, debt)) strike(record);
      save();
      if (!sameAccount()) return false;
      // Nobody waits to hear of the creation of a deleted record, or of one that the account turned out to have.
      const isSettled = debt.does === 'create' && (record.serverId !== null || !list().includes(record));
      if (failure && !isSettled) {
        tookAll = false;
        tell(debt.does === 'create' ? rules.notes.created : rules.notes.changed);
      }
      if (failure && record.owed?.[0] === debt) return false;
    }
    return tookAll && !record.owed;
  }

  /** Whether nothing more is to be done for the debt, although the account did not take it. */
  function isSettledBy(error: unknown, record: Kept, debt: Debt): boolean {
    if (debt.does === 'remove') {
      // Its row comes back with the next pull.
      drop(record);
      return true;
    }
    // A pull found its row before the answer was lost.
    if (debt.does === 'create' && record.serverId !== null) return true;
    if (debt.does !== 'create' && !policy.catchesUp) return true;
    if (!isRefusal(error)) {
      debt.unanswered = true;
      return false;
    }
    if (debt.does === 'create') {
      if (record.removed) drop(record);
      if (record.removed || !policy.creates) record.owed = undefined;
      return false;
    }
    const isFinal = debt.refused || record.removed === true;
    debt.refused = true;
    return isFinal;
  }

  function strike(record: Kept): void {
    const rest = record.owed?.slice(1) ?? [];
    record.owed = rest.length ? rest : undefined;
  }

  async function pay(record: Kept, { does, value }: Debt): Promise<void> {
    if (does === 'create') {
      const request = rules.create(record);
      if (!request) return;
      const row = await request;
      if (!isNumber(row?.id)) throw new Error('The account gave the record no id');
      takeId(record, row.id);
      return;
    }
    // Without an id the record stayed on the device, and so does what was done to it.
    if (record.serverId === null) return;
    const request =
      does === 'remove' ? rules.remove?.(record.serverId) : sendChange(record, record.serverId, does, value);
    // A record that the account no longer has is owed nothing.
    await unlessGone(request);
    if (does === 'remove') drop(record);
  }

  function sendChange(record: Kept, serverId: number, does: string, value: unknown) {
    return Object.hasOwn(rules.changes, does) ? rules.changes[does]?.send(serverId, record, value as never) : undefined;
  }

  function mustNotRepeat({ does }: Debt): boolean {
    return does === 'create' || Boolean(Object.hasOwn(rules.changes, does) && rules.changes[does]?.isDue);
  }

  function takeId(record: Kept, serverId: number): void {
    // A pull may have listed the new row before its own answer came.
    takeOut(list().find((other) => other !== record && other.serverId === serverId));
    record.serverId = serverId;
    sincePull.touched.add(record);
  }

  function drop(record: Kept): void {
    if (record.serverId !== null) sincePull.removed.add(record.serverId);
    takeOut(record);
  }

  function takeOut(record: Kept | undefined): void {
    const place = record ? list().indexOf(record) : -1;
    if (place >= 0) list().splice(place, 1);
  }

  let pulling: { isOurs: () => boolean; outcome: Promise<boolean> } | undefined;

  /** Brings device and account together. Gives whether the account's rows came. */
  function pull(): Promise<boolean> {
    // The next account does not wait for the pull of the one before.
    if (!pulling?.isOurs()) {
      const isOurs = accountMark();
      const outcome = exchange(isOurs).finally(() => {
        if (isOurs()) pulling = undefined;
      });
      pulling = { isOurs, outcome };
    }
    return pulling.outcome;
  }

  async function exchange(sameAccount: () => boolean): Promise<boolean> {
    if (isGuest() || !rules.pull) return false;
    await Promise.all(ownRecords(list()).map((record) => record.owed && send(record)));
    if (!sameAccount()) return false;
    sincePull = { touched: new Set(), removed: new Set() };
    const before = JSON.stringify(list());
    const rows = await Promise.resolve(rules.pull()).catch(() => undefined);
    if (!Array.isArray(rows) || !sameAccount()) return false;
    for (const record of ownRecords(list())) settleDoubts(record, rows);
    if (policy.follows) follow(rows);
    else addNew(rows);
    // Most pulls bring nothing new, and writing the whole state takes long.
    if (JSON.stringify(list()) !== before) save();
    rules.redraw();
    // The oldest first, as they were made.
    for (const record of ownRecords(list()).reverse()) {
      if (policy.creates && record.serverId === null && !record.owed) record.owed = lateCreation();
      if (record.owed) void send(record, (text) => toastNote(t(text)));
    }
    return true;
  }

  /** What got no answer was either taken, and then shows in the rows, or is due again. */
  function settleDoubts(record: Kept, rows: Row[]): void {
    const debt = record.owed?.[0];
    if (debt?.does === 'create' && record.serverId === null) {
      const row = rows.find((row) => !list().some(({ serverId }) => serverId === row.id) && isSame(record, row));
      if (row) record.serverId = row.id;
      if (sending.has(record)) return;
      if (row) strike(record);
      else if (policy.creates && !record.removed) nowDue(debt);
      else if (record.removed) drop(record);
      else record.owed = undefined;
    } else if (debt && isDoubtful(debt) && !sending.has(record)) {
      const row = rows.find(({ id }) => id === record.serverId);
      const isDue = rules.changes[debt.does]?.isDue;
      if (row && isDue && !isDue(row, debt.value as never)) strike(record);
      else nowDue(debt);
    }
  }

  function isSame(record: Kept, row: Row): boolean {
    const listed = rules.normalize(rules.fieldsOf(row));
    return rules.sameBy.every((field) => JSON.stringify(listed[field]) === JSON.stringify(record[field]));
  }

  function follow(rows: Row[]): void {
    if (rows.length === 0 && !policy.followsEmpty) return;
    const own = new Set(ownRecords(list()));
    const known = new Map([...own].map((record) => [record.serverId, record]));
    const isNewer = (record: Kept) => sincePull.touched.has(record) || record.owed !== undefined || sending.has(record);
    const listed = newRows(rows, known).map(({ row, record }) => {
      if (record && !isNewer(record)) rules.normalize(Object.assign(record, rules.fieldsOf(row)));
      return record ?? fromRow(row);
    });
    const rest = [...own].filter((record) => !listed.includes(record) && (record.serverId === null || isNewer(record)));
    const others = list().filter((record) => !own.has(record));
    const made = rest.filter((record) => sincePull.touched.has(record));
    const older = rest.filter((record) => !sincePull.touched.has(record));
    list().splice(0, list().length, ...made, ...listed, ...older, ...others);
  }

  function addNew(rows: Row[]): void {
    const known = new Map(ownRecords(list()).map((record) => [record.serverId, record]));
    for (const { row, record } of newRows(rows, known)) if (!record) pushFront(list(), fromRow(row));
  }

  /** The rows that were not deleted here meanwhile, each with its record. */
  function newRows(rows: Row[], known: Map<number | null, Kept>) {
    return rows.filter(({ id }) => !sincePull.removed.has(id)).map((row) => ({ row, record: known.get(row.id) }));
  }

  function fromRow(row: Row): Kept {
    return Object.assign(owned(rules.normalize(rules.fieldsOf(row))), { serverId: row.id }) as Kept;
  }

  function lateCreation(): Debt[] {
    return ['create', ...('update' in rules.changes ? ['update'] : [])].map((does) => nowDue({ does }));
  }

  onPlatformBack(() => {
    if (ownRecords(list()).some(({ owed }) => owed)) void pull();
  });

  roads.push({
    isDue: () => ownRecords(list()).some(({ owed }) => owed),
    async send() {
      await pull();
      await Promise.all(sending.values());
    },
  });

  return { records, add, take, change, remove, pull, pullOnce: once(pull) };
}
