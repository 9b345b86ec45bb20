import { isUsualGood } from './goods';
import { fractionAt, numberAt, withPart } from './numbers';
import { after, find, saidIn, type Word, wordsOf } from './words';

/** Something to buy, as a sentence names it. */
export interface Thing {
  name: string;
  qty: number;
  unit: string;
}

const UNITS = `كيلو كيلوات غرامات لترات كغم كغ كيلوغرام غرام غم لتر ليتر مل علبه علب ربطه ربطات كيس كياس اكياس كرتونه كراتين كرتون طبق اطباق سطل سطول صندوق صناديق
  باكيت باكيتات بكيت بكيتات قنينه قناني زجاجه عبوه عبوات ضمه ضمم شوال شوالات تنكه تنكات درزن دزينه رغيف ارغفه جره حبه حبات
  kg kilo kilos kilogram kilograms g gram grams l litre litres liter liters ml pack packs packet packets pkt box boxes bag bags
  bottle bottles can cans tin tins jar jars tray trays carton cartons dozen loaf loaves bunch bunches piece pieces pcs roll rolls`;
const units = new Set(UNITS.split(/\s+/));
/** Alone before a name these count one of it. The others count only behind a number: "tin foil" is no tin. */
const ONE = /كيلو|لتر|ليتر|علبه|ربطه|كيس|كرتونه|طبق|باكيت|بكيت|قنينه|ضمه|شوال|تنكه|درزن|دزينه/;

/** Words that begin with this letter by themselves. */
const BEGINS_WITH_AND =
  /^و(?:جه|ش|جهين|ايبس|اكس|يكس|لادي|ردي|رود|زن|صفه|رق|رقه|رد|رده|ساده|سادات|سايد|قود|جبه|جبات|صله|صلات|لاعه|لاعات|اقي|افل|يفر|راك|رك|عاء|شاح|اير|سط|احد|احده|حده|قيه|الد|الده|لد|لاد|قت|اط|ات|ايت|ايرلس|اسع|بر|زره|رنيش|يندكس|وك|نش)$/u;

/** What a sentence lists. */
export interface Reading {
  items: Thing[];
  /** Each is an amount of one thing, and none may be a price. */
  isClear: boolean;
}

/** What is listed: "3 كيلو بندورة، خيار". Things need no dictionary: what stands there is their name. */
export function thingsIn(words: Word[]): Reading {
  const comma = words.findIndex(({ plain }) => plain === ',');
  if (comma >= 0) {
    const [first, others] = [thingsIn(words.slice(0, comma)), thingsIn(words.slice(comma + 1))];
    return { items: [...first.items, ...others.items], isClear: first.isClear && others.isClear };
  }
  const thing = thingOf(words);
  // "Salt and vinegar crisps" may be one thing or two, "1 × salt and vinegar crisps" is one.
  const isOne = words.some(({ plain }) => plain === '×') || !wordsOf(thing.name).some(isJoined);
  // 0.75 of a bread is its price.
  const isAmount = thing.unit !== '' || Number.isInteger(thing.qty);
  return { items: thing.name ? [thing] : [], isClear: thing.name !== '' && isOne && isAmount };
}

function isJoined({ plain }: Word): boolean {
  return plain === 'and' || (/^و/.test(plain) && !BEGINS_WITH_AND.test(plain));
}

/** Without the «و» that joins them to what was said before: «وخيار». */
export function withoutAnd([first, ...rest]: Word[]): Word[] {
  if (!first || first.plain === 'و') return rest;
  if (!/^و..+/u.test(first.plain) || !isJoined(first)) return [first, ...rest];
  return [{ plain: first.plain.slice(1), said: first.said.replace(/^و\p{M}*/u, ''), isApart: false }, ...rest];
}

/** The amount stands before the name or behind it. */
function thingOf(piece: Word[]): Thing {
  const words = after(piece, /some|any|more|شويه|شوي|كم|a|an/) ?? piece;
  const amount = amountAt(words);
  const rest = words.slice(amount?.length);
  if (amount && rest.length) return named(after(rest, /of|من|×|x/) ?? rest, amount);
  for (let place = 1; place < words.length; place++) {
    const [name, behind] = [words.slice(0, place), words.slice(place)];
    const [, times] = /^x(\d+)$/.exec(saidIn(behind)) ?? [];
    if (times) return named(name, { qty: Number(times), unit: '' });
    const { qty = 0, unit = '' } = amountIn(behind) ?? {};
    // "eggs 12" are twelve; "vitamin c 1000" and "size 5" are names.
    const isCounted = place === 1 && qty <= 30 && isUsualGood(saidIn(name));
    if (unit || (qty && (isCounted || (qty <= 200 && MANY.test(saidIn(name)))))) return named(name, { qty, unit });
  }
  // «جاجتين» are two «جاجة»; «بروتين» is one thing.
  const two = /^(.+[^اوي])تين$/u.exec(saidIn(words.slice(0, 1)));
  return two ? named([wordsOf(`${two[1]}ة`), words.slice(1)].flat(), { qty: 2, unit: '' }) : named(words, ONCE);
}

/** A number behind these says how many: «كمامات 10», "glue sticks 20". */
const MANY = /..ات$|..[^su]s$/u;
const ONCE = { qty: 1, unit: '' };

function named(name: Word[], { qty, unit }: Omit<Thing, 'name'>): Thing {
  return { name: bare(saidIn(name)), qty, unit };
}

interface Amount {
  qty: number;
  unit: string;
  /** How many words it takes. */
  length: number;
}

/** «كيلو ونص», «علبتين», "2 packs", "half a kilo", "4". */
function amountAt(words: Word[]): Amount | undefined {
  const [first, next] = words;
  const number = numberAt(words);
  const { value: qty, length } = number ?? fractionAt(words) ?? { value: 0, length: 0 };
  const measure = words[length];
  if (qty && measure && units.has(measure.plain)) return { qty, unit: measure.said, length: length + 1 };
  // "7up" is a name.
  const isName = measure?.isApart === false && /^[a-z]/.test(measure.plain);
  if (number) return isName ? undefined : { qty, unit: '', length };
  const two = dualOf(first);
  const isOne = first && (find([first], ONE) || (units.has(first.plain) && next?.plain === 'of'));
  if (!two && !isOne) return undefined;
  const counted = withPart(words, { value: two ? 2 : 1, length: 1 });
  return { qty: counted.value, unit: two ?? first?.said ?? '', length: counted.length };
}

/** «علبتين» are two «علبة». */
function dualOf(word: Word | undefined): string | undefined {
  const [, stem = ''] = /^(.+)ين$/u.exec(word?.plain ?? '') ?? [];
  if (units.has(stem)) return word?.said.slice(0, -2);
  return stem.endsWith('ت') && units.has(`${stem.slice(0, -1)}ه`) ? `${word?.said.slice(0, -3)}ة` : undefined;
}

/** Words that begin with an article's letters by themselves. */
const NO_ARTICLE = /^[اأ]ل(?:بان|منيوم|وان|ياف|كترون|ماس)/u;

/** An amount alone: «كيلوين», "2 packs", "4". */
export function amountIn(words: Word[]): Omit<Thing, 'name'> | undefined {
  const { qty = 0, unit = '', length } = amountAt(words) ?? {};
  return length === words.length ? { qty, unit } : undefined;
}

/** Whether a number before this word counts it: "3 kilos", «علبتين». */
export function isUnit(plain: string): boolean {
  return units.has(plain);
}

/** A thing as a list names it. Of several words none is taken away: «الزيت النباتي» without its first article is odd. */
export function bare(name: string): string {
  const inner = name.replace(/^(?:the|some|my(?= \S+$)) (?=.)/i, '');
  return /\s/.test(inner) || NO_ARTICLE.test(inner) ? inner : inner.replace(/^ال(?=..)/u, '');
}

/** "3 kg tomatoes", «بندورة 3 كيلو», «ربطة بقدونس». */
export function thingInWords({ name, qty, unit }: Thing): string {
  if (/[ء-ي]/u.test(unit)) return qty === 1 ? `${unit} ${name}` : `${name} ${qty} ${unit}`;
  if (unit) return `${qty} ${unit}${/^(?:..?|dozen)$/.test(unit) ? '' : ' of'} ${name}`;
  return qty === 1 ? name : `${qty} × ${name}`;
}

/** The same for a sentence that is read again: a name that could be taken otherwise is counted. */
export function thingToSay(thing: Thing): string {
  const said = thingInWords(thing);
  const { items, isClear } = thingsIn(wordsOf(said));
  const [again, ...more] = items;
  const isPlain = isClear && !more.length && again?.name === thing.name && again.qty === thing.qty;
  return isPlain ? said : [thing.qty, thing.unit, '×', thing.name].filter(Boolean).join(' ');
}
