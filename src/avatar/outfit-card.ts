/*
 * Renders an outfit record as one card with lit-html: the outfit, its status, the weather and,
 * where the status calls for it, a button that leads on. The caller supplies the record and the
 * callbacks. The card keeps no state of its own, so calling renderCard again on the same root
 * updates what is there.
 */
import { html, nothing, render } from 'lit-html';
import type { AvatarOutfitState } from '../platform/endpoints/assistant';
import { isNumber } from '../util/number';

/** The card of the day's outfit, Arabic in both languages of the app. The outfit is a text: there is no picture of it. */

const PHOTO_NOTE = 'لا توجد صورة مميزة لهذه الإطلالة بعد — الصورة المعروضة هي البدلة السوداء الحالية';
const UNAVAILABLE = 'غير متوفرة';

interface OutfitCallbacks {
  /**
   * Left out, it counts as yes, as wayOn compares with false alone.
   */
  canPropose?: boolean;
  onPropose?: () => void;
  onOpenApprovals?: () => void;
}

export const avatarOutfit = { PHOTO_NOTE, statusLabel, renderCard };
// The home screen calls renderCard through this global, so this module has to run before a card
// can be drawn.
window.BexaroAvatarOutfit = avatarOutfit;

function statusLabel(status?: string): string {
  if (status === 'approved') return 'معتمَدة — إطلالة اليوم';
  return status === 'proposed' ? 'مقترحة — بانتظار موافقة المهندس' : UNAVAILABLE;
}

function renderCard(root?: HTMLElement | null, outfitState?: unknown, callbacks: OutfitCallbacks = {}): boolean {
  if (!root) return false;
  const { status, outfit, weather } = (outfitState ?? {}) as Partial<AvatarOutfitState>;
  // A status without an outfit reads as unavailable, yet wayOn goes by the status alone: proposed
  // with a null outfit still offers the approvals button.
  const isChosen = (status === 'approved' || status === 'proposed') && outfit;
  render(
    html`<div class="card outfit" role="status" lang="ar" dir="rtl">
      <b>إطلالة بكسارو اليوم</b>
      ${
        isChosen
          ? html`<p>${outfit.label}</p><p class="outfit-${status}">${statusLabel(status)}</p>`
          : html`<p class="meta">${UNAVAILABLE}</p>`
      }
      <p>${weatherLine(weather)}</p>
      ${outfit?.reason ? html`<p class="meta">${outfit.reason}</p>` : nothing}
      <p class="meta">${PHOTO_NOTE}</p>
      ${wayOn(status, callbacks)}
    </div>`,
    root,
  );
  // The home screen hides this element when it has no outfit, so a drawn card has to show it
  // again.
  root.hidden = false;
  return true;
}

function weatherLine(weather?: AvatarOutfitState['weather']) {
  // A plain test for truth would lose a reading of 0°.
  if (!isNumber(weather?.temperatureC)) return 'طقس عمّان: غير متوفر';
  return html`طقس عمّان: <bdi dir="ltr">${weather.temperatureC}°</bdi> — ${weather.condition ?? ''}`;
}

function wayOn(status: string | undefined, { canPropose, onPropose, onOpenApprovals }: OutfitCallbacks) {
  if (status === 'proposed') {
    // Whoever can't propose an outfit can't decide on one either.
    if (canPropose === false) return nothing;
    return html`<button class="btn" @click=${() => onOpenApprovals?.()}>فتح ديوان الموافقات للقرار</button>`;
  }
  // Approved and unknown statuses end here without a button.
  if (status !== 'unavailable') return nothing;
  return canPropose === false
    ? html`<p class="meta">اقتراح إطلالة اليوم من حساب المالك</p>`
    : html`<button class="btn main" @click=${() => onPropose?.()}>اقتراح إطلالة اليوم</button>`;
}
