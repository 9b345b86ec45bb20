import { isEitherAmount, roundCents } from '../../../../../src/util/number';
import { fractionAt, type Numbered, numberAt, withPart } from './numbers';
import { isUnit } from './things';
import { beginning, saidIn, unjoined, type Word } from './words';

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

interface Amount extends Money {
  /** How many words it takes. */
  length: number;
}

const DINARS = /دينارا?|دنانير|[لن]ير[هات]|[لن]يرات|jds?|jods?|dinars?|liras?/;
/** Alone these are one or two; «ميتين دينار» and "a hundred JD" are not. */
const ALONE = /(?:دينارا?|[لن]ير[ها])(?: واحده?)?|(?:a )?dinar|(?<two>دينار(?:ين|ان)|[لن]يرتين)/;
const PIASTRE = /^(?:قرش|قروش|piast(?:re|er)s?)$/;
const FILS = /^(?:فلس|فلسات|fils)$/;
const OTHER =
  /\$|€|£|دولار|دولارات|يورو|ريال|ريالات|درهم|دراهم|جنيه|شيكل|شيقل|usd|eur|dollars?|bucks?|euros?|pounds?|pesos?|riyals?|dirhams?/;
const UNCOUNTED =
  /^(?:مليون|ملايين|مليار|بليون|كم|كذا|بضع|عده|شويه|million|billion|few|several|some|many|hundred|hundreds|thousand|thousands|couple|مياه|الاف|الوف|ميات)$/;

export interface MoneyWord extends Word {
  money?: Money;
}

/** The same words, with each amount of money and each number as one. What says when has to be taken out before. */
export function withNumbers(words: Word[]): MoneyWord[] {
  const read: MoneyWord[] = [];
  for (let place = 0; place < words.length; ) {
    const word = words[place] as Word;
    const amount = amountAt(words.slice(place));
    const length = amount?.length ?? 1;
    const isOther = amount?.isOther || UNCOUNTED.test(words[place - 1]?.plain ?? '');
    const said = saidIn(words.slice(place, place + length));
    read.push(amount ? { ...word, said, money: { ...amount, isOther } } : word);
    place += length;
  }
  return read;
}

/** «وليرتين», «بعشرين». «عاللستة» is a list, and not for six. */
const LED = /^(?!لسته$|لل)[وبل](?=..)/;

function amountAt(words: Word[]): Amount | undefined {
  return amountIn(words) ?? (LED.test(words[0]?.plain ?? '') ? amountAt(unjoined(words, LED)) : undefined);
}

function amountIn(words: Word[]): Amount | undefined {
  const other = beginning(words, OTHER);
  if (other) return { value: 0, length: 1 + (numberAt(other.after)?.length ?? 0), isOther: true };
  const before = beginning(words, /jd|jod/);
  const behind = before && numberAt(before.after);
  if (behind) return { value: behind.value, length: 1 + behind.length };
  const alone = beginning(words, ALONE);
  if (alone) return withSmall(words, { value: alone.parts.two ? 2 : 1, length: alone.found.length });
  const part = fractionAt(words);
  if (part && beginning(words.slice(part.length), DINARS)) return { value: part.value, length: part.length + 1 };
  const number = numberAt(words);
  if (!number) return undefined;
  const { value, length } = number;
  const unit = words[length]?.plain ?? '';
  const isMoney = beginning(words.slice(length), DINARS) !== undefined;
  // "2,250" may be a thousand and more, or two dinars and a quarter.
  if (isEitherAmount(words[0]?.plain ?? '')) return { value, length: length + (isMoney ? 1 : 0), isOther: true };
  if (isMoney) return withSmall(words, { value, length: length + 1 });
  if (worthOf(unit)) return { value: value / worthOf(unit), length: length + 1 };
  // «38 وسبعين قرش»
  const mixed = withSmall(words, number);
  if (worthOf(words[mixed.length - 1]?.plain)) return mixed;
  return isUnit(unit) ? undefined : { ...spokenPrice(words, number), isPlain: true };
}

/** How many of them make a dinar. */
function worthOf(unit = ''): number {
  return PIASTRE.test(unit) ? 100 : FILS.test(unit) ? 1000 : 0;
}

/** Behind the dinars: «ونص», «الا ربع», «و30 قرش», "two dinars thirty", «دينارين وثلاثين». */
function withSmall(words: Word[], dinars: Numbered): Numbered {
  const whole = withPart(words, dinars);
  if (whole.length > dinars.length) return whole;
  const { value, length } = dinars;
  const and = beginning(words.slice(length), /و|and|(?<less>الا)/);
  const behind = and?.after ?? unjoined(words.slice(length));
  const small = numberAt(behind);
  const unit = behind[small?.length ?? 0]?.plain;
  const isSpoken = small && small.value >= 10 && small.value < 100 && (!unit || /^\p{P}$/u.test(unit));
  const worth = worthOf(unit) || (isSpoken ? 100 : 0);
  if (!small || !worth) return dinars;
  return {
    value: roundCents(value + (small.value / worth) * (and?.parts.less ? -1 : 1)),
    length: length + (and ? 1 : 0) + small.length + (worthOf(unit) ? 1 : 0),
  };
}

/** "twenty three seventy five" is 23.75. */
function spokenPrice(words: Word[], whole: Numbered): Numbered {
  const cents = numberAt(words, whole.length);
  const areWords = [0, whole.length].every((place) => /^[a-z]/.test(words[place]?.plain ?? ''));
  if (!areWords || !cents || cents.value < 10 || cents.value > 99) return whole;
  return { value: whole.value + cents.value / 100, length: whole.length + cents.length };
}
