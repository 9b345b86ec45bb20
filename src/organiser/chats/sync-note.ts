import { t } from '../../shell/kit/language';
import { isGuest } from '../../store/roles';
import { syncStatus } from '../../store/sync/status';
import { displayDate } from '../../util/time';

/** How far the account's other devices know what stands here. */
export function syncNote(): string {
  if (isGuest()) return t('guestChatNote');
  const { status, label, lastProbeAt, lastSyncAt, pendingCount, conflictsCount } = syncStatus();
  if (status !== 'enabled') return lastProbeAt ? `${t(label)} (${t('syncChecked')} ${lastProbeAt})` : t(label);
  return [
    lastSyncAt ? `${t(label)} (${displayDate(lastSyncAt)})` : t(label),
    pendingCount && t('syncPending', { n: pendingCount }),
    conflictsCount && t('syncConflict', { n: conflictsCount }),
  ]
    .filter(Boolean)
    .join(' · ');
}
