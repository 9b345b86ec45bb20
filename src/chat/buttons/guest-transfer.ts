import { whenUndisturbed } from '../../shell/kit/dialog';
import { confirmDialog } from '../../shell/kit/dialogs';
import { t } from '../../shell/kit/language';
import { toast } from '../../shell/kit/toast';
import { accountMark } from '../../store/account';
import type { CustomButton } from '../../store/app-state';
import { state } from '../../store/live-state';
import { save } from '../../store/persistence';
import { isFilled } from '../../util/text';
import { customButtons } from './custom-buttons';

/*
 * The buttons that a guest made can move to the account that signs in: it is offered once, and nothing moves without a yes. What the
 * account does not take stays on the device.
 */

export async function maybeOfferGuestButtonsTransfer(): Promise<void> {
  if (state.guestButtonsTransferAsked || guestLocalButtons().length === 0) return;
  const sameAccount = accountMark();
  if (await whenUndisturbed(() => sameAccount() && ask())) await transferGuestButtons();
}

function ask(): Promise<boolean> {
  state.guestButtonsTransferAsked = true;
  save();
  return confirmDialog(t('guestButtonsTransferTitle'), t('guestButtonsTransferBody'), t('guestButtonsTransferOk'));
}

export function guestLocalButtons(): CustomButton[] {
  return customButtons.entries().filter(customButtons.isLocal);
}

export async function transferGuestButtons(): Promise<void> {
  const sameAccount = accountMark();
  const buttons = guestLocalButtons();
  let moved = 0;
  for (const button of buttons) {
    if (!sameAccount()) return;
    const id = await idOnAccount(button);
    if (!id) continue;
    customButtons.takeId(button, id);
    moved++;
  }
  if (!sameAccount() || buttons.length === 0) return;
  const text = moved === buttons.length ? 'guestButtonsTransferred' : 'guestButtonsTransferPartial';
  toast(t(text, { n: moved, m: buttons.length }));
}

async function idOnAccount({ name, action }: CustomButton): Promise<string | undefined> {
  try {
    const made = await window.BexaroPlatform?.createCustomButton(name, action);
    return [made?.id, made?.button?.id].find(isFilled);
  } catch {
    return undefined;
  }
}
