import { t } from '../../shell/kit/language';
import type { TextKey } from '../../shell/strings';
import { isGuest } from '../../store/roles';
import { syncStatus } from '../../store/sync/status';
import { displayDate } from '../../util/time';

/** How far the account's other devices know what stands here. */
export function syncNote(): string {
  if (isGuest()) return t('guestChatNote');
  const { lastProbeAt, lastSyncAt, pendingCount, conflictsCount } = syncStatus();
  const how = howItStands();
  if (how === 'syncDisabledNote') return `${t(how)} (${t('syncChecked')} ${lastProbeAt})`;
  return [
    how === 'syncEnabledNote' && lastSyncAt ? `${t(how)} (${displayDate(lastSyncAt)})` : t(how),
    pendingCount && t('syncPending', { n: pendingCount }),
    conflictsCount && t('syncConflict', { n: conflictsCount }),
  ]
    .filter(Boolean)
    .join(' · ');
}

/** What the account holds has not all come to this device yet, so an empty list says nothing. */
export function areChatsComing(): boolean {
  const how = howItStands();
  return !isGuest() && !syncStatus().lastPullAt && how !== 'syncDisabledNote' && how !== 'syncTooOld';
}

function howItStands(): TextKey {
  const { status, reason, lastProbeAt, lastSyncAt } = syncStatus();
  if (status === 'enabled') return 'syncEnabledNote';
  if (reason === 'SYNC_VERSION_TOO_OLD') return 'syncTooOld';
  if (lastSyncAt || status === 'unavailable') return 'syncInterrupted';
  // Without a probe, nobody has asked the platform yet.
  return lastProbeAt && reason !== 'GUEST_NO_SYNC' ? 'syncDisabledNote' : 'syncNotYet';
}
