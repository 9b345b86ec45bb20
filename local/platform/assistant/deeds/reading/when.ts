import { hourIn } from '../../../../../src/util/part-of-day';
import { DAY_MS, MINUTE_MS, NIGHT_ENDS } from '../../../../../src/util/time';
import { dayAt, type Now, type Towards, weekdayNamed } from './calendar';
import { hourAt, lengthOfTimeAt } from './clock';
import { lately } from './lately';
import { momentBefore } from './moments';
import { beginning, type Found, plainOf, unjoined, type Word } from './words';

/** When something is to happen or has happened, as people say it. */
export interface Said {
  /** As YYYY-MM-DD: none where the sentence names none, several where it may mean either. */
  days: string[];
  /** As HH:MM: none where no hour is said, two where the half of the day isn't. */
  times: string[];
  /** As `hourIn` knows it: «الصبح», "tonight". */
  part?: string;
  /** "other" are all that can't be set: "every Thursday", "every 8 hours". */
  rhythm?: 'daily' | 'other';
  /** Not then, but before: "by Thursday", «قبل الساعة 5». */
  isLimit?: boolean;
  /** It says more than one time, or something that isn't understood. */
  isUnclear?: boolean;
}

/** What a sentence says of when. */
export interface When extends Said {
  /** What stands around it, piece by piece. */
  rest: Word[][];
}

/** One place of a sentence that says when. */
export interface Span {
  from: number;
  to: number;
  when: Said;
}

/** What begins with some words. A day or an hour that doesn't exist is none. */
export interface Piece extends Partial<Said> {
  /** How many words it takes. */
  length: number;
  /** A number that nothing marks as an hour. Beside a day it is one. */
  isBare?: boolean;
}

/** As `hourIn` knows them. */
const PARTS =
  /(?:قبل|بعد) ال[ظض]هر|بعد منتصف الليل|بعد (?:صلاه )?العشاء?|(?:قبل|عند|وقت) النوم|قبل ما انام|before bed|in the (?:morning|afternoon|evening)|at night|صباحا|مساءا?(?! الخير)|[ظض]هرا|عصرا|ليلا|فجرا/;
const WITH_ARTICLE =
  /(?:في |ب|ع|(?:بعد|قبل) (?:صلاه )?)?ال(?<part>(?:صبح|صباح|مساء?)(?! ?الخير)|[ظض]هر|عصر|مغرب|ليل|فجر)|at (?<bed>bedtime)/;
const PRAYERS = { fajr: 'فجر', dhuhr: 'ظهر', asr: 'عصر', maghrib: 'بعد المغرب', isha: 'بعد العشا' };
const PRAYER =
  /(?:after|before|at) (?:(?<fajr>fajr)|(?<dhuhr>(?:dhuhr|zuhr))|(?<asr>asr)|(?<maghrib>maghrib)|(?<isha>isha))(?: prayers?)?/;
const FRIDAY_PRAYER = /(?:بعد|قبل|وقت) صلاه الجمعه|(?:after|before) (?:friday|jumu?['’]?ah?) prayers?/;
/** These say the hour only beside one, or beside a day. */
const BESIDE = /ص|am|a\.m|م(?! [./])|pm|p\.m|morning|afternoon|evening|night|صبح|ظهر|عصر|مساء?|ليل/;
const TONIGHT = /ه?الليله|tonight/;
const EXACTLY = /o['’]clock|oclock|تماما|بال[زضظ]بط|sharp/;

const WEEKDAY =
  '(?:(?:ال)?(?:احد|ا?[تث]نين|[تث]لا[تث]اء?|اربعاء?|خميس|جمعه|سبت)|(?:sun|mon|tues|wednes|thurs|fri|satur)days?|weekdays?|weekends?)';
const OTHER_RHYTHM = new RegExp(
  [
    `(?<but>(?:كل يوم|يوميا|every day|daily) (?:ما عدا|باستثناء|الا|غير|except|but)(?: on)?(?: يوم)? ${WEEKDAY})`,
    `(?:كل|every|each) (?:يوم )?${WEEKDAY}|(?:on )?(?:sun|mon|tues|wednes|thurs|fri|satur|week)(?:days|ends)`,
    `(?:from |من )?(?:يوم )?${WEEKDAY} (?:to|through|till|until|الي|حتي|لحد|ل) ?${WEEKDAY}|من ${WEEKDAY} لل?ا?${WEEKDAY}`,
    'كل (?:\\S+ )?(?:ساع(?:ه|ات|تين)|ايام|يومين|دقي?قا?ي?[قه]|اسبوع|اسبوعين|اسابيع|ا?شهر|شهرين|شهور|سنه)',
    '(?:every|each) (?:(?:other|second|third) \\S+|(?:\\S+ )?(?:minutes?|hours?|days|weeks?|months?|years?))',
    '(?:on )?the (?:\\d+ (?:st|nd|rd|th)|first) of (?:every|each) month|(?:يوم )?\\d+ (?:من |ب)?كل شهر',
    'hourly|weekly|monthly|yearly|اسبوعيا|شهريا|سنويا|يوم (?:بعد|ورا|و) ?يوم|يوم ويوم(?: لا)?',
    '(?:مرتين|\\S+ مرات) (?:كل يوم|باليوم|في اليوم|يوميا)|(?:twice|\\S+ times|\\dx) (?:a day|daily|every day|a week)',
  ].join('|'),
);
const DAILY =
  /(?:(?:مره )?كل (?:يوم|نهار)|مره باليوم|يومي[اه]?|(?:once )?(?:every|each) (?:single )?day|all (?:the )?days|once a day|daily|everyday)|(?:كل |(?:every|each) (?:single )?)(?<part>ليله|مساء?|صبح|صباح|عصر|مغرب|فجر|ظهر|morning|afternoon|evening|night)|nightly/;
/** No day, though it sounds like one. */
const SPAN =
  /(?:next|this) (?:week|month|weekend)|the weekend|(?:الاسبوع|الشهر) (?:الجاي|القادم)|هالاسبوع|هالشهر|(?:اخر|نهايه) الاسبوع/;
const TWELVE = /(?:at |عند )?(?:(?<noon>(?:12 )?noon|midday)|midnight|(?:منتصف|نص) الليل)/;
/** From that day on, which no reminder knows, before it, or on it. */
const LEADS =
  /(?<since>(?:ابتداء |بدءا )?من|starting(?: from| on)?|from|as of|until|لحد|لغايه)|(?<limit>before|by|قبل)|on|for|في|ل|ب/;
const BETWEEN = /^(?:,|و|and|او|or|\+)$/;

/** All the places of a sentence that say when. */
export function spansIn(words: Word[], now: Now, towards: Towards = 'next'): Span[] {
  return readLately(`${now.today} ${now.now} ${towards} ${plainOf(words)}`, () => allSpansIn(words, now, towards));
}

const readLately = lately<Span[]>();

function allSpansIn(words: Word[], now: Now, towards: Towards): Span[] {
  const spans: { from: number; to: number; said: Piece[] }[] = [];
  for (let place = 0; place < words.length; ) {
    const last = spans.at(-1);
    const gap = words.slice(last?.to, place);
    const near = gap.every(({ plain }) => BETWEEN.test(plain)) ? last : undefined;
    // "Pm" alone answers a question.
    const isNext = words.length === 1 || (near !== undefined && gap.every(({ plain }) => plain !== ','));
    const said = saidAt(words, place, now, towards, isNext);
    if (said && near) {
      near.said.push(said);
      near.to = place + said.length;
    } else if (said) spans.push({ from: place, to: place + said.length, said: [said] });
    place += said?.length ?? 1;
  }
  return spans.map(({ from, to, said }) => ({ from, to, when: together(said) }));
}

/** What a sentence says of when, all of it together. */
export function whenIn(words: Word[], now: Now, towards: Towards = 'next'): When {
  const spans = spansIn(words, now, towards);
  return { ...together(spans.map(({ when }) => when)), rest: around(words, spans) };
}

/** What the spans leave of a sentence, piece by piece. */
export function around(words: Word[], spans: Span[]): Word[][] {
  const ends = [0, ...spans.map(({ to }) => to)];
  return ends.map((end, place) => words.slice(end, spans[place]?.from)).filter(({ length }) => length);
}

/** What is said in several places, as one. */
export function together(all: Partial<Said>[]): Said {
  const named = all.flatMap(({ days }) => (days?.length ? [days] : []));
  // «غداً الأحد» names one day twice, "Thursday" and "Friday" are two.
  const common = named.reduce((some, more) => some.filter((day) => more.includes(day)), named[0] ?? []);
  const hours = all.flatMap(({ times }) => (times?.length ? [times] : []));
  const times = [...new Set(hours.flat())].sort();
  const parts = all.flatMap(({ part }) => part ?? []);
  const inPart = times.filter((time) => parts.every((part) => isIn(part, time)));
  const rhythms = new Set(all.flatMap(({ rhythm }) => rhythm ?? []));
  return {
    days: common.length ? common : [...new Set(named.flat())],
    times: inPart.length ? inPart : times,
    part: inPart.length || !times.length ? parts.at(-1) : undefined,
    rhythm: rhythms.has('other') ? 'other' : [...rhythms][0],
    isLimit: all.some(({ isLimit }) => isLimit),
    isUnclear:
      all.some(({ isUnclear }) => isUnclear) ||
      (named.length > 0 && !common.length) ||
      hours.some((each) => String(each) !== String(times)) ||
      (times.length > 0 && !inPart.length),
  };
}

/** Whether an hour lies in a part of the day. Tonight begins with the evening. */
export function isIn(part: string, time: string): boolean {
  const hour = Number(time.slice(0, 2));
  return hourIn(part, hour) === hour || (part === 'tonight' && (hour >= 17 || time < NIGHT_ENDS));
}

/** What begins at this word. `isNext` where something else that says when ends right before it. */
function saidAt(words: Word[], place: number, now: Now, towards: Towards, isNext: boolean): Piece | undefined {
  // Nothing that says when is longer, and long texts would take their time.
  const from = words.slice(place, place + 10);
  // «الساعة 9 الصبح وتسعة المسا», «اليوم وبكرا».
  const joined = isNext || !place ? unjoined(from) : [];
  const other = saidWithoutHour(from, now, towards, isNext) ?? saidWithoutHour(joined, now, towards, false);
  const hour = other ? undefined : (hourAt(from) ?? (isNext ? hourAt(joined) : undefined));
  if (!hour) return other;
  const behind = from.slice(hour.length);
  const next = hour.isBare ? saidWithoutHour(behind, now, towards, true) : undefined;
  // "7 every morning" is an hour wherever it stands, "chapter 5 tomorrow" is none.
  const isApart = !place || /^\p{P}$/u.test(words[place - 1]?.plain ?? '');
  // «بكرا 9» is an hour, and so is an answer.
  const isAlone = !place && behind.every(({ plain }) => /^[.?!]$/.test(plain));
  const isHour = !hour.isBare || isNext || isAlone || next?.part || (next && isApart);
  return isHour ? { ...hour, isUnclear: !hour.times?.length } : undefined;
}

function saidWithoutHour(words: Word[], now: Now, towards: Towards, isNext: boolean): Piece | undefined {
  const read = (pattern: RegExp, says: (found: Found) => Partial<Said>): Piece | undefined => {
    const found = beginning(words, pattern);
    return found && { ...says(found), length: found.found.length };
  };
  return (
    // The next of «كل خميس», or of "the 5th of every month".
    read(OTHER_RHYTHM, ({ found, parts: { but } }) => {
      const [day = dayFrom(found, now, towards)?.days?.[0]] = weekdayNamed(found, now.today);
      return { rhythm: 'other', days: day && !but ? [day] : [] };
    }) ??
    read(DAILY, ({ parts }) => ({ rhythm: 'daily', part: parts.part })) ??
    read(FRIDAY_PRAYER, ({ found }) => ({ days: weekdayNamed(found, now.today), part: 'ظهر' })) ??
    read(TONIGHT, () => ({ days: [now.today], part: 'tonight' })) ??
    (isNext ? read(BESIDE, ({ found }) => ({ part: plainOf(found) })) : undefined) ??
    // «بعد صلاة العشا»
    read(PARTS, ({ found }) => ({ part: plainOf(found).replace('صلاه ', '') })) ??
    read(PRAYER, ({ parts }) => ({ part: Object.entries(PRAYERS).find(([name]) => parts[name])?.[1] })) ??
    read(WITH_ARTICLE, ({ parts }) => ({ part: parts.part ?? parts.bed })) ??
    dayFrom(words, now, towards) ??
    read(TWELVE, ({ parts }) => (parts.noon ? { times: ['12:00'] } : { times: ['00:00'], part: 'ليل' })) ??
    read(SPAN, () => ({ isUnclear: true })) ??
    (isNext ? read(EXACTLY, () => ({})) : undefined)
  );
}

/** «بكرا», "in 3 days", "by Thursday", "from tomorrow". */
function dayFrom(words: Word[], now: Now, towards: Towards): Piece | undefined {
  const lead = beginning(words, LEADS);
  const { since, limit } = lead?.parts ?? {};
  const day = fromNow(words, now) ?? dayAt(lead?.after ?? words, now, towards, lead !== undefined);
  if (!day) return undefined;
  const isUnclear = !day.days?.length || since !== undefined || day.isUnclear;
  return { ...day, length: day.length + (lead?.found.length ?? 0), isUnclear, isLimit: limit !== undefined };
}

/** «بعد نص ساعة», "in 3 days", "20 minutes from now". */
function fromNow(words: Word[], now: Now): Piece | undefined {
  const lead = beginning(words, /بعد|كمان|in|after/);
  const time = lengthOfTimeAt(lead?.after ?? words);
  if (!time) return undefined;
  const length = (lead ? 1 : 0) + time.length;
  const end = beginning(words.slice(length), /from now|من (?:هلا|هسه|هسا|الان|هلق)/);
  if (!lead && !end) return undefined;
  // "After two hours of work" counts from something else.
  if (!end && beginning(words.slice(length), /من|of|before|after|قبل/)) return undefined;
  const moment = momentBefore({ day: now.today, time: now.now }, -time.minutes);
  // Who counts in days names no hour.
  const times = time.minutes % (DAY_MS / MINUTE_MS) ? [moment.time] : [];
  return { days: [moment.day], times, length: length + (end?.found.length ?? 0) };
}
