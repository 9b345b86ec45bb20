import { isEitherAmount, roundCents } from '../../../../../src/util/number';
import { numberAt } from './numbers';
import { isUnit } from './things';
import type { Word } from './words';

/*
 * Amounts of money as people in Jordan say them: «3 ليرات ونص», «ليرتين», «بعشرين ليرة», «24 دينار و30 قرش», "4.20 JD".
 * A «ليرة» is a dinar there.
 */

export interface Money {
  value: number;
  /** A plain number is money only beside a verb of paying. */
  isPlain?: boolean;
  /** Of another country, or an amount that isn't understood: "100 dollars", «مليون ليرة». */
  isOther?: boolean;
}

/** The place of an amount in a sentence: patterns find it as "§". */
export interface MoneyWord extends Word {
  money?: Money;
}

/** Alone this is one; «ميتين دينار» and "a hundred JD" are not. */
const ONE = /^(?:دينارا?|ليره|ليرا|نيره|نيرا|dinar)$/;
const MANY = /^(?:دينارا?|دنانير|ليره|ليرا|ليرات|نيره|نيرا|نيرات|jds?|jods?|dinars?)$/;
const TWO = /^(?:دينارين|ديناران|ليرتين|نيرتين)$/;
const PIASTRE = /^(?:قرش|قروش|piast(?:re|er)s?)$/;
const FILS = /^(?:فلس|فلسات|fils)$/;
const PARTS: Record<string, number> = { نص: 0.5, نصف: 0.5, ربع: 0.25, half: 0.5, quarter: 0.25 };
const OTHER =
  /^(?:\$|€|£|دولار|دولارات|يورو|ريال|ريالات|درهم|دراهم|جنيه|شيكل|شيقل|usd|eur|dollars?|bucks?|euros?|pounds?|pesos?|riyals?|dirhams?)$/;
const UNCOUNTED =
  /^(?:مليون|ملايين|مليار|بليون|كم|كذا|بضع|عده|شويه|million|billion|few|several|some|many|hundred|hundreds|thousand|thousands|couple|مياه|الاف|الوف|ميات)$/;

interface Amount extends Money {
  length: number;
}

/** The same words, with each amount of money as one: "§". */
export function withMoney(words: Word[]): MoneyWord[] {
  return counted(words, ({ isPlain }) => !isPlain);
}

/** The same with each plain number, which is "#". What says when has to be taken out before. */
export function withNumbers(words: Word[]): MoneyWord[] {
  return counted(words, () => true);
}

function counted(words: Word[], isCounted: (money: Money) => boolean): MoneyWord[] {
  const read: MoneyWord[] = [];
  for (let place = 0; place < words.length; ) {
    const word = words[place] as Word;
    const lead = LEADS.find((letters) => word.plain.startsWith(letters) && amountAt(without(letters, words, place)));
    const amount = lead === undefined ? undefined : amountAt(without(lead, words, place));
    if (lead === undefined || !amount || !isCounted(amount)) {
      read.push(word);
      place += 1;
      continue;
    }
    for (const letter of lead) read.push({ plain: letter, said: letter, isApart: letter === lead[0] });
    const { length, ...money } = amount;
    const said = without(lead, words, place)
      .slice(0, length)
      .map(({ said, isApart }, at) => (at && isApart ? ` ${said}` : said));
    const isUncounted = UNCOUNTED.test(read.at(-1)?.plain ?? '');
    read.push({
      plain: money.isPlain && !isUncounted ? '#' : '§',
      said: said.join(''),
      isApart: word.isApart && !lead,
      money: isUncounted ? { ...money, isOther: true } : money,
    });
    place += length;
  }
  return read;
}

/** «وليرتين», «بعشرين». */
const LEADS = ['', 'و', 'ب', 'ل', 'وب', 'ول'];

function without(lead: string, words: Word[], place: number): Word[] {
  const [word, ...following] = words.slice(place);
  return word
    ? [{ ...word, plain: word.plain.slice(lead.length), said: word.said.slice(lead.length) }, ...following]
    : [];
}

/** Whether a sentence names an amount of money. */
export function moneyIn(words: Word[]): boolean {
  return withMoney(words).some(({ plain }) => plain === '§');
}

function amountAt(words: Word[]): Amount | undefined {
  const plain = (place: number) => words[place]?.plain ?? '';
  const number = numberAt(words);
  if (OTHER.test(plain(0))) {
    const behind = numberAt(words, 1);
    return { value: 0, length: 1 + (behind?.length ?? 0), isOther: true };
  }
  if (/^(?:jd|jod)$/.test(plain(0))) {
    const behind = numberAt(words, 1);
    return behind && { value: behind.value, length: 1 + behind.length };
  }
  if (/^an?$/.test(plain(0)) && plain(1) === 'dinar') return withSmall(words, { value: 1, length: 2 });
  if (TWO.test(plain(0))) return withSmall(words, { value: 2, length: 1 });
  if (ONE.test(plain(0))) return withSmall(words, { value: 1, length: /^واحده?$/.test(plain(1)) ? 2 : 1 });
  const part = PARTS[plain(0)];
  const next = /^an?$/.test(plain(1)) ? 2 : 1;
  if (part && MANY.test(plain(next))) return { value: part, length: next + 1 };
  if (!number) return undefined;
  const { value, length } = number;
  if (OTHER.test(plain(length))) return { value, length: length + 1, isOther: true };
  // "2,250" may be a thousand and more, or two dinars and a quarter.
  if (isEitherAmount(plain(0))) return { value, length: length + (MANY.test(plain(length)) ? 1 : 0), isOther: true };
  if (MANY.test(plain(length))) return withSmall(words, { value, length: length + 1 });
  if (PIASTRE.test(plain(length))) return { value: value / 100, length: length + 1 };
  if (FILS.test(plain(length))) return { value: value / 1000, length: length + 1 };
  if (isUnit(plain(length))) return undefined;
  return spokenPrice(words, number) ?? { value, length, isPlain: true };
}

/** Behind the dinars: «ونص», «الا ربع», «و30 قرش». */
function withSmall(words: Word[], { value, length }: Amount): Amount {
  const rest = words.slice(length).map(({ plain }) => plain);
  const isLess = rest[0] === 'الا';
  const isAnd = rest[0] === 'و' || rest[0] === 'and' || isLess;
  const first = isAnd ? (rest[1] ?? '') : (rest[0] ?? '').replace(/^و/, '');
  // "Two dinars thirty".
  const piastres = numberAt(words, length);
  if (!isAnd && piastres && piastres.value >= 10 && piastres.value < 100 && !isUnit(rest[piastres.length] ?? ''))
    return { value: roundCents(value + piastres.value / 100), length: length + piastres.length };
  if (!isAnd && !rest[0]?.startsWith('و')) return { value, length };
  // "And a half".
  const article = isAnd && /^an?$/.test(first) ? 1 : 0;
  const [isPart, taken] = [PARTS[article ? (rest[2] ?? '') : first], (isAnd ? 2 : 1) + article];
  if (isPart) return { value: value + (isLess ? -isPart : isPart), length: length + taken };
  const begin = length + taken - 1;
  const small = numberAt([{ said: '', isApart: true, plain: first }, ...words.slice(begin + 1)]);
  const unit = small && (words[begin + small.length]?.plain ?? '');
  const worth = unit && (PIASTRE.test(unit) ? 100 : FILS.test(unit) ? 1000 : 0);
  // «دينارين وثلاثين للباص».
  const isSpoken = small && !/\d/.test(first) && small.value >= 10 && small.value < 100 && small.value % 5 === 0;
  if (isSpoken && /^(?:|لل.+|عال.+|علي|حق|for|on|[.!])$/u.test(unit ?? ''))
    return { value: roundCents(value + small.value / 100), length: begin + small.length };
  if (!small || !worth) return { value, length };
  return { value: roundCents(value + (small.value / worth) * (isLess ? -1 : 1)), length: begin + small.length + 1 };
}

/** "twenty three seventy five" is 23.75. */
function spokenPrice(words: Word[], whole: { value: number; length: number }): Amount | undefined {
  const cents = numberAt(words, whole.length);
  const areWords = [0, whole.length].every((place) => /^[a-z]/.test(words[place]?.plain ?? ''));
  if (!areWords || !cents || cents.value < 10 || cents.value > 99) return undefined;
  return { value: whole.value + cents.value / 100, length: whole.length + cents.length, isPlain: true };
}
