import type { Context } from '../deed';
import type { Towards } from '../reading/calendar';
import { lengthOfTimeIn } from '../reading/clock';
import { withNumbers } from '../reading/money';
import { fractionAt, numberAt } from '../reading/numbers';
import { withoutLead } from '../reading/spending';
import { amountIn, bare, isUnit, type Reading, type Thing, thingsIn, withoutAnd } from '../reading/things';
import { around, type Said, spansIn, together } from '../reading/when';
import { saidIn, trimmed, type Word, wordsOf } from '../reading/words';
import { type Earlier, earlierIn, thingIn } from '../reminders/thing';
import { replyToAll } from '../talk';
import { isDenied, withoutExcepted } from './denied';
import type { Kind, Part } from './examples';
import type { Heard } from './hear';

/** What somebody asks for, as far as it is known: each value is read by a strict reader from the words that say it. */
export interface Request {
  kind: Kind;
  what: string;
  items: Thing[];
  /** In dinars. */
  amount?: number;
  when: Said;
  /** Where it costs that. */
  place?: string;
  /** So long before something else. */
  before?: Earlier;
  /** The hour of that day: "the day before at 8 pm". */
  hour?: Said;
  /** Each value was read whole, and no number, time or "not" is left over. */
  isClear: boolean;
  /** As it was said. */
  words: Word[];
}

/** How sure it has to be that these words say what. Of an answer the strict readers and what was asked say enough. */
const SURE_PARTS = 0.4;
const SURE_ANSWER = 0.15;

const PAST: Kind[] = ['spend', 'spent', 'bill.paid', 'task.done', 'shop.bought'];

export function requestsIn(heard: Heard, context: Context): Request[] {
  const sets = ['remind', 'event'].includes(heard.kind) ? timedSetsOf(heard.parts) : setsOf(heard);
  const requests = sets.map((parts) => requestOf({ ...heard, parts }, context));
  // «عندي بكرا درس سارة ٤ ودرس عمر ٥»: the day holds for both.
  const { days = [] } = requests.find(({ when }) => when.days.length)?.when ?? {};
  return requests.map((one) => (one.when.days.length ? one : { ...one, when: { ...one.when, days } }));
}

/** Each thing with its own time, where there are as many. */
function timedSetsOf(parts: Heard['parts']): Heard['parts'][] {
  const things = parts.filter(({ part }) => part === 'what');
  const times = parts.filter(({ part }) => part === 'when');
  const more = times.length - things.length;
  if (things.length < 2 || more < 0) return [parts];
  return things.map((thing, place) => [thing, ...times.slice(place + more, place + more + 1)]);
}

const PARTED: Kind[] = ['spend', 'bill.add', 'bill.paid', 'price.note', 'price.ask', 'task.add', 'task.done'];

/** "5 JD for a taxi and 3 for lunch" are two expenses, and each may have its own day. */
function setsOf({ kind, parts }: Heard): Heard['parts'][] {
  if (!PARTED.includes(kind)) return [parts];
  const of = parts.filter(({ part }) => part === 'what' || part === 'amount');
  const others = parts.filter(({ part }) => part === 'when');
  const isPriced = of.some(({ part }) => part === 'amount');
  const sets: Heard['parts'][] = [];
  for (const part of of) {
    const last = sets.at(-1);
    if (!last || last.some((one) => one.part === part.part)) sets.push([part]);
    else last.push(part);
  }
  // "For the taxi to work and back 5 JD": without a price of its own it is no other expense.
  const isSplit =
    !isPriced || sets.every((set) => ['what', 'amount'].every((name) => set.some(({ part }) => part === name)));
  if (!isSplit || !sets.length) return [[...of, ...others]];
  // "Phone is due on the 8th, internet on the 25th": each has its own day.
  const isEach = sets.length > 1 && sets.length === others.length;
  return sets.map((set, place) => [...set, ...(isEach ? others.slice(place, place + 1) : others)]);
}

function requestOf(said: Heard, context: Context): Request {
  const heard = withoutExcepted(said);
  const { kind, partsChance, words, isAnswer } = heard;
  const of = (name: Part) => heard.parts.flatMap(({ part, words }) => (part === name ? [words] : []));
  const { when, hour, before, rest } = timeOf(heard, context);
  const amounts = [...new Set(of('amount').map((said) => priceOf(kind, amountOf(said), context)))];
  const names = of('what').filter((said) => !replyToAll(said));
  const listed = listIn(of('item'));
  const isRead =
    amounts.every((amount) => amount !== undefined) && amounts.length < 2 && !when.isUnclear && listed.isClear;
  const beside = isAnswer ? besideParts(rest, heard) : rest;
  const isWhole = UNCOUNTED.includes(kind) || !beside.some((piece) => tellsMore(piece, when, context));
  return {
    kind,
    what: nameOf(kind, names),
    items: listed.items,
    amount: amounts[0],
    when,
    before,
    hour,
    isClear:
      partsChance >= (isAnswer ? SURE_ANSWER : SURE_PARTS) && isRead && isWhole && (isAnswer || !isDenied(heard)),
    words,
  };
}

/** Nothing that people compare prices of costs so many dinars where the last one cost less than one. */
function priceOf(kind: Kind, amount: number | undefined, { isInPiasters }: Context): number | undefined {
  return isInPiasters && kind === 'price.note' && amount && amount >= MANY_DINARS ? amount / 100 : amount;
}

const MANY_DINARS = 20;

/** When it is, or how long before something else, and what is left. */
function timeOf(
  { kind, parts, rest, words }: Heard,
  context: Context,
): Pick<Request, 'when' | 'hour' | 'before'> & { rest: Word[][] } {
  const towards = PAST.includes(kind) ? 'last' : 'next';
  const times = parts.filter(({ part }) => part === 'when' || part === 'before');
  // A task for this week has no day.
  const isVague = (words: Word[]) => kind === 'task.add' && !whenOf([words], context, towards).days.length;
  const isEarlier = ({ part, words }: (typeof times)[number]) => part === 'before' || earlierIn(words) !== undefined;
  const overheard = rest.filter(earlierIn).map((words) => ({ part: 'before', words }));
  const earlier = times.find(isEarlier) ?? overheard[0];
  const said = beforeIt(
    times.flatMap((one) => (one === earlier || isVague(one.words) ? [] : [one.words])),
    kind === 'remind' ? words : [],
    context,
  );
  // «قبلها بيوم عالثمانية»: behind it stands the hour of the reminder.
  const place = parts.indexOf(earlier as Heard['parts'][number]);
  const hour = earlier && parts[place + 1]?.part === 'when' ? said.at(-1) : undefined;
  // What the models have not seen to say when, the reader may know.
  const overlooked = rest.flatMap((piece) => timeIn(piece, context, towards));
  // "I have tomorrow an exam at 10", "a daily reminder at 9": they belong together.
  const read = whenOf(said, context, towards);
  const isOther = (time: Word[]) => {
    const { days, times } = whenOf([time], context, towards);
    return !(days.length && read.days.length) && !(times.length && read.times.length);
  };
  const taken = earlier ? [] : overlooked.filter(isOther);
  return {
    when: whenOf([...said.filter((one) => one !== hour), ...taken], context, towards),
    hour: hour && whenOf([hour], context, towards),
    before: earlier && beforeOf(earlier.words),
    rest: rest.map((piece) => (piece === earlier?.words ? [] : piece.filter((word) => !taken.flat().includes(word)))),
  };
}

/** "Camp meeting tomorrow at 9:30, ping me at 9": people are reminded at the earlier hour. */
function beforeIt(said: Word[][], all: Word[], context: Context): Word[][] {
  const [event, reminder, ...others] = said.map((words) => whenOf([words], context, 'next'));
  const [begins, ...more] = event?.times ?? [];
  const time = reminder?.times.findLast((time) => begins && time < begins);
  // "At 8 pm and at 8 am" are two reminders.
  const between = all.slice(all.indexOf(said[0]?.at(-1) as Word) + 1, all.indexOf(said[1]?.[0] as Word));
  const isApart = between.some(({ plain }) => !/^(?:and|و|,)$/.test(plain));
  if (!isApart || others.length || more.length || !time || event?.rhythm) return said;
  const day = reminder?.days[0] ?? event?.days[0];
  return [wordsOf(`${day ?? ''} ${time}`)];
}

function beforeOf(words: Word[]): Earlier | undefined {
  const minutes = lengthOfTimeIn(words);
  return earlierIn(words) ?? (minutes ? { minutes } : undefined);
}

/** Each part is a thing, or the amount of the one before. */
function listIn(parts: Word[][]): Reading {
  const items: Thing[] = [];
  let isClear = true;
  for (const [place, part] of parts.entries()) {
    const said = trimmed(withoutAnd(part), BESIDE);
    const [amount, before] = [amountIn(said), items.at(-1)];
    const read = thingsIn(said);
    const next = parts[place + 1];
    // "3 kilo" and "tomatoes" belong together where nothing stands before them.
    if (amount && !before && next) {
      parts[place + 1] = [...said, ...next];
      continue;
    }
    if (amount && before) items.splice(-1, 1, { ...before, ...amount });
    else items.push(...read.items.filter(({ name }) => !POINTS.test(name)));
    isClear &&= amount !== undefined || read.isClear;
  }
  return { items, isClear: isClear && !items.some(holdsAmount) };
}

/** "4 of them" */
const POINTS = /^(?:them|it|those|these)$/;

/** A number or a unit in a name was meant to count it: "1/2 kg olives", "bags", «الطلبات كيلو رز». A size belongs to it. */
function holdsAmount({ name }: Thing): boolean {
  const words = wordsOf(name);
  const isSize = (place: number) => place > 0 && SIZE.test(words[place - 1]?.plain ?? '');
  return words.some(
    ({ plain }, place) =>
      isUnit(plain) || /^\d+\/\d/.test(plain) || (numberAt(words, place) !== undefined && !isSize(place)),
  );
}

const SIZE = /^(?:size|no|number|مقاس|نمره|رقم|قياس|[a-z]|vitamin|فيتامين)$/;

/** Things to do are named as one would say them back, things to pay for without what leads to them. */
function nameOf(kind: Kind, parts: Word[][]): string {
  const pieces = parts.map((piece) => (NAMED.test(piece.at(-2)?.plain ?? '') ? piece : trimmed(piece, BESIDE)));
  if (kind === 'spent') return pieces.map((piece) => withoutLead(withoutAnd(piece))).join(' ');
  if (['spend', 'bill.add', 'bill.paid', 'price.note', 'price.ask'].includes(kind))
    return pieces.map((piece) => bare(withoutLead(trimmed(withoutAnd(piece), BILL))).replace(TO_WHOM, '')).join(' ');
  return thingIn(pieces.map((piece, place) => (place ? piece : withoutAnd(piece))));
}

/** «دفعت لأبو أحمد» */
const TO_WHOM = /^ل(?=[أا](?:بو|م) )/;
/** It belongs to no name. */
const BESIDE = /^(?:كمان|برض[وه]|ايضا|also|too|please|pl[sz]|بليز|علي|ع)$/;
/** «أبو علي» */
const NAMED = /^(?:ابو?|ام|عمو?|الحا?ج|حجي|سيد|استاذ)$/;
const BILL = /^(?:(?:ال)?(?:فاتوره|فواتير)|bills?(?:'s)?)$/;

export function whenOf(pieces: Word[][], context: Context, towards: Towards): Said {
  const said = pieces.map((words) => readWhen(words, context, towards));
  const all = together(said);
  return { ...all, isUnclear: all.isUnclear || said.some(({ isUnclear }) => isUnclear) };
}

/** It is known to say when, so that a number alone is an hour, and an ordinal a day. */
const LEADS = ['', 'at', 'on the', 'الساعة', 'يوم', 'in'].map(wordsOf);

function readWhen(words: Word[], context: Context, towards: Towards): Said {
  const bare = trimmed(withoutAnd(words), SMALL);
  for (const lead of LEADS)
    for (const said of [words, bare]) {
      const all = [...lead, ...said];
      const spans = spansIn(all, context, towards);
      const when = together(spans.map(({ when }) => when));
      const isWhole = spans.length > 0 && !around(all, spans).some((piece) => saidIn(trimmed(piece, SMALL)));
      if (isWhole && !when.isUnclear) return when;
    }
  return { ...together(spansIn(words, context, towards).map(({ when }) => when)), isUnclear: true };
}

const SMALL = /^(?:on|at|in|by|the|of|for|to|and|ل|ب|ع|علي|في|يوم|و|ال|,|\.|!|:)$/;

/** One amount and nothing else. */
export function amountOf(words: Word[]): number | undefined {
  const said = trimmed(words, AROUND_AMOUNT);
  const part = fractionAt(said);
  if (part?.length === said.length) return part.value;
  const [only, ...others] = withNumbers(said);
  return others.length || only?.money?.isOther ? undefined : only?.money?.value;
}

const AROUND_AMOUNT = /^(?:ب|ل|و|for|of|about|at|to|a|the|,|\.)$/;

function timeIn(words: Word[], context: Context, towards: Towards): Word[][] {
  const [only, ...others] = spansIn(words, context, towards).filter(
    ({ when: { days, times, rhythm } }) => days.length || times.length || rhythm,
  );
  return only && !others.length ? [words.slice(only.from, only.to)] : [];
}

/** These count nothing. */
const ONE = /^(?:one|a|an|واحده?|وحده)$/;

/** "Make it 9:30, he only comes at ten": of a correction the other clauses give reasons. */
function besideParts(rest: Word[][], { words, parts }: Heard): Word[][] {
  const [ends, begins] = [-1, 0].map((at) => parts.map((part) => words.indexOf(part.words.at(at) as Word)));
  return rest.flatMap((piece) => {
    const from = words.indexOf(piece[0] as Word);
    const isClause = ({ plain }: Word) => /^[,.!?]$/.test(plain);
    const [first, last] = [piece.findIndex(isClause), piece.findLastIndex(isClause)];
    if (first < 0) return [piece];
    return [
      ...(ends?.includes(from - 1) ? [piece.slice(0, first)] : []),
      ...(begins?.includes(from + piece.length) ? [piece.slice(last + 1)] : []),
    ];
  });
}

/** Of what is done or known no time and no number says more: "the tap is fixed, it took me 5 minutes". */
const UNCOUNTED: Kind[] = ['task.done', 'remember'];

/** A number or a time that nobody has accounted for. */
function tellsMore(words: Word[], known: Said, context: Context): boolean {
  const spans = spansIn(words, context);
  // "On Sunday, the 10th", and today, say nothing more.
  const isKnown = ({ when: { days, times, rhythm } }: (typeof spans)[number]) =>
    days.every((day) => day === context.today || known.days.includes(day)) && !times.length && !rhythm;
  return (
    !spans.every(isKnown) ||
    around(words, spans).some((piece) => withNumbers(piece).some(({ money, said }) => money && !ONE.test(said)))
  );
}
