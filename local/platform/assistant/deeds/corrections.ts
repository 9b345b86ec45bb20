import { type Context, type Meaning, wish } from './deed';
import { isOnlyKind, isUsualExpense } from './reading/goods';
import { withMoney, withNumbers } from './reading/money';
import { CORRECTS, TELLS } from './reading/talk';
import { bare } from './reading/things';
import { after, between, find, isSame, saidIn, trimmed, type Word, wordsOf } from './reading/words';
import { buy, buyInstead } from './shopping';
import { deeds } from './table';
import { removalsOf } from './take-back';

const NOT = /مش|مو|not/;
/** "The brown one" is the brown, and who only says that it was wrong names nothing. */
const AROUND = /^(?:[,.!]|the|ones?|but|بدي|بل|غلط\S*|اسفه?|wrong|sorry|i|want|need|it|was|كانت?)$/;

/** One thing in place of another. */
interface Swap {
  wrong: Word[];
  right: Word[];
  today: string;
}

/**
 * «مش زنجبيل، قرفة», "16, not 18": what the last answer has done is done anew with one word or number in place of another,
 * where it holds that exactly once.
 */
export function readCorrection(words: Word[], { done, today }: Context): Meaning | undefined {
  const said = after(words, CORRECTS) ?? words;
  const not = find(said, NOT);
  if (!not) return undefined;
  const [denied = [], ...behind] = parted(not.after);
  const parts = trimmed(not.before, AROUND).length ? [denied, not.before, ...behind] : [denied, ...behind];
  const [wrong = [], right = [], ...more] = parts.map((part) => trimmed(part, AROUND));
  if (!wrong.length || !right.length || find(right, TELLS)) return undefined;
  const [changed, ...others] = done.flatMap((receipt) =>
    changedIn(receipt.given, { wrong, right, today }).map((given) => ({ receipt, given })),
  );
  const deed = deeds.find(({ name }) => name === changed?.receipt.deed);
  if (!deed || !changed?.given || others.length) return undefined;
  const { receipt } = changed;
  const given = changed.given as never;
  // What is on the list already would not take the place of the wrong thing.
  const anew = deed.name === buy.name ? wish(buyInstead, given) : wish(deed, given);
  const name = saidIn(right);
  // "Not milk, stop" names nothing to buy.
  const isKnown = numberOf(right) !== undefined || isUsualExpense(name) || isOnlyKind(name);
  if (isKnown && !more.length) return { wishes: [anew], takesBack: [receipt] };
  return {
    wishes: [anew, ...removalsOf([receipt])],
    asks: { ar: 'هل تقصد هذا بدلاً منه؟', en: 'Do you mean this instead?' },
  };
}

/** What is wrong, and behind a comma or "but" what is right. Of two words each is one. */
function parted(words: Word[]): Word[][] {
  return words.length === 2 ? words.map((word) => [word]) : between(words, /[,.]|but|بل/);
}

/** The same with the right words, once for each place that holds the wrong ones; nothing where it can't be said there. */
function changedIn(value: unknown, swap: Swap): unknown[] {
  const { wrong, right, today } = swap;
  if (typeof value === 'number') return value === numberOf(wrong) ? [numberOf(right)] : [];
  if (typeof value === 'string') {
    // An hour or a day may be meant by the same number.
    const [, first, last] = /^(\d+)[:-](?:\d+-)?(\d+)$/.exec(value) ?? [];
    if (!last) return changedText(value, swap);
    const number = numberOf(wrong);
    const isMoment = value.includes(':') ? Number(first) % 12 === number : Number(last) === number;
    return isMoment && value !== today ? [undefined] : [];
  }
  return Object.entries(value as object).flatMap(([name, part]) =>
    changedIn(part, swap).map((changed) => {
      if (changed === undefined) return undefined;
      return Array.isArray(value) ? value.with(Number(name), changed) : { ...(value as object), [name]: changed };
    }),
  );
}

function numberOf(words: Word[]): number | undefined {
  const [only, ...others] = withNumbers(withMoney(words));
  return others.length || only?.money?.isOther ? undefined : only?.money?.value;
}

function changedText(text: string, { wrong, right }: Swap): string[] {
  const words = wordsOf(text);
  return words.flatMap((word, from) => {
    const to = from + wrong.length;
    if (to > words.length || !isSame(saidIn(words.slice(from, to)), saidIn(wrong))) return [];
    // Of a longer name only as many words are replaced as are said.
    if (right.length !== wrong.length && words.length > wrong.length) return [];
    const said = /^ال/u.test(word.said) ? saidIn(right) : bare(saidIn(right));
    return [saidIn([...words.slice(0, from), { ...word, said }, ...words.slice(to)])];
  });
}
