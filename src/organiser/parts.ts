import { t } from '../shell/kit/language';
import { toastNote } from '../shell/kit/toast';
import { accountMark } from '../store/account';
import { save } from '../store/persistence';
import { isGuest } from '../store/roles';
import { isNumber } from '../util/number';
import { renderDockPanel } from './dock';

interface Part {
  serverId: number | null;
}

/**
 * Keeps what was just added to another record, and sends it once. The account takes it only with the record that it
 * hangs on, and never gives it back: a part that did not arrive stays on the device.
 */
export async function keepPart(
  part: Part,
  parent: Part,
  send: (parentId: number) => Promise<{ id: number } | undefined> | undefined,
): Promise<void> {
  save();
  renderDockPanel();
  if (isGuest() || parent.serverId === null) return;
  const sameAccount = accountMark();
  const row = await Promise.resolve(send(parent.serverId)).catch(() => undefined);
  if (isNumber(row?.id)) {
    part.serverId = row.id;
    save();
  } else if (sameAccount()) toastNote(t('savSavedLocalOnly'));
}
