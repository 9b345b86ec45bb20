import { clamp, roundCents } from '../../util/number';
import { asText, cut, isFilled, isText, oneOf } from '../../util/text';

/** The kinds of fields. Each gives a clean value for any incoming one and never fails. */

export function text(limit: number) {
  return limited(limit, (value: unknown) => cut(value ? asText(value) : '', limit));
}

export function trimmed(limit: number) {
  return limited(limit, (value: unknown) => cut(value ? asText(value).trim() : '', limit));
}

/** Tells the forms how much is kept of a text. */
export function limited<Clean extends (...args: never[]) => unknown>(limit: number, clean: Clean) {
  return Object.assign(clean, { limit });
}

export function optionalText(limit = Number.POSITIVE_INFINITY) {
  return (value: unknown) => (isFilled(value) ? cut(value, limit) : null);
}

/** Unlike `text`, this tells a missing value from 0 and false, which it writes out. */
export function writtenOrNull(limit: number) {
  return limited(limit, (value: unknown) => (isMissing(value) ? null : cut(asText(value), limit)));
}

export function filledOr(makeDefault: () => string) {
  return (value: unknown) => (isFilled(value) ? value : makeDefault());
}

export function choice<Choice extends string>(fallback: Choice, ...others: readonly Choice[]) {
  return (value: unknown): Choice => oneOf(value, others, fallback);
}

/** The local id of a parent record, kept unchecked. */
export function link(value: unknown): unknown {
  return value;
}

export function flag(value: unknown): boolean {
  return value === true;
}

export function amount(value: unknown): number {
  return Math.max(0, numOr(value, 0));
}

export function amountOrNull(value: unknown): number | null {
  return isMissing(value) ? null : amount(value);
}

export function sizeOrNull(value: unknown): number | null {
  const size = numOrNull(value);
  return size === null || size < 0 ? null : size;
}

export function priceOrNull(value: unknown): number | null {
  const price = sizeOrNull(value);
  return price === null ? null : roundCents(price);
}

export function clampPct(fallback: number) {
  return (value: unknown) => clamp(numOrNull(value) ?? fallback, 0, 100);
}

/** A list of short texts, which may also come as one text with separators. */
export function strList(limit: number) {
  return limited(limit, (value: unknown): string[] => {
    const entries: unknown = isText(value) ? value.split(/[,،\n]/) : value;
    if (!Array.isArray(entries)) return [];
    const texts = entries.filter(isText).map((entry) => cut(entry.trim(), limit));
    return texts.filter(isFilled).slice(0, 50);
  });
}

export function listOf<Entry>(normalize: (value: unknown) => Entry) {
  return (value: unknown): Entry[] => (Array.isArray(value) ? value.map((entry) => normalize(entry)) : []);
}

export function numOrNull(value: unknown): number | null {
  return isMissing(value) ? null : numOr(value, null);
}

export function numOr<Fallback>(value: unknown, fallback: Fallback): number | Fallback {
  const number = typeof value === 'object' && value !== null ? Number.NaN : Number(value);
  return Number.isFinite(number) ? number : fallback;
}

function isMissing(value: unknown): boolean {
  return value === undefined || value === null || value === '';
}
