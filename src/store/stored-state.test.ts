import { beforeEach, expect, test, vi } from 'vitest';
import { BACKUP_KEY, CORRUPT_KEY, KEY } from './key-value-store';
import { replaceState, state } from './live-state';
import { storeText } from './own-texts';
import { isStateKept, load, prepareLoad, saveNow, storage } from './persistence';
import { hasSecondCopy, readSecondCopy } from './second-copy';
import { blankState, firstRunSeed } from './state-fields';
import { signOutWipe, wipeAll } from './wipes';

/*
 * The phone ends the app: the key-value store falls back to what it held a minute ago.
 */

beforeEach(async () => {
  localStorage.clear();
  replaceState(blankState());
  await saveName('ليان');
});

test('what was saved last is there again after the phone ended the app', async () => {
  const onDisk = { ...localStorage };
  await saveName('سامر');
  expect(await nameAfterRestart(onDisk)).toBe('سامر');
  expect(localStorage.getItem(KEY)).toContain('سامر');
  expect(await nameAfterRestart({})).toBe('سامر');
});

test('a state that an older version of the app wrote since is the newest', async () => {
  const onDisk = { ...localStorage };
  await saveName('سامر');
  expect(await nameAfterRestart({ ...onDisk, [KEY]: JSON.stringify({ userName: 'ليان ومازن' }) })).toBe('ليان ومازن');
});

test('what finds no room beside a state of unknown origin is the newest all the same', async () => {
  localStorage.setItem(KEY, JSON.stringify({ userName: 'ليان ومازن' }));
  await prepareLoad();
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(function (this: Storage, key, text) {
    if (text.length > 100) throw new DOMException('full', 'QuotaExceededError');
    this[key] = text;
  });
  load();
  await saveName('سامر');
  full.mockRestore();
  expect(await nameAfterRestart({ ...localStorage })).toBe('سامر');
});

test('what other parts of the app keep is as it was when the phone was put away', async () => {
  localStorage.setItem('owed', 'since noon');
  await saveName('ليان');
  const onDisk = { ...localStorage };
  localStorage.removeItem('owed');
  localStorage.setItem('pin', '1234');
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  document.dispatchEvent(new Event('visibilitychange'));
  await vi.waitFor(async () => expect((await readSecondCopy(() => true))?.others).toEqual({ pin: '1234' }));
  hidden.mockRestore();
  expect(await nameAfterRestart(onDisk)).toBe('ليان');
  expect(localStorage.getItem('owed')).toBeNull();
  expect(localStorage.getItem('pin')).toBe('1234');
});

test('a wipe holds, also when the phone ended the app right after it', async () => {
  const onDisk = { ...localStorage };
  await signOutWipe();
  await secondCopyHolds('"userName":""');
  expect(await nameAfterRestart(onDisk)).toBe('');
  expect(localStorage.getItem(BACKUP_KEY)).not.toContain('ليان');
});

test('an object store that never answers holds no start up, and until then nothing is saved', async () => {
  vi.useFakeTimers({ now: Date.now() - 60_000 });
  const dead = vi.spyOn(IDBFactory.prototype, 'open').mockReturnValue({} as IDBOpenDBRequest);
  const prepared = prepareLoad();
  replaceState(blankState());
  saveNow();
  await vi.advanceTimersByTimeAsync(2500);
  await prepared;
  expect(load().userName).toBe('ليان');
  // Whoever waits for the copy learns that there is none.
  const hasCopy = hasSecondCopy();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await hasCopy).toBe(false);
  dead.mockRestore();
  vi.useRealTimers();
});

test('a newer second copy is waited for, however slowly the device gives it', async () => {
  const onDisk = { ...localStorage };
  await saveName('سامر');
  window.secondCopyMark = Promise.resolve((await readSecondCopy(() => true))?.mark);
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const restart = nameAfterRestart(onDisk);
  await vi.advanceTimersByTimeAsync(2500);
  const name = await restart;
  vi.useRealTimers();
  window.secondCopyMark = undefined;
  expect(name).toBe('سامر');
});

test('a text that was set aside makes room for the state and its backup', () => {
  const room = 5_200_000;
  localStorage.setItem(CORRUPT_KEY, 'x'.repeat(room / 2));
  state.instructions = 'ن'.repeat(room / 3);
  saveNow();
  expect(storage.lastSaveOk).toBe(true);
  expect(localStorage.getItem(BACKUP_KEY)).toBe(JSON.stringify(state));
  expect(localStorage.getItem(CORRUPT_KEY)).toBeNull();
});

test('of backup and second copy the newer one takes the place of a text that is gone', async () => {
  await whileCopyRefuses(() => {
    state.userName = 'سامر';
    saveNow();
  });
  localStorage.removeItem(KEY);
  expect(await nameAfterRestart({ ...localStorage })).toBe('سامر');

  await saveName('مازن');
  localStorage.removeItem(BACKUP_KEY);
  localStorage.setItem(KEY, JSON.stringify(firstRunSeed()));
  expect(await nameAfterRestart({ ...localStorage })).toBe('مازن');
});

test.each([
  ['signs out', signOutWipe],
  ['wipes everything', wipeAll],
])('what somebody who %s wiped stays away, also when the second copy could not be emptied', async (_, wipe) => {
  await whileCopyRefuses(wipe);
  expect(await nameAfterRestart({ ...localStorage })).toBe('');
});

/** What a key-value store takes, in characters. */
const ROOM = 5_200_000;

test('a long state takes the place of its backup, and so does what other parts of the app keep', async () => {
  state.instructions = 'ن'.repeat(ROOM * 0.45);
  await saveName('سامر');
  expect(localStorage.getItem(BACKUP_KEY)).toBe(localStorage.getItem(KEY));
  expect(storeText('ticket', 'ن'.repeat(ROOM * 0.2))).toBeUndefined();
  expect(localStorage.getItem(BACKUP_KEY)).toBeNull();

  state.instructions = 'ن'.repeat(ROOM * 0.7);
  await saveName('مازن');
  expect([storage.lastSaveOk, localStorage.getItem(BACKUP_KEY)]).toEqual([true, null]);
  expect(await nameAfterRestart({ ...localStorage })).toBe('مازن');
});

test('a state that fills the key-value store to its end leaves room for what other parts of the app keep', async () => {
  state.instructions = 'ن'.repeat(ROOM * 0.99);
  await saveName('سامر');
  await hasSecondCopy();
  expect([storage.lastSaveOk, storeText('ticket', 'ن'.repeat(ROOM * 0.1))]).toEqual([true, undefined]);
  expect(await nameAfterRestart({ ...localStorage })).toBe('سامر');
  expect(localStorage.getItem('ticket')).toHaveLength(ROOM * 0.1);
});

test('a state that has outgrown the key-value store lives in the object store, and the start waits for that', async () => {
  state.instructions = 'ن'.repeat(ROOM * 0.9);
  await saveName('سامر');
  state.instructions = 'ن'.repeat(ROOM * 1.1);
  await saveName('مازن');
  expect([storage.lastSaveOk, await isStateKept()]).toEqual([false, true]);
  expect(storeText('ticket', 'ن'.repeat(ROOM * 0.2))).toBeUndefined();

  const onDisk = { ...localStorage };
  const broken = vi.spyOn(IDBFactory.prototype, 'open').mockImplementation(() => {
    throw new Error('for now');
  });
  expect(await nameAfterRestart(onDisk)).toBe('');
  state.userName = 'ليان';
  saveNow();
  broken.mockRestore();
  expect({ ...localStorage }).toEqual(onDisk);
  expect(await nameAfterRestart(onDisk)).toBe('مازن');
  expect(localStorage.getItem('ticket')).toHaveLength(ROOM * 0.2);

  state.instructions = '';
  await saveName('ليان');
  expect(await nameAfterRestart({ ...localStorage })).toBe('ليان');
});

test('what found no room anywhere is stored once somebody comes back, who may have made some', async () => {
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError');
  });
  await whileCopyRefuses(() => {
    state.userName = 'سامر';
    saveNow();
  });
  full.mockRestore();
  document.dispatchEvent(new Event('visibilitychange'));
  await vi.waitFor(() => expect(localStorage.getItem(KEY)).toContain('سامر'));
});

test('what another part of the app keeps outlives the end of the app in the foreground', async () => {
  const onDisk = { ...localStorage };
  storeText('ticket', 'sent');
  await vi.waitFor(async () => expect((await readSecondCopy(() => true))?.others).toMatchObject({ ticket: 'sent' }));
  expect(await nameAfterRestart(onDisk)).toBe('ليان');
  expect(localStorage.getItem('ticket')).toBe('sent');
});

async function whileCopyRefuses(work: () => unknown): Promise<void> {
  const refused = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('refused', 'UnknownError');
  });
  await work();
  await hasSecondCopy();
  refused.mockRestore();
}

async function saveName(name: string): Promise<void> {
  state.userName = name;
  saveNow();
  await secondCopyHolds(`"userName":"${name}"`);
}

async function secondCopyHolds(text: string): Promise<void> {
  await vi.waitFor(async () => expect((await readSecondCopy(() => true))?.text).toContain(text), 10_000);
}

async function nameAfterRestart(onDisk: object): Promise<string> {
  localStorage.clear();
  for (const [key, text] of Object.entries(onDisk)) localStorage.setItem(key, text);
  await prepareLoad();
  return load().userName;
}
