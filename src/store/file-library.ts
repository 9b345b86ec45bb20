import { uid } from '../util/id';
import { objectStore } from '../util/object-store';
import { todayNum } from '../util/time';

/** A file that the user keeps in the app. It belongs to the device, not to an account. */
export interface LibraryFile {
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
  const added: LibraryFile = { id: uid(), name, size, type, addedAt: todayNum(), blob: file };
  await withFiles('readwrite', (files) => files.put(added), 'db-put-failed');
  return added;
}

/** All files without their content, by the order of their ids. */
export async function libraryList(): Promise<Omit<LibraryFile, 'blob'>[]> {
  const files = await withFiles<LibraryFile[]>('readonly', (all) => all.getAll(), 'db-list-failed');
  return files.map(({ id, name, size, type, addedAt }) => ({ id, name, size, type, addedAt }));
}

export async function libraryGet(id: string): Promise<LibraryFile | null> {
  const file = await withFiles<LibraryFile | undefined>('readonly', (files) => files.get(id), 'db-get-failed');
  return file ?? null;
}

export async function libraryDelete(id: string): Promise<true> {
  await withFiles('readwrite', (files) => files.delete(id), 'db-del-failed');
  return true;
}

/** Empties the library. False when that failed, and never an error: a sign-out goes on all the same. */
export function libraryWipe(): Promise<boolean> {
  return withFiles('readwrite', (files) => files.clear(), 'db-wipe-failed').then(
    () => true,
    () => false,
  );
}
