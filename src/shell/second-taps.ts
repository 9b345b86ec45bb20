/*
 * The second tap of a double tap would meet what the first one has opened, closed or moved under the finger: it does
 * nothing, and sends no form. Controls that are made for quick taps carry `data-quick`; a further tap counts there when
 * the one before met the same control.
 */

const DOUBLE_TAP_MS = 400;
const SAME_PLACE_PX = 30;

const TEXT_FIELDS =
  'textarea, select, input:not([type=button], [type=submit], [type=checkbox], [type=radio], [type=file], [type=range])';

let last = { at: Number.NEGATIVE_INFINITY, x: 0, y: 0, quick: null as Element | null };
let isTouch = false;

window.addEventListener(
  'pointerdown',
  ({ pointerType }) => {
    isTouch = pointerType === 'touch';
  },
  true,
);

window.addEventListener(
  'click',
  (tap) => {
    const target = tap.target as Element;
    // Keys and the app's own clicks have no place.
    if (tap.detail === 0) return;
    const { timeStamp: at, clientX: x, clientY: y } = tap;
    const quick = target.closest('[data-quick]');
    const before = last;
    last = { at, x, y, quick };
    // Web views count no taps.
    const isSecond =
      tap.detail > 1 ||
      (isTouch && at - before.at < DOUBLE_TAP_MS && Math.hypot(x - before.x, y - before.y) < SAME_PLACE_PX);
    if (isSecond && !target.closest(TEXT_FIELDS) && !(quick && quick === before.quick)) stop(tap);
  },
  true,
);

// A held key goes on where the first press has led.
window.addEventListener(
  'keydown',
  (press) => {
    const target = press.target as Element;
    if (press.repeat && press.key === 'Enter' && !target.closest('textarea, [data-quick]')) stop(press);
  },
  true,
);

function stop(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}
