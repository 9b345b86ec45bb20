import type { Meaning } from '../deed';
import { KINDS } from '../hearing/examples';
import { type Heard, heardAs } from '../hearing/hear';
import { IS_MEANT } from '../hearing/meanings';
import { stemsOf } from '../reading/names';
import { wordsOf } from '../reading/words';
import { offered } from './taking-back';

/** How likely something has to be that is done at once, and that is offered. */
const SURE = 0.6;
const LEAST = 0.3;
const RIVAL = 0.2;
/** What is less likely changes nothing. */
const POSSIBLE = 0.04;

/**
 * What the words most likely ask for. Several kinds of request may come to the same, and are as likely as all of them
 * together: "and eggs" goes on with the list, and would also stand on its own.
 */
export function likeliest(heard: Heard, meaningsIn: (heard: Heard) => Meaning[]): Meaning[] {
  const possible = KINDS.filter((kind) => heard.chances[kind] > POSSIBLE);
  const ways = new Map<string, { meanings: Meaning[]; chance: number }>();
  for (const kind of possible.sort((one, other) => heard.chances[other] - heard.chances[one])) {
    const meanings = meaningsIn(heardAs(heard, kind));
    const outcome = JSON.stringify(meanings.map(outcomeOf), inShort);
    const known = ways.get(outcome);
    ways.set(outcome, { meanings: known?.meanings ?? meanings, chance: (known?.chance ?? 0) + heard.chances[kind] });
  }
  const [best, rival] = [...ways.values()].sort((one, other) => other.chance - one.chance);
  const isRival =
    rival !== undefined &&
    rival.chance > RIVAL &&
    rival.meanings.some(({ asks, wishes }) => !asks && wishes.some(({ deed }) => deed.takeBack));
  if (!best || best.chance < LEAST) return [];
  // What may well be wanted is not passed over.
  if (best.meanings.every(isNothing) && rival && rival.chance > LEAST) return rival.meanings.map(doubted);
  return best.chance < SURE || isRival ? best.meanings.map(doubted) : best.meanings;
}

function isNothing({ wishes, takesBack = [], asks }: Meaning): boolean {
  return !wishes.length && !takesBack.length && !asks;
}

function outcomeOf({ wishes, takesBack = [], tell }: Meaning): unknown {
  return [wishes.map(({ deed, given }) => [deed.name, given]), takesBack.map(({ id }) => id), Boolean(tell)];
}

/** Of a name its first word is enough: «زيتون» and «زيتون كيلو» come to the same. */
function inShort(_: string, value: unknown): unknown {
  return typeof value === 'string' && !/[\d_]/.test(value) ? (stemsOf(wordsOf(value))[0] ?? value) : value;
}

/** What is not sure is only offered. */
function doubted(meaning: Meaning): Meaning {
  const { wishes, takesBack = [], asks } = meaning;
  if (asks) return meaning;
  if (wishes.some(({ deed }) => deed.takeBack ?? deed.removes)) return { ...meaning, asks: IS_MEANT };
  return takesBack.length && !wishes.length ? offered(takesBack) : meaning;
}
