import type { Review } from '../../src/platform/endpoints/records';
import { type Asked, type Feature, get, patch, post, remove } from './feature';
import { needed, oneOf, type Reader, readChanges, readFields } from './fields';
import { files } from './files';
import type { New, Table } from './records';

/** A kind of record at its usual addresses. */
interface Collection<Row> {
  table: Table<Row>;
  path: string;
  /** The names under which the replies hold all records, and a single one. */
  list: string;
  item: string;
  /** Where the app shows the first few. */
  newestFirst?: boolean;
  /** What a record takes from the request. */
  fields: Fields<Row>;
  /** The field that names a file, which must be the account's own. */
  file?: keyof Row;
}

export type Fields<Row> = { [Name in keyof Omit<Row, 'id' | 'createdAt'>]-?: Reader<Row[Name]> };

/** Read all, add one, change one, remove one. */
export function collection<Row extends object>(kind: Collection<Row>): Feature[] {
  return [listing(kind), adding(kind), changing({ ...kind, path: `${kind.path}/:id` }), removing(kind)];
}

type Listed<Row> = Pick<Collection<Row>, 'table' | 'path' | 'list' | 'newestFirst'>;

export function listing<Row>({ table, path, list, newestFirst }: Listed<Row>): Feature {
  return get(path, ({ mine }) => {
    const rows = mine(table).all();
    return { [list]: newestFirst ? rows.reverse() : rows };
  });
}

export function adding<Row>(kind: Omit<Collection<Row>, 'list'>): Feature {
  return post(kind.path, (asked) => ({ [kind.item]: addTo(asked, kind) }));
}

/** Adds a record, or removes one where the request's "action" says so. */
export function addingOrDeleting<Row>(kind: Omit<Collection<Row>, 'list'>): Feature {
  return post(kind.path, (asked) => {
    const { action, id } = readFields(asked.body, { action: oneOf(['add', 'delete'], 'add'), id: (value) => value });
    if (action === 'add') return { [kind.item]: addTo(asked, kind) };
    asked.mine(kind.table).remove(id);
    return {};
  });
}

function addTo<Row>({ mine, body }: Asked, { table, fields, file }: Omit<Collection<Row>, 'list'>): Row {
  const record = readFields(body, fields) as unknown as New<Row> & Partial<Row>;
  if (file && record[file]) mine(files).get(record[file]);
  return mine(table).add(record);
}

/** Changes those of the fields that the request brings, in the record that the path names. */
export function changing<Row extends object>({ table, path, item, fields }: Change<Row>): Feature {
  return patch(path, ({ mine, param, body }) => ({
    [item]: Object.assign(mine(table).get(param('id')), readChanges(body, fields as Record<string, Reader>)),
  }));
}

type Change<Row> = Pick<Collection<Row>, 'table' | 'path' | 'item'> & { fields: Partial<Fields<Row>> };

export function removing<Row>({ table, path }: Pick<Collection<Row>, 'table' | 'path'>): Feature {
  return remove(`${path}/:id`, ({ mine, param }) => mine(table).remove(param('id')));
}

/** A record that belongs to another one of the account. */
export type PartOf<Row> = Row & { parentId: number };

/** Adds a part to the record that the path names. */
export function addingTo<Row>({
  parent,
  table,
  path,
  item,
  fields,
}: {
  parent: Table<{ id: number }>;
  table: Table<PartOf<Row>>;
  path: string;
  item: string;
  fields: Fields<Row>;
}): Feature {
  return post(path, ({ mine, param, body }) => {
    const parentId = mine(parent).get(param('id')).id;
    return { [item]: mine(table).add({ ...readFields(body, fields), parentId } as unknown as New<PartOf<Row>>) };
  });
}

/** The parts of the record that the path names. */
export function partsOf<Row>(
  { mine, param }: Asked,
  table: Table<PartOf<Row>>,
  parent: Table<{ id: number }>,
): PartOf<Row>[] {
  const { id } = mine(parent).get(param('id'));
  return mine(table)
    .all()
    .filter((part) => part.parentId === id);
}

/** Takes the user's word on what was prepared for them; it stays where it is, and nothing is sent or bought. */
export function reviewing<Name extends string, Row extends Record<Name, string>>(
  path: string,
  table: Table<Row>,
  name: Name,
): Feature {
  return patch(`${path}/:id/review`, ({ mine, param, body }) => ({
    record: Object.assign(mine(table).get(param('id')), { [name]: `review_${readFields(body, { review }).review}` }),
  }));
}

export const review: Reader<Review> = needed(oneOf(['approved', 'rejected'], undefined));
