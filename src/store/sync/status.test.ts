/*
 * Runs syncProbe against five kinds of platform client and checks the status and reason it notes.
 * Each case starts from a blank state with an earlier sync time and a pending deletion, neither of
 * which the probe may touch.
 */
import { beforeEach, expect, test } from 'vitest';
import { replaceState, state } from '../live-state';
import { blankState } from '../state-fields';
import { syncProbe } from './status';

beforeEach(() => replaceState(blankState()));

test.each([
  ['no platform client', undefined, 'disabled', 'NO_PLATFORM'],
  ['a platform that syncs', { getSyncStatus: async () => ({ ok: true, counts: { task: 2 } }) }, 'enabled', ''],
  ['one that does not', { getSyncStatus: async () => ({ ok: false }) }, 'disabled', 'SYNC_UNAVAILABLE'],
  ['one that fails', { getSyncStatus: () => Promise.reject(new Error('HTTP 404')) }, 'unavailable', 'PROBE_FAILED'],
  ['an older client', { getServerHistory: async () => ({ messages: [{}] }) }, 'disabled', 'NO_SYNC_ENDPOINT'],
])('the probe finds %s, and keeps what the rounds noted', async (_, platform, status, reason) => {
  const deleted = [{ kind: 'task', clientId: 't', localId: null }];
  Object.assign(state.sync, { lastSyncAt: '2026-03-05T10:00:00.000Z', deleted });
  // Set in every case, also to undefined, so that no case meets the client of the one before.
  window.BexaroPlatform = platform as unknown as Window['BexaroPlatform'];
  expect(await syncProbe()).toMatchObject({ status, lastSyncAt: '2026-03-05T10:00:00.000Z' });
  expect(state.sync).toMatchObject({ status, reason, deleted });
});
