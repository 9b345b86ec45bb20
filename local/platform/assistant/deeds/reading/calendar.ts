import { NIGHT_ENDS, parseDay, twoDigits } from '../../../../../src/util/time';
import { dayAfter } from '../../../days';
import type { Context } from '../deed';
import { numberAt } from './numbers';
import type { Piece } from './when';
import { beginning, plainOf, unjoined, type Word } from './words';

/** A day as people name it: «بكرا», «الخميس الجاي», «يوم 15», 17/1, "the 20th". */

/** Whose day without a week or a year is the next to come, or the last that was. */
export type Towards = 'next' | 'last';

const NEAR: [RegExp, number][] = [
  [/اول امبارح|اول مبارح|اول امس|the day before yesterday/, -2],
  [/امبارح|مبارح|امس|البارحه|yesterday|last night/, -1],
  [/ه?اليوم|(?:ال|ا)?نهارده|today(?:'s)?|this(?= morning| afternoon| evening)/, 0],
  [/بكر[اهي]|با[جچك]ر|غدا?|tomorr?ow(?:'s)?|tmrw|b[uo]u?kra/, 1],
  [/بعد بكر[اهي]|بعد غدا?|(?:(?:the )?day )?after (?:tomorrow|b[uo]u?kra)/, 2],
];

const WEEKDAYS = [
  'احد|sunday',
  'ا?[تث]نين|monday|mon(?!th)',
  '[تث]لا?[تث]اء?|(?<=يوم ال)[تث]لا[تث]|tuesday|tues?',
  'اربعاء?|(?<=يوم ال)اربع|wed(?:nesday|nsday)?|wensday',
  'خميس|thursday|thurs?',
  'جمعه|friday|fri',
  'سبت|saturday',
];
/** Alone, «احد» is somebody and «جمعه» too. */
const WEEKDAY = new RegExp(
  '(?:ه?اليوم |هذا |نهار )?(?:(?<next>next )|(?<last>last )|(?:this )?coming |this |(?:ال)?يوم (?:ال)?|ه?ال|(?=[a-z]))' +
    `(?:${WEEKDAYS.join('|')})` +
    '(?: (?:(?<later>next week|الاسبوع الجاي|الاسبوع القادم)|(?<past>الماضي|الماضيه|اللي فات|اللي فاتت)|(?<second>اللي بعد[هو]|after that)|(?<coming>الجايه?|القادمه?|المقبل)|هذا|هاد|هاي))?',
);

const MONTHS = [
  'كانون ال?ثاني|يناير|jan(?:uary)?',
  'شباط|فبراير|feb(?:ruary)?',
  'اذار|مارس|mar(?:ch)?',
  'نيسان|ابريل|apr(?:il)?',
  'ايار|مايو|may',
  'حزيران|يونيو|june?',
  'تموز|يوليو|july?',
  'اب|اغسطس|aug(?:ust)?',
  'ايلول|سبتمبر|sept?(?:ember)?',
  'تشرين ال?اول|اكتوبر|oct(?:ober)?',
  'تشرين ال?ثاني|نوفمبر|nov(?:ember)?',
  'كانون ال?اول|ديسمبر|dec(?:ember)?',
].map((names, before) => new RegExp(`(?:of |[بل](?=\\S{4}))?(?:${names}|شهر ${before + 1})`));
/** Behind a day: «15 الشهر», "the end of next month". */
const SAME_MONTH =
  /(?:ب|في |من )?(?:ال|هال)شهر(?: (?<coming>الجاي|القادم|المقبل))?|(?:of )?(?:the|this|(?<next>next)) month/;
const EDGE = /(?<first>اول|بدايه|the (?:first|beginning|start) of)|اخر|نهايه|(?:the )?end of/;
/** "17/1", "2027-01-17"; "24/7" is no day. */
const WRITTEN = /^(?!24\/7$)\d\d?\/\d\d?(?:\/\d{4})?$|^\d\d?-\d\d?-\d{4}$|^\d{4}[-/]\d\d?[-/]\d\d?$/;

export type Now = Pick<Context, 'today' | 'now'>;

/** The day with which these words begin: «الخميس», «لبكرا», «للخميس». `isLed` behind a word such as "on". */
export function dayAt(words: Word[], now: Now, towards: Towards, isLed = false): Piece | undefined {
  const joined = unjoined(unjoined(words, /^لل/, 'لال'), /^[بل](?=..)/);
  return namedDay(words, now, towards, isLed) ?? namedDay(joined, now, towards, isLed);
}

function namedDay(words: Word[], { today, now }: Now, towards: Towards, isLed: boolean): Piece | undefined {
  const named = nearDay(words, today, now < NIGHT_ENDS) ?? weekday(words, today, towards);
  // «الثلاثاء 19/1» is that Tuesday, and not the next.
  const written = date(words.slice(named?.length), today, towards, isLed || named !== undefined);
  if (!named || !written) return named ?? written;
  const isOne = written.days?.some((day) => weekdayOf(day) === weekdayOf(named.days?.[0]));
  return isOne ? { ...written, length: named.length + written.length } : named;
}

function weekdayOf(day = ''): number {
  return new Date(day).getUTCDay();
}

function nearDay(words: Word[], today: string, isNight: boolean): Piece | undefined {
  const [name, away = 0] = NEAR.find(([name]) => beginning(words, name)) ?? [];
  const found = name && beginning(words, name);
  if (!found) return undefined;
  // Whoever is still up may speak of the day that has just ended, or of the one on the calendar.
  const days = isNight && away ? [away - 1, away] : [away];
  return { days: days.map((each) => dayAfter(today, each)), length: found.found.length };
}

function weekday(words: Word[], today: string, towards: Towards): Piece | undefined {
  const found = beginning(words, WEEKDAY);
  const [day] = weekdayNamed(found?.found ?? [], today);
  if (!found || !day) return undefined;
  const { next, later, second, last, past, coming } = found.parts;
  const isToday = day === today;
  const isThisWeek = weekdayOf(day) >= weekdayOf(today);
  let weeks = isToday ? [0, 1] : [0];
  if (last || past) weeks = [-1];
  // Nobody says «الأحد الجاي» on a Sunday and means today.
  else if (second || (coming && isToday)) weeks = [1];
  else if (later) weeks = [isThisWeek ? 1 : 0];
  // "Next Friday" is for some the one of this week, for others the one after it.
  else if (next) weeks = isThisWeek ? [0, 1] : [0];
  else if (towards === 'last') weeks = isToday ? [0, -1] : [-1];
  // After which one is not said.
  const isUnclear = Boolean(second);
  return { days: weeks.map((away) => dayAfter(day, 7 * away)), length: found.found.length, isUnclear };
}

/** The next of the weekday that these words hold anywhere: «كل خميس». */
export function weekdayNamed(words: Word[], today: string): string[] {
  const weekday = WEEKDAYS.findIndex((name) => new RegExp(name).test(plainOf(words)));
  return weekday < 0 ? [] : [dayAfter(today, (weekday - weekdayOf(today) + 7) % 7)];
}

function date(words: Word[], today: string, towards: Towards, isLed: boolean): Piece | undefined {
  const edge = beginning(words, EDGE);
  const edged = edge && monthOf(edge.after, today);
  if (edged) {
    const length = edge.found.length + edged.length;
    if (edge.parts.first) return { days: datesOf({ day: 1, month: edged.month }, today, towards), length };
    // The day before the next one begins. That of this month is to come.
    const next = { day: 1, month: edged.month && (edged.month % 12) + 1 };
    const nexts = datesOf(next, dayAfter(today, 1), edged.month ? towards : 'next');
    return { days: nexts.map((day) => dayAfter(day, -1)), length };
  }
  const lead = beginning(words, /(?<isDay>يوم|the|day)|تاريخ/);
  const said = lead?.after ?? words;
  const given = (length: number, day: number, month?: number, year?: number) => {
    const days = datesOf({ day, month, year }, today, towards);
    // Who says 15/12 in January may have meant another month.
    const isUnclear = !year && days.some((date) => date > dayAfter(today, 300));
    return { days, length: (lead ? 1 : 0) + length, isUnclear };
  };
  const written = said[0]?.plain ?? '';
  if (WRITTEN.test(written)) {
    const figures = written.split(/[/-]/).map(Number);
    const [day = 0, month, year] = /^\d{4}/.test(written) ? figures.reverse() : figures;
    return given(1, day, month, year);
  }

  const before = monthAt(said);
  const number = numberAt(said, before?.length);
  if (!number || !Number.isInteger(number.value) || number.value < 1 || number.value > 31) return undefined;
  let length = (before?.length ?? 0) + number.length;
  const isOrdinal = /^(?:st|nd|rd|th)$/.test(said[length]?.plain ?? '');
  if (isOrdinal) length += 1;
  const behind = before ? undefined : monthOf(said.slice(length), today);
  length += behind?.length ?? 0;
  const { month } = before ?? behind ?? {};
  const year = month && /^20\d\d$/.test(said[length]?.plain ?? '') ? Number(said[length]?.plain) : undefined;
  // «يوم واحد» is one day.
  const isDay = isOrdinal
    ? isLed || lead?.parts.isDay
    : /^(?:يوم|day)$/.test(lead?.parts.isDay ?? '') && number.value > 1;
  return before || behind || isDay ? given(length + (year ? 1 : 0), number.value, month, year) : undefined;
}

interface NamedMonth {
  /** None for the one that it is. */
  month?: number;
  length: number;
}

function monthOf(words: Word[], today: string): NamedMonth | undefined {
  const same = beginning(words, SAME_MONTH);
  if (!same) return monthAt(words);
  const isNext = same.parts.coming ?? same.parts.next;
  return { month: isNext ? (Number(today.slice(5, 7)) % 12) + 1 : undefined, length: same.found.length };
}

function monthAt(words: Word[]): NamedMonth | undefined {
  const found = MONTHS.map((name) => beginning(words, name)?.found.length);
  const month = found.findIndex(Boolean);
  return month < 0 ? undefined : { month: month + 1, length: found[month] ?? 1 };
}

/** The month that a sentence names: «مصاريف كانون الثاني», "left in January". */
export function monthIn(words: Word[]): number | undefined {
  return words.flatMap((_, place) => monthAt(words.slice(place))?.month ?? [])[0];
}

/** In the month and the year that are meant where they aren't said. */
function datesOf(
  { day, month, year }: { day: number; month?: number; year?: number },
  today: string,
  towards: Towards,
): string[] {
  const thisYear = Number(today.slice(0, 4));
  const years = year ? [year] : [thisYear - 1, thisYear, thisYear + 1];
  const months = month ? [month] : MONTHS.map((_, before) => before + 1);
  const days = years.flatMap((year) => months.map((month) => `${year}-${twoDigits(month)}-${twoDigits(day)}`));
  const near = towards === 'last' ? days.findLast((date) => date <= today) : days.find((date) => date >= today);
  // Who says "the 31st" in a short month is asked.
  return [(year ? days[0] : near) ?? ''].filter(parseDay);
}
