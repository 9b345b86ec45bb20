import { ammanDay, DAY_MS, parseDay } from '../../src/util/time';

/** From today in Amman to a day written as YYYY-MM-DD; negative for one that has passed, undefined for none. */
export function daysUntil(day: string | null | undefined): number | undefined {
  const date = parseDay(day);
  return date && (date.getTime() - Date.parse(ammanDay())) / DAY_MS;
}

export function dayAfter(day: string, days: number): string {
  return new Date(Date.parse(day) + days * DAY_MS).toISOString().slice(0, 10);
}
