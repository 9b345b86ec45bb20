import { type Feature, get, patch, post, remove } from './feature';
import { type Reader, readChanges, readFields } from './fields';
import type { New, Table } from './records';

/** A kind of record at its usual addresses. */
interface Collection<Row> {
  table: Table<Row>;
  path: string;
  /** The names under which the replies hold all records, and a single one. */
  list: string;
  item: string;
  /** What a record takes from the request. */
  fields: Fields<Row>;
}

export type Fields<Row> = { [Name in keyof Omit<Row, 'id' | 'createdAt'>]-?: Reader<Row[Name]> };

/** Read all, add one, change one, remove one. */
export function collection<Row extends object>(kind: Collection<Row>): Feature[] {
  return [listing(kind), adding(kind), changing(kind), removing(kind)];
}

export function listing<Row>({ table, path, list }: Pick<Collection<Row>, 'table' | 'path' | 'list'>): Feature {
  return get(path, ({ mine }) => ({ [list]: mine(table).all() }));
}

export function adding<Row>({ table, path, item, fields }: Omit<Collection<Row>, 'list'>): Feature {
  return post(path, ({ mine, body }) => ({ [item]: mine(table).add(readFields(body, fields) as unknown as New<Row>) }));
}

export function changing<Row extends object>(kind: ChangeableBy<Row>): Feature {
  const { table, path, item, fields } = kind;
  return patch(`${path}/:id`, ({ mine, param, body }) => ({
    [item]: Object.assign(mine(table).get(param('id')), readChanges(body, fields as Record<string, Reader>)),
  }));
}

type ChangeableBy<Row> = Pick<Collection<Row>, 'table' | 'path' | 'item'> & { fields: Partial<Fields<Row>> };

export function removing<Row>({ table, path }: Pick<Collection<Row>, 'table' | 'path'>): Feature {
  return remove(`${path}/:id`, ({ mine, param }) => mine(table).remove(param('id')));
}
