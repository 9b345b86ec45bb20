import { accountMark } from '../../store/account';
import { state } from '../../store/live-state';
import { save } from '../../store/persistence';
import { cleanProfessionList, keepProfessions, localProfessions } from '../../store/professions';
import { whenUndisturbed } from '../kit/dialog';
import { confirmDialog } from '../kit/dialogs';
import { t } from '../kit/language';
import { toast } from '../kit/toast';

/*
 * Professions that were entered on the device can move to the account. What a guest entered is offered once; what the
 * account could not take is offered until somebody has answered.
 */

/** Holds while the question is on its way or stands. */
let isAsking = () => false;

/** `entered` are those that the device held before it read the account's own. */
export async function maybeOfferGuestProfessionsTransfer(entered = enteredHere()): Promise<void> {
  const untaken = state.professionsUntaken ?? (state.guestProfessionsTransferAsked ? [] : cleanProfessionList(entered));
  if (untaken.length === 0) return;
  // An account without any leaves the device those that it had.
  if (localProfessions().length === 0) keepProfessions(untaken);
  if (isAsking()) return;
  const sameAccount = accountMark();
  isAsking = sameAccount;
  state.professionsUntaken = untaken;
  save();
  try {
    const onAccount = await accountProfessions();
    if (sameAccount()) await offer(untaken.filter((name) => !onAccount.includes(name)));
  } catch {
    // The next answer of the account brings the question.
  }
  if (sameAccount()) isAsking = () => false;
}

async function offer(professions: string[]): Promise<void> {
  const sameAccount = accountMark();
  const agreed = professions.length > 0 && (await whenUndisturbed(() => sameAccount() && ask(professions)));
  // A change of account closes the question, and answers nothing.
  if (!sameAccount()) return;
  if (agreed) {
    await transferGuestProfessions(professions);
    return;
  }
  state.professionsUntaken = undefined;
  save();
}

function ask(professions: string[]): Promise<boolean> {
  state.guestProfessionsTransferAsked = true;
  save();
  const question = t('guestProfessionsTransferBody', { list: professions.join('، ') });
  return confirmDialog(t('guestProfessionsTransferTitle'), question, t('guestProfessionsTransferOk'));
}

/** The professions of the device, unless the account itself gave them. */
export function enteredHere(): string[] {
  return state.professionsFrom === 'account' ? [] : localProfessions();
}

/** They join the professions that the account has already, which stand first. */
async function transferGuestProfessions(entered: string[]): Promise<void> {
  const sameAccount = accountMark();
  try {
    const joined = cleanProfessionList([...(await accountProfessions()), ...entered]);
    if (!sameAccount()) return;
    const saved = await window.BexaroPlatform?.saveProfile({ professions: joined });
    if (!sameAccount()) return;
    state.professionsUntaken = undefined;
    keepProfessions(Array.isArray(saved?.professions) ? cleanProfessionList(saved.professions) : joined, 'account');
    toast(t('guestProfessionsTransferred'));
  } catch {
    if (sameAccount()) toast(t('guestProfessionsTransferFailed'));
  }
}

async function accountProfessions(): Promise<string[]> {
  const account = await window.BexaroPlatform?.me();
  if (!account?.user) throw new Error('The account can’t be read');
  return cleanProfessionList(account.user.professions);
}
