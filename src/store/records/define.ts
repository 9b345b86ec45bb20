import { uid } from '../../util/id';
import { isNumber } from '../../util/number';
import { type AnyRecord, isRecord } from '../../util/record';
import { todayNum } from '../../util/time';
import type { Owned } from '../app-state';
import { filledOr } from './fields';

/** Gives a field's clean value for any incoming one; a derived field reads the record it belongs to. */
type Field = (value: unknown, record: AnyRecord) => unknown;
type Fields = Record<string, Field & { limit?: number }>;
type LimitsOf<Rows extends Fields> = {
  [Name in keyof Rows as Rows[Name] extends { limit: number } ? Name : never]: number;
};
type ValuesOf<Rows extends Fields> = { [Name in keyof Rows]: ReturnType<Rows[Name]> };

export type RecordOf<Normalize extends (value: unknown) => unknown> = ReturnType<Normalize> & Owned;

/** A record of a list in the app state: its own fields between the ones that all of them have. */
export function defineRecord<Rows extends Fields>(fields: Rows) {
  return defineBareRecord({
    id: filledOr(uid),
    ...fields,
    createdAt: filledOr(todayNum),
    serverId: (value) => (isNumber(value) ? value : null),
  });
}

/**
 * The normalizer writes onto the record it is given, never onto a copy: a reply still on its way puts the `serverId`
 * into that same object. Fields without a row stay as they are, and what is no record gives a new one.
 */
export function defineBareRecord<Rows extends Fields>(fields: Rows) {
  return withLimits(fields, (value) => {
    const record = isRecord(value) ? value : {};
    return fill(record, record, fields);
  });
}

/** A value inside a record, built anew from the named keys alone. */
export function definePart<Rows extends Fields>(fields: Rows) {
  return withLimits(fields, (value) => fill({}, isRecord(value) ? value : {}, fields));
}

/** What is longer is cut here, so the forms refuse it before. */
function withLimits<Rows extends Fields>(fields: Rows, normalize: (value: unknown) => ValuesOf<Rows>) {
  const limits = Object.fromEntries(Object.entries(fields).map(([name, { limit }]) => [name, limit]));
  return Object.assign(normalize, { limits: limits as LimitsOf<Rows> });
}

function fill<Rows extends Fields>(target: AnyRecord, source: AnyRecord, fields: Rows): ValuesOf<Rows> {
  for (const [name, clean] of Object.entries(fields)) target[name] = clean(source[name], source);
  return target as ValuesOf<Rows>;
}
