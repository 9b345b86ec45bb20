import { twoDigits } from '../../util/time';

/*
 * Work hours are kept as one text, "8 صباحاً – 4 عصراً": experts read it as it stands, so it is Arabic in every language.
 */

export interface WorkHours {
  start: string;
  end: string;
}

/** Every half hour of the day as HH:MM. */
export const HALF_HOURS = Array.from(
  { length: 48 },
  (_, place) => `${twoDigits(Math.floor(place / 2))}:${place % 2 ? '30' : '00'}`,
);

/** A half hour in words. */
export function workHoursLabel(value: string): string {
  const [hour = 0, minutes = 0] = value.split(':').map(Number);
  return `${hour % 12 || 12}${minutes === 30 ? ':30' : ''} ${partOfDay(hour)}`;
}

function partOfDay(hour: number): string {
  if (hour < 12) return 'صباحاً';
  if (hour === 12) return 'ظهراً';
  return hour < 17 ? 'عصراً' : 'مساءً';
}

export function workHoursText({ start, end }: WorkHours): string {
  return `${workHoursLabel(start)} – ${workHoursLabel(end)}`;
}

/** The two half hours of such a text; nothing for one that was written freely. */
export function parseWorkHoursText(text: string): WorkHours | undefined {
  const [start, end, ...more] = text
    .split(/\s*[–—-]\s*/)
    .map((label) => HALF_HOURS.find((value) => workHoursLabel(value) === label.trim()));
  return start && end && more.length === 0 ? { start, end } : undefined;
}
