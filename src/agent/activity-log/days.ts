import { clamp } from '../../util/number';
import { asText, textOf } from '../../util/text';
import { DAY_MS, twoDigits } from '../../util/time';

/*
 * The log's days follow the device's clock, given in minutes east of UTC. Its headings and times are Arabic in either
 * language of the app.
 */

const MONTHS = [
  'كانون الثاني',
  'شباط',
  'آذار',
  'نيسان',
  'أيار',
  'حزيران',
  'تموز',
  'آب',
  'أيلول',
  'تشرين الأول',
  'تشرين الثاني',
  'كانون الأول',
];
const LABELS = { today: 'اليوم', yesterday: 'أمس', twoDays: 'قبل أمس' };

type DayBucket = keyof typeof LABELS | 'older';

interface Dated {
  createdAt?: unknown;
}

export function dayBucket(createdAt: unknown, nowMs = Date.now(), tzOffsetMin = 0): DayBucket {
  const at = momentOf(createdAt);
  if (Number.isNaN(at)) return 'older';
  const days = dayNumber(nowMs, tzOffsetMin) - dayNumber(at, tzOffsetMin);
  if (days <= 0) return 'today';
  return days === 1 ? 'yesterday' : days === 2 ? 'twoDays' : 'older';
}

export function arabicDayLabel(createdAt: unknown, nowMs?: number, tzOffsetMin = 0): string {
  const bucket = dayBucket(createdAt, nowMs, tzOffsetMin);
  if (bucket !== 'older') return LABELS[bucket];
  const at = momentOf(createdAt);
  if (Number.isNaN(at)) return 'أقدم';
  const day = new Date(at + offsetMs(tzOffsetMin));
  return `${toArabicDigits(day.getUTCDate())} ${MONTHS[day.getUTCMonth()]} ${toArabicDigits(day.getUTCFullYear())}`;
}

/** The groups stand in the order of their first items. */
export function groupItemsByDay<Item extends Dated>(items: Item[], nowMs?: number, tzOffsetMin?: number) {
  const groups = new Map<string, Item[]>();
  for (const item of items) {
    const label = arabicDayLabel(item.createdAt, nowMs, tzOffsetMin);
    groups.set(label, [...(groups.get(label) ?? []), item]);
  }
  return Array.from(groups, ([label, items]) => ({ label, items }));
}

/** As 57:08, or with hours 1:02:03. */
export function formatDurationMs(ms: unknown): string {
  const seconds = Math.max(0, Math.floor((Number(ms) || 0) / 1000));
  const minutes = Math.floor(seconds / 60);
  const hours = Math.floor(minutes / 60);
  const parts = hours ? [hours, twoDigits(minutes % 60)] : [minutes];
  return [...parts, twoDigits(seconds % 60)].join(':');
}

/** Hours and minutes on the device's clock; empty for no time. */
export function formatTimeAr(createdAt: unknown): string {
  const at = new Date(momentOf(createdAt));
  if (Number.isNaN(at.getTime())) return '';
  const hours = at.getHours();
  return `${toArabicDigits(`${hours % 12 || 12}:${twoDigits(at.getMinutes())}`)} ${hours < 12 ? 'ص' : 'م'}`;
}

export function toArabicDigits(value: unknown): string {
  return asText(value).replace(/\d/g, (digit) => String.fromCharCode(0x660 + Number(digit)));
}

/** A time without a zone is UTC. */
function momentOf(createdAt: unknown): number {
  const text = textOf(createdAt).trim();
  const hasZone = /z|[+-]\d{2}:?\d{2}$/i.test(text);
  return Date.parse(text.replace(' ', 'T') + (hasZone ? '' : 'Z'));
}

function dayNumber(at: number, tzOffsetMin: number): number {
  return Math.floor((at + offsetMs(tzOffsetMin)) / DAY_MS);
}

/** No clock is further from UTC. */
function offsetMs(tzOffsetMin: unknown): number {
  return clamp(Number(tzOffsetMin) || 0, -720, 840) * 60_000;
}
