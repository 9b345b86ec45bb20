import { uid } from '../util/id';
import { objectStore } from '../util/object-store';
import { todayNum } from '../util/time';
import { onAccountChange } from './account';
import type { Owned } from './app-state';
import { wipeFetched, writeFirst } from './fetched-files';
import { currentOwnerEmail, owned } from './owner';

/** A file that somebody keeps in the app, on this device alone. An older version didn't say whose it is. */
export interface LibraryFile extends Owned {
  id: string;
  name: string;
  size: number;
  /** The media type; empty when the file has none. */
  type: string;
  addedAt: string;
  blob: Blob;
}

/** Runs one request on the files that the user keeps in the app. */
export const withFiles = objectStore('bexaro-vorla-v2', 'library', { keyPath: 'id' });

export async function libraryAdd(file: File): Promise<LibraryFile> {
  const { name, size, type } = file;
  const added: LibraryFile = owned({ id: uid(), name, size, type, addedAt: todayNum(), blob: file });
  await writeFirst(() => withFiles('readwrite', (files) => files.put(added), 'db-put-failed'));
  return added;
}

/** The files of who uses the app now, and those that are nobody's, without their content, by the order of their ids. */
export async function libraryList(): Promise<Omit<LibraryFile, 'blob' | keyof Owned>[]> {
  const owner = currentOwnerEmail();
  const files = await everybodysFiles();
  return files
    .filter(({ ownerEmail }) => !ownerEmail || ownerEmail === owner)
    .map(({ id, name, size, type, addedAt }) => ({ id, name, size, type, addedAt }));
}

export function everybodysFiles(): Promise<LibraryFile[]> {
  return withFiles('readonly', (files) => files.getAll(), 'db-list-failed');
}

export async function libraryGet(id: string): Promise<LibraryFile | null> {
  const file = await withFiles<LibraryFile | undefined>('readonly', (files) => files.get(id), 'db-get-failed');
  return file ?? null;
}

export async function libraryDelete(id: string): Promise<true> {
  await withFiles('readwrite', (files) => files.delete(id), 'db-del-failed');
  return true;
}

/**
 * Empties the library, and takes along what was fetched from an account. False when that failed, and never an error: a
 * sign-out goes on all the same.
 */
export function libraryWipe(): Promise<boolean> {
  return Promise.all([withFiles('readwrite', (files) => files.clear(), 'db-wipe-failed'), wipeFetched()]).then(
    () => true,
    () => false,
  );
}

/** A guest's files go to the account that signs in, as their records do. */
onAccountChange(() => {
  const ownerEmail = currentOwnerEmail();
  if (!ownerEmail) return;
  const handOver = (files: IDBObjectStore) => {
    const guests = files.openCursor();
    guests.onsuccess = () => {
      const file: LibraryFile | undefined = guests.result?.value;
      if (file?.ownerEmail === '') guests.result?.update({ ...file, ownerEmail });
      guests.result?.continue();
    };
    return guests;
  };
  // Where it fails, they stay nobody's, and in view.
  withFiles('readwrite', handOver, 'db-put-failed').catch(console.error);
});
