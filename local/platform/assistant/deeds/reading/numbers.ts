import { typedAmount } from '../../../../../src/util/number';
import { beginning, type Word } from './words';

/** A number as people write and dictate it: "12,5", «ميه وثمانين», «تسعه ونص», "twenty three". */

export interface Numbered {
  value: number;
  /** How many words it takes. */
  length: number;
}

/** The last is how dialects shorten a digit before an ending: «تلتميه», «سطعش». */
const NAMES: [value: number, words: string, shortened?: string][] = [
  [0, 'صفر zero'],
  [1, 'واحد واحده وحده one'],
  [2, 'اثنين اثنان اثنتين اتنين تنين ثنين ثنتين تنتين two'],
  [3, 'ثلاثه ثلاث تلاته تلات تلت three', '[تث]لا?[تث]|[تث]ل(?=ط)|thir'],
  [4, 'اربعه اربع four', 'اربع|fou?r'],
  [5, 'خمسه خمس five', 'خمس|fif'],
  [6, 'سته ست six', 'ست|س(?=ط)|six'],
  [7, 'سبعه سبع seven', 'سبع|seven'],
  [8, 'ثمانيه ثمنيه تمنيه ثماني ثمان تمانيه تماني تمان تمن eight', '[تث]ما?ني?|eigh'],
  [9, 'تسعه تسع nine', 'تسع|nine'],
  [10, 'عشره عشر ten'],
  [11, 'احدعشر احدعش حداشر حدعش حداعش eleven'],
  [12, 'اثناعشر اثنيعشر اثنعش اطنعش طنعش تنعش اتناشر twelve'],
  [20, 'عشرين عشرون twenty'],
  [100, 'ميه مايه'],
  [200, 'ميتين مايتين'],
  [1000, 'الف'],
  [2000, 'الفين'],
];
const VALUES = new Map(NAMES.flatMap(([value, words]) => words.split(' ').map((word) => [word, value])));
/** «تلطعش», «ثلاثين», «ثلاثميه», "thirteen", "thirty"; «ثلثين» are two thirds. */
const ENDINGS = '(?:(?<teen>[طت]?(?:عش|اشر)|teen)|(?<tens>(?<!ل[تث])[يو]ن|ty)|ما?يه)';
const JOINED = NAMES.flatMap(([digit, , stem]) =>
  stem ? [{ digit, pattern: new RegExp(`^(?:${stem})${ENDINGS}$`) }] : [],
);

function valueIn(word = ''): number | undefined {
  const { digit = 0, pattern } = JOINED.find(({ pattern }) => pattern.test(word)) ?? {};
  const { teen, tens } = pattern?.exec(word)?.groups ?? {};
  return pattern ? (teen ? 10 + digit : digit * (tens ? 10 : 100)) : VALUES.get(word);
}

/** These multiply what stands before them: «ثلاث الاف», "two hundred". */
const FACTORS = new Map([
  ['الاف', 1000],
  ['الف', 1000],
  ['ميه', 100],
  ['hundred', 100],
  ['thousand', 1000],
]);
const PART = /(?:و|and (?:an? )?)(?:(?<half>نصف?|half)|ربع|quarter)|(?<less>الا) ربع/;

/** The number that begins at this word, with all that belongs to it. */
export function numberAt(words: Word[], place = 0): Numbered | undefined {
  const plain = words.slice(place).map((word) => word.plain);
  const whole = figuresIn(plain[0]) ?? wordsIn(plain);
  return whole && withPart(words.slice(place), whole);
}

/** Alone before what it counts: «نص ساعة», "half a kilo". «تلت ساعات» are three. */
const FRACTION = /(?:(?<half>نصف?|half)|(?<third>[تث]ل[تث])(?= ساعه)|ربع|(?:a )?quarter(?: of)?)(?: an?)?/;

export function fractionAt(words: Word[]): Numbered | undefined {
  const found = beginning(words.slice(0, 5), FRACTION);
  return found && { value: found.parts.half ? 0.5 : found.parts.third ? 1 / 3 : 0.25, length: found.found.length };
}

/** Behind a number, or behind what it counts: «ونص», «الا ربع», "and a half". */
export function withPart(words: Word[], { value, length }: Numbered, of = 1): Numbered {
  const part = beginning(words.slice(length, length + 3), PART);
  if (!part) return { value, length };
  const { half, less } = part.parts;
  return { value: value + (half ? 0.5 : less ? -0.25 : 0.25) * of, length: length + part.found.length };
}

function figuresIn(word = ''): Numbered | undefined {
  // A dot or a comma may stand before decimals; what else joins figures is a time, a day or a fraction.
  const value = /^\d[\d.,٫]*$/.test(word) ? typedAmount(word) : undefined;
  return value === undefined || value === null ? undefined : { value, length: 1 };
}

function wordsIn(plain: string[]): Numbered | undefined {
  let value = valueIn(plain[0]);
  if (value === undefined) return undefined;
  let [length, last] = [1, value];
  while (length < plain.length) {
    const word = plain[length] ?? '';
    const factor = FACTORS.get(word);
    const isAnd = word === 'and';
    const next = valueIn(isAnd ? plain[length + 1] : word.replace(/^و(?=..)/, ''));
    if (factor && last < factor && last > 0) {
      value += last * factor - last;
      last *= factor;
    } else if (next !== undefined && goesOn(last, next, word)) {
      value += next;
      last = next;
      if (isAnd) length += 1;
    } else break;
    length += 1;
  }
  return { value, length };
}

/** «خمسه وعشرين» and «ميه وثمانين» are one number, «خمسه سته» are two, and so are "five six". */
function goesOn(last: number, next: number, word: string): boolean {
  if (/^[a-z]/.test(word))
    return (last % 10 === 0 && last >= 20 && last < 100 && next < 10) || (last >= 100 && next < last);
  // «خمسة عشر ديناراً»
  if (word === 'عشر') return last > 2 && last < 10;
  if (!word.startsWith('و')) return false;
  return (last < 10 && next >= 20 && next < 100) || (last >= 100 && next < last);
}
