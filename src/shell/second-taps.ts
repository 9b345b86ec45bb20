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
/** What the label under the last tap hands it on to. */
let handsOnTo: Element | null | undefined;

window.addEventListener(
  'pointerdown',
  ({ pointerType }) => {
    isTouch = pointerType === 'touch';
  },
  true,
);

// The focus stays where the first tap has led.
window.addEventListener('mousedown', (press) => isTouch && meetsNothing(press) && press.preventDefault(), true);

window.addEventListener(
  'click',
  (tap) => {
    // Keys and the app's own clicks have no place.
    if (tap.detail === 0) return;
    const target = tap.target as Element;
    if (target === handsOnTo) {
      handsOnTo = null;
      return;
    }
    const isVain = meetsNothing(tap);
    const control = target.closest('label')?.control;
    handsOnTo = isVain || control?.contains(target) ? null : control;
    last = { at: tap.timeStamp, x: tap.clientX, y: tap.clientY, quick: quickControl(tap) };
    if (isVain) stop(tap);
  },
  true,
);

/** Whether it is the second tap of two, and not on a control that takes it. */
function meetsNothing(tap: MouseEvent): boolean {
  const { timeStamp, clientX, clientY, detail } = tap;
  const isNear = Math.hypot(clientX - last.x, clientY - last.y) < SAME_PLACE_PX;
  // Web views count no taps.
  const isSecond = detail > 1 || (isTouch && timeStamp - last.at < DOUBLE_TAP_MS && isNear);
  const quick = quickControl(tap);
  return isSecond && !(tap.target as Element).closest(TEXT_FIELDS) && !(quick && quick === last.quick);
}

function quickControl({ target }: MouseEvent): Element | null {
  return (target as Element).closest('[data-quick]');
}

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
