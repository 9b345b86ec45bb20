/*
 * Shows a short introduction in steps, at most once a start, and remembers on the device that it
 * was seen. maybeShowTour decides: a guest is judged by the device alone, an account also by the
 * platform's answer. showTour opens a dialog around one element, drawTourStep redraws that element
 * for each step, and finishTour closes the dialog and records the tour as seen. The open dialog,
 * the step and the once-a-start mark are shared by the whole module.
 */
import { html, render } from 'lit-html';
import { composerInput } from '../chat/composer-field';
import { hasWritten } from '../chat/turn';
import { anewFor } from '../shell/kit/anew-for';
import { type Dialog, openDialog, whenUndisturbed } from '../shell/kit/dialog';
import { t } from '../shell/kit/language';
import { currentScreen } from '../shell/screens';
import type { TextKey } from '../shell/strings';
import { accountMark } from '../store/account';
import { state } from '../store/live-state';
import { save } from '../store/persistence';
import { isGuest } from '../store/roles';

const TOUR_STEPS: [title: TextKey, body: TextKey][] = [
  ['tourStepChatTitle', 'tourStepChatBody'],
  ['tourStepIdeasTitle', 'tourStepIdeasBody'],
  ['tourStepModesTitle', 'tourStepModesBody'],
  ['tourStepApprovalsTitle', 'tourStepApprovalsBody'],
];

let tour: Dialog | undefined;
let shownThisStart = false;
let stepIndex = 0;

/** Shows the tour to who has not seen it: a guest on this device, an account on any. */
export async function maybeShowTour(): Promise<void> {
  if (shownThisStart || state.tourSeenLocal) return;
  if (isGuest()) {
    if (state.seenLogin) showTour();
    return;
  }
  // Taken before the wait, so that an answer for one account is not applied after a change to
  // another.
  const sameAccount = accountMark();
  const reply = await window.BexaroPlatform?.fetchTour().catch(() => undefined);
  if (!sameAccount() || !reply?.ok) return;
  // Seen on another device: the local mark spares the question at later starts. Otherwise the
  // conditions are checked when whenUndisturbed calls back, since the user may have begun to write
  // by then.
  if (reply.seen) markSeenHere();
  else void whenUndisturbed(() => sameAccount() && hasNotBegun() && showTour());
}

/** Who has found the way needs no tour in the middle of it; the next start asks again. */
function hasNotBegun(): boolean {
  return currentScreen === 'home' && !hasWritten && !composerInput().value;
}

/** Gives whether it opened: it does so once a start. */
function showTour(): boolean {
  if (shownThisStart) return false;
  shownThisStart = true;
  stepIndex = 0;
  const place = document.createElement('div');
  tour = openDialog({
    title: t('tourTitle'),
    content: () => place,
    onBack: finishTour,
    // Closing through closeTour alone clears the dialog but leaves the tour unseen; going back
    // runs finishTour, which marks it.
    onClose: () => {
      tour = undefined;
    },
  });
  tour.element.classList.add('tour');
  drawTourStep(place);
  return true;
}

function drawTourStep(place: HTMLElement): void {
  const [title, body] = TOUR_STEPS[stepIndex] ?? (TOUR_STEPS[0] as [TextKey, TextKey]);
  // With four steps the last index is 3; there the main button finishes instead of moving on.
  const isLast = stepIndex === TOUR_STEPS.length - 1;
  const next = () => {
    if (isLast) {
      finishTour();
      return;
    }
    stepIndex++;
    drawTourStep(place);
  };
  render(
    html`${anewFor(stepIndex, html`<div class="stack tour-step" role="status"><b>${t(title)}</b><p>${t(body)}</p></div>`)}
      <div class="tour-dots" aria-hidden="true">
        ${TOUR_STEPS.map((_, place) => html`<i class=${place === stepIndex ? 'current' : ''}></i>`)}
      </div>
      <div class="buttons">
        <button class="btn main" data-quick @click=${next}>${t(isLast ? 'tourFinish' : 'tourNext')}</button>
        <button class="btn bare" @click=${finishTour}>${t('tourSkip')}</button>
      </div>`,
    place,
  );
}

function finishTour(): void {
  closeTour();
  markSeenHere();
  // The device's own mark keeps the tour away here in any case.
  if (!isGuest()) window.BexaroPlatform?.markTourSeen().catch(() => {});
}

function closeTour(): void {
  tour?.close();
}

function markSeenHere(): void {
  state.tourSeenLocal = true;
  save();
}

export const published = {
  show: showTour,
  close: closeTour,
  maybeShow: maybeShowTour,
  finish: finishTour,
  state: () => ({ shown: tour !== undefined, step: stepIndex, seenLocal: state.tourSeenLocal }),
};
window.BexaroTour = published;
