import { hourIn, PART_OF_DAY } from '../../../../../src/util/part-of-day';
import { isClockTime, twoDigits } from '../../../../../src/util/time';
import { dayAfter } from '../../../days';
import type { Context } from '../deed';
import { find, plainOf, type Word } from './words';

/** When something is to happen, as a sentence says it. */
export interface When {
  /** As YYYY-MM-DD; undefined where the sentence names none. */
  day?: string;
  isDaily?: boolean;
  /** As HH:MM; two where the half of the day isn't said, none where no hour is. */
  times: string[];
  /** It says more than can be set, or something that isn't understood: "every Thursday", two hours at once. */
  isUnclear?: boolean;
  /** What stands around it, piece by piece. */
  rest: Word[][];
}

const DAYS: [RegExp, number][] = [
  [/اليوم|today/, 0],
  [/بكر[اه]|غدا|tomorrow/, 1],
];
const DAILY = /كل يوم|يوميا|every day|daily/;
const HOUR = new RegExp(`(?:الساعه |at )?(?<hour>\\d{1,2})(?::(?<minutes>\\d\\d))?(?: (?<part>${PART_OF_DAY}))?`, 'u');

export function whenIn(words: Word[], { today }: Context): When {
  const when: When = { times: [], rest: [words] };
  const take = (pattern: RegExp) => {
    for (const [place, piece] of when.rest.entries()) {
      const found = find(piece, pattern);
      if (!found) continue;
      when.rest.splice(place, 1, ...[found.before, found.after].filter(({ length }) => length));
      return found;
    }
    return undefined;
  };
  if (take(DAILY)) when.isDaily = true;
  for (const [pattern, days] of DAYS) if (take(pattern)) when.day = dayAfter(today, days);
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
  when.isUnclear ||= /\d/.test(plainOf(when.rest.flat()));
  return when;
}
