import type { Texts } from '../told';
import { type Context, type Meaning, telling } from './deed';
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

/** These only ask, and stand around any sum. */
const ASKED =
  /^(?:(?:كم|قديش|شو|ايش|ما|هو|ناتج|حاصل|احسب(?:ي|لي|يلي)?|بساوي|يساوي|what is|what['’]?s|whats|how much is|how much|calculate|reckon|work out|for me|لي|بيطلع|بطلع|do i get if i|the|my) )+/;
const END = /(?: (?:=|[?]|[.]|,|كم|قديش|بساوي|يساوي|بيطلع|بطلع|equals|is|how much|jd|دينار|دنانير|ليره|ليرات))+$/;
const SIGNS: [RegExp, string][] = [
  [/^(?:[x×*]|ضرب|في|times|multiplied by)$/, '×'],
  [/^(?:[÷/]|علي|تقسيم|قسمه|مقسومه? علي|divided by|over)$/, '÷'],
  [/^(?:[+]|زايد|جمع|plus)$/, '+'],
  [/^(?:[−-]|ناقص|طرح|minus)$/, '−'],
];
const SIGN = SIGNS.map(([words]) => words.source.slice(1, -1)).join('|');
const ASKS = /(?:^| )(?:كم|قديش|how much)(?: |$)/;
const LESS = '(?:خصم|تنزيلات|off|discount(?: of)?)';
const MEAN = '(?:معدل[يه]?|المعدل|متوسط|average|mean)';
const PERCENT = '(?:%|بال ?مي?[هي]ه?|بالمايه|بالميه|في الميه|percent)';
const ALL = '#(?:(?: ,| و| and| to)* #)+';
const THING = '(?: \\p{L}+)?';
const COUNTED = `#(?: (?!(?:${SIGN}) )\\p{L}+)?`;

/** What is asked, and how it is written in signs. */
const FORMS: [string, (numbers: number[], text: string) => string | undefined][] = [
  ['(?:multiply|اضرب(?:ي|لي)?) # (?:by|with|and|في|ب|و) #', ([one, other]) => `${one} × ${other}`],
  ['(?:subtract|take|deduct|اطرح(?:ي|لي)?) # (?:away )?(?:from|من) #', ([less, from]) => `${from} − ${less}`],
  [`# ${PERCENT} ${LESS}${THING} #|${LESS} # ${PERCENT}${THING} #`, ([percent, of]) => `${of} − ${percent}%`],
  [`(?:\\p{L}+ )?# ${PERCENT}${THING} (?:من|علي|of|on)${THING} #`, ([percent, of]) => `${percent}% × ${of}`],
  [`(?:\\S+ ){0,4}${ALL} .*${MEAN}|${MEAN}(?: of| ل| بين)? ${ALL}`, (all) => `(${all.join(' + ')}) ÷ ${all.length}`],
  [`(?:اجمع(?:ي|لي)?|(?:ال)?مجموع|(?:sum|total)(?: of)?|add(?: up| together)?) ${ALL}`, (all) => all.join(' + ')],
  [`(?:ا?قسمي?|وزعي?|split|divide|share) #${THING} (?:علي|بين|by|between|among|into) #${THING}`, inParts],
  [`#${THING}${THING} (?:ب|at) #${THING}(?: each| a \\p{L}+)?`, priced],
  ['(?:.* )?(?:ل?كل واحد|كل شخص|each|per person|everyone|everybody)(?: .*)?', amongAll],
  // «بدل يومي 3 ليالي × 42.5»
  [`${COUNTED}(?: (?:${SIGN}) ${COUNTED})+|(?:\\p{L}+ ){1,3}#${THING} [x×*] #`, inOrder],
];

const FIGURES = /^(?:[\d.,٫×x*/+÷%=?−-]+|كم|قديش|من|of|what|is|what['’]?s|how|much)$/;

/** What is only written in figures and signs, no language model has to see. */
export function readReckoning(words: Word[], { today }: Context): Meaning | undefined {
  const sum = sumIn(words);
  const expression = isDay(sum) ? undefined : expressionOf(sum);
  const line = expression && `${expression} = ${rounded(worthOf(expression))}`;
  const result = line ? { ar: line, en: line } : ageIn(sum, today);
  const isInWords = words.some(({ plain }) => !FIGURES.test(plain));
  return result && { ...telling(result), ...(isInWords && { isForModel: true }) };
}

function expressionOf(sum: Sum): string | undefined {
  if (sum.numbers.length < 2) return undefined;
  const asked = sum.text.replace(END, '').replace(ASKED, '');
  const [, written] = FORMS.find(([form]) => new RegExp(`^(?:${form})$`, 'u').test(asked)) ?? [];
  const expression = written?.(sum.numbers, sum.text);
  return expression && Number.isFinite(worthOf(expression)) ? expression : undefined;
}

/** "10/5" and "10-5" may be a day, "20-13" and "12.5 - 7.75" are none. */
function isDay({ text, numbers }: Sum): boolean {
  return /^# [/-] #(?: [/-] #)?$/.test(text) && Math.min(...numbers) <= 12 && numbers.every(Number.isInteger);
}

/** Before or behind a sign. */
const BRACKETS =
  /\(([\p{N}\s.,٫+×x*÷/−-]+)\)(?=\s*[+×x*÷/−-]\s*[\p{N}(])|(?<=[\p{N})]\s*[+×x*÷/−-]\s*)\(([\p{N}\s.,٫+×x*÷/−-]+)\)/gu;

/** What stands in brackets is reckoned first, since words know none: "(9 + 3 + 6) ÷ 20" is "18 ÷ 20". */
export function withoutBrackets(text: string): string {
  const reckoned = text.replace(BRACKETS, (whole, first, second) => {
    const expression = expressionOf(sumIn(wordsOf(first ?? second)));
    return expression ? String(worthOf(expression)) : whole;
  });
  // "(9+3)/20" is no twelfth day.
  return reckoned === text ? text : reckoned.replace('/', '÷');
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

function inParts([all, parts]: number[]): string {
  return `${all} ÷ ${parts}`;
}

/** "The bill is 64 and we are 5, how much each?" */
function amongAll(numbers: number[], text: string): string | undefined {
  const isAsked = numbers.length === 2 && ASKS.test(text);
  return isAsked ? `${Math.max(...numbers)} ÷ ${Math.min(...numbers)}` : undefined;
}

/** "5 kilos at 0.75" may be an expense. */
function priced([count, price]: number[], text: string): string | undefined {
  return ASKS.test(text) ? `${count} × ${price}` : undefined;
}

function inOrder([first, ...others]: number[], text: string): string {
  const said = [...text.matchAll(new RegExp(` (${SIGN})(?= #)`, 'g'))];
  const signs = said.map(([, word = '']) => SIGNS.find(([words]) => words.test(word))?.[1]);
  return [first, ...others.map((number, place) => `${signs[place]} ${number}`)].join(' ');
}

/** What is multiplied or divided comes first. Less 20% is less by that part of what stands before. */
function worthOf(expression: string): number {
  const flat = expression.replace(/\((.+)\)/, (_, inner) => String(worthOf(inner)));
  const parts: number[] = [];
  const sum = () => parts.reduce((sum, part) => sum + part, 0);
  for (const [, sign, figures, percent] of `+ ${flat}`.matchAll(/([+−×÷]) ([^\s%]+)(%?)/g)) {
    const value = Number(figures) / (percent ? 100 : 1);
    if (sign === '×') parts.push((parts.pop() ?? 0) * value);
    else if (sign === '÷') parts.push((parts.pop() ?? 0) / value);
    else if (sign === '−') parts.push(percent ? -value * sum() : -value);
    else parts.push(value);
  }
  return sum();
}

/** To the fils where it comes out even, else to two decimals. */
function rounded(value: number): number {
  const exact = Math.round(value * 1000) / 1000;
  return Math.abs(exact - value) < 1e-9 ? exact : Math.round(value * 100) / 100;
}

const BORN = /(?:^| )(?:مواليد|ولدت|انولدت|خلقت|born)(?: \S+)? #(?: |$)/;
const HOW_OLD = /(?:^| )(?:عمري?|عمره|عمرها|old|age)(?: |$)/;

/** The age of somebody whose year of birth is known: before the birthday it is a year less. */
function ageIn({ text, numbers: [year = 0, ...others] }: Sum, today: string): Texts | undefined {
  const age = Number(today.slice(0, 4)) - year;
  if (others.length || !BORN.test(text) || !HOW_OLD.test(text) || age < 1 || age > 120) return undefined;
  return { ar: `${age - 1} أو ${age}، حسب يوم الميلاد.`, en: `${age - 1} or ${age}, depending on the birthday.` };
}
