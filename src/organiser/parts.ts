import type { Change } from '../shell/kit/account/debts';
import { isNumber } from '../util/number';
import { pick } from '../util/record';

interface Part {
  id: string;
  serverId: number | null;
}

interface Rules<Whole, Entry extends Part, Made extends keyof Entry> {
  /** The parts of a record, in the order in which they were added. */
  of: (whole: Whole) => Entry[];
  normalize: (fields: unknown) => Entry;
  /** The fields that make a part on the account. */
  madeOf: Made[];
  send: (wholeId: number, part: Pick<Entry, Made>) => Promise<{ id: number } | undefined> | undefined;
  /** What the account has of the record's parts. */
  read: (wholeId: number) => Promise<{ id: number }[] | undefined> | undefined;
}

/**
 * For what is only ever added to another record, such as the expenses of a savings goal: the change of that record by
 * which the account gets it. Its value is the part's id.
 */
export function partChange<Whole, Entry extends Part, Made extends keyof Entry>(
  rules: Rules<Whole, Entry, Made>,
): Change<Whole> {
  const { of, normalize, madeOf, send, read } = rules;
  const find = (whole: Whole, partId: string) => of(whole).find(({ id }) => id === partId);
  const said = (part: Entry) => JSON.stringify(pick(part, ...madeOf));
  return {
    async send(wholeId, whole, partId) {
      const part = find(whole, partId);
      if (!part) return;
      const row = await send(wholeId, pick(part, ...madeOf));
      if (isNumber(row?.id)) part.serverId = row.id;
    },
    async isMade(wholeId, whole, partId) {
      const part = find(whole, partId);
      const rows = (await read(wholeId)) ?? [];
      const known = new Set(of(whole).map(({ serverId }) => serverId));
      const row = rows.find((row) => !known.has(row.id) && part && said(normalize({ ...row })) === said(part));
      if (part && row) part.serverId = row.id;
      return row !== undefined;
    },
  };
}
