import { NIGHT_ENDS, parseDay, twoDigits } from '../../../../../src/util/time';
import { dayAfter } from '../../../days';
import type { Context } from '../deed';
import { numberAt } from './numbers';
import { beginning, plainOf, type Word } from './words';

/** A day as people name it: «بكرا», «الخميس الجاي», «يوم 15», 17/1, "the 20th". */

export interface NamedDay {
  /** As YYYY-MM-DD: several where it may mean either, none for a day that doesn't exist. */
  days: string[];
  /** How many words it takes. */
  length: number;
  /** It is whose the thing is, not when it happens: «لبكرا», "for Thursday". */
  isFor?: boolean;
  /** It has just passed this year, and may have been meant. */
  isUnclear?: boolean;
}

/** Whose day without a week or a year is the next to come, or the last that was. */
export type Towards = 'next' | 'last';

const NEAR =
  /(?:(?<isFor>ل|for )|on |في )?(?:(?<m2>اول امبارح|اول مبارح|اول امس|the day before yesterday)|(?<m1>امبارح|مبارح|امس|البارحه|yesterday|last night)|(?<p2>بعد بكر[اهي]|بعد غدا?|(?:the )?day after tomorrow|after tomorrow)|(?<p1>بكر[اهي]|با[جچ]ر|غدا?|tomorr?ow|tmrw)|(?<p0>ه?اليوم|(?:ال|ا)?نهارده|(?<=ل)ليوم|today|this(?= morning| afternoon| evening)))/;
const AWAY = { m2: -2, m1: -1, p0: 0, p1: 1, p2: 2 };

const WEEKDAYS = [
  'احد|sunday',
  'ا?[تث]نين|monday|mon',
  '[تث]لا[تث]اء?|tuesday|tues?',
  'اربعاء?|wed(?:nesday|nsday)?|wensday',
  'خميس|thursday|thurs?',
  'جمعه|friday|fri',
  'سبت|saturday',
];
/** Alone, «احد» is somebody and «جمعه» too. */
const WEEKDAY = new RegExp(
  '(?:(?<isFor>ل|for )|on |في )?(?:ه?اليوم |هذا |نهار )?(?:(?<next>next )|(?<last>last )|(?:this )?coming |this |(?:ال)?يوم (?:ال)?|(?<=ل)ل|ه?ال|(?=[a-z]))' +
    `(?:${WEEKDAYS.map((name, day) => `(?<d${day}>${name})`).join('|')})` +
    '(?: (?:(?<later>next week|الاسبوع الجاي|الاسبوع القادم)|(?<past>الماضي|الماضيه|اللي فات|اللي فاتت)|(?<second>اللي بعد[هو]|after that)|الجايه?|القادمه?|المقبل|هذا|هاد|هاي))?',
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
].map((names) => new RegExp(`(?:[بل](?=\\S{4}))?(?:${names})`));
const THIS_MONTH = /(?:ب|في |من )?(?:ال|هال)شهر|(?:of )?this month/;
const NEXT_MONTH = /(?:ب|في |من )?الشهر (?:الجاي|القادم|المقبل)|(?:of )?next month/;
const MONTH_ENDS =
  /(?:في |ب|ل|on |at )?(?:(?<first>(?:اول|بدايه) الشهر|the (?:first|beginning) of (?:the|next) month)|(?:اخر|نهايه) الشهر|the end of the month)/;
const EDGE = /(?:في |ب|ل|on |at )?(?:(?<first>اول|بدايه|the (?:first|beginning|start) of)|اخر|نهايه|(?:the )?end of)/;
const LEADS = /(?:(?<isFor>ل|for )|on |في |ب)?(?:(?<isDay>يوم|the)|تاريخ)|on|for/;
/** "1/2" is mostly a half, and "24/7" always. */
const FRACTION = /^(?:1\/[2345]|2\/3|3\/4|24\/7)$/;

export type Now = Pick<Context, 'today' | 'now'>;

/** The day with which these words begin. */
export function dayAt(words: Word[], { today, now }: Now, towards: Towards): NamedDay | undefined {
  const named = nearDay(words, today, now < NIGHT_ENDS) ?? weekday(words, today, towards);
  // «الثلاثاء 19/1» is that Tuesday, and not the next.
  const written = date(named ? words.slice(named.length) : words, today, towards);
  if (!named || !written) return named ?? written;
  const isOne = written.days.some((day) => weekdayOf(day) === weekdayOf(named.days[0]));
  return isOne ? { ...written, length: named.length + written.length, isFor: named.isFor } : named;
}

function weekdayOf(day = ''): number {
  return new Date(day).getUTCDay();
}

function nearDay(words: Word[], today: string, isNight: boolean): NamedDay | undefined {
  const found = beginning(words, NEAR);
  const [, away] = Object.entries(AWAY).find(([name]) => found?.parts[name]) ?? [];
  if (!found || away === undefined) return undefined;
  // Whoever is still up may speak of the day that has just ended, or of the one on the calendar.
  const days = isNight && away ? [away - 1, away] : [away];
  return {
    days: days.map((each) => dayAfter(today, each)),
    length: found.found.length,
    isFor: Boolean(found.parts.isFor),
  };
}

function weekday(words: Word[], today: string, towards: Towards): NamedDay | undefined {
  const found = beginning(words, WEEKDAY);
  if (!found) return undefined;
  const { isFor, next, later, second, last, past, ...named } = found.parts;
  const weekday = WEEKDAYS.findIndex((_, day) => named[`d${day}`]);
  // "Monday 11/1" is the day with this date.
  const dated = date(words.slice(found.found.length), today, towards);
  if (dated?.days.length && dated.days.every((day) => new Date(day).getUTCDay() === weekday))
    return { ...dated, length: found.found.length + dated.length, isFor: Boolean(isFor) };
  const ahead = (weekday - new Date(today).getUTCDay() + 7) % 7;
  const isThisWeek = weekday >= new Date(today).getUTCDay();
  let away = ahead ? [ahead] : [0, 7];
  if (last || past) away = [ahead - 7];
  else if (second) away = [ahead + 7];
  else if (later) away = [isThisWeek ? ahead + 7 : ahead];
  // "Next Friday" is for some the one of this week, for others the one after it.
  else if (next) away = isThisWeek ? [ahead, ahead + 7] : [ahead];
  else if (towards === 'last') away = ahead ? [ahead - 7] : [0, -7];
  return {
    days: away.map((days) => dayAfter(today, days)),
    length: found.found.length,
    isFor: Boolean(isFor),
    // After which one is not said.
    isUnclear: Boolean(second),
  };
}

/** The next of the weekday that these words hold anywhere: «كل خميس». */
export function weekdayNamed(words: Word[], today: string): string[] {
  const weekday = WEEKDAYS.findIndex((name) => new RegExp(name).test(plainOf(words)));
  return weekday < 0 ? [] : [dayAfter(today, (weekday - new Date(today).getUTCDay() + 7) % 7)];
}

function date(words: Word[], today: string, towards: Towards): NamedDay | undefined {
  const end = beginning(words, MONTH_ENDS);
  if (end)
    return {
      days: [end.parts.first ? firstOfNextMonth(today) : dayAfter(firstOfNextMonth(today), -1)],
      length: end.found.length,
    };
  const edge = beginning(words, EDGE);
  const named = edge && monthAt(edge.after, 0);
  if (named) {
    const days = edge.parts.first
      ? datesOf({ day: 1, month: named.month }, today, towards)
      : [endOf(named.month, today)];
    return { days, length: edge.found.length + named.length };
  }
  const joined = withoutFor(words);
  const dated = joined && date(joined, today, towards);
  if (dated) return { ...dated, isFor: true };
  const lead = beginning(words, LEADS);
  const from = lead?.found.length ?? 0;
  const written = words[from]?.plain ?? '';
  const isFor = Boolean(lead?.parts.isFor);
  const given = (length: number, day: number, month?: number, year?: number) => {
    const days = datesOf({ day, month, year }, today, towards);
    const isUnclear = !year && days.some((date) => date > dayAfter(today, 300));
    return { days, length: from + length, isFor, isUnclear };
  };
  const [, isoYear, isoMonth, isoDay] = /^(\d{4})[-/](\d\d?)[-/](\d\d?)$/.exec(written) ?? [];
  if (isoYear) return given(1, Number(isoDay), Number(isoMonth), Number(isoYear));
  const [, day, month, year] =
    /^(\d\d?)\/(\d\d?)(?:\/(\d{4}))?$|^(\d\d?)-(\d\d?)-(\d{4})$/.exec(written)?.filter(Boolean) ?? [];
  if (day && (lead || !FRACTION.test(written)))
    return given(1, Number(day), Number(month), year ? Number(year) : undefined);

  const first = monthAt(words, from);
  const number = numberAt(words, from + (first?.length ?? 0));
  if (!number || !Number.isInteger(number.value) || number.value < 1 || number.value > 31) return undefined;
  let length = (first?.length ?? 0) + number.length;
  const isOrdinal = /^(?:st|nd|rd|th)$/.test(words[from + length]?.plain ?? '');
  if (isOrdinal) length += 1;
  const withYear = (length: number, month: number) => {
    const year = /^20\d\d$/.exec(words[from + length]?.plain ?? '')?.[0];
    return given(length + (year ? 1 : 0), number.value, month, year ? Number(year) : undefined);
  };
  if (first) return withYear(length, first.month);
  const isOf = words[from + length]?.plain === 'of';
  if (isOf && (isOrdinal || monthAt(words, from + length + 1))) length += 1;
  const behind = monthAt(words, from + length);
  if (behind) return withYear(length + behind.length, behind.month);
  const nextMonth = beginning(words.slice(from + length), NEXT_MONTH);
  if (nextMonth) return given(length + nextMonth.found.length, number.value, (Number(today.slice(5, 7)) % 12) + 1);
  const thisMonth = beginning(words.slice(from + length), THIS_MONTH);
  if (thisMonth) return given(length + thisMonth.found.length, number.value);
  // «يوم واحد» is one day.
  const isNumbered = lead?.parts.isDay && (isOrdinal || (lead.parts.isDay === 'يوم' && number.value > 1));
  return isNumbered ? given(length, number.value) : undefined;
}

/** «لعشرين آذار» */
function withoutFor([first, ...others]: Word[]): Word[] | undefined {
  if (!first || !/^ل../.test(first.plain)) return undefined;
  const words = [{ ...first, plain: first.plain.slice(1) }, ...others];
  const number = numberAt(words);
  return number && monthAt(words, number.length) ? words : undefined;
}

/** The last day of a month, this year or next. */
export function endOf(month: number, today: string): string {
  const year = Number(today.slice(0, 4)) + (month < Number(today.slice(5, 7)) ? 1 : 0);
  return new Date(Date.UTC(year, month, 0)).toISOString().slice(0, 10);
}

function monthAt(words: Word[], place: number): { month: number; length: number } | undefined {
  const from = words.slice(place, place + 2);
  const [, numbered] = /^شهر (\d\d?)$/.exec(from.map(({ plain }) => plain).join(' ')) ?? [];
  if (numbered) return { month: Number(numbered), length: 2 };
  for (const [month, name] of MONTHS.entries()) {
    const found = beginning(from, name);
    if (found) return { month: month + 1, length: found.found.length };
  }
  return undefined;
}

/** The month that a sentence names: «مصاريف كانون الثاني», "left in January". */
export function monthIn(words: Word[]): { month: number; before: Word[]; after: Word[] } | undefined {
  const place = words.findIndex((_, place) => monthAt(words, place));
  const { month = 0, length = 0 } = monthAt(words, place) ?? {};
  return month ? { month, before: words.slice(0, place), after: words.slice(place + length) } : undefined;
}

function firstOfNextMonth(today: string): string {
  const [year = 0, month = 0] = today.split('-').map(Number);
  return new Date(Date.UTC(year, month, 1)).toISOString().slice(0, 10);
}

/** In the month and the year that are meant where they aren't said. */
function datesOf(
  { day, month, year }: { day: number; month?: number; year?: number },
  today: string,
  towards: Towards,
): string[] {
  const [thisYear = 0, thisMonth = 0] = today.split('-').map(Number);
  const months = Array.from({ length: 13 }, (_, away) => {
    const ahead = thisMonth - 1 + (towards === 'last' ? -away : away);
    return { year: thisYear + Math.floor(ahead / 12), month: (((ahead % 12) + 12) % 12) + 1 };
  });
  const possible = year && month ? [{ year, month }] : months.filter((each) => !month || each.month === month);
  const days = possible.map((each) => `${each.year}-${twoDigits(each.month)}-${twoDigits(day)}`);
  const isMeant = (date: string) => Boolean(year) || (towards === 'last' ? date <= today : date >= today);
  // Who says "the 31st" in a short month is asked.
  return days.filter(isMeant).slice(0, 1).filter(parseDay);
}
