import { nowIso } from '../../util/time';
import { visibleConversations } from '../conversations';
import { state } from '../live-state';
import { sharedMoment } from './clock';
import { waitingChanges } from './local-changes';
import { noteSettingsPulled } from './settings';
import { momentOf } from './sync-identity';

/** The time from which the next pull has to ask; empty for everything. */
export function startPull(): string {
  // From a time that is still to come, nothing would be new until then.
  if (momentOf(state.sync.since) > sharedMoment()) state.sync.since = '';
  for (const conversation of visibleConversations()) {
    if (!conversation.missedMessages || conversation.trashed) continue;
    // It came back from the trash, and the messages that it did not take there lie before the last pull.
    conversation.missedMessages = undefined;
    state.sync.since = '';
  }
  return state.sync.since;
}

/** The last page is merged: the next pull begins at this moment, and what no page has brought the platform doesn't have. */
export function endPull(resumeAt: number): void {
  const { sync } = state;
  const now = nowIso();
  Object.assign(sync, { status: 'enabled', reason: '', lastPullAt: now, lastSyncAt: now });
  // A device that comes late brings old records with their old times.
  if (resumeAt > momentOf(sync.since)) sync.since = new Date(resumeAt).toISOString();
  noteSettingsPulled();
  for (const conversation of visibleConversations()) if (conversation.stub) conversation.stub = undefined;
  sync.pendingCount = waitingChanges().length;
}
