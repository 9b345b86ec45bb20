/*
 * Runs a sync round when somebody asks for it, tells the outcome in a toast and redraws the
 * screen, whose note on syncing may have changed.
 */
import { safeErrMsg } from '../../shell/kit/failure-text';
import { t } from '../../shell/kit/language';
import { toast } from '../../shell/kit/toast';
import { redrawScreen } from '../../shell/screens';
import { state } from '../../store/live-state';
import { isGuest } from '../../store/roles';
import { syncProbe } from '../../store/sync/status';
import { syncNote } from './sync-note';

/** Runs one sync round on demand and says what came of it. */
export async function checkSync(): Promise<void> {
  const { syncNow } = window.BexaroPlatform ?? {};
  if (isGuest() || !syncNow) {
    // A guest is told so without a probe. For others the probe comes first, because the note is
    // read from what it leaves in the state.
    if (!isGuest()) await syncProbe();
    toast(syncNote());
    redrawScreen();
    return;
  }
  try {
    const round = await syncNow();
    if (round.ok) toast(t('syncEnabledNote'));
  } catch (error) {
    // Where the version is already known to be too old, no probe follows and that reason stands.
    if (state.sync.reason !== 'SYNC_VERSION_TOO_OLD') await syncProbe();
    toast(safeErrMsg(error));
  }
  redrawScreen();
}
