import { accountMark, onAccountChange } from '../../store/account';
import { isOwn, owned, ownRecords } from '../../store/owner';
import { save } from '../../store/persistence';
import { isGuest } from '../../store/roles';
import { pushFront, takeOut } from '../../util/list';
import { roundCents } from '../../util/number';
import { type AnyRecord, isRecord, pick } from '../../util/record';
import { isRefusal } from '../../util/refusal';
import { textOf } from '../../util/text';
import { MINUTE_MS } from '../../util/time';
import type { TextKey } from '../strings';
import { type Debt, debtsOf, isTimeout, type Listed, type Notes, type Taking, UNREAD } from './debts';
import { drawInPlace } from './held-view';
import { t } from './language';
import { once } from './once';
import { toastNote } from './toast';
import { noteFailure, takeBackFailure } from './told-failure';
import { type Came, cameOf } from './tried-again';
import { sentAgain } from './unsent';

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

interface Rules<Entry extends Listed, Row extends { id: number }, Made extends keyof Entry, Changes>
  extends Taking<Entry, Made> {
  /** The live list in the app state, newest first. */
  list: () => Entry[];
  /** Puts a record in order, in place. */
  normalize: (fields: unknown) => Entry;
  /** What the user sees of the list is drawn again. */
  redraw: () => void;
  /** Runs when another device has deleted a record, where that takes more than to leave the list. */
  forget?: (record: Entry) => void;
  policy: Policy;
  /** By these a record whose creation got no answer is found among the rows, where buttons change what it is made of. */
  sameBy?: (keyof Entry)[];
  /** Whether a record holds more than its creation brings to the account. An `update` follows then. */
  outgrows?: (record: Entry) => boolean;
  changes: Changes & Taking<Entry, Made>['changes'];
  /** The account's rows; nothing when the reply has none. */
  pull?: () => Promise<Row[] | undefined> | undefined;
  /** What a row says of its record. */
  fieldsOf: (row: Row) => Partial<Entry>;
}

/** What was added to an amount. */
export interface Sum {
  amount: number;
}

/**
 * A list that is kept on the device first and sent to the account after. Every change is made in place, saved and drawn
 * before it is sent, and what the account has not taken stays noted on the record (`debts.ts`).
 */
export function collection<Entry extends Listed, Row extends { id: number }, Made extends keyof Entry, Changes>(
  rules: Rules<Entry, Row, Made, Changes>,
) {
  type Kept = Entry & Notes;
  const { policy, belongsTo } = rules;
  const list = () => rules.list() as Kept[];
  /**
   * What happened here since a pull asked: the older rows that it brings must not undo it. Of a record that is the fields
   * of each change, or undefined for all.
   */
  let sincePull = { touched: new Map<Kept, (string[] | undefined)[]>(), removed: new Set<number>() };
  let isRead = false;
  let hasFailed = false;
  /** What goes out now needs no other reading before. */
  let isJustRead = false;
  /** Without the platform client there is nothing to read, and nothing goes out. */
  let hasClient = true;
  onAccountChange(() => {
    isRead = hasFailed = false;
  });
  const debts = debtsOf<Entry, Made>(rules, {
    list,
    isReadable: rules.pull !== undefined,
    triesAgain: policy.creates,
    readFirst,
    heard: touch,
    drop,
    notFound: letGo,
    ended(came) {
      if (came && !isOwing()) takeBackFailure(rules);
      payLater(came);
      if (came !== false && isOwing()) setTimeout(() => isOverdue() && payLater(false), MINUTE_MS);
    },
  });
  let paying: Promise<void> | undefined;
  const payLater = sentAgain({
    isDue: isOwing,
    async send() {
      if ((await pull()) === false) payLater(false);
      await paying;
    },
  });

  /** The records of who uses the app. */
  function records(): Entry[] {
    return ownRecords(list()).filter(({ removed }) => !removed);
  }

  function add(fields: Partial<Entry>): Entry {
    const record = owned(rules.normalize({ ...fields })) as Kept;
    pushFront(list(), record);
    if (!isGuest()) debts.owe(record, { does: 'create' });
    void keep(record);
    return record;
  }

  /** Takes in a row that the account made by itself and told of in another reply. */
  function take(row: Row): void {
    if (ownRecords(list()).some(({ serverId }) => serverId === row.id)) return;
    const record = fromRow(row);
    pushFront(list(), record);
    void keep(record);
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
    const own = debts.changeOf({ does })?.whole ? changedIn(kept, fields) : undefined;
    rules.normalize(Object.assign(kept, fields));
    const isOnAccount = kept.serverId !== null || kept.owed?.[0]?.does === 'create';
    const debt = { does, ...(value !== undefined && { value }), ...(own && { fields: own }) };
    if (isOnAccount && !isGuest()) debts.owe(kept, debt);
    return keep(kept, own);
  }

  /** The same for a change that adds to an amount. */
  function increase(record: Entry, does: keyof Changes & string, amount: number): Promise<boolean> {
    const adds = debts.changeOf({ does })?.adds;
    const fields = adds && { [adds.to]: roundCents(Number(record[adds.to]) + amount) };
    return change(record, fields as Partial<Entry>, does, { amount } satisfies Sum);
  }

  /** The amounts of which nobody knows whether the account has added them; the user says whether one is missing. */
  function unsure(record: Entry): { amount: number; settle: (isMissing: boolean) => void }[] {
    const kept: Kept = record;
    return (kept.unsure ?? []).map((debt) => {
      const { amount } = debt.value as Sum;
      const settle = (isMissing: boolean) => {
        if (!kept.unsure?.includes(debt)) return;
        kept.unsure = without(kept.unsure, debt);
        if (isMissing) void increase(kept, debt.does as keyof Changes & string, amount);
        else void keep(kept, []);
      };
      return { amount, settle };
    });
  }

  function remove(record: Entry): void {
    const kept: Kept = record;
    if (!isOwn(kept)) return;
    const mayBeOnAccount = kept.serverId !== null || kept.owed?.[0]?.unanswered || debts.isSending(kept);
    if (rules.remove && mayBeOnAccount) {
      kept.removed = true;
      debts.owe(kept, { does: 'remove' });
    } else drop(kept);
    void keep(kept);
  }

  function touch(record: Kept, fields?: string[]): void {
    sincePull.touched.set(record, [...(sincePull.touched.get(record) ?? []), fields]);
  }

  async function keep(record: Kept, fields?: string[]): Promise<boolean> {
    const sameAccount = accountMark();
    let unheard: TextKey | undefined;
    touch(record, fields);
    save();
    rules.redraw();
    const came = await debts.send(record, (text, error) => {
      if (canBeLookedUp(error)) unheard = text;
      else noteFailure(toastNote(t(text)), !isRefusal(error) && rules);
    });
    save();
    if (!sameAccount()) return false;
    rules.taken?.();
    if (!unheard) return came === true;
    // One that asked before would not know of it.
    await pulling?.outcome;
    const cameAgain = (await pull()) ? await debts.send(record) : false;
    if (cameAgain === false && sameAccount()) noteFailure(toastNote(t(unheard)), rules);
    return cameAgain === true;
  }

  /** Perhaps only the answer was lost, and then the account's rows tell. A slow platform may still be at work. */
  function canBeLookedUp(error: unknown): boolean {
    return Boolean(rules.pull) && error !== UNREAD && !isRefusal(error) && !isTimeout(error);
  }

  function drop(record: Kept): void {
    record.owed = undefined;
    if (record.serverId !== null) sincePull.removed.add(record.serverId);
    takeOut(list(), record);
  }

  /** Another device has deleted a record that was changed here, unless the account still lists it. Notes of the device stay. */
  async function letGo(record: Kept): Promise<void> {
    if (!policy.follows) return;
    const sameAccount = accountMark();
    const rows = await read().catch(() => undefined);
    if (!sameAccount()) return;
    const isDeleted = Array.isArray(rows) && rows.every(({ id }) => id !== record.serverId);
    if (isDeleted) {
      rules.forget?.(record);
      drop(record);
      rules.redraw();
    }
    const name = rules.madeOf[0] && textOf(record[rules.madeOf[0]]);
    toastNote(isDeleted && name ? t('goneBefore', { name }) : t(rules.notes.changed));
  }

  let pulling: { isOurs: () => boolean; outcome: Promise<Came> } | undefined;

  /** Brings device and account together. Gives whether the account's rows came. */
  function pull(): Promise<Came> {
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

  async function exchange(sameAccount: () => boolean): Promise<Came> {
    if (isGuest()) return undefined;
    if (rules.pull) {
      sincePull = { touched: new Map(), removed: new Set() };
      hasFailed = false;
      let came: Came;
      const rows = await read().catch((error) => {
        came = cameOf(error);
      });
      if (!sameAccount()) return undefined;
      hasFailed = !Array.isArray(rows);
      if (!Array.isArray(rows)) {
        if (!isRead) rules.redraw();
        return came;
      }
      isRead = true;
      takeIn(rows);
    }
    isJustRead = true;
    paying = debts.sendAll();
    isJustRead = false;
    return !belongsTo?.unread?.size;
  }

  /** A pull that asked before the change may not know what another phone did meanwhile. */
  async function readFirst(): Promise<Came> {
    if (isJustRead || !rules.pull) return true;
    await pulling?.outcome;
    const came = await pull();
    return hasClient ? came : true;
  }

  async function read(): Promise<Row[] | undefined> {
    const request = rules.pull?.();
    hasClient = request !== undefined;
    return request;
  }

  function takeIn(rows: Row[]): void {
    const wasOwing = isOwing();
    const known = settleCreations(rows.filter(({ id }) => !sincePull.removed.has(id)));
    const hasNews = policy.follows ? follow(known) : policy.adds && addNew(known);
    if (policy.creates) ownRecords(list()).forEach(oweCreation);
    // Most pulls bring nothing new, and writing the whole state takes long.
    if (hasNews || wasOwing) save();
    drawInPlace(rules.redraw);
  }

  /** What the rows say of a record may be older than what was done to it since they were asked for. */
  function isNewer(record: Kept): boolean {
    return sincePull.touched.has(record) || debts.isSending(record);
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
    const made = rest.filter((record) =>
      record.serverId === null ? isAwaited(record) : sincePull.touched.has(record),
    );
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
    const changes = [...(record.owed ?? []).map(({ fields }) => fields), ...(sincePull.touched.get(record) ?? [])];
    if (changes.includes(undefined)) {
      if (record.owed && !isNewer(record)) addUp(record, row);
      return false;
    }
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

  function isOwing(): boolean {
    return ownRecords(list()).some(({ owed }) => owed);
  }

  /** Whether a new or deleted record has waited in vain for its answer. A slow platform may still be adding a sum. */
  function isOverdue(): boolean {
    const inDoubt = ownRecords(list()).flatMap(({ owed }) => owed?.filter(({ unanswered }) => unanswered) ?? []);
    const isSum = (debt: Debt) => debts.changeOf(debt)?.adds;
    return inDoubt.some(({ does }) => does === 'create' || does === 'remove') && !inDoubt.some(isSum);
  }

  /** Brings to an end what is still owed, if anything is. */
  async function settle(): Promise<void> {
    if (isOwing()) await pull();
  }

  const { onSettled } = debts;
  /** Whether an empty list says that there is nothing. */
  const isKnown = () => isGuest() || isRead || !rules.pull;
  return {
    records,
    isKnown,
    hasFailed: () => hasFailed,
    redraw: rules.redraw,
    add,
    take,
    change,
    increase,
    unsure,
    remove,
    pull,
    pullOnce: once(pull),
    settle,
    onSettled,
  };
}

function without(debts: Debt[] | undefined, debt: Debt): Debt[] | undefined {
  const others = debts?.filter((other) => other !== debt);
  return others?.length ? others : undefined;
}

/** The names of the fields that a change makes different, also of those within them, as `answers.q1`. */
function changedIn(record: object, fields: object): string[] {
  const before = record as AnyRecord;
  return Object.entries(fields).flatMap(([name, value]) => {
    const old = before[name];
    if (isRecord(value) && isRecord(old)) return changedIn(old, value).map((part) => `${name}.${part}`);
    return JSON.stringify(value) === JSON.stringify(old) ? [] : [name];
  });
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
