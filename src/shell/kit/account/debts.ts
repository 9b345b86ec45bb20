import { accountMark } from '../../../store/account';
import type { Owned } from '../../../store/app-state';
import { ownRecords } from '../../../store/owner';
import { save } from '../../../store/persistence';
import { takeOut } from '../../../util/list';
import { listeners } from '../../../util/listeners';
import { isNumber, roundCents } from '../../../util/number';
import { isRecord, pick } from '../../../util/record';
import { isGone, isRefusal } from '../../../util/refusal';
import type { TextKey } from '../../strings';
import { t } from '../language';
import { toastNote } from '../toast';
import { type Came, cameOf } from './tried-again';
import { unlessGone } from './unless-gone';

/*
 * What is done to a record of the device is noted on it as a debt to the account, and stored with it. Debts are paid in
 * their order, each by a request of its own, and only the account's yes or no ends one.
 *
 * | debt               | means                                 | when no answer came                                    |
 * |--------------------|---------------------------------------|--------------------------------------------------------|
 * | `create`           | the account has no such record; it    | the next pull finds the record among the account's     |
 * |                    | waits for the one on which it hangs   | rows, or it goes out again                             |
 * | `remove`           | deleted here, and hidden              | it goes out again                                      |
 * | one of the changes | the account has older values          | it goes out again; what must not be made twice only    |
 * |                    |                                       | when the account, or at last the user, says it is      |
 * |                    |                                       | missing                                                |
 *
 * A change that sends the whole record notes which fields are its own. The others are the account's, and are read before
 * it goes out: another phone may have changed them.
 */

export interface Debt {
  does: string;
  value?: unknown;
  /** The fields that were changed, also as `answers.q1`. Without them, all. */
  fields?: string[];
  /** It went out and no answer has come, so the account may have taken it. */
  unanswered?: true | undefined;
}

/** A record as every list keeps it. */
export interface Listed {
  id: string;
  serverId: number | null;
}

/** What is stored with a record beside its own fields. */
export interface Notes extends Owned {
  owed?: Debt[] | undefined;
  /** What was added to an amount, and may or may not be on the account: the user is asked. */
  unsure?: Debt[] | undefined;
  /** Deleted here. The record leaves its list when the account has heard of it. */
  removed?: true;
}

/** What the account takes of a list's records. */
export interface Taking<Entry extends Listed, Made extends keyof Entry> {
  /** Told when the account did not take a new record, or a change. */
  notes: { created: TextKey; changed: TextKey };
  /** The fields that make a record on the account. */
  madeOf: Made[];
  /** Without a request the record stays on the device. */
  create: (made: Pick<Entry, Made>, record: Entry, parentId: number) => Promise<{ id: number } | undefined> | undefined;
  belongsTo?: Parents<Entry>;
  /** What can be done to a record that the account has. */
  changes: { [name: string]: Change<Entry> };
  remove?: (serverId: number) => Promise<unknown> | undefined;
  /** Runs once for what the account has taken together. */
  taken?: () => void;
}

/** The records on which others hang. The account takes those only with the id of these. */
interface Parents<Entry> {
  list: { records: () => Listed[]; onSettled: (listener: () => void) => void };
  /** Where a record names its parent by the local id. */
  by: keyof Entry;
  /** The parents of which the last pull could not read what hangs on them. */
  unread?: Set<unknown>;
}

export interface Change<Entry> {
  send: (serverId: number, record: Entry, value: never) => Promise<unknown> | undefined;
  /** It sends the whole record. */
  whole?: true;
  /** For a change that must not be made twice: looks whether the account has it, after one that got no answer. */
  isMade?: (serverId: number, record: Entry, value: never) => Promise<boolean>;
  /** For a change that adds to an amount, as other phones do. */
  adds?: {
    to: keyof Entry;
    /** What the account has now, as it answers: another phone may have added to it too. */
    total: (answer: never) => number | undefined;
  };
}

interface Surroundings<Kept> {
  list: () => Kept[];
  /** The account's rows can be read, and tell whether it has taken a record. */
  isReadable: boolean;
  /** A refused creation is tried again with the next pull. Else the record stays on the device. */
  triesAgain: boolean;
  /** Brings the account's rows, before a whole record goes out. */
  readFirst: () => Promise<Came>;
  /** The account has answered about a record, or failed to. */
  heard: (record: Kept, fields?: string[]) => void;
  /** An answer has brought something that wasn't known here. */
  redraw: () => void;
  drop: (record: Kept) => void;
  /** The account knows no such record, as it says to a change. */
  notFound: (record: Kept) => Promise<void>;
  /** What came of the debts of a record. */
  ended: (came: Came) => void;
}

type Tell = (text: TextKey, error: unknown) => unknown;

/** The failure of a change that did not go out, since the account could not be read. */
export const UNREAD = new Error('The account could not be read');

export const isTimeout = (error: unknown) => isRecord(error) && error.timeout === true;

const isFinal = (error: unknown) => cameOf(error) === undefined;

/** How many records are sent together: more requests than the browser has connections would time out in its queue. */
const AT_ONCE = 4;

/** Pays what the records of a list owe to the account. */
export function debtsOf<Entry extends Listed, Made extends keyof Entry>(
  rules: Taking<Entry, Made>,
  { list, isReadable, triesAgain, readFirst, heard, redraw, drop, notFound, ended }: Surroundings<Entry & Notes>,
) {
  type Kept = Entry & Notes;
  const sending = new Map<Kept, Promise<Came>>();
  /** Those whose request has left. */
  const out = new Set<Debt>();
  const settled = listeners();

  function owe(record: Kept, debt: Debt): void {
    const owed = record.owed ?? [];
    // The request takes the record's values of its moment, so one that still waits says it all.
    const same = owed.find((other) => {
      return other.does === debt.does && other.value === undefined && debt.value === undefined && !out.has(other);
    });
    if (!same) record.owed = [...owed, debt];
    else if (same.fields && debt.fields) same.fields = [...new Set([...same.fields, ...debt.fields])];
    else same.fields = undefined;
  }

  /**
   * One request at a time for each record: what is done meanwhile follows. Gives whether the account took it all. What got
   * no answer goes out again by itself, and is told by who waits for it.
   */
  function send(record: Kept, tell: Tell = (text, error) => isFinal(error) && toastNote(t(text))): Promise<Came> {
    const running = sending.get(record);
    if (running || !nextOf(record)) return running ?? Promise.resolve(!record.owed);
    const paid = pay(record, tell).finally(() => sending.delete(record));
    sending.set(record, paid);
    void paid.then(ended);
    return paid;
  }

  /**
   * Sends all that is owed, a few records at a time, and tells what the account does not take. One write keeps what came of
   * them together.
   */
  async function sendAll(): Promise<void> {
    const sameAccount = accountMark();
    const failures = new Set<TextKey>();
    const owing = ownRecords(list()).filter(({ owed }) => owed);
    if (owing.length === 0) return;
    // The oldest first, as they were made.
    owing.reverse();
    for (let start = 0; start < owing.length && sameAccount(); start += AT_ONCE) {
      const together = owing.slice(start, start + AT_ONCE);
      await Promise.all(together.map((record) => send(record, (text, error) => isFinal(error) && failures.add(text))));
      save();
      // Nobody answers any more.
      if (together.every(({ owed }) => owed?.[0]?.unanswered)) break;
    }
    if (!sameAccount()) return;
    rules.taken?.();
    for (const text of failures) toastNote(t(text));
  }

  /** What can go out now. The rest waits for the record's parent, or for a pull that tells what became of it. */
  function nextOf(record: Kept): Debt | undefined {
    const debt = record.owed?.[0];
    if (!debt) return undefined;
    const isNew = debt.does === 'create' && record.serverId === null;
    if (isNew && parentOf(record)?.owed?.[0]?.does === 'create') return undefined;
    const isInDoubt = debt.unanswered && ((isNew && isReadable) || changeOf(debt)?.adds);
    return isInDoubt ? undefined : debt;
  }

  async function pay(record: Kept, tell: Tell): Promise<Came> {
    const sameAccount = accountMark();
    let came: Came = true;
    for (let debt = nextOf(record); debt; debt = nextOf(record)) {
      const isRead = changeOf(debt)?.whole ? await readFirst() : true;
      if (!sameAccount()) return undefined;
      if (!isRead) {
        tell(rules.notes.changed, UNREAD);
        return isRead;
      }
      const isRepeated = debt.unanswered === true;
      // Without a network nothing leaves the phone, and the debt is simply still due.
      if (navigator.onLine) debt.unanswered = true;
      save();
      out.add(debt);
      const failure = await request(record, debt, isRepeated).then(
        () => undefined,
        (error: unknown) => ({ error }),
      );
      out.delete(debt);
      heard(record, debt.fields);
      // A pull may have found the new record before its own answer was lost.
      const isTaken = !failure || (debt.does === 'create' && record.serverId !== null);
      if (isTaken) strike(record);
      else if (isRefusal(failure.error)) giveUp(record, debt);
      if (!sameAccount()) return undefined;
      if (isTaken) continue;
      // What must not be made twice is not looked up while a slow platform may still be at work.
      came = isTimeout(failure.error) && !changeOf(debt)?.whole ? undefined : cameOf(failure.error);
      const isNew = debt.does === 'create';
      if (!isNew && isGone(failure.error)) await notFound(record);
      // Nobody waits to hear of the creation of a deleted record.
      else if (!isNew || !record.removed) tell(isNew ? rules.notes.created : rules.notes.changed, failure.error);
      if (record.owed?.[0] === debt) break;
    }
    return came && !record.owed;
  }

  function strike(record: Kept): void {
    const [debt, ...rest] = record.owed ?? [];
    record.owed = rest.length ? rest : undefined;
    if (debt?.does === 'create') settled.tell();
  }

  /** The account said no. */
  function giveUp(record: Kept, debt: Debt): void {
    const isNew = debt.does === 'create';
    // The row of one that it would not delete comes back with the next pull.
    if (debt.does === 'remove' || (isNew && record.removed)) drop(record);
    else if (isNew && triesAgain) debt.unanswered = undefined;
    else if (isNew) {
      record.owed = undefined;
      settled.tell();
    } else strike(record);
  }

  async function request(record: Kept, debt: Debt, isRepeated: boolean): Promise<void> {
    const { serverId } = record;
    if (debt.does === 'create') {
      if (serverId === null) await create(record);
      return;
    }
    // Without an id the record stayed on the device, and so does what was done to it.
    if (serverId === null) return;
    if (debt.does === 'remove') {
      await unlessGone(rules.remove?.(serverId));
      drop(record);
    } else await makeChange(serverId, record, debt, isRepeated);
  }

  async function create(record: Kept): Promise<void> {
    const parentId = parentOf(record)?.serverId ?? null;
    if (rules.belongsTo && parentId === null) return;
    const request = rules.create(pick(record, ...rules.madeOf), record, parentId ?? 0);
    if (!request) return;
    const row = await request;
    if (!isNumber(row?.id)) throw new Error('The account gave the record no id');
    // A pull may have listed the new row before its own answer came.
    takeOut(
      list(),
      list().find((other) => other !== record && other.serverId === row.id),
    );
    record.serverId = row.id;
  }

  async function makeChange(serverId: number, record: Kept, debt: Debt, isRepeated: boolean): Promise<void> {
    const change = changeOf(debt);
    const value = debt.value as never;
    if (isRepeated && (await change?.isMade?.(serverId, record, value))) return;
    const answer = await change?.send(serverId, record, value);
    const total = change?.adds?.total(answer as never);
    if (!change?.adds || !isNumber(total)) return;
    const others = (record.owed ?? []).filter((other) => other !== debt && changeOf(other)?.adds);
    const owed = others.reduce((sum, other) => sum + (other.value as { amount: number }).amount, 0);
    Object.assign(record, { [change.adds.to]: roundCents(total + owed) });
    redraw();
  }

  function changeOf({ does }: Debt): Change<Entry> | undefined {
    return Object.hasOwn(rules.changes, does) ? rules.changes[does] : undefined;
  }

  function parentOf(record: Kept): (Listed & Notes) | undefined {
    const { belongsTo } = rules;
    return belongsTo?.list.records().find(({ id }) => id === record[belongsTo.by]);
  }

  rules.belongsTo?.list.onSettled(() => void sendAll());

  return {
    owe,
    send,
    sendAll,
    strike,
    changeOf,
    isSending: (record: Kept) => sending.has(record),
    /** Runs when a record has its id on the account, or is known to stay on the device. */
    onSettled: settled.add,
  };
}
