import { isNumber } from '../../src/util/number';
import { isRecord } from '../../src/util/record';
import { cut, isText } from '../../src/util/text';
import { isClockTime, parseDay } from '../../src/util/time';
import { Refusal } from './refusal';

/** Takes what a request brings under a name as a value of the record, whatever it is. */
export type Reader<Value = unknown> = (value: unknown, name: string) => Value;

type Table = Record<string, Reader>;
type Read<Fields extends Table> = { [Name in keyof Fields]: ReturnType<Fields[Name]> };

/**
 * The fields that a request may bring, each as its reader takes it; everything else in the body is dropped. A request
 * without a body brings none.
 */
export function readFields<Fields extends Table>(body: unknown, fields: Fields): Read<Fields> {
  const given = givenIn(body);
  const read = Object.entries(fields).map(([name, reader]) => [name, reader(given.get(name), name)]);
  return Object.fromEntries(read);
}

/** The same for a change, which brings only what is new. */
export function readChanges<Fields extends Table>(body: unknown, fields: Fields): Partial<Read<Fields>> {
  const given = givenIn(body);
  return readFields(body, Object.fromEntries(Object.entries(fields).filter(([name]) => given.has(name)))) as Partial<
    Read<Fields>
  >;
}

function givenIn(body: unknown = {}): Map<string, unknown> {
  if (!isRecord(body)) throw new Refusal(400, 'الطلب غير مفهوم', 'The request can’t be read');
  return new Map(Object.entries(body));
}

/** Refuses the request when it doesn't bring this. */
export function needed<Value>(reader: Reader<Value>): Reader<NonNullable<Value>> {
  return (value, name) => {
    const read = reader(value, name);
    if (read === undefined || read === null || read === '')
      throw new Refusal(400, `«${name}» مطلوب أو غير صالح`, `“${name}” is missing or not valid`);
    return read;
  };
}

/** Null takes the value back. */
export function orNull<Value>(reader: Reader<Value>): Reader<Value | null> {
  return (value, name) => (value === null ? null : reader(value, name));
}

/** Leaves out what is empty. */
export function optional<Value>(reader: Reader<Value>): Reader<NonNullable<Value> | undefined> {
  return (value, name) => reader(value, name) || undefined;
}

/** What the request doesn't decide. */
export function always<Value>(value: Value): Reader<Value> {
  return () => value;
}

export function text(limit: number): Reader<string> {
  return (value) => (isText(value) ? cut(value, limit) : '');
}

export function trimmed(limit: number): Reader<string> {
  return (value) => (isText(value) ? cut(value.trim(), limit) : '');
}

/** What people write in a form without limits is kept whole. */
export const written = trimmed(20_000);
export const writtenList = texts(500, 20_000);

export function oneOf<const Choice extends string, Otherwise extends Choice | undefined>(
  choices: readonly Choice[],
  otherwise: Otherwise,
): Reader<Choice | Otherwise> {
  return (value) => choices.find((choice) => choice === value) ?? otherwise;
}

/** A whole number within the limits, or undefined. */
export function wholeNumber(least: number, most: number): Reader<number | undefined> {
  return (value) => (isNumber(value) && Number.isInteger(value) && value >= least && value <= most ? value : undefined);
}

/** A number within the limits, or null. */
export function number(least: number, most: number): Reader<number | null> {
  return (value) => (isNumber(value) && value >= least && value <= most ? value : null);
}

export const price = number(0, 1_000_000_000);

export const flag: Reader<boolean> = (value) => value === true;

/** A real day as YYYY-MM-DD, or null. */
export const day: Reader<string | null> = (value) => (isText(value) && parseDay(value) ? value : null);

/** A time of the day as HH:MM, or null. */
export const clock: Reader<string | null> = (value) => (isText(value) && isClockTime(value) ? value : null);

/** A moment as an ISO time, or null. */
export const moment: Reader<string | null> = (value) =>
  isText(value) && Date.parse(value) ? new Date(value).toISOString() : null;

export function texts(count: number, limit: number): Reader<string[]> {
  const read = trimmed(limit);
  return (value, name) => (Array.isArray(value) ? value.slice(0, count).map((item) => read(item, name)) : []);
}
