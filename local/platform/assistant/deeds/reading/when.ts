import { hourIn, PART_OF_DAY } from '../../../../../src/util/part-of-day';
import { isClockTime, twoDigits } from '../../../../../src/util/time';
import { dayAfter } from '../../../days';
import type { Context } from '../deed';
import { find, type Word } from './words';

/** When something is to happen or has happened, as a sentence says it. */
export interface When {
  /** As YYYY-MM-DD: none where the sentence names none, several where it may mean either. */
  days: string[];
  /** As HH:MM: none where no hour is said, two where the half of the day isn't. */
  times: string[];
  /** "other" are all that can't be set: "every Thursday", "every 8 hours". */
  rhythm?: 'daily' | 'other';
  /** The day is whose the thing is, not when it happens: «لبكرا», "for Thursday". */
  isFor?: boolean;
  /** It says more than one time, or something that isn't understood. */
  isUnclear?: boolean;
  /** What stands around it, piece by piece. */
  rest: Word[][];
}

/** Whose day without a week or a year is the next to come, or the last that was. */
type Towards = 'next' | 'last';

const DAYS: [RegExp, number][] = [
  [/امبارح|مبارح|امس|yesterday/, -1],
  [/اليوم|today/, 0],
  [/بعد بكر[اه]|بعد غد|the day after tomorrow/, 2],
  [/(?<isFor>ل|for )?(?:بكر[اه]|غدا?|tomorrow)/, 1],
];
const WEEKDAYS = [
  /الاحد|sunday/,
  /ال[اث]?[تث]نين|monday/,
  /ال[تث]لا[تث]اء?|tuesday/,
  /الاربعاء?|wednesday/,
  /الخميس|thursday/,
  /الجمعه|friday/,
  /السبت|saturday/,
];
const DAILY = /كل يوم|يوميا|every day|daily/;
const HOUR = new RegExp(`(?:الساعه |at )?(?<hour>\\d{1,2})(?::(?<minutes>\\d\\d))?(?: (?<part>${PART_OF_DAY}))?`, 'u');

export function whenIn(words: Word[], { today }: Pick<Context, 'today' | 'now'>, towards: Towards = 'next'): When {
  const when: When = { days: [], times: [], rest: [words] };
  const take = (pattern: RegExp) => {
    for (const [place, piece] of when.rest.entries()) {
      const found = find(piece, pattern);
      if (!found) continue;
      when.rest.splice(place, 1, ...[found.before, found.after].filter(({ length }) => length));
      return found;
    }
    return undefined;
  };
  if (take(DAILY)) when.rhythm = 'daily';
  for (const [pattern, days] of DAYS) {
    const found = take(pattern);
    if (found) when.days = [dayAfter(today, days)];
    if (found?.parts.isFor) when.isFor = true;
  }
  for (const [weekday, name] of WEEKDAYS.entries()) {
    if (!take(new RegExp(`(?:يوم |on )?(?:${name.source})`))) continue;
    const away = (weekday - new Date(today).getUTCDay() + 7) % 7;
    const day = dayAfter(today, towards === 'last' ? away - 7 : away);
    if (!when.days.length) when.days = [day];
  }
  const { hour, minutes = '00', part } = take(HOUR)?.parts ?? {};
  if (hour) {
    const hours = part
      ? [hourIn(part, Number(hour))]
      : Number(hour) > 12
        ? [Number(hour)]
        : [Number(hour) % 12, (Number(hour) % 12) + 12];
    when.times = hours.map((each) => `${twoDigits(each)}:${minutes}`).filter(isClockTime);
    when.isUnclear = !when.times.length;
  }
  return when;
}
