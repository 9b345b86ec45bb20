/*
 * Runs the sync check against four situations and reads the toast: a guest, a platform without
 * `syncNow`, a round that succeeds and one that is rejected. Role and platform are set before the
 * check, which reads both when it starts.
 */
import { beforeEach, expect, test } from 'vitest';
import { t } from '../../shell/kit/language';
import { replaceState, state } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { showPage } from '../../testing/page';
import { checkSync } from './sync-check';

beforeEach(() => {
  showPage();
  replaceState(blankState());
});

type SyncNow = () => Promise<{ ok: boolean }>;

// The guest has a working `syncNow` on purpose: the role must decide before the platform is asked.
// In the last row the error's own message must reach the user.
test.each<[string, string, SyncNow | undefined, string]>([
  ['a guest', 'guest', async () => ({ ok: true }), t('guestChatNote')],
  ['a platform without sync', 'user', undefined, t('syncDisabledNote')],
  ['a good round', 'user', async () => ({ ok: true }), t('syncEnabledNote')],
  ['a refusal', 'user', () => Promise.reject(new Error('رفضت المنصة المزامنة')), 'رفضت المنصة المزامنة'],
])('the sync check tells of %s', async (_, role, syncNow, told) => {
  Object.assign(state, { role });
  window.BexaroPlatform = { syncNow } as unknown as Window['BexaroPlatform'];
  await checkSync();
  expect(document.getElementById('toast')?.textContent).toContain(told);
});
