import { DAY_MS, MINUTE_MS, twoDigits } from '../../../../src/util/time';
import type { Receipt } from '../told';
import { type AskedReminder, eventOf, meaningOf, OPEN } from './asked-reminder';
import type { Context, Meaning, Wish } from './deed';
import { dayAt } from './reading/calendar';
import { hourAt, lengthOfTimeAt } from './reading/clock';
import { type Moment, momentBefore } from './reading/moments';
import { numberAt } from './reading/numbers';
import { around, isIn, type Said, spansIn, together } from './reading/when';
import { after, beginning, find, isAll, plainOf, saidIn, type Word, wordsOf } from './reading/words';
import { ALARM, type Daily, type Once, WAKE_UP } from './reminders';
import { dateInFigures, hourInWords, weekdayInWords } from './wording';

/*
 * How people ask to be reminded, and how they correct it. Only a sentence in which nothing is left over is carried out.
 */

/** What stands before an order and says nothing by itself. */
const WANTS = `(?:و|and|also|كمان|بدي|بدنا|ودي|لو تكرمت[يو]?|اذا ممكن|بعد اذنك|يا \\S+|ماما|بابا|ممكن|بتقدري?|تقدري?|فيكي?|ياريت|يا ريت|و?لا تنسي?|ما تنسي?|منك|اياكي?|ان|انك|الله (?:يخليكي?|يسعدكي?|يوفقكي?)|(?:can|could|would|will) you|i (?:want|need)(?: you)?(?: to)?|i(?: would|'d) like(?: you)?(?: to)?|(?:don['’]?t|do not) forget to|,)`;
const COURTESY = new RegExp(`${WANTS}(?: ${WANTS})*`);
const ORDER = new RegExp(
  [
    `(?:${WANTS} )*(?:و?ت?(?:ذكرني|ذكريني|ذكرنا|فكرني|فكريني|نبهني|نبهيني|صحيني|صحني|فيقني|فيقيني)|remind (?:me|us)|wake me(?: up)?|alert me|notify me)`,
    `(?:${WANTS} )*(?:(?:حط|اعمل|سوي|ضع|اضبط|زبط|ظبط|ضيف|اضف)(?:ي?لي|ي)? (?:لي )?)?(?:ال)?(?:تذكيرا?(?: مره واحده)?|منبها?(?: ع| علي)?)`,
    `(?:${WANTS} )*(?:(?:set|make|create|add|give me|put|schedule)(?: me)?(?: up)? )?(?:an? |the |my )?(?:daily )?(?:reminder|alarm)(?: for me)?`,
  ].join('|'),
);
/** Only these are orders also in the middle of a sentence. "Songs that remind me of home" are none. */
const LATE_ORDER =
  /ذكرني|ذكريني|نبهني|نبهيني|صحيني|فيقني|فيقيني|(?:(?<=[,.!?] )(?:please |pls |so |and )?|(?:please|pls) )(?:remind me|wake me(?: up)?|nag me)|(?:don['’]?t|do not) let me forget/;
const WAKES = /صح|فيق|wake/;
const TOLD = /(?:^| )(?:لا|ما|مش|ليش|كيف|مين|اللي|الي|يلي|هو|هي|كان|دايما|انه)$/;
const QUESTION =
  /(?:ليش|كيف|شو|مين|متي|ايمتي|وين|كم|قديش|ماذا|why|how|what|who|where|which|when (?:did|is|was|does|do)) .*/;
const YESTERDAY = /اول امبارح|امبارح|مبارح|امس|yesterday/;
const CLOSING =
  /(?:(?:و?لا تنسي?|ضروري|اوكي|تمام|طيب|ماشي|الله يخليكي?|ok|okay|don['’]?t forget|thanks|thank you|شكرا|once|مره وحده|مره واحده|[?.!,]) ?)+/;

export function readReminder(words: Word[], context: Context): Meaning | undefined {
  const sentence = withoutClosing(words);
  const order = beginning(sentence, ORDER);
  if (order) return ordered(order.after, order.found, context);
  const late = find(sentence, LATE_ORDER);
  if (late && !TOLD.test(plainOf(late.before))) return orderedLate(late.before, late.after, late.found, context);
  if (find(words, /\?/)) return undefined;
  return answered(sentence, context) ?? corrected(sentence, context);
}

function withoutClosing(words: Word[]): Word[] {
  const place = words.findIndex((_, from) => isAll(words.slice(from), CLOSING));
  return place < 0 ? words : words.slice(0, place);
}

/** What stands behind "remind me", with the time that stood before it. */
function ordered(words: Word[], order: Word[], context: Context, isClear = true): Meaning | undefined {
  if (beginning(words, QUESTION) || find(words, YESTERDAY)) return undefined;
  const read = readVerbatim(words, context) ?? readEarlier(words, context) ?? readFreely(words, context);
  const kind = plainOf(order);
  const lang = /[ء-ي]/.test(kind) ? 'ar' : 'en';
  const isWaking = WAKES.test(kind);
  const itself = isWaking ? WAKE_UP[lang] : /منبه|alarm/.test(kind) ? ALARM[lang] : '';
  const { days, times, part, rhythm } = read.when;
  // People get up in the morning, except from a nap this afternoon.
  const isNap =
    !days.length && !rhythm && times.some((time) => time > context.now && time >= '12:00' && time < '18:00');
  const isMorning = isWaking && !part && !isNap;
  return meaningOf(
    {
      ...read,
      what: read.what ? wakingFor(order, read.what) : itself,
      when: together([
        read.when,
        ...(isMorning ? [{ part: 'صبح' }] : []),
        ...(/daily/.test(kind) ? [{ rhythm: 'daily' as const }] : []),
      ]),
      // «فكرني» also says that somebody took me for something.
      isClear: isClear && read.isClear && !/فكر/.test(kind),
      takesBack: replacedBy(read.what, context),
    },
    context,
  );
}

/** Who chooses one of the hours that a correction has offered corrects with it. */
function replacedBy(what: string, { before }: Context): Receipt[] | undefined {
  const open = before?.open?.deed === OPEN ? (before.open.given as AskedReminder) : undefined;
  return open?.what === what ? open.takesBack : undefined;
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
  const all = { what: thingIn(pieces), when: together(spans.map(({ when }) => when)) };
  if (!first || !second) {
    const isOwned = first?.when.isFor && !isFirst && !first.when.times.length;
    const isEvent = !isFirst && all.when.times.length > 0 && !all.when.rhythm && isAppointment(pieces[0] ?? []);
    return { ...all, isClear: !isOwned && isOneThing(pieces, context), isEvent };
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

/** What leads to the thing, and is no part of it. */
const LEADS =
  /(?:(?:[,.!:-]|ب|اني|انه|ان|انو|عشان|مشان|لازم|فيها|فيه|عن|to|of|that|about|for|i have to|i need to|i must) ?)+/;
/** «بطلب الزبون» is the customer's order, and «بنتي» a daughter. */
const WITH_B =
  /^ب(?=ال|ب|م|طلب|طلعه|دوا|ادوي|حب[هوت]|اجتماع|امتحان|فاتور|فواتير|شغل|قسط|اقساط|زيار|عيد|تسليم|غسيل|عزوم|رحل|صلا|ورد|جرع|ابر|قطر|لقاح|تطعيم|تجديد|رخص|شرا|ايجار|اجار|فطور|عشا|غدا|تمرين|تمارين|واجب|سقي)/;

const STOP = /^[,.]$/;

/** As one would say it back: «ذكرني آخذ الدوا» is «آخذ الدوا». */
function thingIn(pieces: Word[][]): string {
  return pieces
    .filter((piece) => saidIn(piece) && !isAll(piece, LEADS))
    .map((piece, place) =>
      place ? `${STOP.test(piece[0]?.plain ?? '') ? piece[0]?.said : ''} ${saidIn(piece)}` : withoutLead(piece),
    )
    .join('');
}

function withoutLead(piece: Word[]): string {
  const said = saidIn(after(piece, LEADS) ?? piece);
  return WITH_B.test(wordsOf(said)[0]?.plain ?? '') ? said.slice(1) : said;
}

/** What may follow the time: "at 8 am with water". Anything else may be something else. */
const GOES_ON = /(?:قبل|بعد|مع|عن|من|عند|عشان|مشان|لان|about|with|before|after|because|from|on|in) .*/;
/** A second order, an end or an exception: no reminder holds them. */
const MORE =
  /(?:^| )(?:[.!?] \S|و(?:ضيف|اضف|اضيف|سجل|احذف|الغي|ذكر|نبه|صحي|حط|اشطب|الساعه|\d)|(?:and|then) (?:add|remind|delete|note|set|wake|cancel|at|\d)(?: |$)|(?:لمده|ما عدا|باستثناء|الا يوم|لحد|لغايه|ابتداء|كل ما|except|unless|until|till|starting|whenever|not)(?: |$)|for \S+ (?:days|weeks|months))/;
const CONDITION = /(?:اذا|لو|لما|وقت ما|بس|اول ما|if|when|once|while|as soon as) .*/;

/** "At 9 or 10": what begins so belongs to the time. */
const JOINS = /^(?:او|or|الا|لا|no|\+|-|plus|minus)$/;

/** Whether nothing but one thing is named. */
function isOneThing(pieces: Word[][], context: Context): boolean {
  const [first = [], second, ...more] = pieces.filter(saidIn);
  const isJoined = pieces.some(([first]) => JOINS.test(first?.plain ?? ''));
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
  /(?:(?:عندي|عنا|معي|في|i have|i['’]ve got|we have|there is|my|the|our|an?) (?:\S+ ){0,2})?(?:(?:ب|ال|بال)?(?:موعد|اجتماع|امتحان|عرس|طياره|جلسه|محاضره|مقابله|عزومه|رحله|باص|مباراه)\S*|appointment|meeting|exam|flight|wedding|interview|class|lecture|bus|train|match|dentist)(?: .*)?|(?:اكون|نكون|be (?:at|in)) .*/;

function isAppointment(piece: Word[]): boolean {
  return isAll(after(piece, LEADS) ?? piece, APPOINTMENT);
}

/** «عندي امتحان الاربعا الساعة 11 ذكرني قبلها بيوم», «كل يوم الساعة 8 الصبح ذكرني بالدوا». */
function orderedLate(before: Word[], following: Word[], order: Word[], context: Context): Meaning | undefined {
  const told = after(before, COURTESY) ?? before;
  const spans = spansIn(told, context);
  // «ماما ذكريني»: only the masculine form may also tell that somebody has reminded me.
  if (before.length === 1 && !spans.length && /يني$/.test(plainOf(order))) return ordered(following, order, context);
  if (beginning(told, CONDITION)) return ordered(following, order, context, false);
  if (!spans.length) return undefined;
  const pieces = around(told, spans);
  if (!pieces.some(saidIn)) return ordered([...told, ...following], order, context);
  const earlier = earlierIn(following);
  const when = together(spans.map(({ when }) => when));
  if (!earlier && saidIn(following)) {
    if (spansIn(following, context).length) return ordered(following, order, context, false);
    return meaningOf({ what: thingIn([following]), when, isClear: false }, context);
  }
  const event = earlier && eventOf(when, context);
  const what = thingIn(pieces);
  if (!event)
    return meaningOf({ what, when, isClear: false, isEvent: !when.rhythm && isAppointment(pieces[0] ?? []) }, context);
  const reminder = momentEarlier(event, earlier, context);
  const named = withHour(what, event, reminder.when.days[0]);
  return meaningOf({ what: wakingFor(order, named), ...reminder }, context);
}

/** «امتحان، الأربعاء 6/1 الساعة 11 صباحاً»: who hears of it before wants to know when it is. */
function withHour(what: string, { day, time }: Moment, reminded?: string): string {
  const [weekday, at] = [weekdayInWords(day), hourInWords(time)];
  const on = (lang: 'ar' | 'en') => (day === reminded ? '' : `${weekday[lang]} ${dateInFigures(day, day)} `);
  return /[ء-ي]/.test(what) ? `${what}، ${on('ar')}الساعة ${at.ar}` : `${what}, ${on('en')}at ${at.en}`;
}

/** Such a reminder, with or without the day. */
const WITH_HOUR = /(?:، |, )(?<date>\S+ \d+\/\d+ )?(?:الساعة|at) [\d:]+ (?:صباحاً|مساءً|am|pm)$/;

/** Whoever has to get up for it. */
function wakingFor(order: Word[], what: string): string {
  const kind = plainOf(order);
  return WAKES.test(kind) ? `${WAKE_UP[/wake/.test(kind) ? 'en' : 'ar']}: ${what}` : what;
}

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
function earlierIn(words: Word[]): Earlier | undefined {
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
function momentEarlier(event: Moment, { minutes, part, rest }: Earlier, context: Context): Omit<AskedReminder, 'what'> {
  const { day, time } = momentBefore(event, minutes);
  const spans = spansIn(rest, context);
  const said = together(spans.map(({ when }) => when));
  const isClear = !around(rest, spans).some(saidIn) && !said.days.length && !said.rhythm;
  const hour = part ? { part } : said.times.length ? {} : { times: [time] };
  return { when: together([{ ...said, days: [day] }, hour]), isClear };
}

/** What people say around an answer or a correction. */
const CORRECTS =
  /(?:(?:لا|no|nope|ay|oh|oops|wait|sorry|actually|اسف|عفوا|اسمع|قصدي|i mean|i meant|خليها|خليه|خليهم|غيرها|غيريها|عدلها|بدلها|انقلها|اجلها|make (?:it|that)|(?:change|move|set) (?:it|that) to|بس|فقط|only|just|,) ?)+/;
const FILLS = /(?:(?:يعني|احسن|افضل|بدي|بدي اياها|يلا|let['’]?s say|maybe|instead|better|rather|بدالها|[,.!]) ?)+/;
const NOT = /مش|مو|not|بدل|instead of/;

const NOTHING =
  /(?:خلص|خلاص|شكرا|ولا|انسي?|ما بدي|بطلت|الغي\S*|nothing|never ?mind|cancel|forget|stop|thanks|thank you|i don['’]t).*/;

/** The rest of a reminder that lacked something. */
function answered(words: Word[], context: Context): Meaning | undefined {
  const { before } = context;
  if (before?.open?.deed !== OPEN) return undefined;
  const open = before.open.given as AskedReminder;
  const said = after(words, CORRECTS) ?? words;
  const earlier = open.isEvent ? earlierIn(said) : undefined;
  const event = earlier && eventOf(open.when, context);
  if (event) return meaningOf({ ...open, isEvent: false, ...momentEarlier(event, earlier, context) }, context);
  const { when, rest } = timesIn(said, context);
  if (open.what ? rest.length || !isTelling(when) : beginning(said, NOTHING) || beginning(said, QUESTION))
    return undefined;
  const what = open.what || thingIn(rest);
  return meaningOf(
    {
      ...open,
      what,
      when: completed(open.when, when),
      isClear: isOneThing(rest, context),
      isEvent: open.isEvent && !when.times.length,
    },
    context,
  );
}

/** The newer words hold, and what they leave open is known from before. */
function completed(known: Said, said: Said): Said {
  const days = said.days.filter((day) => known.days.includes(day));
  const times = said.times.filter((time) => known.times.includes(time));
  return together([
    {
      days: days.length ? days : said.days.length || said.rhythm ? said.days : known.days,
      times: said.times.length > 1 && times.length ? times : said.times.length ? said.times : known.times,
      part: said.part ?? (said.times.length === 1 ? undefined : known.part),
      rhythm: said.rhythm ?? (said.days.length || known.rhythm === 'other' ? undefined : known.rhythm),
      isUnclear: said.isUnclear,
    },
  ]);
}

/** «لا، الأربعاء», "make it 9:30": the last answer's reminder at another time. */
function corrected(words: Word[], context: Context): Meaning | undefined {
  const { done, before } = context;
  const receipts = done.filter(({ deed }) => deed.startsWith('remind_'));
  // A guest has no receipts: the command on the phone is written anew.
  const set = receipts.length || before?.asks ? receipts : (before?.wishes ?? []).filter(isReminder);
  const [last, ...more] = set;
  const following = after(words, CORRECTS);
  if (!last || more.length || !following) return undefined;
  const takesBack = receipts.length ? { takesBack: receipts } : {};
  const { what, day, time } = last.given as Daily & Partial<Once>;
  const earlier = day ? earlierIn(following) : undefined;
  if (day && earlier) {
    const moment = momentEarlier({ day, time }, earlier, context);
    return meaningOf({ what, ...moment, ...takesBack }, context);
  }
  const { when, rest } = timesIn(following, context);
  if (!isTelling(when)) return undefined;
  // It is not clear whether the appointment is at another time, or only the reminder.
  const appointment = WITH_HOUR.exec(what);
  if (appointment && (when.times.length || when.part || appointment.groups?.date)) return { wishes: [], asks: ANEW };
  const known: Said = { days: day ? [day] : [], times: [time], ...(!day && { rhythm: 'daily' }) };
  const meant = when.times.length || !when.part ? when : { ...when, times: bothHalves(time) };
  const changed = completed(known, { ...meant, times: nearest(meant, time) });
  // Who says why doesn't ask for more: "no, 3 pm, school finishes late".
  const isReason = rest.every((piece) => /^[,.]$/.test(piece[0]?.plain ?? '')) && isOneThing(rest, context);
  return meaningOf({ what, when: changed, isClear: isReason, ...takesBack }, context);
}

function isReminder({ deed }: Wish): boolean {
  return deed.name.startsWith('remind_');
}

const ANEW = {
  ar: 'اكتب لي الموعد ووقت التذكير معاً، فأضبطه من جديد.',
  en: 'Write the appointment and the time of the reminder together, and I set it anew.',
};

function isTelling({ days, times, part, rhythm }: Said): boolean {
  return Boolean(days.length || times.length || part || rhythm);
}

/** When a short answer says, without the day that it denies: «مش الثلاثا، الاربعا». */
function timesIn(words: Word[], context: Context): { when: Said; rest: Word[][] } {
  const denied = find(words, NOT);
  const length = denied && (dayAt(denied.after, context, 'next') ?? hourAt(denied.after))?.length;
  const said = length ? [...denied.before, ...denied.after.slice(length)] : words;
  const spans = spansIn(said, context);
  const rest = around(said, spans).filter((piece) => saidIn(piece) && !isAll(piece, FILLS));
  return { when: together(spans.map(({ when }) => when)), rest };
}

function bothHalves(time: string): string[] {
  const [hour = 0, minutes = ''] = [Number(time.slice(0, 2)), time.slice(2)];
  return [hour % 12, (hour % 12) + 12].map((each) => `${twoDigits(each)}${minutes}`);
}

const NEAR_MINUTES = 4 * 60;

/** "Make it 9:30" stays in the same half of the day where that is near. */
function nearest({ times, part }: Said, time: string): string[] {
  const inPart = part ? times.filter((each) => isIn(part, each)) : times;
  const near = inPart.filter((each) => Math.abs(minutesOf(each) - minutesOf(time)) <= NEAR_MINUTES);
  return near.length === 1 ? near : inPart;
}

function minutesOf(time: string): number {
  const [hours = 0, minutes = 0] = time.split(':').map(Number);
  return hours * 60 + minutes;
}
