/*
 * Runs loading and saving against the real `localStorage` under fake timers and compares the texts
 * under the three keys with the live state. State, write ban and time of the last told failure
 * live in modules and outlast a test, so each test first lays out the stored texts and then calls
 * `load`, which resets all of them. Changes are then made on `state` directly, and failures are
 * produced by spying on `Storage.prototype`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { published } from '.';
import { BACKUP_KEY, KEY } from './key-value-store';
import { state } from './live-state';
import { load, retrySave, save, saveNow, stateWritten, storage } from './persistence';
import { blankState, firstRunSeed } from './state-fields';

/**
 * Spelled out instead of imported, so that a changed key name makes these tests fail.
 */
const CORRUPT_KEY = `${KEY}.corrupt`;
const good = JSON.stringify({ version: 2, userName: 'ليان', conversations: [{ id: 'c1', messages: [] }] });
/**
 * Ends inside the conversations list, so it is no valid JSON.
 */
const cutOff = good.slice(0, 60);

beforeEach(() => {
  localStorage.clear();
  // The fake clock moves `Date.now()` too, which `saveNow` compares with the time of the last told
  // failure.
  vi.useFakeTimers();
  storage.onSaveError = vi.fn();
});

afterEach(() => {
  // A `setItem` left throwing would break the preparations of the next test.
  vi.restoreAllMocks();
  vi.useRealTimers();
});

function stored(): Record<string, string | null> {
  return Object.fromEntries([KEY, BACKUP_KEY, CORRUPT_KEY].map((key) => [key, localStorage.getItem(key)]));
}

test('a fresh device is blank and nothing is written', () => {
  load();
  expect(state).toEqual(blankState());
  // With no text found, `load` makes the blank state live without saving it.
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
  // Set up after the first `load`, which may write because migrating completes the short text. The
  // second finds exactly what the live state serializes to.
  const write = vi.spyOn(Storage.prototype, 'setItem');
  load();
  expect(write).not.toHaveBeenCalled();
  expect(storage.lastSaveOk).toBe(true);
});

// The first text fails to parse; the other three are valid JSON but hold no record.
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
  // `load` copies the newest text aside and doesn't save the blank state, so both originals are
  // still there.
  expect(stored()).toEqual({ [KEY]: cutOff, [BACKUP_KEY]: '{', [CORRUPT_KEY]: cutOff });
  saveNow();
  expect(localStorage.getItem(CORRUPT_KEY)).toBe(cutOff);
});

test.each([
  ['can not be read', 'getItem', good],
  ['is full, so that the unreadable text can not be set aside', 'setItem', cutOff],
] as const)('a store that %s is never overwritten, and that is told once', (_, operation, text) => {
  localStorage.setItem(KEY, text);
  // Read before the spy, since `stored` needs a working `getItem`.
  const before = stored();
  const refusal = vi.spyOn(Storage.prototype, operation).mockImplementation(() => {
    throw new DOMException('refused', 'QuotaExceededError');
  });
  load();
  // From here the store works again, so it is the write ban alone that keeps the old texts in
  // place.
  refusal.mockRestore();
  state.userName = 'سامر';
  saveNow();
  // Well past the 30 seconds of quiet: under a ban the time of the last failure is set to
  // infinity, so waiting doesn't bring a second message.
  vi.advanceTimersByTime(60000);
  saveNow();
  expect(storage.onSaveError).toHaveBeenCalledTimes(1);
  expect(storage.lastSaveOk).toBe(false);
  expect(stored()).toEqual(before);
  retrySave();
  expect(storage.onSaveError).toHaveBeenCalledTimes(2);
});

test('failed saves are told once in 30 seconds, a failed retry always, and the backup keeps the last good text', () => {
  load();
  state.userName = 'ليان';
  saveNow();
  const backup = localStorage.getItem(BACKUP_KEY);
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError');
  });
  state.userName = 'سامر';
  const told = () => vi.mocked(storage.onSaveError ?? vi.fn()).mock.calls.length;
  saveNow();
  vi.advanceTimersByTime(10000);
  saveNow();
  expect(told()).toBe(1);
  retrySave();
  expect(told()).toBe(2);
  // The retry at 10 seconds restarted the quiet time. This save comes at 41 seconds, 31 after it,
  // and is told again.
  vi.advanceTimersByTime(31000);
  saveNow();
  expect(told()).toBe(3);
  expect(localStorage.getItem(BACKUP_KEY)).toBe(backup);
  expect(state.userName).toBe('سامر');
});

test('what changes together is written once, after the frame that shows it, and only then sent', async () => {
  load();
  const written = () => JSON.parse(localStorage.getItem(KEY) ?? '{}').userName;
  const write = vi.spyOn(Storage.prototype, 'setItem');
  const sent: string[] = [];
  for (const name of ['ليان', 'سامر']) {
    state.userName = name;
    save();
    void stateWritten().then(() => sent.push(written()));
  }
  await Promise.resolve();
  // Even within the frame nothing is written: the key is still empty, which reads as `undefined`,
  // and neither promise has gone on.
  requestAnimationFrame(() => expect([written(), sent]).toEqual([undefined, []]));
  await vi.advanceTimersByTimeAsync(50);
  expect(sent).toEqual(['سامر', 'سامر']);
  // The backup copy goes through `setItem` as well, so only writes under the main key count.
  expect(write.mock.calls.filter(([key]) => key === KEY)).toHaveLength(1);
});

test.each([
  ['goes away', window, 'pagehide'],
  ['goes out of sight', document, 'visibilitychange'],
])('a page that %s has written its last change', (_, target, event) => {
  load();
  state.userName = 'ليان';
  save();
  // No timer is advanced, so only the event listener can have written the change.
  target.dispatchEvent(new Event(event));
  expect(localStorage.getItem(KEY)).toContain('ليان');
});

test('a hidden page and one without frames write all the same', () => {
  load();
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  state.userName = 'ليان';
  save();
  expect(localStorage.getItem(KEY)).toContain('ليان');
  // Otherwise the next `save` would write at once again and never reach the time limit for a
  // missing frame.
  hidden.mockRestore();
  vi.spyOn(window, 'requestAnimationFrame').mockReturnValue(0);
  state.userName = 'سامر';
  save();
  vi.advanceTimersByTime(1000);
  expect(localStorage.getItem(KEY)).toContain('سامر');
});

test('whoever changes something from outside has it on the device when the call returns', () => {
  load();
  const { id } = published.newConversation();
  // Neither time nor an event has passed since the call, so the write happened within it.
  expect(localStorage.getItem(KEY)).toContain(id);
});
