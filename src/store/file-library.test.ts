/*
 * Runs the file library and the store of fetched files against IndexedDB, from adding and listing
 * to hand-over, lack of room and wiping. Both stores outlive a single test, so each begins as a
 * guest with a wipe that empties the two.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { signInAs } from '../testing/account';
import { noteAccountChange } from './account';
import { fetchedFile, keepFetched } from './fetched-files';
import { libraryAdd, libraryDelete, libraryGet, libraryList, libraryWipe, withFiles } from './file-library';

beforeEach(async () => {
  signInAs('');
  await libraryWipe();
});

test('a file is kept whole, and listed without its content', async () => {
  const bill = await libraryAdd(new File(['42 دينارًا'], 'فاتورة.txt'));
  const photo = await libraryAdd(new File(['…'], 'photo.png', { type: 'image/png' }));
  expect(await (await libraryGet(bill.id))?.blob.text()).toBe('42 دينارًا');
  // `getAll` returns records in the order of their keys, so the expected ones are sorted by id.
  const listed = [bill, photo]
    .map(({ blob: _, ownerEmail: __, ...file }) => file)
    .sort((a, b) => (a.id < b.id ? -1 : 1));
  expect(await libraryList()).toEqual(listed);
  // The size counts UTF-8 bytes: three for the digits and the space, two for each of the seven
  // Arabic code points, 17 in all.
  expect(bill).toMatchObject({ name: 'فاتورة.txt', type: '', size: 17 });

  expect(await libraryDelete(bill.id)).toBe(true);
  // IndexedDB reports success also when it deletes a key that isn't there.
  expect(await libraryDelete(bill.id)).toBe(true);
  expect(await libraryGet(bill.id)).toBeNull();
  expect(await libraryWipe()).toBe(true);
  expect(await libraryList()).toEqual([]);
});

test('everybody sees their own files, and a guest’s go to who signs in', async () => {
  const shown = async () => (await libraryList()).map(({ name }) => name).sort();
  const signIn = (email: string) => {
    signInAs(email);
    noteAccountChange();
  };
  const add = (name: string) => libraryAdd(new File(['…'], name));
  const { ownerEmail: _, ...unmarked } = await add('old');
  // This overwrites the record under the same id, now without `ownerEmail`. The hand-over takes
  // only an empty owner, so this file stays nobody's and in view for everybody.
  await withFiles('readwrite', (files) => files.put(unmarked), '');
  await add('guest');
  signIn('a@example.com');
  await add('a');
  expect(await shown()).toEqual(['a', 'guest', 'old']);
  signIn('');
  expect(await shown()).toEqual(['old']);
  signIn('b@example.com');
  expect(await shown()).toEqual(['old']);
  signIn('a@example.com');
  expect(await shown()).toEqual(['a', 'guest', 'old']);
});

test('a file that found no room is not told as kept, and one that was only fetched makes way for it', async () => {
  const put = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(function (this: IDBObjectStore) {
    const request = this.count();
    // The request is answered, and the device gives up only when it writes.
    request.onsuccess = () => this.transaction.abort();
    return request as unknown as IDBRequest<IDBValidKey>;
  });
  await expect(libraryAdd(new File(['…'], 'big.mp4'))).rejects.toThrow('db-put-failed');
  put.mockRestore();
  expect(await libraryList()).toEqual([]);

  await keepFetched('cat', new Blob(['…']));
  // Only the first try fails. The wipe then removes `cat`, and the second try uses the real `put`.
  vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementationOnce(() => {
    throw new DOMException('', 'QuotaExceededError');
  });
  await libraryAdd(new File(['…'], 'big.mp4'));
  expect(await fetchedFile('cat')).toBeUndefined();
});

test('of what was fetched from an account the newest hundred megabytes stay, for that account, until a wipe', async () => {
  let now = Date.now();
  // Each reading is one later, so no two files share a `keptAt` and the newest is certain.
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => now++);
  signInAs('a@example.com');
  for (const copy of ['old', 'next', 'new']) await keepFetched(copy, new Blob([new Uint8Array(40 * 1024 * 1024)]));
  clock.mockRestore();
  const kept = async () => {
    const sizes = ['old', 'next', 'new'].map(async (copy) => (await fetchedFile(copy))?.size);
    return (await Promise.all(sizes)).map(Boolean);
  };
  // Counted from the newest, 100 MB less 40 leaves 60, then 20, then 20 too few: `old` is the one
  // dropped.
  expect(await kept()).toEqual([false, true, true]);
  signInAs('b@example.com');
  expect(await kept()).toEqual([false, false, false]);
  // Back to the owner first, as otherwise the files would be out of view even without the wipe.
  signInAs('a@example.com');
  await libraryWipe();
  expect(await kept()).toEqual([false, false, false]);
});
