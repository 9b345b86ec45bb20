/*
 * Checks that the note on syncing and the empty list agree about where the conversations are. Each
 * case lays some fields over the blank sync record, opens the screen and reads both texts.
 */
import { beforeEach, expect, test } from 'vitest';
import { t } from '../../shell/kit/language';
import { byId } from '../../shell/kit/page';
import { showScreen } from '../../shell/screens';
import type { TextKey } from '../../shell/strings';
import type { SyncRecord } from '../../store/app-state';
import { replaceState, state } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { showPage } from '../../testing/page';
import './chats-screen';

beforeEach(() => {
  showPage();
  replaceState(blankState());
  // Somebody is signed in, so that the cases differ by the sync record alone.
  signInAs('a@example.com');
});

const synced = { lastSyncAt: '2026-03-05T10:00:00.000Z', lastPullAt: '2026-03-05T10:00:00.000Z' };

// The last two columns are the expected note and list. With `{}` nothing has been heard yet, so
// conversations may still come; a finished probe or an error is enough for the list to call itself
// empty, even without a successful sync.
test.each<[string, Partial<SyncRecord>, note: TextKey, list: TextKey]>([
  ['before the first round has ended', {}, 'syncNotYet', 'chatsComing'],
  ['after a good one', { status: 'enabled', ...synced }, 'syncEnabledNote', 'chatsEmpty'],
  ['after a check that failed', { status: 'unavailable', ...synced }, 'syncInterrupted', 'chatsEmpty'],
  ['with a platform that does not sync', { lastProbeAt: '05/03/2026' }, 'syncDisabledNote', 'chatsEmpty'],
  ['with too old a version', { status: 'error', reason: 'SYNC_VERSION_TOO_OLD' }, 'syncTooOld', 'chatsEmpty'],
])('%s, the list says where the conversations are', (_, sync, note, list) => {
  Object.assign(state.sync, sync);
  showScreen('chats');
  expect(byId('syncNote').textContent).toContain(t(note));
  // Compared in full, so nothing else may stand in the list, such as a workspace's name.
  expect(byId('chatsList').textContent).toBe(t(list));
});
