import { objectStore } from '../util/object-store';
import type { Owned } from './app-state';
import { isOwn, owned } from './owner';

/** The content of a file that another phone of the account has sent. */
interface FetchedFile extends Owned {
  /** The account's id for it. */
  copy: string;
  blob: Blob;
  keptAt: number;
}

/** In bytes, for all together: nobody sees how much they take, and the account has them all. */
const ROOM = 100 * 1024 * 1024;

const withFetched = objectStore('bexaro-vorla-v2-fetched', 'files', { keyPath: 'copy' });

/** What was fetched once shows at each start, also without a network. */
export async function keepFetched(copy: string, blob: Blob): Promise<void> {
  const file: FetchedFile = owned({ copy, blob, keptAt: Date.now() });
  await withFetched('readwrite', (files) => files.put(file), 'db-put-failed');
  let room = ROOM;
  const oldest = (await everybodys())
    .sort((one, other) => other.keptAt - one.keptAt)
    .filter(({ blob: { size } }) => {
      room -= size;
      return room < 0;
    });
  await drop(oldest);
}

export async function fetchedFile(copy: string): Promise<Blob | undefined> {
  const file = await withFetched<FetchedFile | undefined>('readonly', (files) => files.get(copy), 'db-get-failed');
  return file && isOwn(file) ? file.blob : undefined;
}

/** The account has only these files left. */
export async function keepOnlyFetched(copies: string[]): Promise<void> {
  await drop((await everybodys()).filter((file) => isOwn(file) && !copies.includes(file.copy)));
}

/** Writes what the device alone has. On a full one, what the account has too makes way. */
export function writeFirst<Result>(write: () => Promise<Result>): Promise<Result> {
  return write().catch(async () => {
    await wipeFetched();
    return write();
  });
}

export function wipeFetched(): Promise<undefined> {
  return withFetched('readwrite', (files) => files.clear(), 'db-wipe-failed');
}

function everybodys(): Promise<FetchedFile[]> {
  return withFetched('readonly', (files) => files.getAll(), 'db-list-failed');
}

async function drop(leaving: FetchedFile[]): Promise<void> {
  await Promise.all(
    leaving.map(({ copy }) => withFetched('readwrite', (files) => files.delete(copy), 'db-del-failed')),
  );
}
