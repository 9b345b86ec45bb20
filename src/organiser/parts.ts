import type { Change, Listed, Notes } from '../shell/kit/account/debts';
import { openingMark } from '../shell/kit/account/opening-reads';
import { type Came, cameOf, cameWhole } from '../shell/kit/account/tried-again';
import { unlessGone } from '../shell/kit/account/unless-gone';
import { drawInPlace } from '../shell/kit/held-view';
import { accountMark } from '../store/account';
import { save } from '../store/persistence';
import { isNumber } from '../util/number';
import { pick, recordsOf } from '../util/record';
import { renderDockPanel } from './dock';

interface Rules<Whole, Entry extends Listed, Made extends keyof Entry, Row extends { id: number }> {
  /** The parts of a record, in the order in which they were added. */
  of: (whole: Whole) => Entry[];
  /** Puts a new one among them. */
  add: (whole: Whole, fields: Partial<Entry>) => Entry;
  normalize: (fields: unknown) => Entry;
  /** The fields that make a part on the account. */
  madeOf: Made[];
  send: (wholeId: number, part: Pick<Entry, Made>) => Promise<{ id: number } | undefined> | undefined;
  /** What the account has of the record's parts. */
  read: (wholeId: number) => Promise<Row[] | undefined> | undefined;
  fieldsOf: (row: Row) => Partial<Entry>;
}

/** What is only ever added to another record, such as the expenses of a savings goal: here, or on another phone. */
export function parts<
  Whole extends Listed & Notes,
  Entry extends Listed,
  Made extends keyof Entry,
  Row extends { id: number },
>({ of, add, normalize, madeOf, send, read, fieldsOf }: Rules<Whole, Entry, Made, Row>) {
  const find = (whole: Whole, partId: string) => of(whole).find(({ id }) => id === partId);
  const said = (part: Entry) => JSON.stringify(pick(part, ...madeOf));
  const isSame = (part: Entry, row: Row) => said(normalize(fieldsOf(row))) === said(part);
  const unknownOf = (whole: Whole, rows: Row[] | undefined) => {
    const known = new Set(of(whole).map(({ serverId }) => serverId));
    return (recordsOf(rows) as Row[]).filter(({ id }) => !known.has(id));
  };

  /** Read at this opening. At each return to the app, a request for each record out of sight would be too many. */
  const isRead = new WeakMap<Whole, () => boolean>();

  async function bringTo(whole: Whole, isShown: boolean, sameAccount: () => boolean): Promise<Came> {
    // What is still on its way may be one of the rows. The next opening brings the others.
    if (whole.serverId === null || whole.owed || (!isShown && isRead.get(whole)?.())) return true;
    const isSameOpening = openingMark();
    const rows = await unlessGone(read(whole.serverId));
    if (!sameAccount()) return undefined;
    isRead.set(whole, isSameOpening);
    if (whole.owed) return true;
    const unknown = unknownOf(whole, rows);
    for (const row of unknown) {
      // The answer that would have told its id may have got lost.
      const own = of(whole).find((part) => part.serverId === null && isSame(part, row));
      if (own) own.serverId = row.id;
      else add(whole, { ...fieldsOf(row), serverId: row.id });
    }
    // Most readings bring nothing new, and writing the whole state takes long.
    if (unknown.length > 0) {
      save();
      drawInPlace(renderDockPanel);
    }
    return true;
  }

  /** The change of the record by which the account gets a part. Its value is the part's id. */
  const change: Change<Whole> = {
    async send(wholeId, whole, partId) {
      const part = find(whole, partId);
      if (!part) return;
      const row = await send(wholeId, pick(part, ...madeOf));
      if (isNumber(row?.id)) part.serverId = row.id;
    },
    async isMade(wholeId, whole, partId) {
      const part = find(whole, partId);
      const rows = unknownOf(whole, await read(wholeId));
      const row = rows.find((row) => part && isSame(part, row));
      if (part && row) part.serverId = row.id;
      return row !== undefined;
    },
  };

  return {
    add,
    change,
    /**
     * Brings what the account has of the records' parts. More requests than the browser has connections would time out in
     * its queue, and hold up what the user saves meanwhile. What is shown is read at each return.
     */
    async bring(wholes: Whole[], isShown = false): Promise<Came> {
      const sameAccount = accountMark();
      const came: Came[] = [];
      for (const whole of wholes)
        if (sameAccount()) came.push(await bringTo(whole, isShown, sameAccount).catch(cameOf));
      return cameWhole(came);
    },
  };
}
