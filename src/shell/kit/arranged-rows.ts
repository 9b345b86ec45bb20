import { nothing } from 'lit-html';
import { type Arranging, arrangement, type Left } from './arrangement';
import { foldedRows } from './folded-rows';
import { leadTo } from './page';
import { rowList } from './rows';

/** How many of a list show at once that is read from its newest entry. */
const NEWEST = 5;

/** For lists to which every day adds: whether older entries wait behind "Show more". */
export const isOlder = (_: unknown, place: number): boolean => place >= NEWEST;

interface Rules<Entry> extends Arranging<Entry> {
  /** Draws what shows below each other, where that is no list of rows. */
  list?: typeof rowList<Entry>;
  /** How many show at most. What lies beyond is known all the same, and looks like no new entry once another is deleted. */
  most?: number | undefined;
}

/**
 * The rows of a list as it was arranged at its opening. What is over stands behind "Show more", with its number. What a
 * tap takes out of the list passes `mayLeave` before, and its row is then drawn as `left`.
 */
export function arrangedRows<Entry>(
  redraw: () => void,
  { list = rowList, most = Number.POSITIVE_INFINITY, ...rules }: Rules<Entry> = {},
) {
  const { halves, leftAs, ...marks } = arrangement(rules);
  const folded = foldedRows(redraw);
  return {
    ...marks,
    /** `none` stands there where the list holds nothing. */
    view(entries: readonly Entry[], row: (entry: Entry, left?: Left) => unknown, none: unknown = nothing): unknown {
      const [current, over] = halves(entries, !folded.isOpen());
      if (current.length + over.length === 0) return none;
      queueMicrotask(leadToLeft);
      return folded(current, over.slice(0, Math.max(0, most - current.length)), (some) =>
        list(some, (entry) => row(entry, leftAs(entry)), rules.keyOf),
      );
    },
  };
}

/** The buttons of a row that has left are out of sight, and whoever pressed one goes on at the row. */
function leadToLeft(): void {
  const { activeElement } = document;
  if (activeElement?.closest('.left :is(.controls, .buttons)')) leadTo(activeElement.closest('li, article'));
}
