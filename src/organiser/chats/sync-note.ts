import { t } from '../../shell/kit/language';
import type { TextKey } from '../../shell/strings';
import { isGuest } from '../../store/roles';
import { isWithoutSync, syncStatus } from '../../store/sync/status';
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

function howItStands(): TextKey {
  const { status, reason, lastSyncAt } = syncStatus();
  if (status === 'enabled') return 'syncEnabledNote';
  if (reason === 'SYNC_VERSION_TOO_OLD') return 'syncTooOld';
  if (isWithoutSync()) return 'syncDisabledNote';
  return lastSyncAt || status === 'unavailable' ? 'syncInterrupted' : 'syncNotYet';
}
