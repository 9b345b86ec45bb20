import { DAY_MS, MINUTE_MS } from '../../../../../src/util/time';
import type { Context } from '../deed';
import { dayAt } from '../reading/calendar';
import { lengthOfTimeAt } from '../reading/clock';
import { type Moment, momentBefore } from '../reading/moments';
import { numberAt } from '../reading/numbers';
import { around, spansIn, together } from '../reading/when';
import { after, beginning, find, isAll, plainOf, saidIn, several, type Word, wordsOf } from '../reading/words';
import { dateInFigures, hourInWords, weekdayInWords } from '../wording';
import { type AskedReminder, eventOf } from './asked';

/** What a sentence asks to be reminded of, and when. */

const QUESTION =
  /(?:ليش|كيف|شو|مين|متي|ايمتي|وين|كم|قديش|ماذا|why|how|what|who|where|which|when (?:did|is|was|does|do)) .*/;

/** "Remind me what I said" wants to know something. */
export function isQuestion(words: Word[]): boolean {
  return Boolean(beginning(words, QUESTION));
}

export function readThing(words: Word[], context: Context): AskedReminder {
  return readVerbatim(words, context) ?? readEarlier(words, context) ?? readFreely(words, context);
}

/** "Tomorrow at 9 am: …". Behind the colon each word is the user's own. */
function readVerbatim(words: Word[], context: Context): AskedReminder | undefined {
  const colon = find(words, /:/);
  const spans = spansIn(colon?.before ?? [], context);
  if (!colon || !spans.length || !saidIn(colon.after) || around(colon.before, spans).some(saidIn)) return undefined;
  return { what: saidIn(colon.after), when: together(spans.map(({ when }) => when)), isClear: true };
}

/** "An hour before the meeting tomorrow at 10 am". */
function readEarlier(words: Word[], context: Context): AskedReminder | undefined {
  const earlier = earlierIn(words);
  // In the middle it belongs to the thing: "the pill an hour before dinner".
  if (!earlier || ![0, earlier.rest.length].includes(earlier.place)) return undefined;
  const { what, when, isClear } = readFreely(earlier.rest, context);
  const event = what ? eventOf(when, context) : undefined;
  if (!event) return undefined;
  const reminder = momentEarlier(event, { ...earlier, rest: [] }, context);
  return { what: withHour(what, event, reminder.when.days[0]), ...reminder, isClear };
}

/** The time and the thing, in whatever order they come. */
function readFreely(words: Word[], context: Context): AskedReminder {
  const spans = spansIn(words, context);
  const [first, second, ...more] = spans;
  const isFirst = first !== undefined && !saidIn(words.slice(0, first.from));
  const pieces = around(words, spans);
  // "To tell Ali that the meeting is at 5" says nothing of when to remind.
  if (!isFirst && TELLS.test(plainOf(pieces[0] ?? [])))
    return { what: thingIn([words]), when: together([]), isClear: false };
  const all = { what: thingIn(pieces), when: together(spans.map(({ when }) => when)) };
  if (!first || !second) {
    const isOwned = first?.when.isFor && !isFirst;
    const isEvent = isFirst ? isAt(pieces[0] ?? []) : isAppointment(pieces[0] ?? []);
    return {
      ...all,
      isClear: !isOwned && isOneThing(pieces, context),
      isEvent: isEvent && all.when.times.length > 0 && !all.when.rhythm,
    };
  }
  const isLast = !saidIn(words.slice(second.to));
  if (isFirst && isLast && !more.length && !first.when.times.length && !second.when.days.length) {
    // "Tomorrow to call the bank at 9 am".
    return {
      ...all,
      isClear: isOneThing(pieces, context),
      isEvent: !all.when.rhythm && isAppointment(pieces[0] ?? []),
    };
  }
  // "At 9 of the meeting at 10": the time that stands alone is meant, the other belongs to the thing.
  const meant = isFirst ? first : (spans.at(-1) ?? first);
  const rest = around(words, [meant]);
  const isWhole = meant.when.times.length > 0 && (meant.when.days.length > 0 || meant.when.rhythm !== undefined);
  const isAlone = spans.every(({ when }) => when === meant.when || !(when.times.length || when.rhythm));
  return {
    what: thingIn(rest),
    when: meant.when,
    isClear: isFirst && isWhole && isAlone && isOneThing(rest, context),
    ...(!all.when.isUnclear && !isWhole && { or: all }),
  };
}

/** What follows these is the hour of something else. */
const TELLS =
  /(?:^| )(?:is|are|starts|begins|leaves|closes|opens|ends|arrives|lands|comes|moved|changed|postponed|تاجل\S*|تغير\S*|صار\S*|ب[تي]?بلش\S*|ب[تي]?بدا\S*|ب[تي]?طلع\S*|ب[تي]?خلص\S*|ب[تي]?سكر\S*|ب[تي]?فتح\S*)(?: (?:to|ل|لل|coming|due))?$|(?:^| )(?:جاي\S*|واصل\S*|راجع\S*)(?: |$)|(?:tell|ask|say|احكي|خبر|قول|اقول) .* (?:that|انه|انو|ان)(?: |$)/;

/** What leads to the thing, and is no part of it. */
const LEADS = several(
  /[,.!:-]|ب|اني|انه|ان|انو|عشان|مشان|لازم|فيها|فيه|عن|بخصوص|to|of|that|about|for|regarding|concerning|i have to|i need to|i must/,
);
/** «بطلب الزبون» is the customer's order, and «بنتي» a daughter. */
const WITH_B =
  /^(?:ب(?=ال|ب|م|ف)|(?:[بل]|لل)(?=طلب|طلعه|دوا|ادوي|حب[هوت]|اجتماع|امتحان|شغل|قسط|اقساط|زيار|اوراق|حفل|عيد|تسليم|غسيل|عزوم|رحل|صلا|ورد|جرع|ابر|قطر|لقاح|تطعيم|تجديد|رخص|شرا|ايجار|اجار|عشا|غدا|تمرين|تمارين|واجب|سقي|موعد|دفع|اخ[ذد]))/;

const STOP = /^[,.]$/;

/** It names nothing that could be read later. */
const POINTS =
  /^(?:it|this|that|them|again|(?:كمان )?مره ثانيه|كمان مره|هاد|هاي|هذا|هذه|نفس الوقت|(?:the )?same time)$/;

/** As one would say it back: «ذكرني آخذ الدوا» is «آخذ الدوا». */
export function thingIn(pieces: Word[][]): string {
  return pieces
    .filter((piece) => saidIn(piece) && !isAll(piece, LEADS) && !POINTS.test(plainOf(after(piece, LEADS) ?? piece)))
    .map((piece, place) =>
      place ? `${STOP.test(piece[0]?.plain ?? '') ? piece[0]?.said : ''} ${saidIn(piece)}` : withoutLead(piece),
    )
    .join('');
}

function withoutLead(piece: Word[]): string {
  const said = saidIn(after(piece, LEADS) ?? piece);
  return WITH_B.test(wordsOf(said)[0]?.plain ?? '') ? said.replace(/^لل/, 'لال').slice(1) : said;
}

/** What may follow the time: "at 8 am with water". Anything else may be something else. */
const GOES_ON = /(?:قبل|بعد|مع|عن|من|عند|عشان|مشان|لان|about|with|before|after|because|from|on|in) .*/;
/** A second order, an end or an exception: no reminder holds them. */
const MORE =
  /(?:^| )(?:[.!?] \S|و(?:ضيف|اضف|اضيف|سجل|احذف|الغي|ذكر|نبه|صحي|حط|اشطب|الساعه|\d)|(?:and|then) (?:add|remind|delete|note|set|wake|cancel|at|\d)(?: |$)|(?:لمده|ما عدا|باستثناء|الا يوم|لحد|لغايه|ابتداء|كل ما|except|unless|until|till|starting|whenever|not|مو|مش|ايام (?:الدوام|العمل|الشغل)|weekdays|weekends|(?:sun|mon|tues|wednes|thurs|fri|satur)days)(?: |$)|for \S+ (?:days|weeks|months)|(?:hours?|minutes?|mins?|days?|weeks?) (?:before|earlier|ahead|early)|قبل(?:ها|ه)(?: |$))/;
export const CONDITION = /(?:اذا|لو|لما|وقت ما|بس|اول ما|if|when|once|while|as soon as) .*/;

/** "At 9 or 10": what begins so belongs to the time. */
const JOINS = /^(?:اللي|الي|يلي|و|and|but|او|or|الا|لا|no|مش|مو|not|\+|-|plus|minus)$/;

/** No thing begins so. Behind a time it says more of that: "after next", «بعد الجاي». */
const BOUND =
  /^(?:كل|من|حتي|لحد|علي|ع|بس|غير|كمان|تقريبا|after|before|next|on|until|till|from|in|by|with|at|per|each|every|either|except|instead|only|again|also|too)(?: |$)|^(?:بعد|قبل)(?: (?!ال)|$)/;

/** Whether nothing but one thing is named. */
export function isOneThing(pieces: Word[][], context: Context): boolean {
  const [first = [], second, ...more] = pieces.filter(saidIn);
  const isJoined = BOUND.test(plainOf(first)) || pieces.some(([first]) => JOINS.test(first?.plain ?? ''));
  // «… وخمسة ونص درس بيانو», «… والجمعة الغدا عنا»: a second time.
  const isMore = pieces.flat().some(({ plain }) => {
    const behind = wordsOf(plain.replace(/^و(?=..)/, ''));
    return behind[0]?.plain !== plain && (numberAt(behind) ?? dayAt(behind, context, 'next'));
  });
  return (
    !more.length &&
    (!second || isAll(second, GOES_ON)) &&
    !isJoined &&
    !isMore &&
    !MORE.test(plainOf(pieces.flat())) &&
    !beginning(after(first, LEADS) ?? first, CONDITION)
  );
}

/** Something that has an hour of its own. "To book an appointment" is something to do. */
const APPOINTMENT =
  /(?:(?:عندي|عنا|معي|في|i have|i['’]ve got|we have|there is|my|the|our|an?) (?:\S+ ){0,2})?(?:(?:ب|ال|بال)?(?:موعد|اجتماع|امتحان|عرس|طياره|جلسه|محاضره|مقابله|مكالمه|عزومه|رحله|باص|مباراه|حفله|مراجعه)\S*|appointment|meeting|exam|flight|wedding|interview|class|lecture|bus|train|match|dentist|party|practice)(?: .*)?|(?:the|my|our|a) (?:\S+ ){0,2}call(?: .*)?|(?:(?:عندي|عنا|i have|i['’]ve got|we have)(?! to )|اكون|نكون|be (?:at|in)|احجز|نحجز|ازبط|اضبط|اعزم|book|reserve|schedule|set|invite|move) .*/;

export function isAppointment(piece: Word[]): boolean {
  return isAll(after(piece, LEADS) ?? piece, APPOINTMENT);
}

/** "Tomorrow at 10 I have an exam" says when that is; "tomorrow at 10 of the exam" when to remind. */
function isAt(piece: Word[]): boolean {
  return (
    isAll(piece, APPOINTMENT) &&
    !/^(?:ب|احجز|نحجز|ازبط|اضبط|اعزم|book|reserve|schedule|set|invite|move)/.test(plainOf(piece))
  );
}

/** «امتحان، الأربعاء 6/1 الساعة 11 صباحاً»: who hears of it before wants to know when it is. */
export function withHour(what: string, { day, time }: Moment, reminded?: string): string {
  const [weekday, at] = [weekdayInWords(day), hourInWords(time)];
  const on = (lang: 'ar' | 'en') => (day === reminded ? '' : `${weekday[lang]} ${dateInFigures(day, day)} `);
  return /[ء-ي]/.test(what) ? `${what}، ${on('ar')}الساعة ${at.ar}` : `${what}, ${on('en')}at ${at.en}`;
}

/** Such a reminder, with or without the day. */
export const WITH_HOUR = /(?:، |, )(?<date>\S+ \d+\/\d+ )?(?:الساعة|at) [\d:]+ (?:صباحاً|مساءً|am|pm)$/;

interface Earlier {
  minutes: number;
  /** "The night before". */
  part?: string;
  /** Where it stood in the rest. */
  place: number;
  /** What is said besides. */
  rest: Word[];
}

const BEFORE_IT = /قبل(?:ها|ه|و)?(?: الموعد)?(?: ب)?/;
const EARLIER = /(?:before|earlier|ahead|in advance)(?: (?:it|that|the appointment|then))?/;

const NIGHT_BEFORE = /the (?:night|evening) before|(?:قبلها |قبله )?ب?ليله قبل(?:ها|ه)?|قبل(?:ها|ه) بليله/;

/** «قبلها بساعة», "half an hour before". */
export function earlierIn(words: Word[]): Earlier | undefined {
  const night = find(words, NIGHT_BEFORE);
  if (night) {
    const rest = [...night.before, ...night.after];
    return { minutes: DAY_MS / MINUTE_MS, place: night.before.length, part: 'tonight', rest };
  }
  for (const place of words.keys()) {
    const from = words.slice(place);
    const lead = beginning(from, BEFORE_IT);
    const [first, ...others] = lead?.after ?? from;
    if (!first) return undefined;
    const time = lengthOfTimeAt([{ ...first, plain: first.plain.replace(/^ب(?=..)/, '') }, ...others]);
    const behind = time && (lead?.after ?? from).slice(time.length);
    const rest = behind && (lead ? behind : after(behind, EARLIER));
    const isSaid = lead?.found.length !== 1 || lead.found[0]?.plain !== 'قبل' || first.plain.startsWith('ب');
    if (time && rest && isSaid) return { minutes: time.minutes, place, rest: [...words.slice(0, place), ...rest] };
  }
  return undefined;
}

/** So long before something, or on that day at the hour that is said. */
export function momentEarlier(
  event: Moment,
  { minutes, part, rest }: Earlier,
  context: Context,
): Omit<AskedReminder, 'what'> {
  const { day, time } = momentBefore(event, minutes);
  const spans = spansIn(rest, context);
  const said = together(spans.map(({ when }) => when));
  const isClear = !around(rest, spans).some(saidIn) && !said.days.length && !said.rhythm;
  const hour = part ? { part } : said.times.length ? {} : { times: [time] };
  return { when: together([{ ...said, days: [day] }, hour]), isClear };
}
