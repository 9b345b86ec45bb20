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
  const listed = [bill, photo]
    .map(({ blob: _, ownerEmail: __, ...file }) => file)
    .sort((a, b) => (a.id < b.id ? -1 : 1));
  expect(await libraryList()).toEqual(listed);
  expect(bill).toMatchObject({ name: 'فاتورة.txt', type: '', size: 17 });

  expect(await libraryDelete(bill.id)).toBe(true);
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

test('a file that found no room is not told as kept', async () => {
  const put = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(function (this: IDBObjectStore) {
    const request = this.count();
    // The request is answered, and the device gives up only when it writes.
    request.onsuccess = () => this.transaction.abort();
    return request as unknown as IDBRequest<IDBValidKey>;
  });
  await expect(libraryAdd(new File(['…'], 'big.mp4'))).rejects.toThrow('db-put-failed');
  put.mockRestore();
  expect(await libraryList()).toEqual([]);
});

test('of what was fetched from an account the newest fifty files stay, for that account, until the library is wiped', async () => {
  signInAs('a@example.com');
  for (let copy = 0; copy <= 50; copy++) await keepFetched(String(copy), new Blob([String(copy)]));
  const kept = () => Promise.all(['0', '1', '50'].map(async (copy) => (await fetchedFile(copy))?.text()));
  expect(await kept()).toEqual([undefined, '1', '50']);
  signInAs('b@example.com');
  expect(await kept()).toEqual([undefined, undefined, undefined]);
  signInAs('a@example.com');
  await libraryWipe();
  expect(await kept()).toEqual([undefined, undefined, undefined]);
});
