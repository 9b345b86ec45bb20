import { beforeEach, expect, test, vi } from 'vitest';
import { accountMark } from './account';
import { newConversation } from './conversations';
import { libraryAdd, libraryList } from './file-library';
import { replaceState, state } from './live-state';
import { BACKUP_KEY, CORRUPT_KEY, KEY } from './persistence';
import { blankState } from './state-fields';
import { PLATFORM_LIBRARY_KEY, signOutWipe, wipeAll } from './wipes';

const OTHER_KEY = 'bexaro.avatar.settings.v1';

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
  expect(wipeAll()).toMatchObject({ conversations: 2, tasks: 0 });
  full.mockRestore();
  expect(Object.keys(localStorage)).toEqual([OTHER_KEY]);

  newConversation();
  wipeAll();
  expect(Object.keys(localStorage).sort()).toEqual([OTHER_KEY, BACKUP_KEY].sort());
  expect(JSON.parse(localStorage.getItem(BACKUP_KEY) ?? '')).toEqual({ ...blankState(), deviceId: 'this-device' });
});

test('a sign-out takes the state and the files from the device, whatever becomes of the file library', async () => {
  await libraryAdd(new File(['…'], 'photo.png'));
  const sameAccount = accountMark();
  const localKeysRemoved = [KEY, BACKUP_KEY, CORRUPT_KEY, PLATFORM_LIBRARY_KEY];
  expect(await signOutWipe()).toMatchObject({ conversations: 2, libraryCleared: true, localKeysRemoved });
  expect(await libraryList()).toEqual([]);
  expect(Object.keys(localStorage)).toEqual([OTHER_KEY]);
  expect(state).toEqual({ ...blankState(), deviceId: 'this-device' });
  expect(sameAccount()).toBe(false);

  const missing = vi.spyOn(window, 'indexedDB', 'get').mockReturnValue(undefined as unknown as IDBFactory);
  expect(await signOutWipe()).toMatchObject({ libraryCleared: false, localKeysRemoved });
  missing.mockRestore();
});
