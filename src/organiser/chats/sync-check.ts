import { safeErrMsg } from '../../shell/kit/failure-text';
import { t } from '../../shell/kit/language';
import { toast } from '../../shell/kit/toast';
import { redrawScreen } from '../../shell/screens';
import { isGuest } from '../../store/roles';
import { syncProbe } from '../../store/sync/status';

/** Runs one sync round on demand and says what came of it. */
export async function checkSync(): Promise<void> {
  const { syncNow } = window.BexaroPlatform ?? {};
  if (isGuest() || !syncNow) {
    toast(t('syncDisabledNote'));
    return;
  }
  try {
    const round = await syncNow();
    if (round.ok) toast(t('syncEnabledNote'));
    else if (round.reason !== 'ALREADY_RUNNING') toast(t('syncDisabledNote'));
  } catch (error) {
    await syncProbe();
    toast(safeErrMsg(error));
  }
  redrawScreen();
}
