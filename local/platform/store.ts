import { closeSync, fsyncSync, mkdirSync, openSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { CannotStart } from './cannot-start';

/** All collections of the local platform, in one file. Only one server at a time may use a file. */
export interface Store {
  /** The rows of a collection, oldest first: changed in place, kept by the next `save`. */
  rows<Row>(collection: string): Row[];
  /** Of all collections. */
  names(): string[];
  remove<Row>(collection: string, leaves: (row: Row) => boolean): void;
  /** A number that no record had before, also none that is gone. */
  nextId(): number;
  save(): void;
}

/** A row that belongs to one account. */
export interface OwnedRow {
  owner: string;
}

export function openStore(file: string): Store {
  const collections = read(file);

  function rows<Row>(collection: string): Row[] {
    const known = collections.get(collection);
    if (known) return known as Row[];
    const none: Row[] = [];
    collections.set(collection, none);
    return none;
  }

  return {
    rows,
    names: () => [...collections.keys()],
    remove: <Row>(collection: string, leaves: (row: Row) => boolean) => {
      const staying = rows<Row>(collection).filter((row) => !leaves(row));
      collections.set(collection, staying);
    },
    nextId() {
      const [counter] = rows<{ last: number }>('ids');
      if (counter) return ++counter.last;
      rows('ids').push({ last: 1 });
      return 1;
    },
    save: () => write(file, JSON.stringify(Object.fromEntries(collections))),
  };
}

/** The account's own rows of a collection; nobody reads another's. */
export function ownRows<Row extends OwnedRow>(store: Store, collection: string, account: string): Row[] {
  return store.rows<Row>(collection).filter((row) => row.owner === account);
}

function read(file: string): Map<string, unknown[]> {
  try {
    return new Map(Object.entries(JSON.parse(readFileSync(file, 'utf8'))));
  } catch (error) {
    if (error instanceof Error && 'code' in error && error.code === 'ENOENT') return new Map();
    throw new CannotStart(`${file} is no readable data file. Move it away to start with an empty one.`);
  }
}

/** Replaces the file in one step, so that a crash leaves the old or the new one, never half of either. */
function write(file: string, text: string): void {
  mkdirSync(dirname(file), { recursive: true });
  const next = `${file}.new`;
  const handle = openSync(next, 'w', 0o600);
  try {
    writeFileSync(handle, text);
    fsyncSync(handle);
  } finally {
    closeSync(handle);
  }
  renameSync(next, file);
}
