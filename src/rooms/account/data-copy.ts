/*
 * Offers a button that joins the platform's export with what `ownOnlyHere` finds on this device
 * and saves both as one dated JSON file. Guests are stopped before anything is requested.
 */
import { html } from 'lit-html';
import { act, KnownFailure } from '../../shell/kit/account/act';
import { busy, busyButton } from '../../shell/kit/busy';
import { t } from '../../shell/kit/language';
import { toast } from '../../shell/kit/toast';
import { redrawScreen } from '../../shell/screens';
import { ownOnlyHere } from '../../shell/sign-in/only-here';
import { isGuest } from '../../store/roles';
import { saveToDevice } from '../../store/save-to-device';
import { utcDay } from '../../util/time';

const exporting = busy(redrawScreen);

/** Puts all that the account holds into one file among the device's downloads, and what a sign-out would take from here. */
export function dataCopy() {
  return html`
    ${busyButton(exporting, {
      id: 'myDataBtn',
      label: t('myDataBtn'),
      busyLabel: t('accountLoading'),
      look: 'plain',
      onTap: exportData,
    })}
    <p class="meta">${t('myDataFiles')}</p>`;
}

function exportData(): void {
  if (isGuest()) {
    toast(t('myDataGuest'));
    return;
  }
  void act(exporting, {
    // Without the platform object the spread adds nothing, so the reply carries `onThisPhone` but
    // no `export`, and `done` treats that as a failure.
    send: async () => ({ ...(await window.BexaroPlatform?.fetchMyData()), onThisPhone: await ownOnlyHere() }),
    done: (reply) => {
      // The device's own part is never saved alone: without `export`, `copy` stays falsy, no file
      // is written and the failure below is thrown.
      const copy = reply?.export && JSON.stringify({ ...reply.export, onThisPhone: reply.onThisPhone }, null, 2);
      const saved = copy && saveToDevice(`bexaro-my-data-${utcDay()}.json`, 'application/json', copy);
      if (!saved) throw new KnownFailure('myDataFailed');
      return 'exportDone';
    },
    failed: 'myDataFailed',
  });
}
