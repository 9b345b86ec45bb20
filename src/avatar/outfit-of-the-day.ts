/*
 * Asks the platform for the outfit, draws it through the global card renderer, and hides the card
 * for guests, without a platform, or when the answer isn't a record. A mark taken before a request
 * discards an answer that arrives after the account has changed. A proposal takes the same path to
 * draw, but reports failure as a toast and leaves the card as it was.
 */
import { nothing, render } from 'lit-html';
import { onReadAgain } from '../shell/kit/account/opening-reads';
import { toast } from '../shell/kit/toast';
import { showScreen } from '../shell/screens';
import { accountMark, onAccountChange } from '../store/account';
import { isGuest, shownRole } from '../store/roles';
import { isRecord } from '../util/record';

/** Brings the day's outfit onto the home screen, for people with an account. */

const CANNOT_PROPOSE = 'تعذّر اقتراح الإطلالة — طقس عمّان غير متوفر الآن';

let isBusy = false;
// A request of the former account returns without clearing the flag, so it is cleared here;
// otherwise the next account could not ask.
onAccountChange(() => {
  isBusy = false;
});

export async function refreshOutfitCard(): Promise<void> {
  if (!card()) return;
  const asked = isGuest() ? undefined : window.BexaroPlatform?.fetchAvatarOutfit;
  if (!asked) {
    hideCard();
    return;
  }
  if (isBusy) return;
  isBusy = true;
  const sameAccount = accountMark();
  const outfit = await asked().catch(() => undefined);
  // Comes before the flag is cleared: by now isBusy may belong to the new account's request.
  if (!sameAccount()) return;
  isBusy = false;
  draw(outfit, { canPropose: shownRole() === 'admin', onPropose: propose });
}
onReadAgain(refreshOutfitCard);

let isProposing = false;
async function propose(): Promise<void> {
  const asked = window.BexaroPlatform?.proposeAvatarOutfit;
  if (!asked || isProposing) return;
  isProposing = true;
  const sameAccount = accountMark();
  const outfit = await asked().catch(() => undefined);
  isProposing = false;
  if (!sameAccount()) return;
  if (isRecord(outfit)) draw(outfit, { onPropose: refreshOutfitCard });
  else toast(CANNOT_PROPOSE);
}

function draw(outfit: unknown, choices: { canPropose?: boolean; onPropose: () => Promise<void> }): void {
  const onOpenApprovals = () => showScreen('approvals', { id: 'platform' });
  try {
    if (!isRecord(outfit)) throw new Error('no outfit');
    document.getElementById('moreEmpty-outfitCard')?.remove();
    window.BexaroAvatarOutfit.renderCard(card(), outfit, {
      ...choices,
      onPropose: () => void choices.onPropose(),
      onOpenApprovals,
    });
  } catch {
    hideCard();
  }
}

function hideCard(): void {
  const region = card();
  if (!region) return;
  // Emptied as well as hidden, so that no former outfit stays in the page.
  render(nothing, region);
  region.hidden = true;
}

function card(): HTMLElement | null {
  return document.getElementById('outfitCard');
}
