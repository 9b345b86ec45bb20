/*
 * Tells the screens how the sync stands and finds out whether the platform offers one. The probe
 * asks the platform client, writes its finding into state.sync and saves it. The readers go
 * through syncStatus, which fills gaps in the stored record, and draw their conclusions from the
 * combination of status, reason and times.
 */
import { isNumber } from '../../util/number';
import { todayNum } from '../../util/time';
import { accountMark } from '../account';
import type { SyncRecord } from '../app-state';
import { state } from '../live-state';
import { save } from '../persistence';
import { isGuest } from '../roles';
import { blankState } from '../state-fields';

/** How the sync stands, for the screens. */
export interface SyncStatusSnapshot extends Omit<SyncRecord, 'settingsSynced' | 'conflicts' | 'deleted'> {
  label: 'syncEnabledNote' | 'syncDisabledNote';
}

export function syncStatus(): SyncStatusSnapshot {
  // A state without a sync record gets a blank one, so even reading the status can change the
  // state.
  state.sync ??= blankState().sync;
  const { sync } = state;
  return {
    status: sync.status || 'disabled',
    reason: sync.reason || 'NO_SYNC_ENDPOINT',
    lastProbeAt: sync.lastProbeAt || '',
    lastSyncAt: sync.lastSyncAt || '',
    lastPushAt: sync.lastPushAt || '',
    lastPullAt: sync.lastPullAt || '',
    pendingCount: isNumber(sync.pendingCount) ? sync.pendingCount : 0,
    conflictsCount: isNumber(sync.conflictsCount) ? sync.conflictsCount : 0,
    detail: sync.detail || '',
    since: sync.since || '',
    label: sync.status === 'enabled' ? 'syncEnabledNote' : 'syncDisabledNote',
  };
}

/** The platform itself has said that it doesn't sync; without a probe, nobody has asked it. */
export function isWithoutSync(): boolean {
  // A failed probe leaves the status unavailable and so does not count as a no. Neither does a
  // disabled status once any sync has been noted.
  const { status, reason, lastProbeAt, lastSyncAt } = syncStatus();
  return status === 'disabled' && reason !== 'GUEST_NO_SYNC' && lastProbeAt !== '' && lastSyncAt === '';
}

/** What the account holds has not all come to this device yet, so nothing here can say that there is none. */
export function isFirstPullDue(): boolean {
  const { reason, lastPullAt } = syncStatus();
  // Stays true after a failed probe, since the account may hold more than is here. It turns false
  // when endPull notes the time of the last page.
  return !isGuest() && lastPullAt === '' && reason !== 'SYNC_VERSION_TOO_OLD' && !isWithoutSync();
}

/** Asks the platform whether it syncs at all, and notes the answer. Never rejects. */
export async function syncProbe(): Promise<SyncStatusSnapshot> {
  // Taken before the wait: if the account changes while the platform answers, the finding is
  // dropped, and the caller gets the status as it stands then.
  const sameAccount = accountMark();
  let found: Finding;
  try {
    found = await askPlatform();
  } catch (error) {
    // An error without a message, or a rejection with nothing, still yields a detail, namely
    // probe-failed.
    const detail = (error instanceof Error ? error.message : String(error ?? '')) || 'probe-failed';
    found = { status: 'unavailable', reason: 'PROBE_FAILED', detail };
  }
  if (sameAccount()) {
    // Writes only the finding and the probe time; sync times, conflicts and deletions stay.
    Object.assign(state.sync, found, { lastProbeAt: todayNum() });
    save();
  }
  return syncStatus();
}

type Finding = Pick<SyncRecord, 'status' | 'reason' | 'detail'>;

async function askPlatform(): Promise<Finding> {
  const platform = window.BexaroPlatform;
  // The sync endpoint goes first: a client that has it is not asked for its history, even when the
  // reply is a no.
  if (platform?.getSyncStatus) {
    const reply = await platform.getSyncStatus();
    if (reply?.ok)
      return { status: 'enabled', reason: '', detail: `sync-enabled:${JSON.stringify(reply.counts ?? {})}` };
    return { status: 'disabled', reason: 'SYNC_UNAVAILABLE', detail: reply?.error || 'sync-status-failed' };
  }
  if (platform?.getServerHistory) {
    // The count only goes into the detail. If this call rejects, syncProbe reports unavailable
    // instead of disabled.
    const messages = (await platform.getServerHistory())?.messages;
    const count = Array.isArray(messages) ? messages.length : 0;
    return { status: 'disabled', reason: 'NO_SYNC_ENDPOINT', detail: `history-read-only:${count} ${HISTORY_ONLY}` };
  }
  return { status: 'disabled', reason: 'NO_PLATFORM', detail: 'platform-unavailable' };
}

const HISTORY_ONLY =
  '— GET /api/vorla/assistant/history returns a flat read-only list (last 50 events, no thread structure, no merge id); ' +
  'no upload/merge endpoint exists, so cloud sync stays disabled. File export/import is the portability path.';
