import { accountMark, onAccountChange } from '../../../store/account';
import { isOwn, owned, ownRecords } from '../../../store/owner';
import { save } from '../../../store/persistence';
import { isGuest } from '../../../store/roles';
import { pushFront, takeOut } from '../../../util/list';
import { roundCents } from '../../../util/number';
import { type AnyRecord, isRecord } from '../../../util/record';
import { isRefusal } from '../../../util/refusal';
import { textOf } from '../../../util/text';
import { MINUTE_MS } from '../../../util/time';
import type { TextKey } from '../../strings';
import { drawInPlace } from '../held-view';
import { t } from '../language';
import { toastNote } from '../toast';
import { accountRows, type RowRules, type Sum, without } from './account-rows';
import { type Debt, debtsOf, isTimeout, type Listed, type Notes, type Taking, UNREAD } from './debts';
import { once } from './once';
import { noteFailure, takeBackFailure } from './told-failure';
import { type Came, cameOf } from './tried-again';
import { sentAgain } from './unsent';

interface Rules<Entry extends Listed, Row extends { id: number }, Made extends keyof Entry, Changes>
  extends Taking<Entry, Made>,
    RowRules<Entry, Row> {
  /** The live list in the app state, newest first. */
  list: () => Entry[];
  /** What the user sees of the list is drawn again. */
  redraw: () => void;
  /** Runs when another device has deleted a record, where that takes more than to leave the list. */
  forget?: (record: Entry) => void;
  changes: Changes & Taking<Entry, Made>['changes'];
  /** The account's rows; nothing when the reply has none. */
  pull?: () => Promise<Row[] | undefined> | undefined;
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
    heard: (record, fields) => rows.touch(record, fields),
    redraw: () => drawInPlace(rules.redraw),
    drop,
    notFound: letGo,
    ended(came) {
      if (came && !isOwing()) takeBackFailure(rules);
      payLater(came);
      if (came !== false && isOwing()) setTimeout(() => isOverdue() && payLater(false), MINUTE_MS);
    },
  });
  const rows = accountRows<Entry, Row, Made>(rules, { list, debts, drop });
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
    const record = rows.fromRow(row);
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
    const { whole, adds } = debts.changeOf({ does }) ?? {};
    const own = whole || adds ? changedIn(kept, fields) : undefined;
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

  async function keep(record: Kept, fields?: string[]): Promise<boolean> {
    const sameAccount = accountMark();
    let unheard: TextKey | undefined;
    rows.touch(record, fields);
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
    if (record.serverId !== null) rows.noteRemoved(record.serverId);
    takeOut(list(), record);
  }

  /** Another device has deleted a record that was changed here, unless the account still lists it. Notes of the device stay. */
  async function letGo(record: Kept): Promise<void> {
    if (!policy.follows) return;
    const sameAccount = accountMark();
    const listed = await read().catch(() => undefined);
    if (!sameAccount()) return;
    const isDeleted = Array.isArray(listed) && listed.every(({ id }) => id !== record.serverId);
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
      rows.begin();
      hasFailed = false;
      let came: Came;
      const listed = await read().catch((error) => {
        came = cameOf(error);
      });
      if (!sameAccount()) return undefined;
      hasFailed = !Array.isArray(listed);
      if (!Array.isArray(listed)) {
        if (!isRead) rules.redraw();
        return came;
      }
      isRead = true;
      const wasOwing = isOwing();
      // Most pulls bring nothing new, and writing the whole state takes long.
      if (rows.takeIn(listed) || wasOwing) save();
      drawInPlace(rules.redraw);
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

/** The names of the fields that a change makes different, also of those within them, as `answers.q1`. */
function changedIn(record: object, fields: object): string[] {
  const before = record as AnyRecord;
  return Object.entries(fields).flatMap(([name, value]) => {
    const old = before[name];
    if (isRecord(value) && isRecord(old)) return changedIn(old, value).map((part) => `${name}.${part}`);
    return JSON.stringify(value) === JSON.stringify(old) ? [] : [name];
  });
}
