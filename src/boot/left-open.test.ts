import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { opening, openingMark } from '../shell/kit/account/opening-reads';
import { remoteSource } from '../shell/kit/account/remote-source';
import { t } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import { onRedraw, renderAll } from '../shell/redraw';
import { noteAccountChange } from '../store/account';
import { replaceState, state } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { signInAs } from '../testing/account';
import { showPage } from '../testing/page';
import { watchDays } from './left-open';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
let isHidden = false;
const merged = { applied: 0, skipped: 0, restored: 0, trashed: 0 };
const syncNow = vi.fn(async () => ({ ok: true, merged }));
const refreshSessionAsync = vi.fn(async (): Promise<object> => ({ me: { ok: true }, health: { reachable: true } }));
const redrawn = vi.fn();
const read = vi.fn(async () => ({}));

onRedraw(redrawn);
watchDays();

beforeEach(async () => {
  vi.useFakeTimers({ now: new Date('2027-01-05T10:00:00') });
  vi.spyOn(document, 'hidden', 'get').mockImplementation(() => isHidden);
  showPage();
  replaceState(blankState());
  signInAs('a@example.com');
  noteAccountChange();
  // Its first pull draws everything.
  state.sync.lastPullAt = '2027-01-04T10:00:00.000Z';
  window.BexaroPlatform = { syncNow, refreshSessionAsync } as unknown as Window['BexaroPlatform'];
  await leaveFor(0);
  // For the next account every place opens anew, once.
  renderAll();
  opening(remoteSource(read, () => {}).load);
  for (const effect of [syncNow, redrawn, read]) effect.mockClear();
});

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

async function leaveFor(away: number): Promise<void> {
  isHidden = true;
  document.dispatchEvent(new Event('visibilitychange'));
  await vi.advanceTimersByTimeAsync(away);
  isHidden = false;
  document.dispatchEvent(new Event('visibilitychange'));
  await vi.advanceTimersByTimeAsync(0);
}

test.each([
  { what: 'seconds', away: 10_000, effects: [0, 0, 0] },
  { what: 'two minutes', away: 2 * MINUTE, effects: [1, 1, 0] },
  { what: 'two hours', away: 2 * HOUR, effects: [1, 1, 1] },
  { what: 'a night', away: 20 * HOUR, effects: [1, 1, 1] },
])('who comes back after $what finds what is on view as it is now', async ({ away, effects }) => {
  await leaveFor(away);
  expect([read, syncNow, redrawn].map((effect) => effect.mock.calls.length)).toEqual(effects);
});

test.each([
  { what: 'at once', rest: MINUTE, effects: [0, 0, 0] },
  { what: 'after a rest', rest: 10 * MINUTE, effects: [1, 1, 0] },
  { what: 'after hours', rest: 3 * HOUR, effects: [1, 1, 1] },
])('who touches an app that lies open $what finds it as it is now', async ({ rest, effects }) => {
  await vi.advanceTimersByTimeAsync(rest);
  for (const _ of effects) window.dispatchEvent(new Event('pointerdown'));
  await vi.advanceTimersByTimeAsync(1000);
  expect([read, syncNow, redrawn].map((effect) => effect.mock.calls.length)).toEqual(effects);
});

test('the lists that somebody comes back to hours later are arranged anew before the first tap', async () => {
  const isSameOpening = openingMark();
  const drawn = new Promise((resolve) => redrawn.mockImplementationOnce(() => resolve(isSameOpening())));
  await leaveFor(2 * HOUR);
  expect(await drawn).toBe(false);
});

test('lists keep their order under who touches an app that lay open for hours, until the day ends', async () => {
  const isSameOpening = openingMark();
  await vi.advanceTimersByTimeAsync(3 * HOUR);
  window.dispatchEvent(new Event('pointerdown'));
  await vi.advanceTimersByTimeAsync(1000);
  expect([redrawn.mock.calls.length, isSameOpening()]).toEqual([1, true]);
  await vi.advanceTimersByTimeAsync(12 * HOUR);
  expect(isSameOpening()).toBe(false);
});

test('who comes back hours after their session has ended is told, and led to the sign-in', async () => {
  const ended = { ok: false, reason: 'NOT_SIGNED_IN' };
  refreshSessionAsync.mockResolvedValueOnce({ me: ended, health: { reachable: true } });
  await leaveFor(2 * HOUR);
  expect(byId('toast').textContent).toContain(t('sessionRestoreFailed'));
});

test('a day that begins in view is drawn anew, with what it brings', async () => {
  await vi.advanceTimersByTimeAsync(15 * HOUR);
  expect([read.mock.calls.length > 0, redrawn.mock.calls.length > 0]).toEqual([true, true]);
});
