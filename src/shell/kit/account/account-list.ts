import { accountMark, onAccountChange } from '../../../store/account';
import type { Owned } from '../../../store/app-state';
import { isOwn, owned } from '../../../store/owner';
import { save } from '../../../store/persistence';
import { isGuest } from '../../../store/roles';
import { isRecord } from '../../../util/record';
import { isRefusal } from '../../../util/refusal';
import { drawInPlace } from '../held-view';
import { unlessMade } from './lost-answer';
import { once } from './once';
import { comesBack } from './opening-reads';
import { type Came, cameOf } from './tried-again';
import { unlessGone } from './unless-gone';

type Draft<Entry> = Omit<Entry, 'id' | keyof Owned>;

/** An entry as the account was asked to make it, and the ids of those that were there before. */
interface Asked<Entry> {
  draft: Draft<Entry>;
  before: Set<string>;
}

interface Rules<Entry> {
  /** The live list in the app state, and how it is replaced. */
  list: () => Entry[];
  replace: (entries: Entry[]) => void;
  /** How the ids begin that the device gives. */
  localPrefix: string;
  pull: () => Promise<unknown> | undefined;
  /** A list without rows empties the device's copy. */
  emptyCounts?: true;
  /** The rows of the account that the device can use, in their order. */
  clean: (rows: unknown[]) => Entry[];
  /** Whether a row is what the device made, although no answer told its id. */
  isSame: (row: Draft<Entry>, made: Draft<Entry>) => boolean;
  redraw: () => void;
}

/**
 * A list whose every change is made on the account first; the device keeps a copy of it, and beside it what a guest made
 * there. That stays with the device whoever signs in, until it is moved to an account.
 */
export function accountList<Entry extends Owned & { id: string }>(rules: Rules<Entry>) {
  const { list, localPrefix } = rules;
  /** How often the list has changed here: rows that were asked for before a change don't know of it. */
  let changes = 0;
  let failed = false;
  let isRead = false;
  /** The last entry of which nobody knows whether the account has made it. */
  let doubt: Asked<Entry> | undefined;
  onAccountChange(() => {
    failed = false;
    isRead = false;
    doubt = undefined;
  });

  const isLocal = ({ id }: Entry) => id.startsWith(localPrefix);

  function entries(): Entry[] {
    return list().filter((entry) => isLocal(entry) || isOwn(entry));
  }

  /** Takes in what the account has accepted, or what a guest made. */
  function add(entry: Entry): void {
    change([...list().filter(({ id }) => id !== entry.id), owned(entry)]);
  }

  function drop(id: string): void {
    change(list().filter((entry) => entry.id !== id));
  }

  /** The account has taken what the device made. It keeps its place, and is saved at once: it must not go out again. */
  function takeId(made: Entry, id: string): void {
    const others = list().filter((entry) => entry.id !== id);
    made.id = id;
    change(others);
  }

  /** What a guest made now stands on the account: that takes its place. */
  function replaceLocal({ id }: Entry, made: Entry): void {
    const next = list().filter((entry) => entry.id !== made.id);
    const place = next.findIndex((entry) => entry.id === id);
    if (place < 0) return;
    next[place] = made;
    change(next);
  }

  function change(next: Entry[]): void {
    changes++;
    rules.replace(next);
    save();
    rules.redraw();
  }

  /** Reads the account's list. Gives whether it came. */
  async function pull(): Promise<Came> {
    if (isGuest()) return undefined;
    const sameAccount = accountMark();
    const asked = changes;
    let came: Came;
    // Who comes back hears of a failure only when the second try has failed too.
    const waitsForSecondTry = comesBack();
    if (!waitsForSecondTry) failed = false;
    const rows = await Promise.resolve(rules.pull()).catch((error) => {
      came = cameOf(error);
    });
    if (!sameAccount()) return undefined;
    if (asked !== changes) return pull();
    if (!waitsForSecondTry || came !== false) failed = !Array.isArray(rows);
    if (Array.isArray(rows)) {
      if (rows.length > 0 || rules.emptyCounts) merge(rules.clean(rows));
      came = isRead = true;
    }
    drawInPlace(rules.redraw);
    return came;
  }

  function merge(rows: Entry[]): void {
    const isListed = (made: Entry) => rows.some((row) => row.id === made.id || rules.isSame(row, made));
    const rest = list().filter((entry) => (isLocal(entry) ? !isListed(entry) : !isOwn(entry)));
    const next = [...rows.map(owned), ...rest];
    if (JSON.stringify(next) === JSON.stringify(list())) return;
    rules.replace(next);
    save();
  }

  /** Makes an entry: for a guest on the device, else on the account first. Gives it once it is there. */
  async function create(draft: Draft<Entry>, send: () => Promise<unknown> | undefined): Promise<Entry | undefined> {
    if (isGuest()) return keep({ ...draft, id: newLocalId() });
    const sameAccount = accountMark();
    const earlier = doubt && rules.isSame(doubt.draft, draft) ? doubt : undefined;
    const asked = earlier ?? { draft, before: new Set(entries().map(({ id }) => id)) };
    const made = earlier && (await found(earlier));
    if (made || (earlier && earlier === doubt) || !sameAccount()) return made;
    try {
      const row = await send();
      return sameAccount() && isRecord(row) ? keep({ ...draft, ...row }) : undefined;
    } catch (error) {
      return isRefusal(error) || !sameAccount() ? undefined : found(asked);
    }
  }

  /** The answer to an entry was lost. Only the account's list tells whether it was made all the same. */
  async function found(asked: Asked<Entry>): Promise<Entry | undefined> {
    const sameAccount = accountMark();
    const isListed = Boolean(await pull());
    if (sameAccount()) doubt = isListed ? undefined : asked;
    if (!isListed) return undefined;
    const isNew = (known: Entry) => !isLocal(known) && !asked.before.has(known.id);
    return entries().find((known) => isNew(known) && rules.isSame(known, asked.draft));
  }

  function keep(row: object): Entry | undefined {
    const [entry] = rules.clean([row]);
    if (entry) add(entry);
    return entry;
  }

  /** Also takes out one that the account no longer has. Fails when the account can't be told. */
  async function remove(entry: Entry, send: () => Promise<unknown> | undefined): Promise<void> {
    if (!isLocal(entry)) {
      const request = send();
      if (!request) throw new Error('No platform client');
      await unlessMade(unlessGone(request), () => isGone(entry));
    }
    drop(entry.id);
  }

  /** Whether the account lists an entry no more. */
  async function isGone({ id }: Entry): Promise<boolean> {
    const rows = await rules.pull();
    return Array.isArray(rows) && !rules.clean(rows).some((row) => row.id === id);
  }

  function newLocalId(): string {
    const random = Math.floor(Math.random() * 1_000_000);
    return [localPrefix, Date.now().toString(36), '-', random.toString(36)].join('');
  }

  return {
    entries,
    isLocal,
    create,
    remove,
    add,
    /** Keeps what was changed in the entries themselves. */
    keepChanges: () => change(list()),
    drop,
    takeId,
    replaceLocal,
    pull,
    pullOnce: once(pull),
    redraw: rules.redraw,
    /** The account's list could not be read, so this one may be old. */
    hasFailed: () => failed,
    /** Whether an empty list says that there is nothing. */
    isKnown: () => isGuest() || isRead,
  };
}
