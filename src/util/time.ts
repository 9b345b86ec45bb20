/** Every notion of a day and of the present moment. Tests replace the clock and the timers themselves. */

import { typedFigures } from './number';
import { hourIn, PART_OF_DAY } from './part-of-day';

export const MINUTE_MS = 60 * 1000;
export const HOUR_MS = 60 * MINUTE_MS;
export const DAY_MS = 24 * HOUR_MS;

export function nowIso(): string {
  return new Date().toISOString();
}

/** The device's local day as DD/MM/YYYY. */
export function todayNum(): string {
  return localDay(Date.now());
}

/** The device's local day of a moment, as DD/MM/YYYY; empty for no valid moment. */
export function localDay(at: number): string {
  const date = new Date(at);
  if (Number.isNaN(date.getTime())) return '';
  return `${twoDigits(date.getDate())}/${twoDigits(date.getMonth() + 1)}/${date.getFullYear()}`;
}

/** The day of a moment on the device's calendar, as YYYY-MM-DD. */
export function deviceDay(at = Date.now()): string {
  const day = new Date(at);
  return `${day.getFullYear()}-${twoDigits(day.getMonth() + 1)}-${twoDigits(day.getDate())}`;
}

/** The UTC day of a moment, as YYYY-MM-DD. */
export function utcDay(at = Date.now()): string {
  return new Date(at).toISOString().slice(0, 10);
}

/** The day of a moment in Amman, as YYYY-MM-DD. */
export function ammanDay(at = Date.now()): string {
  return utcDay(at + AMMAN_OFFSET_MS);
}

/** Amman keeps one time throughout the year. */
export const AMMAN_OFFSET_MS = 3 * 60 * 60 * 1000;

/** Whether the device's clock now shows what clocks in Amman do. */
export function isOnAmmanTime(): boolean {
  return new Date().getTimezoneOffset() * MINUTE_MS === -AMMAN_OFFSET_MS;
}

/** The moment at which clocks in Amman show this day and time; undefined when there is no such day or time. */
export function ammanMoment(day: string, time: string): string | undefined {
  const at = parseDay(day) && isClockTime(time) ? Date.parse(`${day}T${time}+03:00`) : Number.NaN;
  return Number.isNaN(at) ? undefined : new Date(at).toISOString();
}

/** Day and time of a moment on Amman's clocks, as YYYY-MM-DD HH:MM; empty for no moment. */
export function ammanClock(at: unknown): string {
  const moment = typeof at === 'string' ? Date.parse(at) : Number.NaN;
  return Number.isNaN(moment) ? '' : new Date(moment + AMMAN_OFFSET_MS).toISOString().slice(0, 16).replace('T', ' ');
}

/*
 * How days and times show everywhere: 05/03/2024, 09:05, or both. Records keep them as they came. A moment shows on the
 * device's clock, but on Amman's where it was agreed on there.
 */

/** The day of an ISO time as DD/MM/YYYY, as written; another text unchanged. */
export function displayDate(value: unknown): string {
  if (typeof value !== 'string') return '';
  const iso = /^(\d{4})-(\d{2})-(\d{2})/.exec(value);
  return iso ? `${iso[3]}/${iso[2]}/${iso[1]}` : value;
}

/** A stored time: a moment on the device's clock, a day as written; another text unchanged. */
export function displayMoment(value: unknown): string {
  const at = momentIn(value);
  return Number.isNaN(at) ? displayDate(value) : `${localDay(at)} ${clockTime(at)}`;
}

/** What the platform writes without a zone is UTC. */
function momentIn(value: unknown): number {
  const [, day, time, zone] =
    /^(\d{4}-\d\d-\d\d)[T ](\d\d:\d\d[\d:.]*) ?(Z|UTC|[+-]\d\d:\d\d)?$/.exec(String(value)) ?? [];
  return Date.parse(`${day}T${time}${zone?.includes(':') ? zone : 'Z'}`);
}

/** A moment on Amman's clocks; empty for none. */
export function displayAmmanMoment(iso: unknown): string {
  const [day, time] = ammanClock(iso).split(' ');
  return time ? `${displayDate(day)} ${time}` : '';
}

/** Hours and minutes of a moment on the device's clock; empty for no valid moment. */
export function clockTime(at: unknown): string {
  const date = typeof at === 'number' ? new Date(at) : undefined;
  if (!date || Number.isNaN(date.getTime())) return '';
  return `${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}`;
}

/** The UTC midnight of a real calendar day written as YYYY-MM-DD, or undefined. Nobody means a year below 100. */
export function parseDay(value: unknown): Date | undefined {
  const parts = typeof value === 'string' ? /^(\d{4})-(\d{2})-(\d{2})$/.exec(value) : null;
  if (!parts || Number(parts[1]) < 100) return undefined;
  const date = new Date(`${parts[0]}T00:00:00.000Z`);
  return !Number.isNaN(date.getTime()) && date.toISOString().startsWith(parts[0]) ? date : undefined;
}

/** Whether a day is over on the device's calendar. What is no day never is. */
export function isPastDay(day: unknown): boolean {
  return parseDay(day) !== undefined && String(day) < deviceDay();
}

/** Who is still up before then speaks of the day that has just ended. */
export const NIGHT_ENDS = '04:00';

/** Whether a text is a time of the day, written as HH:MM. */
export function isClockTime(text: string): boolean {
  return /^([01]\d|2[0-3]):[0-5]\d$/.test(text);
}

/** How people write a time: 16:30, 4:30 م, 4:30 PM. */
const WRITTEN_TIME = new RegExp(`^(\\d{1,2}):(\\d{2})(?:\\s*(?:في\\s+)?${PART_OF_DAY}\\.?)?$`, 'iu');

/** The time of the day in a text as people type it, in any digits, written as HH:MM; undefined for none. */
export function typedClockTime(typed: string): string | undefined {
  const [, typedHour, minutes, part] = WRITTEN_TIME.exec(typedFigures(typed)) ?? [];
  const hour = part ? hourIn(part, Number(typedHour)) : Number(typedHour);
  const time = `${twoDigits(hour)}:${minutes}`;
  return isClockTime(time) ? time : undefined;
}

/** The same for what happens at any hour: who types 4:30 mostly means the afternoon, and is asked. */
export function exactClockTime(typed: string): string | undefined {
  return /^\d:\d\d$/.test(typedFigures(typed)) ? undefined : typedClockTime(typed);
}

export function twoDigits(value: number): string {
  return String(value).padStart(2, '0');
}
