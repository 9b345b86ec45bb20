import { twoDigits } from '../../../../../src/util/time';
import { isIn, type Said, together } from '../reading/when';

/** How people answer what the assistant asks of a reminder, and how they correct the last one. */

/** The newer words hold, and what they leave open is known from before. */
export function completed(known: Said, said: Said): Said {
  return together([
    {
      days: said.days.length || said.rhythm ? said.days : known.days,
      times: said.times.length ? said.times : known.times,
      part: said.part ?? (said.times.length === 1 ? undefined : known.part),
      rhythm: said.rhythm ?? (said.days.length || known.rhythm === 'other' ? undefined : known.rhythm),
      isUnclear: said.isUnclear,
    },
  ]);
}

/** «لا، المسا» is the same hour of the clock. */
export function inOtherHalf(said: Said, times: string[]): Said {
  const { part } = said;
  if (said.times.length || !part) return said;
  const both = times.flatMap((time) =>
    [0, 12].map((half) => `${twoDigits((hourOf(time) % 12) + half)}${time.slice(2)}`),
  );
  return { ...said, times: [...new Set(both)].filter((time) => isIn(part, time)) };
}

const NEAR_HOURS = 4;

/** "Make it 9:30" stays in the same half of the day where that is near. */
export function nearest({ times }: Said, time: string): string[] {
  const near = times.filter((each) => Math.abs(hourOf(each) - hourOf(time)) <= NEAR_HOURS);
  return near.length === 1 ? near : times;
}

function hourOf(time: string): number {
  return Number(time.slice(0, 2));
}
