import type { Texts } from '../told';
import type { Context, Meaning } from './deed';
import { numberAt } from './reading/numbers';
import { type Word, wordsOf } from './reading/words';

/*
 * Sums that people ask for. Each number of a sentence becomes a "#", and what stands around the numbers tells what to do
 * with them.
 */

interface Sum {
  text: string;
  numbers: number[];
}

type Reckoned = [expression: string, result: number] | undefined;

const ASKED =
  "(?:(?:كم|قديش|شو|ايش|ما|هو|ناتج|حاصل|احسب(?:ي|لي|يلي)?|بساوي|يساوي|what is|what['’]?s|whats|how much is|how much|calculate|reckon|work out|for me|لي|بيطلع|بطلع|do i get if i) )*";
const END = '(?: (?:=|[?]|[.]|كم|قديش|بساوي|يساوي|بيطلع|بطلع|equals|is|how much|jd|دينار|دنانير|ليره|ليرات))*';
const SIGNS: [RegExp, string][] = [
  [/^(?:[x×*]|ضرب|في|times|multiplied by)$/, '×'],
  [/^(?:[÷/]|علي|تقسيم|قسمه|مقسومه? علي|divided by|over)$/, '÷'],
  [/^(?:[+]|زايد|جمع|plus)$/, '+'],
  [/^(?:[−-]|ناقص|طرح|minus)$/, '−'],
];
const SIGN = SIGNS.map(([words]) => words.source.slice(1, -1)).join('|');
const LIST = '#(?:(?: ,| و| and)* #)+';
const ADD = 'add(?: up| together)?';
const PERCENT = '(?:%|بال ?مي?[هي]ه?|بالمايه|بالميه|في الميه|percent)';

const FORMS: [RegExp, (sum: Sum) => Reckoned][] = [
  [whole(`${ASKED}(?:multiply|اضرب(?:ي|لي)?) # (?:by|with|and|في|ب|و) #${END}`), times],
  [
    whole(`(?=.*(?:كم|قديش|how much))${ASKED}# \\p{L}+(?: \\p{L}+)? (?:ب|at) #(?: (?:each|a \\p{L}+))?(?: ,)?${END}`),
    times,
  ],
  [whole(`${ASKED}(?:subtract|take|deduct|اطرح(?:ي|لي)?) # (?:away )?(?:from|من) #${END}`), lessened],
  [whole(`${ASKED}${ADD} #(?:(?: ,| و| and| to| plus)* #)+${END}`), total],
  [
    whole(
      `${ASKED}# ${PERCENT} (?:خصم|تنزيلات|off|discount) (?:علي|من|on|from|of)? ?#${END}|${ASKED}(?:خصم|تنزيلات|discount of) # ${PERCENT} (?:علي|من|on|from) #${END}`,
    ),
    reduced,
  ],
  [
    whole(`${ASKED}(?:tip |tax |vat |بقشيش |ضريبه )?# ${PERCENT}(?: \\p{L}+)? (?:من|علي|of|on)(?: \\p{L}+)? #${END}`),
    percentOf,
  ],
  [
    whole(
      `(?:اذا |if )?(?:\\S+ ){0,3}?${LIST}(?: ,)? (?:كم|قديش|شو|what is|what['’]?s|whats)(?: \\S+)? (?:معدل[يه]?|المعدل|my average|the average)${END}`,
    ),
    average,
  ],
  [whole(`${ASKED}(?:the |my )?(?:معدل[يه]?|متوسط|المعدل|average|mean)(?: of| ل| بين)? ${LIST}${END}`), average],
  [whole(`${ASKED}(?:the )?(?:اجمع(?:ي|لي)?|مجموع|المجموع|sum of|total of|add up|sum) ${LIST}${END}`), total],
  [
    whole(
      `(?:what do |كم |how much (?:is|are|do) )?${LIST} (?:add up to|make|come to|together|in total|مجموعهم|كم مجموعهم|مع بعض)${END}`,
    ),
    total,
  ],
  [
    whole(
      `${ASKED}(?:اقسمي?|قسم|قسمي?|وزع|وزعي|split|divide|share) #(?: \\p{L}+)? (?:علي|بين|by|between|among|into) #(?: \\p{L}+)?${END}`,
    ),
    shared,
  ],
  [/^(?=.* (?:كم|قديش|how much) ).* (?:كل واحد|لكل واحد|كل شخص|each|per person|everyone|everybody)/u, amongAll],
  [whole(`${ASKED}#(?: (?!(?:${SIGN}) )\\p{L}+)?(?: (?:${SIGN}) #(?: (?!(?:${SIGN}) )\\p{L}+)?)+${END}`), inOrder],
  // «بدل يومي 3 ليالي × 42.5»
  [whole(`(?:\\p{L}+ ){1,3}#(?: \\p{L}+)? [x×*] #${END}`), inOrder],
];
/** Who keeps a record doesn't ask for a sum. */
const KEEPS =
  /(?:^| )(?:اضف|ضيف|ضيفي|حط|حطي|سجل|سجلي|دفعت|صرفت|اشتريت|جبت لي|ذكرني|add|put|note|paid|spent|bought|remind) /;
const ASKS = /(?:^| )(?:كم|قديش|how much|how many|what)(?: |$)/;
/** "Add 5 and 7" names nothing that could stand on a list. */
const ADDS = whole(`${ADD} #(?:(?: ,| and| to| plus)* #)+`);
/** "10/5" and "10-5" are mostly a day. */
const MAY_BE_A_DAY = /^# [/-] #(?: [/-] #)?$/;

/** What is written in figures and signs. */
export function readFigures(words: Word[]): Meaning | undefined {
  return words.some(({ plain }) => /\d/.test(plain)) && words.every(({ plain }) => FIGURES.test(plain))
    ? reckon(words)
    : undefined;
}

const FIGURES = /^(?:[\d.,٫×x*/+÷%=?−-]+|كم|قديش|من|of|what|is|what['’]?s|how|much)$/;

/** What is said in words. */
export function readReckoning(words: Word[], context: Context): Meaning | undefined {
  return readFigures(words) ? undefined : (ageIn(words, context) ?? reckon(words));
}

function reckon(words: Word[]): Meaning | undefined {
  const sum = sumIn(words);
  if (
    sum.numbers.length < 2 ||
    (KEEPS.test(sum.text) && !ASKS.test(sum.text) && !ADDS.test(sum.text)) ||
    MAY_BE_A_DAY.test(sum.text)
  )
    return undefined;
  const [, reckoned] = FORMS.find(([form]) => form.test(sum.text)) ?? [];
  const [expression, result = Number.NaN] = reckoned?.(sum) ?? [];
  if (!expression || !Number.isFinite(result)) return undefined;
  const line = `${expression} = ${rounded(result)}`;
  return telling({ ar: line, en: line });
}

function telling(result: Texts): Meaning {
  return { wishes: [], tell: () => ({ result }) };
}

/** The sentence with its numbers taken out. */
function sumIn(words: Word[]): Sum {
  // «و85», "x4", "15%" and "12/4" are written in one.
  const apart = wordsOf(words.map(({ plain }) => plain.replace(/([^\d.,٫])?(\d[\d.,٫]*)/g, ' $1 $2 ')).join(' '));
  const [pieces, numbers]: [string[], number[]] = [[], []];
  for (let place = 0; place < apart.length; ) {
    // «كل واحد» is everybody.
    const number = /كل$/.test(pieces.at(-1) ?? '') ? undefined : numberAt(apart, place);
    if (number) numbers.push(number.value);
    pieces.push(number ? '#' : (apart[place]?.plain ?? ''));
    place += number?.length ?? 1;
  }
  return { text: pieces.join(' '), numbers };
}

function times({ numbers: [one = 0, other = 0] }: Sum): Reckoned {
  return [`${one} × ${other}`, one * other];
}

function lessened({ numbers: [less = 0, from = 0] }: Sum): Reckoned {
  return [`${from} − ${less}`, from - less];
}

function percentOf({ numbers: [percent = 0, of = 0] }: Sum): Reckoned {
  return [`${percent}% × ${of}`, (percent * of) / 100];
}

function reduced({ numbers: [percent = 0, of = 0] }: Sum): Reckoned {
  return [`${of} − ${percent}%`, of - (percent * of) / 100];
}

function average({ numbers }: Sum): Reckoned {
  return [`(${numbers.join(' + ')}) ÷ ${numbers.length}`, added(numbers) / numbers.length];
}

function total({ numbers }: Sum): Reckoned {
  return [numbers.join(' + '), added(numbers)];
}

function shared({ numbers: [all = 0, among = 0] }: Sum): Reckoned {
  return [`${all} ÷ ${among}`, all / among];
}

/** "The bill is 64 and we are 5, how much each?" */
function amongAll({ numbers }: Sum): Reckoned {
  const [people = 0, all = 0] = numbers.toSorted((one, other) => one - other);
  return numbers.length === 2 ? [`${all} ÷ ${people}`, all / people] : undefined;
}

/** What is multiplied or divided comes first. */
function inOrder({ text, numbers: [first = 0, ...others] }: Sum): Reckoned {
  const said = [...text.matchAll(new RegExp(` (${SIGN})(?= #)`, 'g'))];
  const signs = said.map(([, word = '']) => SIGNS.find(([words]) => words.test(word))?.[1] ?? '');
  const parts = [first];
  for (const [place, number] of others.entries()) {
    const last = parts.length - 1;
    if (signs[place] === '×') parts[last] = (parts[last] ?? 0) * number;
    else if (signs[place] === '÷') parts[last] = (parts[last] ?? 0) / number;
    else parts.push(signs[place] === '−' ? -number : number);
  }
  return [[first, ...others.map((number, place) => `${signs[place]} ${number}`)].join(' '), added(parts)];
}

function added(numbers: number[]): number {
  return numbers.reduce((sum, number) => sum + number, 0);
}

/** To the fils where it comes out even, else to two decimals. */
function rounded(value: number): number {
  const exact = Math.round(value * 1000) / 1000;
  return Math.abs(exact - value) < 1e-9 ? exact : Math.round(value * 100) / 100;
}

const BORN = /(?:^| )(?:مواليد|ولدت|انولدت|خلقت|born)(?: \S+)? #(?: |$)/;
const HOW_OLD = /(?:^| )(?:عمري?|عمره|عمرها|old|age)(?: |$)/;

/** The age of somebody whose year of birth is known: before the birthday it is a year less. */
function ageIn(words: Word[], { today }: Context): Meaning | undefined {
  const { text, numbers } = sumIn(words);
  const [year = 0, ...others] = numbers;
  const age = Number(today.slice(0, 4)) - year;
  if (others.length || !BORN.test(text) || !HOW_OLD.test(text) || age < 1 || age > 120) return undefined;
  return telling({
    ar: `${age - 1} أو ${age}، حسب يوم الميلاد.`,
    en: `${age - 1} or ${age}, depending on the birthday.`,
  });
}

function whole(form: string): RegExp {
  return new RegExp(`^(?:${form})$`, 'u');
}
