/*
 * Holds the three requests of the sync protocol: its status, a push of changes and a pull of one
 * page. A reader passes the `cursor` of one page to the next pull while `hasMore` is set. The
 * replies' fields are optional, so callers must reckon with missing ones.
 */
import type { SyncChange, SyncPulledChange, SyncPushResult } from '../store/sync/protocol';
import type { AnyRecord } from '../util/record';
import { path } from './path';
import { api, JSON_HEADERS, read } from './request';
import { DEFAULT_TIMEOUT_MS } from './transport';

/** The version of the sync protocol that this client speaks. */
const SYNC_VERSION = '1';

export interface SyncStatusReply {
  /** The platform keeps the account's records. */
  ok?: boolean;
  counts?: AnyRecord;
  error?: string;
}

export interface SyncPullPage {
  changes?: SyncPulledChange[];
  hasMore?: boolean;
  /** Names the next page. */
  cursor?: string;
}

export function getSyncStatus(): Promise<SyncStatusReply | null> {
  return read('/api/vorla/sync/status', DEFAULT_TIMEOUT_MS);
}

export function pushSync(changes: SyncChange[] = [], deviceId = ''): Promise<{ results?: SyncPushResult[] } | null> {
  const headers = { ...JSON_HEADERS, 'X-Sync-Version': SYNC_VERSION };
  return api('/api/vorla/sync/push', { method: 'POST', headers, body: JSON.stringify({ deviceId, changes }) });
}

export function pullSync(
  since = '',
  cursor?: string,
  limit?: number,
  timeoutMs = DEFAULT_TIMEOUT_MS,
): Promise<SyncPullPage | null> {
  // An empty cursor and a limit of 0 become `undefined` and are left out of the address, while an
  // empty `since` still appears as `since=`.
  const query = { since, cursor: cursor || undefined, limit: limit || undefined };
  return read(path`/api/vorla/sync/pull${query}`, timeoutMs);
}
