import { Refusal } from './refusal';

type Reader = (value: unknown) => unknown;

/**
 * The fields that a request may bring, each as its reader takes it; everything else in the body is dropped. A request
 * without a body brings none.
 */
export function readFields<Table extends Record<string, Reader>>(
  body: unknown = {},
  table: Table,
): { [Name in keyof Table]: ReturnType<Table[Name]> } {
  if (typeof body !== 'object' || body === null) throw new Refusal(400, 'الطلب غير مفهوم');
  const given = new Map<string, unknown>(Object.entries(body));
  const fields = Object.entries(table).map(([name, reader]) => [name, reader(given.get(name))]);
  return Object.fromEntries(fields);
}

export function text(limit: number): (value: unknown) => string {
  return (value) => (typeof value === 'string' ? value.slice(0, limit) : '');
}

export function oneOf<Choice extends string>(
  choices: readonly Choice[],
  otherwise: Choice,
): (value: unknown) => Choice {
  return (value) => choices.find((choice) => choice === value) ?? otherwise;
}

/** A whole number within the limits, or undefined. */
export function wholeNumber(least: number, most: number): (value: unknown) => number | undefined {
  return (value) =>
    typeof value === 'number' && Number.isInteger(value) && value >= least && value <= most ? value : undefined;
}
