/*
 * Runs `syncQuietly` against a fake `BexaroPlatform.syncNow`, to check when rounds follow each
 * other and when a new language reaches the page.
 */
import { expect, test, vi } from 'vitest';
import { closeDialogs } from '../shell/kit/dialog';
import { infoModal } from '../shell/kit/dialogs';
import { applyLang } from '../shell/language';
import { replaceState, state } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { showPage } from '../testing/page';
import { syncQuietly } from './quiet-sync';

test('a round that was asked for during another one follows it', async () => {
  showPage();
  replaceState(blankState());
  const merged = { applied: 0, skipped: 0, restored: 0, trashed: 0 };
  const syncNow = vi.fn(async () => ({ ok: true, merged }));
  // Only the first call is refused, which marks a round as owed. The second succeeds, finds the
  // mark, clears it and makes the third: two calls of `syncQuietly`, three of `syncNow`.
  syncNow.mockResolvedValueOnce({ ok: false, reason: 'ALREADY_RUNNING' } as never);
  window.BexaroPlatform = { syncNow } as unknown as Window['BexaroPlatform'];
  await syncQuietly();
  await syncQuietly();
  expect(syncNow).toHaveBeenCalledTimes(3);
});

test('a language that the account brings closes nothing that is open', async () => {
  showPage();
  replaceState(blankState());
  applyLang();
  const syncNow = async () => {
    state.lang = 'en';
    return { ok: true, merged: { applied: 0, skipped: 0, restored: 0, trashed: 0 } };
  };
  window.BexaroPlatform = { syncNow } as unknown as Window['BexaroPlatform'];
  const { element } = infoModal('العنوان', '');
  await syncQuietly();
  // The state already says 'en' here, but the page must wait while the dialog is open.
  expect([element.isConnected, document.documentElement.lang]).toEqual([true, 'ar']);
  closeDialogs();
  // Polled, since the switch need not happen within `closeDialogs` itself.
  await expect.poll(() => document.documentElement.lang).toBe('en');
});
