/*
 * Drives the memory room in a real page against a faked platform whose account is the variable
 * `cards`. Tests change `cards` behind the room's back, tap buttons by their text, wait for words
 * in the room or the toast, and then look at the recorded calls. The last import is there for its
 * effect: it gives the room its content and its opening. Modules live on from test to test, so
 * `beforeEach` resets the state, the account and the fakes.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import type { MemoryCard } from '../../../platform/endpoints/memory';
import { PlatformError } from '../../../platform/platform-error';
import { t } from '../../../shell/kit/language';
import { byId } from '../../../shell/kit/page';
import { renderAll } from '../../../shell/redraw';
import { openRoom } from '../../../shell/rooms';
import { noteAccountChange } from '../../../store/account';
import { replaceState, state } from '../../../store/live-state';
import { handRecordsOver } from '../../../store/owner';
import { blankState } from '../../../store/state-fields';
import { collectSyncChanges } from '../../../store/sync/local-changes';
import { noteSyncRound } from '../../../store/sync/round-end';
import { addMemoryItem } from '../../../store/tasks-and-memory';
import { signInAs } from '../../../testing/account';
import { showPage } from '../../../testing/page';
import './memory-room';

/**
 * The fakes read this variable at each call, so a test that assigns it changes what the next
 * request finds, as another device would.
 */
let cards: MemoryCard[];
/** Comes in place of the cards. */
let answer: object | undefined;
const merged = { applied: 0, skipped: 0, restored: 0, trashed: 0 };
const platform = {
  fetchMemoryItems: vi.fn(async () => answer ?? { items: [...cards] }),
  fetchMemorySettings: vi.fn(async () => ({ settings: { autoCollect: false } })),
  saveMemorySettings: vi.fn(async (settings: object) => ({ settings })),
  fetchMemoryDuplicates: vi.fn(async () => {
    const ids = cards.map(({ id }) => id);
    // All cards count as doubles of one another, whatever their text: ids 1, 2 and 3 give one
    // group with a count of 3, and a single card gives no group.
    return { groups: ids.length > 1 ? [{ key: 'إربد', sample: 'إربد', count: ids.length, ids }] : [] };
  }),
  fetchHabitSuggestions: vi.fn(async () => ({ suggestions: [{ title: 'المشي', source: 'tasks', days: 4 }] })),
  saveMemoryItem: vi.fn(async () => ({})),
  deleteMemoryItem: vi.fn(async (id: number) => {
    // An id that is gone is answered with 404, which lets a test show that deleting such a card
    // still counts as done.
    if (!cards.some((card) => card.id === id)) throw new PlatformError('', 404);
    cards = cards.filter((card) => card.id !== id);
  }),
  syncNow: vi.fn(async () => {
    // The pause lets the caller store its promise before the round is noted. `deletionsSent` needs
    // that: the listener in account-memory skips its own read while `sending` is set.
    await Promise.resolve();
    noteSyncRound();
    return { ok: true, merged };
  }),
};

beforeEach(() => {
  // Forgets the recorded calls and leaves the implementations of the fakes in place.
  vi.clearAllMocks();
  answer = undefined;
  showPage();
  replaceState(blankState());
  signInAs('a@example.com');
  noteAccountChange();
  window.BexaroPlatform = platform as unknown as Window['BexaroPlatform'];
  cards = [1, 2, 3].map((id) => ({ id, text: 'إربد' }));
});

const room = () => byId('roomBody');
/**
 * A button's aria-label goes before its text, and the first match in the room is taken. If nothing
 * matches, no click happens and no error is thrown; the wait after it has to notice.
 */
const tap = (label: string) =>
  [...room().querySelectorAll('button')].find((one) => (one.ariaLabel ?? one.textContent)?.includes(label))?.click();
const shows = (text: string) => vi.waitFor(() => expect(room().textContent).toContain(text));
const says = (text: string) => vi.waitFor(() => expect(byId('toast').textContent).toContain(text));

test('a merge leaves one card, whatever was deleted since the cards were compared', async () => {
  openRoom('memory');
  await shows(t('memDupMerge'));
  // The room still shows a group of ids 1, 2 and 3, while card 1 is gone from the account. The
  // merge reads again, gets 2 and 3, keeps the first and deletes 3. Working from the shown ids it
  // would delete 2 and 3 and leave no card.
  cards = cards.slice(1);
  tap(t('memDupMerge'));
  await says(t('memDupMerged'));
  expect(platform.deleteMemoryItem.mock.calls).toEqual([[3]]);
  // The merged row remains as one that has left, until the room is opened again.
  expect(room().querySelector('#memDupList .left')?.textContent).toContain('إربد');
  openRoom('memory');
  await shows(t('memDupNone'));
  expect(cards).toHaveLength(1);
});

test('a merge waits for what this phone has deleted and not told yet', async () => {
  const item = addMemoryItem('إربد');
  item.syncState = 'clean';
  openRoom('memory');
  await shows(t('memDupMerge'));
  // The faked sync takes nothing out of the waiting deletions, so this one still waits after the
  // merge has read the groups. The merge then stops before it deletes a card, since the one it
  // would keep might be the one deleted here.
  byId('memoryList').querySelector('button')?.click();
  tap(t('memDupMerge'));
  await says(t('memDupFailed'));
  expect(platform.deleteMemoryItem).not.toHaveBeenCalled();
});

test('a deletion on the account is told to the devices, and one that was made elsewhere before is one', async () => {
  openRoom('memory');
  await shows(t('memGroupOther'));
  // The card is still on the screen but gone from the account, so the tap below runs into the 404
  // and must end in the same toast as a real deletion.
  cards = [];
  tap(`${t('del')}: إربد`);
  await says(t('memoryDeleted'));
  expect(platform.syncNow).toHaveBeenCalled();
  openRoom('memory');
  await shows(t('memServerEmpty'));
});

test('what was deleted while the account could not be reached goes out before a retry reads the cards', async () => {
  const item = addMemoryItem('إربد');
  item.syncState = 'clean';
  answer = { ok: false };
  openRoom('memory');
  await shows(t('memLoadFailed'));
  // The first sync fails, so the deletion made next is still waiting when the retry is tapped.
  platform.syncNow.mockRejectedValueOnce(new Error('offline'));
  byId('memoryList').querySelector('button')?.click();
  await says(t('memoryDeleted'));
  answer = undefined;
  // The second sync stands for one that delivers the deletion: the account loses its cards and
  // nothing waits any longer. It notes its round while `deletionsSent` is still in progress.
  platform.syncNow.mockImplementationOnce(async () => {
    await Promise.resolve();
    cards = [];
    state.sync.deleted = [];
    noteSyncRound();
    return { ok: true, merged };
  });
  // Counting starts at the retry, without the failed read of the opening.
  platform.fetchMemoryItems.mockClear();
  tap(t('retry'));
  await shows(t('memServerEmpty'));
  // One read, made after the sync. A second would mean that the end of the round had started a
  // read of its own beside the retry.
  expect(platform.fetchMemoryItems).toHaveBeenCalledTimes(1);
});

test('an answer without use is a failure, and one without cards is none', async () => {
  answer = { ok: false };
  openRoom('memory');
  await shows(t('memLoadFailed'));
  // An object without `items` reads as an account with no cards, unlike the `ok: false` before it.
  answer = {};
  tap(t('retry'));
  await shows(t('memServerEmpty'));
});

test('an opening asks once, and redraws ask for nothing and lose no typed text', async () => {
  openRoom('memory');
  await shows('المشي');
  expect(platform.fetchHabitSuggestions).toHaveBeenCalledTimes(1);
  await userEvent.fill(byId('memoryText'), 'نصف جملة');
  // The calls of the opening are wiped, so any call found after ten redraws was caused by drawing.
  vi.clearAllMocks();
  for (let times = 0; times < 10; times++) renderAll();
  expect(Object.values(platform).flatMap((call) => call.mock.calls as unknown[])).toEqual([]);
  expect((byId('memoryText') as HTMLInputElement).value).toBe('نصف جملة');
  // Text typed under one account must not show under the next, so the field is empty after the
  // change.
  signInAs('b@example.com');
  noteAccountChange();
  renderAll();
  expect((byId('memoryText') as HTMLInputElement).value).toBe('');
});

test('what the user wants on this phone alone stays there, and the end of a long text is named', async () => {
  // An empty name stands for a guest here, and no request may go out until the account signs in
  // further down.
  signInAs('');
  noteAccountChange();
  openRoom('memory');
  const add = async (text: string) => {
    await userEvent.fill(byId('memoryText'), text);
    byId('memoryAdd').click();
  };
  // 180 letters and a word of 7 make 187. The note has to quote just that last word, the part
  // beyond the first 180.
  await userEvent.fill(byId('memoryText'), `${'ا'.repeat(180)}النهاية`);
  expect(room().textContent).toContain('«النهاية»');
  await add('للحساب');
  // Turns the switch off between the two texts, so the second is stored as one that stays on the
  // device.
  tap(t('rememberMe'));
  await add('لهذا الهاتف');
  expect(Object.values(platform).flatMap((call) => call.mock.calls as unknown[])).toEqual([]);
  signInAs('a@example.com');
  // Hands the guest's records to the account that has just signed in. Both texts are in the state
  // then, but the changes to be sent hold the first alone.
  handRecordsOver('');
  const sent = collectSyncChanges().changes.filter(({ kind }) => kind === 'memory');
  expect(sent.map(({ data }) => data?.text)).toEqual(['للحساب']);
});

test('a habit is kept as a card once, and leaves the list', async () => {
  openRoom('memory');
  await shows('المشي');
  tap(t('memHabitSave'));
  // The second tap comes while the first is still at work. The fake adds nothing to `cards`, so
  // the lookup in `rememberOnce` could not prevent a second save; the tap itself must have no
  // effect.
  tap(t('memHabitSave'));
  await says(t('memHabitSaved'));
  openRoom('memory');
  expect(platform.saveMemoryItem.mock.calls).toEqual([['عادتي اليومية: المشي', 'tasks']]);
});
