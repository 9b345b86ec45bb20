import { act, KnownFailure } from '../../shell/kit/act';
import { busy, busyButton } from '../../shell/kit/busy';
import { t } from '../../shell/kit/language';
import { toast } from '../../shell/kit/toast';
import { redrawScreen } from '../../shell/screens';
import { isGuest } from '../../store/roles';
import { saveToDevice } from '../../store/save-to-device';
import { utcDay } from '../../util/time';

const exporting = busy(redrawScreen);

/** Puts all that the account holds into one file among the device's downloads. */
export function dataCopyButton() {
  return busyButton(exporting, {
    id: 'myDataBtn',
    label: t('myDataBtn'),
    busyLabel: t('accountLoading'),
    look: 'plain',
    onTap: exportData,
  });
}

function exportData(): void {
  if (isGuest()) {
    toast(t('myDataGuest'));
    return;
  }
  void act(exporting, {
    send: () => window.BexaroPlatform?.fetchMyData(),
    done: (reply) => {
      const copy = reply?.export;
      const saved =
        copy && saveToDevice(`bexaro-my-data-${utcDay()}.json`, 'application/json', JSON.stringify(copy, null, 2));
      if (!saved) throw new KnownFailure('myDataFailed');
      return 'exportDone';
    },
    failed: 'myDataFailed',
  });
}
