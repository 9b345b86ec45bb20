import { onAccountChange } from '../../store/account';
import { isRecord } from '../../util/record';
import { openingMark } from './account/opening-reads';

/*
 * A list is arranged when it is opened: what is over then comes after the rest. Until the next opening every row keeps
 * its place, so that none comes to lie under a finger that means another: what is finished or added meanwhile, and also
 * what a tap has taken out of the list.
 *
 * Each list needs an arrangement of its own: where two share one, what was deleted from the first stands in the second.
 */

export interface Arranging<Entry> {
  /** Whether nothing is left to do about an entry, or its place among all says that it may wait. */
  isOver?: (entry: Entry, place: number) => boolean;
  /** Whether the list is known whole. What comes later was added while somebody looked, and stays in view. */
  isRead?: () => boolean;
  keyOf?: (entry: Entry) => unknown;
}

/** How a row stands there that has left its list. */
export type Left = 'deleted' | 'moved';

export function arrangement<Entry>({ isOver = () => false, isRead = () => true, keyOf = idOf }: Arranging<Entry>) {
  let isSameOpening = openingMark();
  let isArranged = false;
  /** What was over at the opening. */
  const over = new Map<unknown, boolean>();
  /** What a tap may take out of the list, and what it has surely taken out, whatever an older reading says. */
  const leaving = new Map<unknown, Left>();
  const gone = new Set<unknown>();
  /** What was drawn last, and which of it is in the list. */
  let shown: readonly Entry[] = [];
  let listed = new Set<unknown>();
  onAccountChange(() => {
    begin();
    shown = [];
  });

  function begin(): void {
    isSameOpening = openingMark();
    isArranged = false;
    for (const known of [over, leaving, gone]) known.clear();
  }

  /**
   * What shows at once, and what is over. As long as that `isFolded` away, what is to be done again comes into view, as what
   * is new does: another phone may have brought both.
   */
  function halves(entries: readonly Entry[], isFolded = false): [current: Entry[], over: Entry[]] {
    if (!isSameOpening()) begin();
    shown = withLeft(entries.filter((entry) => !gone.has(keyOf(entry))));
    for (const [place, entry] of shown.entries()) {
      const key = keyOf(entry);
      if (!over.has(key)) over.set(key, !isArranged && isOver(entry, place));
      else if (isFolded && !isOver(entry, place)) over.set(key, false);
    }
    isArranged ||= isRead();
    const isLast = (entry: Entry) => over.get(keyOf(entry)) === true;
    return [shown.filter((entry) => !isLast(entry)), shown.filter(isLast)];
  }

  /** What has left stands behind the row behind which it stood. */
  function withLeft(entries: readonly Entry[]): readonly Entry[] {
    listed = new Set(entries.map(keyOf));
    if (leaving.size === 0) return entries;
    const behind = new Map<unknown, Entry[]>();
    let before: unknown;
    for (const entry of shown) {
      const key = keyOf(entry);
      if (listed.has(key)) before = key;
      else if (leaving.has(key)) behind.set(before, [...(behind.get(before) ?? []), entry]);
    }
    const following = (key?: unknown) => {
      const rows = behind.get(key) ?? [];
      // Two rows may have one key, and would double what left behind them at each drawing.
      behind.delete(key);
      return rows;
    };
    return [...following(), ...entries.flatMap((entry) => [entry, ...following(keyOf(entry))])];
  }

  return {
    halves,
    /** A tap may take the entry out of the list: its row then stays. */
    mayLeave(entry: Entry, as: Left): void {
      // What stands around the conversation is not drawn at each opening.
      if (!isSameOpening()) begin();
      leaving.set(keyOf(entry), as);
    },
    hasLeft(entry: Entry): void {
      gone.add(keyOf(entry));
    },
    /** How its row stands there; nothing while it is in the list. */
    leftAs(entry: Entry): Left | undefined {
      const key = keyOf(entry);
      return listed.has(key) ? undefined : leaving.get(key);
    },
  };
}

/** What stands in no table is known by itself. */
function idOf(entry: unknown): unknown {
  return (isRecord(entry) ? entry.id : undefined) ?? entry;
}
