import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { BACKUP_KEY, KEY } from './key-value-store';
import { state } from './live-state';
import { load, retrySave, save, storage } from './persistence';
import { blankState, firstRunSeed } from './state-fields';

const CORRUPT_KEY = `${KEY}.corrupt`;
const good = JSON.stringify({ version: 2, userName: 'ليان', conversations: [{ id: 'c1', messages: [] }] });
const cutOff = good.slice(0, 60);

beforeEach(() => {
  localStorage.clear();
  vi.useFakeTimers();
  storage.onSaveError = vi.fn();
});

afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

function stored(): Record<string, string | null> {
  return Object.fromEntries([KEY, BACKUP_KEY, CORRUPT_KEY].map((key) => [key, localStorage.getItem(key)]));
}

test('a fresh device is blank and nothing is written', () => {
  load();
  expect(state).toEqual(blankState());
  expect(localStorage.length).toBe(0);
});

test('the first-run seed becomes a whole state under both keys', () => {
  localStorage.setItem(KEY, JSON.stringify(firstRunSeed()));
  load();
  expect(Object.keys(state)).toEqual(Object.keys(blankState()));
  expect(state.settings).toMatchObject({ wipeProtection: true, micConsent: false });
  expect(state.deviceId).toHaveLength(36);
  expect(stored()).toEqual({ [KEY]: JSON.stringify(state), [BACKUP_KEY]: JSON.stringify(state), [CORRUPT_KEY]: null });
});

test('a start that changes nothing writes nothing', () => {
  localStorage.setItem(KEY, good);
  load();
  const write = vi.spyOn(Storage.prototype, 'setItem');
  load();
  expect(write).not.toHaveBeenCalled();
  expect(storage.lastSaveOk).toBe(true);
});

test.each([cutOff, '[1]', 'null', '7'])('the unreadable text %s is set aside and the backup takes over', (text) => {
  localStorage.setItem(KEY, text);
  localStorage.setItem(BACKUP_KEY, good);
  load();
  expect(state.userName).toBe('ليان');
  expect(storage.restoredFromBackup).toBe(true);
  expect(stored()).toEqual({ [KEY]: JSON.stringify(state), [BACKUP_KEY]: JSON.stringify(state), [CORRUPT_KEY]: text });
});

test('with both copies unreadable the text is kept until the next save, and beside it after that', () => {
  localStorage.setItem(KEY, cutOff);
  localStorage.setItem(BACKUP_KEY, '{');
  load();
  expect(state).toEqual(blankState());
  expect(stored()).toEqual({ [KEY]: cutOff, [BACKUP_KEY]: '{', [CORRUPT_KEY]: cutOff });
  save();
  expect(localStorage.getItem(CORRUPT_KEY)).toBe(cutOff);
});

test.each([
  ['can not be read', 'getItem', good],
  ['is full, so that the unreadable text can not be set aside', 'setItem', cutOff],
] as const)('a store that %s is never overwritten, and that is told once', (_, operation, text) => {
  localStorage.setItem(KEY, text);
  const before = stored();
  const refusal = vi.spyOn(Storage.prototype, operation).mockImplementation(() => {
    throw new DOMException('refused', 'QuotaExceededError');
  });
  load();
  refusal.mockRestore();
  state.userName = 'سامر';
  save();
  vi.advanceTimersByTime(60000);
  save();
  expect(storage.onSaveError).toHaveBeenCalledTimes(1);
  expect(storage.lastSaveOk).toBe(false);
  expect(stored()).toEqual(before);
  retrySave();
  expect(storage.onSaveError).toHaveBeenCalledTimes(2);
});

test('failed saves are told once in 30 seconds, a failed retry always, and the backup keeps the last good text', () => {
  load();
  state.userName = 'ليان';
  save();
  const backup = localStorage.getItem(BACKUP_KEY);
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError');
  });
  state.userName = 'سامر';
  const told = () => vi.mocked(storage.onSaveError ?? vi.fn()).mock.calls.length;
  save();
  vi.advanceTimersByTime(10000);
  save();
  expect(told()).toBe(1);
  retrySave();
  expect(told()).toBe(2);
  vi.advanceTimersByTime(31000);
  save();
  expect(told()).toBe(3);
  expect(localStorage.getItem(BACKUP_KEY)).toBe(backup);
  expect(state.userName).toBe('سامر');
});
