import type { Context } from '../deed';
import { beginsUsually, isUsualExpense } from './goods';
import { type Money, type MoneyWord, withMoney, withNumbers } from './money';
import { TELLS } from './talk';
import { bare, isUnit, thingsIn, withAndApart } from './things';
import { PUT } from './verbs';
import { around, type Span, spansIn, together } from './when';
import { after, find, isAll, plainOf, saidIn, trimmed, type Word, without, wordsOf } from './words';

/** What somebody says that they have spent. */
export interface Spending {
  entries: Entry[];
  /** As YYYY-MM-DD: today unless another day is said. */
  day: string;
  /** Whether something was bought, which may stand on the shopping list. */
  isBought: boolean;
  /** Each word is accounted for. Otherwise it can only be offered. */
  isSure: boolean;
}

export interface Entry {
  money: Money;
  /** What it was for; empty where that isn't said. */
  what: string;
}

const I = "(?:(?:i|we|i've|we've|انا|احنا|خلص|اه|كمان|and|و|just|already|have|also) )*";
/** What people say that they have done, the surest first. */
const VERBS = {
  /** «دفعت سلمى» may be Salma. */
  paid: new RegExp(`${I}(?:دفعت|دفعنا|صرفت|صرفنا|راح مني|راحت(?: مني| علي)?|paid|payed|spent)`),
  gave: new RegExp(
    `${I}(?:اعطيت|عطيت|حاسبت|حولت|بعثت|كلفني|كلفتني|كلفنا|كلفتنا|حطيت|حطينا|gave|sent|(?:has )?(?:cost|charged) (?:me|us))|i (?:have )?(?:send|give|pay|spend)`,
  ),
  bought: new RegExp(`${I}(?:اشتريت|اشترينا|شريت|عبيت|bought|buy|ordered)`),
  /** One also gets a refund, and a gift. */
  got: new RegExp(`${I}(?:جبت|جبنا|got|grabbed|picked up)`),
  order: PUT,
};
/** «الدكتور كلفني 20 دينار» is said either way round. */
const COST = /كلف(?:ني|تني|نا|تنا)|(?:has )?(?:cost|charged) (?:me|us)/;
/** "Note that I paid …" */
const THAT = new RegExp(`(?:${PUT.source}) (?:that|ا?ن[هيو]?|ان[هيو]?)`);
/** "Lunch was 7 JD": whether that was paid is asked. */
const WAS = /was|were|(?:came|come|comes) to|كانت?|طلعت?/;
/** Where an order wants it to be. */
const IN_EXPENSES =
  /(?:(?:علي|مع|في|ب|ل) ?ال|عال|بال|لل)(?:مصاريف|مصروفات|مصروف)|(?:in|to|with|on|under|as) (?:my |the |an )?(?:expenses?|spending)/;
/** "… , note it down" */
const NOTE_IT =
  /(?:(?:,|و|and|so|please) )*(?:و?(?:سجل|اكتب|حط|ضيف|دون)(?:ي|لي|يلي)?(?:ه|ها|هم)(?: عندك)?|(?:note|write|put|add|log|record) (?:it|that|this)(?: down)?)/;
type Verb = keyof typeof VERBS | 'none';

const NOW = /i (?:already )?(?:send|give|pay|spend)/;
const AGAIN = /^و?(?:دفعت|صرفت|اشتريت|paid|spent|bought)$/;
const OTHERS = /دفع\S*|paid|pays/;
/** Who isn't sure of an amount is asked. */
const ROUGHLY = /about|around|roughly|almost|nearly|حوالي|تقريبا|يمكن|شي|maybe|i think|i guess|بظن|اظن/;
const REASON = /لانه?|لاني|لانها|عشان|علشان|because|cause|since|so/;
const AND = /^(?:and|و|,|\.|plus)$/;
/** What the money was for stands behind these; «بالغلط» and "in cash" say how it was paid. */
const LEADS_TO = /for|on|under|to|at|:|-|=|,|علي|ع|عند|عن|حق|ثمن|ل|الي/;
const ARTICLE = /a|an|the|in|from|من|في/;
const LEADS_FROM = /for|with|at|ب|:|=|-|,/;
const JOINED = /^(?:عال|لل|بال(?!ون|طو))(?=..)/u;
const TOWARD = /^(?:عال|لل)/;
/** Then it is no sum, or none of today, or nobody can tell for what. */
const DOUBT =
  /hours?|minutes?|days?|nights?|ساعه|ساعات|ساعتين|دقايق|ايام|يومين|less|more|than|each|apiece|per|a (?:kilo|piece|kg)|times?|twice|once|extra|back|off|nothing|free|myself|savings?|account|bank|last|ago|years?|months?|weeks?|ones?|اكتر|اكثر|اقل|(?:ال|لل)(?:كيلو|حبه|واحد|وحده|متر|شخص)|مره|مرتين|مرات|زياده|قبل|الماضيه?|الفايته?|اللي|سنه|شهر|اسبوع|(?:ال)?(?:اسف|فاضي|سريع|اقل|غلط|عاده|نهايه)|(?:ب|في )?العيد|eid|christmas|توفير|التوفير|حساب|الحساب|البنك|للبنك|والباقي|الباقي/;
/** "Paid with a 50 JD note" says nothing of the price. */
const HOW_PAID = /^(?:with|by|in|using|مع|من) /;
const HOW = /(?:in |with |by )?(?:cash|card|visa)|كاش|نقدا|بالفيزا/;
/** «لينا» has paid herself, «لأبو علي» was paid. */
const TO_SOMEBODY = /^ل(?:[أا]?ب[وين]|[أا]م|[أا]خ|خال|عم|جار|صاحب|حفيد|مرت|زوج|جوز|بنت)/u;
const ALL = /(?:(?:in )?all|total|altogether|together|only|كلهم|كله|كلها|المجموع|بس|فقط)/;
const PLACE = /from|at|من|عند|في/;
export const LONGEST_NAME = 6;

/** Nothing where nobody has spent anything, or where more is told than that. */
export function spendingIn(words: Word[], context: Context): Spending | undefined {
  if (words.at(-1)?.plain === '?') return undefined;
  const told = after(words, THAT) ?? words;
  const reason = find(told, REASON);
  const { rest, day, isDated } = datedIn(reason?.before.length ? reason.before : told, context);
  const whole = trimmed(without(withNumbers(rest), IN_EXPENSES), /^[,.!]$/);
  const order = find(whole, NOTE_IT);
  const isNoted = order?.after.length === 0;
  const said = costFirst(isNoted ? order.before : whole);
  const [verb = 'none' as Verb, pattern] =
    (Object.entries(VERBS) as [Verb, RegExp][]).find(([, pattern]) => after(said, pattern)) ?? [];
  const following = (pattern && after(said, pattern)) ?? said;
  const paid = without(following, HOW);
  const exact = without(paid, ROUGHLY);
  // «كيلو البندورة بدينار» is a price, and who else has paid is no matter.
  if ((verb === 'none' || verb === 'order') && isPrice(following)) return undefined;
  if (verb === 'none' && find(said, OTHERS)) return undefined;
  const parts = partsOf(exact);
  if (!parts?.length || !parts.every((part) => isSpent(part, verb))) return undefined;
  // "Taxi 3.50" may be an expense, "eggs 12" is none.
  if (verb === 'none' && parts.every(({ money }) => money.isPlain && Number.isInteger(money.value))) return undefined;
  // "I send 5 JD" may be what somebody does every day.
  const isOver = isDated || !after(said, NOW);
  const isOrdered = verb === 'order' || isNoted || told !== words;
  const isTold = isOrdered || (!reason && parts.every(isUsual));
  return {
    entries: parts.map(({ money, what }) => ({ money, what })),
    day: day ?? context.today,
    isBought: verb === 'bought' || verb === 'got',
    isSure:
      Boolean(day) && isOver && isTold && exact.length === paid.length && parts.every((part) => isSure(part, verb)),
  };
}

/** «كيلو البندورة بدينار», "apples are 1.5 JD a kilo". */
function isPrice(words: Word[]): boolean {
  const [first, last] = [(after(words, /an?/) ?? words)[0], words.at(-1)];
  return (
    [first, last].some((word) => isUnit(word?.plain.replace(/^(?:ال|لل)/u, '') ?? '')) ||
    Boolean(find(words, /costs?|(?:up|down) to|at §/))
  );
}

function costFirst(words: MoneyWord[]): MoneyWord[] {
  const cost = find(words, COST);
  if (cost) return [...cost.found, ...cost.before, ...cost.after];
  const was = find(words, WAS);
  return was?.after[0]?.plain === '§' && was.after.length === 1 ? [...was.before, ...was.after] : words;
}

/** The day on which it was spent; none where that isn't clear. */
export function datedIn(words: Word[], context: Context): { rest: Word[]; day?: string; isDated: boolean } {
  const masked = withMoney(words);
  // What was spent lies behind: «غدا» is a lunch then, and no tomorrow. And 23 is rather an amount than an hour.
  const spans = spansOfClauses(masked, context).filter(
    ({ when: { days, part, times } }) =>
      !days.some((day) => day > context.today) && (days.length || part || !times.length),
  );
  const { days, rhythm, isUnclear } = together(spans.map(({ when }) => when));
  const isClear = days.length < 2 && !rhythm && !isUnclear;
  return {
    rest: around(masked, spans).flat(),
    day: isClear ? (days[0] ?? context.today) : undefined,
    isDated: days.length === 1,
  };
}

/** "Yesterday and 3 for a taxi" says no hour. */
function spansOfClauses(words: Word[], context: Context): Span[] {
  const end = words.findIndex(({ plain }, place) => place > 0 && /^(?:and|و)$/.test(plain));
  if (end < 0) return spansIn(words, context, 'last');
  const later = spansOfClauses(words.slice(end + 1), context);
  const shifted = later.map((span) => ({ ...span, from: span.from + end + 1, to: span.to + end + 1 }));
  return [...spansIn(words.slice(0, end), context, 'last'), ...shifted];
}

interface Part extends Entry {
  /** What is said behind the amount of where it was bought. */
  place: string;
  /** Whether the thing stands behind the amount. */
  isBehind: boolean;
  /** Whether «على», "for" or a comma stands between them. */
  isLed: boolean;
  /** Whether what stands before it may be who has paid: «دفعت سلمى 20 دينار». */
  isSomebody: boolean;
  /** Whether the number counts something else: "3 hours". */
  isCounting: boolean;
}

/** Each amount with what it was for: «ليرة ونص مواصلات وليرتين شاورما». Nothing where they can't be told apart. */
export function partsOf(words: MoneyWord[]): Part[] | undefined {
  const said = words.flatMap((word) => {
    if (!AGAIN.test(word.plain)) return [word];
    return word.plain.startsWith('و') ? [{ ...word, plain: 'و', said: 'و' }] : [];
  });
  const places = said.flatMap((_, place) => (isAmount(said, place) ? [place] : []));
  const parts: Part[] = [];
  let before = said.slice(0, places[0]);
  // "Two hours and 10 JD": what stands before has no amount of its own.
  if (/^(?:and|و)$/.test(before.at(-1)?.plain ?? '')) return undefined;
  for (const [order, place] of places.entries()) {
    const next = places[order + 1];
    const between = withAndApart(said.slice(place + 1, next));
    const isEnd = next === undefined;
    const isParted = isEnd || AND.test(between.at(-1)?.plain ?? '');
    if (!isParted && !AND.test(between[0]?.plain ?? '')) return undefined;
    parts.push(partOf(before, said[place]?.money, isEnd ? between : isParted ? between.slice(0, -1) : []));
    before = isParted ? [] : between.slice(1);
  }
  return parts;
}

/** Where one amount has its currency, a plain number is another one only beside «ب», or before «لل» and "for". */
function isAmount(words: MoneyWord[], place: number): boolean {
  const [before, word, next] = [words[place - 1], words[place], words[place + 1]];
  if (word?.plain !== '#') return word?.plain === '§';
  if (!words.some(({ plain }) => plain === '§') || before?.plain === 'ب') return true;
  return AND.test(before?.plain ?? '') && /^(?:for|on|علي|(?:لل|عال).+)$/u.test(next?.plain ?? '');
}

function partOf(before: Word[], money: Money = { value: 0 }, behind: Word[]): Part {
  const [first, last] = [withoutLead(trimmed(before, AND)), withoutLead(trimmed(behind, /^[,.!]$/))];
  const place = after(behind, PLACE);
  const isWhole = isAll(behind, ALL) || place !== undefined;
  const what = first && (!last || isWhole) ? first : [first, first ? saidIn(behind) : last].filter(Boolean).join(' ');
  const isToward = (words: Word[]) => after(words, LEADS_TO) !== undefined || TOWARD.test(words[0]?.plain ?? '');
  return {
    money,
    what: withoutAmount(what),
    place: first && place ? saidIn(place) : '',
    isBehind: !first,
    isLed: find(before.slice(-1), LEADS_FROM) !== undefined || isToward(behind) || isToward(before),
    isSomebody: /^[ء-ي]/.test(first) && !isToward(before) && !beginsUsually(first) && !TO_SOMEBODY.test(first),
    isCounting:
      find(before.slice(-1), /at|with/) !== undefined ||
      (behind.length > 0 && !isWhole && !isToward(behind) && !isUsualExpense(last)),
  };
}

/** "2 kilos of tomatoes" belong to the tomatoes. */
function withoutAmount(what: string): string {
  const [thing, ...more] = thingsIn(wordsOf(what))[0].items;
  return thing && !more.length ? thing.name : bare(what);
}

/** «على التاكسي», «عالتاكسي», «للتاكسي» and "for the taxi" are all the taxi. */
export function withoutLead(words: Word[]): string {
  const rest = after(words, LEADS_TO) ?? after(words, ARTICLE);
  if (rest) return withoutLead(rest);
  const end = words.at(-1);
  if (end && find([end], LEADS_FROM)) return withoutLead(words.slice(0, -1));
  return saidIn(words).replace(JOINED, 'ال');
}

/** Whether it tells of money for something, and of nothing else. «دفعت 5 مرات» and "bought 2 cakes" don't. */
function isSpent({ money, what, isBehind, isLed, isCounting }: Part, verb: Verb): boolean {
  if (!isName(what, verb)) return false;
  if (verb === 'none') return beginsUsually(what);
  if (money.isPlain && (isCounting || !(isLed || isUsualExpense(what)))) return false;
  // "Make a coffee for 3" is no price.
  if (verb === 'order') return !money.isPlain || (isUsualExpense(what) && !Number.isInteger(money.value));
  return verb === 'bought' || verb === 'got' ? !isBehind && (isLed || (verb === 'bought' && !money.isPlain)) : true;
}

/** Who has only paid is asked what for. */
function isName(what: string, verb: Verb): boolean {
  if (!what) return verb === 'paid';
  const words = withNumbers(withMoney(wordsOf(what)));
  return /\p{L}/u.test(what) && words.length <= LONGEST_NAME && !find(words, TELLS) && !/[§#]/.test(plainOf(words));
}

/** Who only tells of it may tell more, such as that it went back. Then it is known word by word, or is offered. */
function isUsual({ what, place }: Part): boolean {
  return thingsOf(what).every(isUsualExpense) && (!place || isUsualExpense(place));
}

function thingsOf(what: string): string[] {
  return (
    thingsIn(wordsOf(what))
      .at(-1)
      ?.items.map(({ name }) => name) ?? []
  );
}

function isSure({ money, what, place, isSomebody, isBehind, isLed }: Part, verb: Verb): boolean {
  if (verb === 'none' || money.isOther || money.value <= 0 || find(wordsOf(what), DOUBT) || HOW_PAID.test(what))
    return false;
  if (find(wordsOf(place), TELLS)) return false;
  // "Pizza for 8" may be for eight people.
  if (verb !== 'paid' && money.isPlain && Number.isInteger(money.value) && /[a-z]$/i.test(what)) return false;
  if (verb === 'order' || (isBehind && !isLed)) return thingsOf(what).every(beginsUsually);
  return verb !== 'paid' || !isSomebody;
}
