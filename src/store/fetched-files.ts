import { objectStore } from '../util/object-store';
import type { Owned } from './app-state';
import { isOwn, owned } from './owner';

/** The content of a file that another phone of the account has sent. */
interface FetchedFile extends Owned {
  key: number;
  /** The account's id for it. */
  copy: string;
  blob: Blob;
}

/** Nobody sees how much room they take, and the account has them all. */
const MOST = 50;

const withFetched = objectStore('bexaro-vorla-v2-fetched', 'files', { keyPath: 'key', autoIncrement: true });

/** What was fetched once shows at each start, also without a network. */
export async function keepFetched(copy: string, blob: Blob): Promise<void> {
  await withFetched('readwrite', (files) => files.add(owned({ copy, blob })), 'db-put-failed');
  await dropFetched((_, place, { length }) => place < length - MOST);
}

export async function fetchedFile(copy: string): Promise<Blob | undefined> {
  return (await inOrder()).find((file) => file.copy === copy && isOwn(file))?.blob;
}

export async function dropFetched(isMeant: (file: FetchedFile, place: number, all: FetchedFile[]) => boolean) {
  const leaving = (await inOrder()).filter(isMeant);
  await Promise.all(leaving.map(({ key }) => withFetched('readwrite', (files) => files.delete(key), 'db-del-failed')));
}

export function wipeFetched(): Promise<undefined> {
  return withFetched('readwrite', (files) => files.clear(), 'db-wipe-failed');
}

function inOrder(): Promise<FetchedFile[]> {
  return withFetched('readonly', (files) => files.getAll(), 'db-list-failed');
}
