import { isFood, isOnlyKind, isUsualGood } from './goods';
import { numberAt } from './numbers';
import { TELLS } from './talk';
import { after, find, saidIn, trimmed, type Word, without, wordsOf } from './words';

/** Something to buy, as a sentence names it. */
export interface Thing {
  name: string;
  qty: number;
  unit: string;
}

const UNITS = `كيلو كيلوات غرامات لترات كغم كغ كيلوغرام غرام غم لتر ليتر مل علبه علب ربطه ربطات كيس كياس اكياس كرتونه كراتين كرتون طبق اطباق صندوق صناديق
  باكيت باكيتات بكيت بكيتات قنينه قناني زجاجه عبوه عبوات ضمه ضمم شوال شوالات تنكه تنكات درزن دزينه رغيف ارغفه جره حبه حبات
  kg kilo kilos kilogram kilograms g gram grams l litre litres liter liters ml pack packs packet packets pkt box boxes bag bags
  bottle bottles can cans tin tins jar jars tray trays carton cartons dozen loaf loaves bunch bunches piece pieces pcs roll rolls`;
const units = new Set(UNITS.split(/\s+/));
/** Alone before a name these count one of it. The others count only behind a number: "tin foil" is no tin. */
const ONE = /كيلو|لتر|ليتر|علبه|ربطه|كيس|كرتونه|طبق|باكيت|بكيت|قنينه|ضمه|شوال|تنكه|درزن|دزينه/;
const PARTS: Record<string, number> = { ونص: 0.5, ونصف: 0.5, وربع: 0.25, نص: 0.5, نصف: 0.5, ربع: 0.25, half: 0.5 };

/** Words that begin with this letter by themselves. */
const BEGINS_WITH_AND =
  /^و(?:جه|ش|جهين|ايبس|اكس|يكس|لادي|ردي|رود|زن|صفه|رق|رقه|رد|رده|ساده|سادات|سايد|قود|جبه|جبات|صله|صلات|لاعه|لاعات|اقي|افل|يفر|راك|رك|عاء|شاح|اير|سط|احد|احده|حده|قيه|الد|الده|لد|لاد|قت|اط|ات|ايت|ايرلس|اسع|بر|زره|رنيش|يندكس|وك|نش)$/u;
const AND = /^(?:and|و|plus|\+)$/;
const COMMA = /^[,.]$/;
/** What begins so belongs to the thing before: "milk for the coffee and for the baby", «بدون لاكتوز». */
const GOES_ON = /^(?:بدون|بلا|مع|من|عشان|لل.+|without|with|for|of|in|from)$/u;
/** Names that hold an "and". */
const COUPLES = new Set(['mac cheese', 'macaroni cheese', 'half half', 'fish chips', 'head shoulders']);
/** These add nothing to a name. */
const FILLERS =
  /كمان|برضو|برضه|ايضا|بس|فقط|خلص|هيك|يعني|مثلا|ضروري|بسرعه|هلا|هسه|شكرا|يسلمو|بليز|also|too|as well|just|only|again|asap|urgently|now|please|pls|thanks|that's (?:it|all)/;

/** Of these two make one thing: "salt and vinegar crisps", «عصير برتقال وجزر», "black and white thread". */
const FLAVOURS = new Set(
  `ملح خل جبنه بصل ليمون نعنع ثوم زعتر عسل شوكولاته فانيلا فراوله موز برتقال جزر تفاح مانجا رمان كريمه لوز جوز بندق فستق فلفل كمون
  قرفه هيل زنجبيل حليب ابيض اسود احمر ازرق اخضر بيضا سودا حمرا زرقا خضرا بيضاء سوداء حمراء زرقاء خضراء حار حلو كبير صغير كبار صغار رجالي نسائي ولادي بناتي
  اطفال وجه جسم شعر يدين salt vinegar cheese onion cream lemon mint garlic chocolate vanilla
  strawberry banana honey pepper almond hazelnut peanut macaroni mac cinnamon ginger herb black white red blue green big small large sweet sour
  hot cold arts nuts face body hair hands kids men women`.split(/\s+/),
);

/** What a sentence may list. */
export interface Reading {
  items: Thing[];
  /** Each name is one thing, and says nothing else. */
  isClear: boolean;
}

/**
 * What is listed: "3 كيلو بندورة، خيار". Things need no dictionary: what stands there is their name. There are two readings
 * where nobody can tell whether "and" parts two things or belongs to one; the first takes it as one.
 */
export function thingsIn(words: Word[]): [Reading, ...Reading[]] {
  const pieces = piecesOf(words);
  const joined: Word[][] = [];
  for (const { piece, and } of pieces) {
    const last = joined.at(-1);
    if (and && last && isOneThing(last, piece)) joined.splice(-1, 1, [...last, and, ...piece]);
    else joined.push(piece);
  }
  const one = readingOf(joined);
  const other = joined.length < pieces.length ? readingOf(pieces.map(({ piece }) => piece)) : undefined;
  // "Red and green peppers" are no red.
  return other?.isClear || (other && !one.isClear) ? [one, other] : [one];
}

function readingOf(pieces: Word[][]): Reading {
  const things = pieces.map((piece) => ({ piece, item: thingOf(piece) }));
  return {
    items: things.map(({ item }) => item).filter(({ name }) => name),
    isClear: things.length > 0 && things.every(({ piece, item }) => isCounted(piece) || isName(item)),
  };
}

/** "1 × salt and vinegar crisps" is one thing, whatever it is called. */
function isCounted(piece: Word[]): boolean {
  return piece.some(({ plain }) => plain === '×');
}

export const LONGEST_NAME = 6;

function isName({ name, qty, unit }: Thing): boolean {
  const words = wordsOf(name);
  // An amount inside may part two things: «خبز 3 علب حمص».
  const isParted = words.some(({ plain }, place, { length }) => place > 1 && place < length - 1 && isUnit(plain));
  const isShort = words.length <= LONGEST_NAME && /\p{L}{2}/u.test(name);
  // «واط» without its first letter is nothing, «رز» is.
  const isWord = !/^[ء-ي]{1,2}$/u.test(name) || isUsualGood(name);
  // 0.75 of a bread is its price.
  return (
    isShort && isWord && !isParted && !isOnlyKind(name) && !find(words, TELLS) && (unit !== '' || Number.isInteger(qty))
  );
}

interface Piece {
  piece: Word[];
  /** What joins it to the one before, unless a comma does. */
  and?: Word;
}

function piecesOf(words: Word[]): Piece[] {
  const pieces: Piece[] = [{ piece: [] }];
  for (let place = 0; place < words.length; place++) {
    const word = words[place] as Word;
    const piece = pieces.at(-1)?.piece ?? [];
    const length = numberAt(words, place)?.length ?? 1;
    const isWhole = isCounted(piece);
    const next = words[place + 1];
    const goesOn =
      GOES_ON.test(next?.plain ?? '') ||
      COUPLES.has(`${piece.at(-1)?.plain} ${next?.plain}`) ||
      (word.said === '&' && !next?.isApart);
    const isDash = word.plain === '-' && word.isApart && next?.isApart;
    if (COMMA.test(word.plain) || isDash || (AND.test(word.plain) && !isWhole && !goesOn)) {
      const and = AND.test(word.plain) ? word : undefined;
      if (piece.length) pieces.push({ piece: [], and });
    } else if (length === 1 && !isWhole && beginsNext(words, place, piece.at(-1))) {
      const [and, rest] = apart(word);
      if (piece.length) pieces.push({ piece: [rest], and });
      else piece.push(rest);
    } else {
      piece.push(...words.slice(place, place + length));
      place += length - 1;
    }
  }
  return pieces.map(({ piece, and }) => ({ piece: withoutFillers(piece), and })).filter(({ piece }) => piece.length);
}

/** «وخيار» as «و» and «خيار». */
function apart(word: Word): [Word, Word] {
  const rest = { plain: word.plain.slice(1), said: word.said.replace(/^و\p{M}*/u, ''), isApart: false };
  return [{ plain: 'و', said: 'و', isApart: true }, rest];
}

/** The same words, where the first begins with an «و» that joins it. */
export function withAndApart(words: Word[]): Word[] {
  const [first, ...rest] = words;
  return first && (beginsNext(words, 0) || /^و(?:لل|عال)/u.test(first.plain)) ? [...apart(first), ...rest] : words;
}

function beginsNext(words: Word[], place: number, before?: Word): boolean {
  const { plain = '' } = words[place] ?? {};
  if (!/^و..+/u.test(plain) || BEGINS_WITH_AND.test(plain) || GOES_ON.test(plain.slice(1))) return false;
  if (!(plain in PARTS)) return true;
  // «كيلو ونص خيار» is one thing, «خيار ونص بطيخة» and «كيلو خيار ونص كيلو جزر» are two.
  return !(units.has(before?.plain ?? '') || dualOf(before)) || units.has(words[place + 1]?.plain ?? '');
}

function withoutFillers(piece: Word[]): Word[] {
  return trimmed(without(piece, FILLERS), /^[-:!*]$/);
}

function isOneThing(one: Word[], other: Word[]): boolean {
  const last = one.at(-1)?.plain ?? '';
  const next = other[0]?.plain ?? '';
  // «معمول بالتمر والجوز».
  if ((last === next && /^[a-z]/.test(last)) || (/^بال/u.test(last) && /^ال/u.test(next))) return true;
  if (!FLAVOURS.has(last) || !FLAVOURS.has(next)) return false;
  return thingOf(one).name.includes(' ') || thingOf(other).name.includes(' ');
}

function thingOf(piece: Word[]): Thing {
  const words = after(piece, /some|any|more|شويه|شوي|كم|a|an/) ?? piece;
  const { qty, unit, rest } = amountBefore(words) ?? amountBehind(words) ?? { qty: 1, unit: '', rest: words };
  return { name: bare(saidIn(after(rest, /more|كمان/) ?? rest)), qty, unit };
}

interface Amount {
  qty: number;
  unit: string;
  rest: Word[];
}

const OF = /of|من|×|x/u;

function amountBefore(words: Word[]): Amount | undefined {
  const number = numberAt(words);
  const half = PARTS[words[0]?.plain ?? ''];
  const first = words[0];
  if (!first) return undefined;
  if (number || half) {
    const { value: qty, length } = number ?? { value: half ?? 1, length: 1 };
    const next = words.slice(length);
    const behind = after(next, /a/) ?? next;
    const measure = behind[0];
    if (measure && units.has(measure.plain) && behind.length > 1) {
      const rest = behind.slice(1);
      return { qty, unit: measure.said, rest: after(rest, OF) ?? rest };
    }
    // "7up" is a name.
    if (!next.length || (next[0]?.isApart === false && /^[a-z]/.test(next[0].plain))) return undefined;
    return number && { qty, unit: '', rest: after(next, OF) ?? next };
  }
  const two = dualOf(first);
  const unit = two ?? (find([first], ONE) || (units.has(first.plain) && words[1]?.plain === 'of') ? first.said : '');
  if (!unit || words.length < 2) return undefined;
  const part = PARTS[words[1]?.plain ?? ''] ?? 0;
  const rest = words.slice(part ? 2 : 1);
  return rest.length ? { qty: (two ? 2 : 1) + part, unit, rest: after(rest, OF) ?? rest } : undefined;
}

function amountBehind(words: Word[]): Amount | undefined {
  const two = words.length > 1 ? dualOf(words.at(-1)) : undefined;
  if (two) return { qty: 2, unit: two, rest: words.slice(0, -1) };
  for (let place = 1; place < words.length; place++) {
    const number = numberAt(words, place);
    const end = number && place + number.length;
    const measure = words[end ?? 0];
    if (!number || !end) continue;
    // Bags of 50 l are no 50 l of bags.
    const isAmount = !/^(?:l|ml|لتر|ليتر|مل)$/.test(measure?.plain ?? '') || isFood(saidIn(words.slice(0, place)));
    if (measure && units.has(measure.plain) && end === words.length - 1 && isAmount)
      return { qty: number.value, unit: measure.said, rest: words.slice(0, place) };
    // "eggs 12" are twelve; "vitamin c 1000" and "size 5" are names.
    if (!measure && place === 1 && number.value <= 30 && isUsualGood(saidIn(words.slice(0, 1))))
      return { qty: number.value, unit: '', rest: words.slice(0, 1) };
  }
  const last = words.at(-1);
  const [, times] = /^x(\d+)$/.exec(last?.plain ?? '') ?? [];
  if (times && words.length > 1) return { qty: Number(times), unit: '', rest: words.slice(0, -1) };
  if (last && words.length > 1 && find([last], ONE)) return { qty: 1, unit: last.said, rest: words.slice(0, -1) };
  return undefined;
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
  const name = { plain: '…', said: '…', isApart: true };
  const { qty, unit, rest } = amountBefore([...words, name]) ?? {};
  return qty && rest?.length === 1 ? { qty, unit: unit ?? '' } : undefined;
}

/** Whether a number before this word counts it: "3 kilos", «علبتين». */
export function isUnit(plain: string): boolean {
  return units.has(plain);
}

/** A thing as a list names it. Of several words none is taken away: «الزيت النباتي» without its first article is odd. */
export function bare(name: string): string {
  const inner = name.replace(/^(?:the|some|my(?= \S+$)) (?=.)/i, '').replace(/(?:اً|ًا)(?=\s|$)/gu, '');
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
  const [{ items, isClear }, other] = thingsIn(wordsOf(said));
  const [again, ...more] = items;
  const isPlain = isClear && !more.length && !other && again?.name === thing.name && again.qty === thing.qty;
  return isPlain ? said : [thing.qty, thing.unit, '×', thing.name].filter(Boolean).join(' ');
}
