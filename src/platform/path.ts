type Value = string | number | null | undefined;

/**
 * A path on the platform. A value in it becomes one encoded component, a missing one an empty component; a record
 * becomes the query of those of its values that are given: path`/api/meals${{ day }}`.
 */
export function path(fixed: TemplateStringsArray, ...values: (Value | Record<string, Value>)[]): string {
  return fixed.reduce((start, part, index) => start + encoded(values[index - 1]) + part);
}

function encoded(value: Value | Record<string, Value>): string {
  if (typeof value !== 'object' || value === null) return encodeURIComponent(value ?? '');
  const given = Object.entries(value).filter(([, item]) => item !== undefined && item !== null);
  return given.map(([name, item], index) => `${index ? '&' : '?'}${name}=${encoded(item)}`).join('');
}
