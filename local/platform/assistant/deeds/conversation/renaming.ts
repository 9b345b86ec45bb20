import { oneSpelling } from '../../../../../src/util/spelling';
import type { Now } from '../reading/calendar';
import { spansIn } from '../reading/when';
import { isSame, saidIn, type Word, wordsOf } from '../reading/words';

/** How a name changes with what people say of it: "it's the painter, not the plumber". */

/**
 * Of a longer name as many words are replaced as are said, where they share one or sound alike: "Mr Nadim" for "Mr Nabil",
 * «ولخالي» for «لعمي». A letter that leads to the old word leads to the new one.
 */
export function renamed(old: string, anew: string): string | undefined {
  const [words, said] = [old.split(' '), anew.split(' ')];
  if (said.length >= words.length) return undefined;
  const places = words.slice(0, words.length - said.length + 1).map((_, from) => {
    const likeness = said.reduce((sum, word, at) => sum + alike(words[from + at] ?? '', word), 0);
    return { from, likeness };
  });
  const { from, likeness } = places.reduce((one, other) => (other.likeness >= one.likeness ? other : one));
  if (likeness < 0.5) return undefined;
  const [letter = ''] = LEAD.exec(words[from] ?? '') ?? [];
  return words.toSpliced(from, said.length, LEAD.test(anew) ? anew : letter + anew).join(' ');
}

const LEAD = /^[بل](?=\p{L}{3})/u;

/** How many of their letters two words have in common, from the beginning on; both may be for somebody. */
function alike(one: string, other: string): number {
  const [a = '', b = ''] = [one, other].map((word) => oneSpelling(word));
  const isLed = LEAD.test(a) && LEAD.exec(a)?.[0] === LEAD.exec(b)?.[0];
  const [c, d] = [a, b].map((word) => word.replace(LEAD, ''));
  const same = [...(c ?? '')].findIndex((letter, place) => letter !== d?.[place]);
  return Math.max(isLed ? 0.5 : 0, same < 0 ? 1 : same / Math.max(c?.length ?? 1, d?.length ?? 1));
}

/** The same with the right words in place of the wrong ones, where it holds those. What leads to them or ends them stays. */
export function withOther(name: string, wrong: string, right: string): string | undefined {
  const words = wordsOf(name);
  const length = wordsOf(wrong).length;
  for (let from = 0; from + length <= words.length; from++) {
    const said = saidIn(words.slice(from, from + length));
    const letter = /^[بلو](?=...)/u.exec(said)?.[0] ?? '';
    // "Rania's contract" becomes "Rana's".
    const owning = /['’]s$/.exec(said)?.[0] ?? '';
    const bare = owning ? said.slice(0, -owning.length) : said;
    const isLed = letter !== '' && !isSame(bare, wrong) && isSame(bare.slice(1), wrong.replace(/^[بلو](?=...)/u, ''));
    if (!isSame(bare, wrong) && !isLed) continue;
    const anew = (isLed && !right.startsWith(letter) ? letter + right : right) + owning;
    const { plain = '', isApart = false } = words[from] ?? {};
    // "Not Haddad, Mr Haddadin", said of "call Mr Haddad".
    const isTwice = from > 0 && isSame(words[from - 1]?.said ?? '', right.split(' ')[0] ?? '');
    const before = words.slice(0, isTwice ? from - 1 : from);
    return saidIn([...before, { plain, said: anew, isApart }, ...words.slice(from + length)]);
  }
  return undefined;
}

/** "The code is 4471", "no, it's 4417"; "the fee is due on 20 January", "on the 18th". */
export function withValue(text: string, value: Word[], now: Now): string | undefined {
  const words = wordsOf(text);
  const isFigure = ({ plain }: Word) => /^\d+$/.test(plain);
  const figures = value.filter(isFigure);
  const isNumber = figures.length === 1 && !spansIn(value, now).length;
  const numbers = words.flatMap((word, from) => (isFigure(word) ? [{ from, to: from + 1 }] : []));
  const [place, ...others] = isNumber ? numbers : spansIn(words, now);
  if (!place || others.length) return undefined;
  return saidIn([...words.slice(0, place.from), ...(isNumber ? figures : value), ...words.slice(place.to)]);
}
