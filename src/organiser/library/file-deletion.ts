import { busy } from '../../shell/kit/busy';
import { confirmDelete } from '../../shell/kit/dialogs';
import { t } from '../../shell/kit/language';
import { deleteButton } from '../../shell/kit/rows';
import { failToast, toast } from '../../shell/kit/toast';
import type { TextKey } from '../../shell/strings';
import { accountMark } from '../../store/account';

interface Files {
  /** Gives whether the file is gone. */
  remove: (id: string) => Promise<boolean>;
  /** What is said where it is not. */
  failed: TextKey;
  redraw: () => void;
  load: () => unknown;
}

/** The deletion of files from a list, one by one and after a yes. */
export function fileDeletion({ remove, failed, redraw, load }: Files) {
  const deleting = busy(redraw);

  function drop(id: string): Promise<void> {
    const sameAccount = accountMark();
    return deleting.run(async () => {
      const isGone = await remove(id).catch(() => undefined);
      if (!sameAccount()) return;
      if (isGone) toast(t('fileDeleted'));
      else if (isGone === false) failToast(t(failed), () => void drop(id));
      await load();
    }, id);
  }

  return {
    isRunning: deleting.isRunning,
    button: (id: string, name: string) =>
      deleteButton(name, async () => (await confirmDelete()) && drop(id), deleting.isRunning(id)),
  };
}
