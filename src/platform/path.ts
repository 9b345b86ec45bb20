type Value = string | number | boolean | null | undefined;
type Query = Record<string, Value>;

/**
 * A path on the platform. A value in it becomes one encoded component, a missing one an empty component; a record
 * becomes the query of its values, of which only the missing ones are left out: path`/api/records${{ from, to }}`.
 */
export function path(fixed: TemplateStringsArray, ...values: (Value | Query)[]): string {
  return fixed.reduce((start, part, index) => start + encoded(values[index - 1]) + part);
}

/** The values that are neither empty, 0 nor false, for a query in which the others must not stand. */
export function given(values: Query): Query {
  return Object.fromEntries(Object.entries(values).filter(([, value]) => value));
}

function encoded(value: Value | Query): string {
  if (typeof value !== 'object' || value === null) return encodeURIComponent(value ?? '');
  const present = Object.entries(value).filter(([, item]) => item !== undefined && item !== null);
  return present.map(([name, item], index) => `${index ? '&' : '?'}${name}=${encoded(item)}`).join('');
}
