/*
 * Checks what stays on the device after a full wipe and after a sign-out. Before each test the
 * storage gets entries under keys that a wipe must clear and one under a key it must leave, and
 * the state gets a guest's and an account's conversation. The tests then compare the stored keys,
 * the returned counts and the live state, also with full storage and without a file library.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { accountMark } from './account';
import { newConversation } from './conversations';
import { libraryAdd, libraryList } from './file-library';
import { BACKUP_KEY, CORRUPT_KEY, KEY } from './key-value-store';
import { replaceState, state } from './live-state';
import { load } from './persistence';
import { blankState } from './state-fields';
import { PLATFORM_LIBRARY_KEY, signOutWipe, wipeAll } from './wipes';

const OTHER_KEY = 'bexaro.avatar.settings.v1';
const WIPED_KEYS = [KEY, BACKUP_KEY, CORRUPT_KEY, PLATFORM_LIBRARY_KEY];

beforeEach(() => {
  localStorage.clear();
  for (const key of [CORRUPT_KEY, PLATFORM_LIBRARY_KEY, OTHER_KEY]) localStorage.setItem(key, 'بيني وبينك');
  replaceState({ ...blankState(), deviceId: 'this-device' });
  newConversation();
  Object.assign(state, { role: 'user', userEmail: 'layan@example.com' });
  newConversation();
});

test('the full wipe leaves nothing readable of any account, also when the blank state finds no room', () => {
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError');
  });
  // One conversation was made before the account was set and one after; the count of 2 takes in
  // both.
  expect(wipeAll()).toMatchObject({ conversations: 2, tasks: 0 });
  full.mockRestore();
  expect(stillStored()).toEqual([]);

  newConversation();
  wipeAll();
  // This time the blank state could be saved, so the backup stays, and `load` below must read a
  // blank state from it.
  expect(stillStored()).toEqual([BACKUP_KEY]);
  load();
  expect(state).toEqual({ ...blankState(), deviceId: 'this-device' });
});

test('a sign-out takes the state and the files from the device, whatever becomes of the file library', async () => {
  await libraryAdd(new File(['…'], 'photo.png'));
  const sameAccount = accountMark();
  expect(await signOutWipe()).toMatchObject({ conversations: 2, libraryCleared: true, localKeysRemoved: WIPED_KEYS });
  expect(await libraryList()).toEqual([]);
  expect(stillStored()).toEqual([]);
  expect(localStorage.getItem(OTHER_KEY)).not.toBeNull();
  expect(state).toEqual({ ...blankState(), deviceId: 'this-device' });
  // The mark was taken before the wipe, so work begun under the old account can tell that its
  // account is gone.
  expect(sameAccount()).toBe(false);

  const missing = vi.spyOn(window, 'indexedDB', 'get').mockReturnValue(undefined as unknown as IDBFactory);
  expect(await signOutWipe()).toMatchObject({ libraryCleared: false, localKeysRemoved: WIPED_KEYS });
  missing.mockRestore();
});

function stillStored(): string[] {
  return WIPED_KEYS.filter((key) => localStorage.getItem(key) !== null);
}
