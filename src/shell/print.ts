/*
 * Prints the current view after a confirmation, through the host app's printPage where there is
 * one and through window.print otherwise.
 */
import { closeDrawer } from './drawer-panel';
import { confirmDialog } from './kit/dialogs';
import { t } from './kit/language';
import { toast } from './kit/toast';

/** Asks, then prints the current view through the system's dialog. */
export async function requestPrint(): Promise<void> {
  closeDrawer();
  if (await confirmDialog(t('printPage'), t('printNote'), t('printPage'))) printCurrentView();
}

function printCurrentView(): void {
  try {
    if (window.BexaroNative?.printPage) window.BexaroNative.printPage();
    else window.print();
    // Reached when neither call has thrown; whether paper came out is not known here.
    toast(t('printStarted'));
  } catch {
    toast(t('printUnavailable'));
  }
}
