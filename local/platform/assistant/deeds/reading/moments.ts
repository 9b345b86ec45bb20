import { HOUR_MS, MINUTE_MS, NIGHT_ENDS } from '../../../../../src/util/time';
import { dayAfter } from '../../../days';
import type { Now } from './calendar';
import type { Said } from './when';

/** Which moments are meant by what a sentence says of when. */

export interface Moment {
  day: string;
  time: string;
}

/** Who says this of something at 9, 10 or 11 may well mean the evening. */
const EVENING =
  /(?:^| )[اتينو]?(?:نام|نوم|نيم|عش[اي]|سهر|عرس|حفل|مبارا|فيلم|مسلسل|قفل|سكر|طفي|صح[يو])|(?:^| )ال(?:نوم|عشا|سهر|عرس|حفل|مبارا|فيلم|مسلسل|ليل|مسا)|\b(?:bed|sleep|dinner|party|movie|match|lock|turn off|tonight|night|evening|wake)/;
const WAKING = /استيقاظ|wake/i;
/** What is further away has only just passed today, and that may have been meant. */
const NEAR_HOURS = 22;

/** The hours of a rhythm. Of 9, 10, 11 and 12 people name the half of the day only where it is the evening. */
export function hoursMeant(times: string[], about: string): string[] {
  const [early = '', late, ...more] = times;
  if (more.length) return times.filter((time) => time >= '06:00');
  if (!late || EVENING.test(about)) return times;
  if (early < '01:00') return [late];
  return early >= '09:00' ? [early] : times;
}

export function isToCome({ day, time }: Moment, { today, now }: Now): boolean {
  return `${day} ${time}` > `${today} ${now}`;
}

/** These hours on these days, soonest first, without those that have passed. Where no day is said it is today or tomorrow. */
export function coming({ days, times, part = '' }: Said, now: Now): Moment[] {
  return (days.length ? days : [now.today, dayAfter(now.today, 1)])
    .flatMap((day) => times.flatMap((time) => nightsOf({ day, time }, part, now, days.length > 0)))
    .filter((moment) => isToCome(moment, now))
    .sort((one, other) => `${one.day}${one.time}`.localeCompare(`${other.day}${other.time}`));
}

/** All the moments that may be meant; one that is sure stands alone. */
export function momentsOf(said: Said, now: Now, about: string): { moments: Moment[]; isSure: boolean } {
  const { days, times } = said;
  const all = coming(said, now);
  const [next] = all;
  if (!next) return { moments: [], isSure: false };
  if (days.length || times.length > 2) {
    // Of several days nobody is asked for the night as well.
    const isEither = days.length > 1 && times.length > 1;
    const meant = isEither ? times.filter((time) => time >= NIGHT_ENDS) : hoursMeant(times, about);
    const moments = all.filter(({ time }) => all.length < 2 || meant.includes(time));
    return { moments: moments.length ? moments : all, isSure: moments.length === 1 };
  }
  if (times.length < 2) return { moments: [next], isSure: hoursUntil(next, now) < NEAR_HOURS };
  const isMorning = next.time >= '06:00' && next.time < '12:00';
  const isAfternoon = next.time >= '12:00' && next.time < '18:00' && now.now >= NIGHT_ENDS;
  const isSure = (isMorning && !EVENING.test(about)) || (isAfternoon && !WAKING.test(about));
  return { moments: all.slice(0, isSure ? 1 : 2), isSure };
}

/** Tonight at 1 is tomorrow on the calendar. "Thursday at midnight" may begin that day or end it. */
function nightsOf({ day, time }: Moment, part: string, { today, now }: Now, isNamed: boolean): Moment[] {
  const isLate = /^(?:ليل|ليله|night|tonight)$/.test(part) && time < NIGHT_ENDS;
  if (!isLate || !isNamed || (day === today && now < NIGHT_ENDS)) return [{ day, time }];
  const next = { day: dayAfter(day, 1), time };
  return day === today ? [next] : [{ day, time }, next];
}

function hoursUntil({ day, time }: Moment, { today, now }: Now): number {
  return (Date.parse(`${day}T${time}Z`) - Date.parse(`${today}T${now}Z`)) / HOUR_MS;
}

/** So long before another moment. */
export function momentBefore({ day, time }: Moment, minutes: number): Moment {
  const at = new Date(Date.parse(`${day}T${time}Z`) - minutes * MINUTE_MS).toISOString();
  return { day: at.slice(0, 10), time: at.slice(11, 16) };
}
