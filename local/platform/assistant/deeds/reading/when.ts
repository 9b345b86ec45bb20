import { hourIn } from '../../../../../src/util/part-of-day';
import { DAY_MS, MINUTE_MS, NIGHT_ENDS } from '../../../../../src/util/time';
import { dayAt, type Now, type Towards, weekdayNamed } from './calendar';
import { EXACTLY, hourAt, lengthOfTimeAt, withoutAnd } from './clock';
import { beginning, type Word } from './words';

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
  /** The day is whose the thing is, not when it happens: «لبكرا», "for Thursday". */
  isFor?: boolean;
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

interface Piece extends Partial<Said> {
  length: number;
  isBare?: boolean;
}

const PARTS: [RegExp, string][] = [
  [/صباحا|صبحا|(?:في |ب|ع)?ال(?:صبح|صباح)(?! ?الخير)|in the morning|قبل ال[ظض]هر/, 'صبح'],
  [/مساءا?(?! الخير)|(?:في |ب|ع)?المساء?|in the evening/, 'مسا'],
  [/بعد ال[ظض]هر|in the afternoon/, 'بعد الظهر'],
  [/[ظض]هرا|(?:في |ب|ع|بعد صلاه )?ال[ظض]هر/, 'ظهر'],
  [/عصرا|(?:ب|ع|(?:بعد|قبل) (?:صلاه )?)?العصر/, 'عصر'],
  [/مغربا|(?:ب|ع|(?:بعد|قبل) (?:صلاه )?)?المغرب/, 'مغرب'],
  [/بعد (?:صلاه )?العشاء?/, 'بعد العشا'],
  [/ليلا|(?:في |ب|ع)?الليل|باليل|at night/, 'ليل'],
  [/(?:قبل|عند|وقت) النوم|قبل ما انام|before bed|at bedtime/, 'قبل النوم'],
  [/فجرا|(?:ب|ع|(?:بعد|قبل) (?:صلاه )?)?الفجر/, 'فجر'],
];
/** These say the hour only beside one, or beside a day. */
const BESIDE: [RegExp, string][] = [
  [/ص|am|a\.m/, 'am'],
  [/م(?! [./])|pm|p\.m/, 'pm'],
  [/morning/, 'morning'],
  [/afternoon/, 'afternoon'],
  [/evening/, 'evening'],
  [/night/, 'night'],
];
const TONIGHT = /ه?الليله|tonight/;
const MIDNIGHT = /(?:at |عند )?(?:midnight|(?:منتصف|نص) الليل)/;

const WEEKDAY =
  '(?:ال)?(?:احد|ا?[تث]نين|[تث]لا[تث]اء?|اربعاء?|خميس|جمعه|سبت)|(?:sun|mon|tues|wednes|thurs|fri|satur)days?|weekdays?|weekends?';
const OTHER_RHYTHM = new RegExp(
  [
    `(?<but>(?:كل يوم|يوميا|every day|daily) (?:ما عدا|باستثناء|الا|غير|except|but)(?: on)?(?: يوم)? (?:${WEEKDAY}))`,
    `كل (?:يوم )?(?:${WEEKDAY})|(?:every|each|on) (?:${WEEKDAY.replaceAll('days?', 'days')})|(?:every|each) (?:${WEEKDAY})`,
    `(?:from |من )?(?:يوم )?(?:${WEEKDAY}) (?:to|through|till|until|الي|حتي|لحد|ل) ?(?:ال)?(?:${WEEKDAY})|(?:من )(?:${WEEKDAY}) (?:لل|لا)(?:${WEEKDAY})`,
    'كل (?:(?:\\d+|\\S+) )?(?:ساعات|ايام|دقايق|اسابيع|شهور|اشهر)|كل \\d+ \\S+|كل (?:نص |ربع )?(?:ساعه|ساعتين|يومين|دقيقه|اسبوع|اسبوعين|شهر|شهرين|سنه)',
    'every (?:other|second|third|few|couple of|half|\\d+|two|three|four|five|six|eight|ten|twelve) \\S+|(?:every|each) (?:hour|week|month|year|minute)',
    'weekdays|weekends|(?:on )?the \\d+ (?:st|nd|rd|th) of (?:every|each) month|(?:يوم )?\\d+ (?:من |ب)?كل شهر',
    'hourly|weekly|monthly|yearly|اسبوعيا|شهريا|سنويا|يوم (?:بعد|ورا|و) ?يوم|يوم ويوم(?: لا)?',
    '(?:مرتين|(?:\\d|\\S+) مرات) (?:كل يوم|باليوم|في اليوم|يوميا)|(?:twice|(?:\\d|\\S+) times|\\dx) (?:a day|daily|every day|a week)',
  ].join('|'),
);
const DAILY =
  /(?:(?:مره )?كل (?:يوم|نهار)|مره باليوم|يوميا|(?:once )?(?:every|each) (?:single )?day|all (?:the )?days|once a day|daily|everyday)|(?:كل |(?:every|each) (?:single )?)(?<part>ليله|مساء?|صبح|صباح|عصر|مغرب|فجر|ظهر|morning|afternoon|evening|night)|nightly/;
/** No day, though it sounds like one. */
const SPAN =
  /(?:next|this) (?:week|month|weekend)|the weekend|(?:الاسبوع|الشهر) (?:الجاي|القادم)|هالاسبوع|هالشهر|(?:اخر|نهايه) الاسبوع/;
/** The hours of prayer aren't known here. */
const FROM_PRAYER =
  /(?:قبل|بعد) (?:صلاه )?ال(?:فجر|[ظض]هر|عصر|مغرب|عشاء?) ب(?:نص |ربع )?(?:\S+ دقايق|\d+ دقيقه|ساعه|ساعتين)/;
/** These say nothing of when, and stand between what does. */
const LATER =
  /ان ?شاء الله|انشالله|نشالله|باذن الله|inshallah|god willing|sometime|at some point|بعد شويه?|بعدين|لاحقا|later|soon|in a (?:bit|while|little while)/;
/** From that day on, which no reminder knows. */
const SINCE = /(?:ابتداء |بدءا )?من|starting(?: from| on)?|from|as of|until|لحد|لغايه|(?<limit>before|by|قبل)/;
/** What people count, and no hour. */
const COUNTED =
  /كيلو|غرام|حب[هات]+|دينار|دنانير|ليرات?|ليره|قرش|مرات|مره|اشخاص|علب[هت]?|ربطات?|ربطه|jds?|dinars?|kilos?|kg|times|pills?|tablets?|people|%/;
const BETWEEN = /^(?:,|و|and|او|or|\+)$/;
/** What may follow an hour that is only a number. */
const LEADS_ON = /[,.:?!]|to|of|that|about|for|ان|انه|اني|عشان|مشان|ب.{3,}/;

/** All the places of a sentence that say when. */
export function spansIn(words: Word[], now: Now, towards: Towards = 'next'): Span[] {
  const spans: { from: number; to: number; said: Piece[] }[] = [];
  for (let place = 0; place < words.length; ) {
    const last = spans.at(-1);
    const gap = words.slice(last?.to, place);
    const near = gap.every(({ plain }) => BETWEEN.test(plain)) ? last : undefined;
    // "Pm" alone answers a question.
    const isNext = words.length === 1 || (near !== undefined && gap.every(({ plain }) => plain !== ','));
    // Right behind "5 pm", "6 eggs" are eggs.
    const hasHour = !gap.length && near?.said.some(({ times }) => times?.length);
    const said = saidAt(words, place, now, towards, isNext, hasHour);
    if (said && near) {
      const before = near.said.at(-1);
      // «8 الصبح» is one hour: a second one may follow with its own half of the day.
      if (before && isHourWithPart(before, said)) near.said.splice(-1, 1, { ...together([before, said]), length: 0 });
      else near.said.push(said);
      near.to = place + said.length;
    } else if (said) spans.push({ from: place, to: place + said.length, said: [said] });
    place += said?.length ?? 1;
  }
  return spans.map(({ from, to, said }) => ({ from, to, when: together(said) }));
}

function isHourWithPart(one: Piece, other: Piece): boolean {
  return Boolean(one.times?.length ? !one.part && other.part && !other.times : one.part && other.times?.length);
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
    isFor: all.some(({ isFor }) => isFor),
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
function saidAt(
  words: Word[],
  place: number,
  now: Now,
  towards: Towards,
  isNext: boolean,
  hasHour = false,
): Piece | undefined {
  // Nothing that says when is longer, and long texts would take their time.
  const from = words.slice(place, place + 10);
  // «الساعة 9 الصبح وتسعة المسا», «اليوم وبكرا».
  const other =
    saidWithoutHour(from, now, towards, isNext) ??
    (isNext ? saidWithoutHour(withoutAnd(from), now, towards, false) : undefined);
  if (other) return other;
  const hour = hourAt(from) ?? (isNext ? hourAt(withoutAnd(from)) : undefined);
  const behind = from.slice(hour?.length);
  if (!hour || (hour.isBare && beginning(behind, COUNTED))) return undefined;
  const said = { ...hour, isUnclear: !hour.times.length || /^\d/.test(behind[0]?.plain ?? '') };
  const next = hour.isBare ? saidWithoutHour(behind, now, towards, true) : undefined;
  // "7 every morning" is an hour wherever it stands, "chapter 5 tomorrow" is none.
  const isApart = !place || isNext || /^\p{P}$/u.test(words[place - 1]?.plain ?? '');
  if (!hour.isBare || next?.part || (next && isApart)) return said;
  const isAlone = !place && behind.every(({ plain }) => /^[.?!]$/.test(plain));
  // «بكرا 9» is an hour, «بكرا 3 كيلو» is none: what can't be told apart is asked.
  if (isNext && !hasHour)
    return { ...said, isUnclear: said.isUnclear || !(behind.length === 0 || beginning(behind, LEADS_ON)) };
  return isAlone ? said : undefined;
}

function saidWithoutHour(words: Word[], now: Now, towards: Towards, isNext: boolean): Piece | undefined {
  if (!words.length) return undefined;
  const other = beginning(words, OTHER_RHYTHM);
  if (other)
    return {
      rhythm: 'other',
      days: other.parts.but ? [] : weekdayNamed(other.found, now.today),
      length: other.found.length,
    };
  const daily = beginning(words, DAILY);
  if (daily) return { rhythm: 'daily', part: daily.parts.part, length: daily.found.length };
  const midnight = beginning(words, MIDNIGHT);
  if (midnight) return { times: ['00:00'], part: 'ليل', length: midnight.found.length };
  const tonight = beginning(words, TONIGHT);
  if (tonight) return { days: [now.today], part: 'tonight', length: tonight.found.length };
  const span = beginning(words, SPAN) ?? beginning(words, FROM_PRAYER);
  if (span) return { isUnclear: true, length: span.found.length };
  for (const [pattern, part] of isNext ? [...PARTS, ...BESIDE] : PARTS) {
    const found = beginning(words, pattern);
    if (found) return { part, length: found.found.length };
  }
  const since = beginning(words, SINCE);
  const later: (Piece & { days: string[] }) | undefined =
    fromNow(words, now) ?? dayAt(since?.after ?? words, now, towards);
  const lead = since?.found.length ?? 0;
  if (later)
    return {
      ...later,
      length: lead + later.length,
      isUnclear: !later.days.length || (lead > 0 && !since?.parts.limit) || later.isUnclear,
      isLimit: Boolean(since?.parts.limit),
    };
  const vague = beginning(words, LATER) ?? (isNext ? beginning(words, EXACTLY) : undefined);
  return vague && { length: vague.found.length };
}

/** «بعد نص ساعة», "in 3 days", "20 minutes from now". */
function fromNow(words: Word[], { today, now }: Now): (Piece & { days: string[] }) | undefined {
  const lead = beginning(words, /بعد|كمان|in|after/);
  const time = lengthOfTimeAt(lead?.after ?? words);
  if (!time) return undefined;
  const length = (lead ? 1 : 0) + time.length;
  const end = beginning(words.slice(length), /from now|من (?:هلا|هسه|هسا|الان|هلق)/);
  if (!lead && !end) return undefined;
  // "After two hours of work" counts from something else.
  if (!end && beginning(words.slice(length), /من|of|before|after|قبل/)) return undefined;
  const isDays = time.minutes % (DAY_MS / MINUTE_MS) === 0;
  const at = new Date(Date.parse(`${today}T${now}Z`) + time.minutes * MINUTE_MS).toISOString();
  return {
    days: [at.slice(0, 10)],
    times: isDays ? [] : [at.slice(11, 16)],
    length: length + (end?.found.length ?? 0),
  };
}
