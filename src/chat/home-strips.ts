import { nothing, render } from 'lit-html';
import { byId } from '../shell/kit/page';
import { guarded } from '../util/guard';

type HomeStrip =
  | 'professionReminder'
  | 'modesBar'
  | 'urgentAlertBanner'
  | 'starters'
  | 'professionChips'
  | 'professionIdeas'
  | 'smallBusinessIdeas'
  | 'proactiveIdeas'
  | 'expertCardsStrip'
  | 'decisionCardsStrip'
  | 'customButtonsStrip'
  | 'attachPreview';

/**
 * What stands around the messages on the home screen, by its place in the page. Each strip shows while its owner gives it
 * something to show.
 */
export const homeStrips: Partial<Record<HomeStrip, () => unknown>> = {};

/**
 * What the strips read from the account whenever the conversation is drawn. A redraw of the strips reads nothing: two that
 * the platform refuses would ask in turn, without end.
 */
export const homeReads: (() => void)[] = [];

/** What strips read when they, or the home screen, come into view: it is no older than a minute then. */
export const stripReads: (() => void)[] = [];

export function readStrips(): void {
  for (const read of stripReads) guarded(read);
}

export function drawHomeStrips(): void {
  for (const id of Object.keys(homeStrips)) drawHomeStrip(id as HomeStrip);
}

/** A strip with a fault is left out: it must stop neither the others nor the turn that is to start. */
export function drawHomeStrip(id: HomeStrip): void {
  const drawn = guarded(() => homeStrips[id]?.());
  const strip = byId(id);
  if (!drawn && strip.hidden) return;
  const isWhole = guarded(() => render(drawn ?? nothing, strip));
  if (!isWhole) render(nothing, strip);
  strip.hidden = !drawn || !isWhole;
  strip.classList.toggle('folded', strip.firstElementChild?.matches('.strip-head:only-child') === true);
}
