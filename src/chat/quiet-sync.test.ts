import { expect, test, vi } from 'vitest';
import { replaceState } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { showPage } from '../testing/page';
import { syncQuietly } from './quiet-sync';

test('a round that was asked for during another one follows it', async () => {
  showPage();
  replaceState(blankState());
  const merged = { applied: 0, skipped: 0, restored: 0, trashed: 0 };
  const syncNow = vi.fn(async () => ({ ok: true, merged }));
  syncNow.mockResolvedValueOnce({ ok: false, reason: 'ALREADY_RUNNING' } as never);
  window.BexaroPlatform = { syncNow } as unknown as Window['BexaroPlatform'];
  await syncQuietly();
  await syncQuietly();
  expect(syncNow).toHaveBeenCalledTimes(3);
});
