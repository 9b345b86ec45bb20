import { isOutdated } from './stored-state';

/*
 * A phone shows one page of the app. Where there are more, each holds a state of its own, and only the one that was
 * last looked at saves and sends.
 */

let inCharge = true;

export function isInCharge(): boolean {
  if (!inCharge && document.hasFocus()) comeBack();
  return inCharge;
}

/** Takes the charge from any other page. */
export function takeCharge(): void {
  inCharge = true;
  const held = navigator.locks?.request('bexaro.vorla.v2', { steal: true }, () => new Promise(() => {}));
  held?.catch(({ name }: Error) => {
    // A device that refuses the lock itself shows one page.
    if (name === 'AbortError') inCharge = false;
  });
}

/** What another page saved since is taken over by a new start: replies to the old state are still on their way. */
function comeBack(): void {
  if (inCharge) return;
  if (isOutdated()) location.reload();
  else takeCharge();
}

window.addEventListener('focus', comeBack);
document.addEventListener('visibilitychange', () => document.hidden || comeBack());
