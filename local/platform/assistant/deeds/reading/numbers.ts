import { typedAmount } from '../../../../../src/util/number';
import type { Word } from './words';

/** A number as people write and dictate it: "12,5", «ميه وثمانين», «تسعه ونص», "twenty three". */

export interface Numbered {
  value: number;
  /** How many words it takes. */
  length: number;
}

const SMALL: [number, string][] = [
  [0, 'صفر zero'],
  [1, 'واحد واحده وحده one'],
  [2, 'اثنين اثنان اثنتين تنين ثنين ثنتين تنتين two'],
  [3, 'ثلاثه ثلاث تلاته تلات three'],
  [4, 'اربعه اربع four'],
  [5, 'خمسه خمس five'],
  [6, 'سته ست six'],
  [7, 'سبعه سبع seven'],
  [8, 'ثمانيه ثمنيه تمنيه ثماني ثمان تمانيه تماني تمان تمن eight'],
  [9, 'تسعه تسع nine'],
  [10, 'عشره عشر ten'],
  [11, 'احدعشر احدعش حداشر حدعش حداعش eleven'],
  [12, 'اثناعشر اثنيعشر اثنعش اطنعش طنعش تنعش اتناشر twelve'],
  [13, 'ثلاثطعش تلاتطعش تلطعش تلتعش ثلطعش تلتاشر thirteen'],
  [14, 'اربعطعش اربعتعش اربعتاشر fourteen'],
  [15, 'خمسطعش خمستعش خمستاشر fifteen'],
  [16, 'ستطعش سطعش ستعش ستاشر sixteen'],
  [17, 'سبعطعش سبعتعش سبعتاشر seventeen'],
  [18, 'ثمنطعش تمنطعش تمنتعش ثمانطعش تمنتاشر eighteen'],
  [19, 'تسعطعش تسعتعش تسعتاشر nineteen'],
];
const TENS: [number, string][] = [
  [20, 'عشرين عشرون twenty'],
  [30, 'ثلاثين ثلاثون تلاتين thirty'],
  [40, 'اربعين اربعون forty'],
  [50, 'خمسين خمسون fifty'],
  [60, 'ستين ستون sixty'],
  [70, 'سبعين سبعون seventy'],
  [80, 'ثمانين ثمانون تمانين eighty'],
  [90, 'تسعين تسعون ninety'],
];
const HUNDREDS: [number, string][] = [
  [100, 'ميه مايه'],
  [200, 'ميتين مايتين'],
  [300, 'ثلاثميه ثلاثمايه تلاتميه تلتميه ثلثميه'],
  [400, 'اربعميه اربعمايه'],
  [500, 'خمسميه خمسمايه'],
  [600, 'ستميه ستمايه'],
  [700, 'سبعميه سبعمايه'],
  [800, 'ثمنميه ثمانميه ثمانمايه تمنميه'],
  [900, 'تسعميه تسعمايه'],
  [1000, 'الف'],
  [2000, 'الفين'],
];
const VALUES = new Map(
  [...SMALL, ...TENS, ...HUNDREDS].flatMap(([value, words]) => words.split(' ').map((word) => [word, value])),
);
/** These multiply what stands before them: «ثلاث الاف», "two hundred". */
const FACTORS = new Map([
  ['الاف', 1000],
  ['الف', 1000],
  ['ميه', 100],
  ['hundred', 100],
  ['thousand', 1000],
]);
/** Parts behind a whole number: «ونص», «الا ربع», "and a half". */
const PARTS: [words: string[], value: number][] = [
  [['ونص'], 0.5],
  [['ونصف'], 0.5],
  [['وربع'], 0.25],
  [['الا', 'ربع'], -0.25],
  [['and', 'a', 'half'], 0.5],
  [['and', 'a', 'quarter'], 0.25],
];

/** The number that begins at this word, with all that belongs to it. */
export function numberAt(words: Word[], place = 0): Numbered | undefined {
  const plain = words.slice(place).map((word) => word.plain);
  const whole = figuresIn(plain[0]) ?? wordsIn(plain);
  const part = whole && PARTS.find(([said]) => said.every((word, next) => plain[whole.length + next] === word));
  return part ? { value: whole.value + part[1], length: whole.length + part[0].length } : whole;
}

function figuresIn(word = ''): Numbered | undefined {
  // A dot or a comma may stand before decimals; what else joins figures is a time, a day or a fraction.
  const value = /^\d[\d.,٫]*$/.test(word) ? typedAmount(word) : undefined;
  return value === undefined || value === null ? undefined : { value, length: 1 };
}

function wordsIn(plain: string[]): Numbered | undefined {
  let value = VALUES.get(plain[0] ?? '');
  if (value === undefined) return undefined;
  let [length, last] = [1, value];
  while (length < plain.length) {
    const word = plain[length] ?? '';
    const factor = FACTORS.get(word);
    const isAnd = word === 'and';
    const next = VALUES.get(isAnd ? (plain[length + 1] ?? '') : word.replace(/^و(?=..)/, ''));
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
  if (!word.startsWith('و') || word === 'واحد' || word === 'واحده') return false;
  return (last < 10 && next >= 20 && next < 100) || (last >= 100 && next < last);
}
