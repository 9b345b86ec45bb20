export type AnyRecord = Record<string, unknown>;

export function isRecord(value: unknown): value is AnyRecord {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** The entries of a list that are records; anything but a list gives none. */
export function recordsOf<Entry extends object>(value: readonly Entry[] | null | undefined): Entry[];
export function recordsOf(value: unknown): AnyRecord[];
export function recordsOf(value: unknown): AnyRecord[] {
  return Array.isArray(value) ? value.filter(isRecord) : [];
}

/** The value without the empty entries of its lists, at any depth: one of them would blank the whole place that shows it. */
export function withoutGaps(value: unknown): unknown {
  if (Array.isArray(value)) return value.filter((entry) => entry !== null).map(withoutGaps);
  if (isRecord(value)) for (const [name, part] of Object.entries(value)) value[name] = withoutGaps(part);
  return value;
}

/** The named fields of a record, and no others. */
export function pick<Value extends object, Name extends keyof Value>(
  record: Value,
  ...names: Name[]
): Pick<Value, Name> {
  return Object.fromEntries(names.map((name) => [name, record[name]])) as Pick<Value, Name>;
}

/** The fields that somebody has filled in: no empty text is among them. */
export function filledIn<Fields extends object>(fields: Fields): Fields {
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== '')) as Fields;
}

/** The parsed value, or undefined when the text is no JSON. */
export function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
