import { confirmDialog } from '../../shell/kit/dialogs';
import { t } from '../../shell/kit/language';
import { toast } from '../../shell/kit/toast';
import { accountMark } from '../../store/account';
import type { CustomButton } from '../../store/app-state';
import { state } from '../../store/live-state';
import { save } from '../../store/persistence';
import { cleanProfessionList, keepProfessions, localProfessions } from '../../store/professions';
import { isFilled } from '../../util/text';
import { customButtons } from './custom-buttons';

/*
 * What a guest made can move to the account that signs in: it is offered once, and nothing moves without a yes. What the
 * account does not take stays on the device.
 */

export async function maybeOfferGuestButtonsTransfer(): Promise<void> {
  if (state.guestButtonsTransferAsked || guestLocalButtons().length === 0) return;
  state.guestButtonsTransferAsked = true;
  save();
  const agreed = await confirmDialog(
    t('guestButtonsTransferTitle'),
    t('guestButtonsTransferBody'),
    t('guestButtonsTransferOk'),
  );
  if (agreed) await transferGuestButtons();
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

/** `professions` are those that the device held before it read the account's own. */
export async function maybeOfferGuestProfessionsTransfer(professions?: string[]): Promise<void> {
  if (state.guestProfessionsTransferAsked) return;
  const offered = professions?.length ? cleanProfessionList(professions) : localProfessions();
  if (offered.length === 0) return;
  state.guestProfessionsTransferAsked = true;
  keepProfessions(offered);
  const question = t('guestProfessionsTransferBody', { list: offered.join('، ') });
  const agreed = await confirmDialog(t('guestProfessionsTransferTitle'), question, t('guestProfessionsTransferOk'));
  if (agreed) await transferGuestProfessions();
}

/** They join the professions that the account has already, which stand first. */
export async function transferGuestProfessions(): Promise<void> {
  const own = localProfessions();
  if (own.length === 0) return;
  const sameAccount = accountMark();
  try {
    const account = await window.BexaroPlatform?.me();
    if (!sameAccount()) return;
    if (!account?.user) throw new Error('The account can’t be read');
    const joined = cleanProfessionList([...cleanProfessionList(account.user.professions), ...own]);
    const saved = await window.BexaroPlatform?.saveProfile({ professions: joined });
    if (!sameAccount()) return;
    keepProfessions(Array.isArray(saved?.professions) ? cleanProfessionList(saved.professions) : joined);
    toast(t('guestProfessionsTransferred'));
  } catch {
    if (sameAccount()) toast(t('guestProfessionsTransferFailed'));
  }
}
