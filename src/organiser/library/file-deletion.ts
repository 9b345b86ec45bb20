import { busy } from '../../shell/kit/busy';
import { confirmDelete } from '../../shell/kit/dialogs';
import { t } from '../../shell/kit/language';
import { deleteButton } from '../../shell/kit/rows';
import { failToast, toast } from '../../shell/kit/toast';
import type { TextKey } from '../../shell/strings';
import { accountMark } from '../../store/account';

interface Files<Listed> {
  /** Gives whether the file is gone. */
  remove: (id: string) => Promise<boolean>;
  /** What is said where it is not. */
  failed: TextKey;
  redraw: () => void;
  load: () => unknown;
  /** Of the rows that list the files. */
  mayLeave: (file: Listed, as: 'deleted') => void;
}

/** The deletion of files from a list, one by one and after a yes. */
export function fileDeletion<Listed extends { id: unknown; name: string }>(files: Files<Listed>) {
  const { remove, failed, redraw, load, mayLeave } = files;
  const deleting = busy(redraw);
  const isRunning = ({ id }: Listed) => deleting.isRunning(String(id));

  function drop(file: Listed): Promise<void> {
    const id = String(file.id);
    const sameAccount = accountMark();
    mayLeave(file, 'deleted');
    return deleting.run(async () => {
      const isGone = await remove(id).catch(() => undefined);
      if (!sameAccount()) return;
      if (isGone) toast(t('fileDeleted'));
      else if (isGone === false) failToast(t(failed), () => void drop(file));
      await load();
    }, id);
  }

  return {
    isRunning,
    button: (file: Listed) =>
      deleteButton(file.name, async () => (await confirmDelete()) && drop(file), isRunning(file)),
  };
}
