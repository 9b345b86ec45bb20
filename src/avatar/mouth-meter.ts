/*
 * Keeps the bar built last in module variables, which build fills and the other two methods read.
 * Before build has run, showIn returns at once and setViseme moves nothing on the page.
 */
import { clamp, isNumber } from '../util/number';

/** A thin bar below the avatar that follows what is being said; the clips themselves never do. */
export const mouthMeter = {
  source: 'none',
  build,
  setViseme,
  showIn,
};

const VOICED_STATES = ['speaking', 'responding', 'calling'];

let wrap: HTMLElement | undefined;
let meter: HTMLElement | undefined;
let fill: HTMLElement | undefined;

function build(circle: HTMLElement): void {
  if (wrap === circle) return;
  wrap = circle;
  meter = document.createElement('span');
  meter.className = 'bexaro-avatar-mouth-meter';
  meter.ariaHidden = 'true';
  fill = document.createElement('span');
  meter.append(fill);
  const status = circle.querySelector('.avatar-status');
  if (status) status.after(meter);
  else circle.append(meter);
}

function setViseme(openness: unknown, viseme?: string, source?: string): number {
  // Whatever isn't a number closes the mouth; numbers are held to 0 to 1, so 1.4 gives a width of
  // 100% and 0.256 gives 26%.
  const open = isNumber(openness) ? clamp(openness, 0, 1) : 0;
  if (source) mouthMeter.source = source;
  if (fill) fill.style.width = `${Math.round(open * 100)}%`;
  if (wrap) {
    wrap.dataset.visemeSource = mouthMeter.source;
    if (viseme) wrap.dataset.viseme = viseme;
  }
  return open;
}

function showIn(state: string): void {
  if (!meter) return;
  meter.hidden = !VOICED_STATES.includes(state);
  // Hiding also empties the bar, so the next speech doesn't open on the last width.
  if (meter.hidden) setViseme(0, 'rest', 'none');
}
