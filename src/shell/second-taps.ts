import { isOnView } from './kit/page';

/*
 * A finger that taps means what lay under it when it came down. The page may move within a tap, as when the keyboard
 * leaves: the control on which the tap began gets it, and not the one that it has reached.
 *
 * The second tap of a double tap would meet what the first one has opened, closed or moved under the finger: it does
 * nothing, and sends no form. Where another row has come to lie there, that holds for longer, since a row may leave
 * late. Controls that are made for quick taps carry `data-quick`; a further tap counts there when the one before met the
 * same control.
 */

const DOUBLE_TAP_MS = 400;
const OTHER_ROW_MS = 1000;
const SAME_PLACE_PX = 30;
/** A click that comes later is no finger's: a screen reader and a single switch click too. */
const CLICK_FOLLOWS_MS = 500;

const CONTROLS = 'a, button, input, select, summary, textarea';
const ROWS = 'li, article';
const LAYERS = '.screen, .modal';
const TEXT_FIELDS =
  'textarea, select, input:not([type=button], [type=submit], [type=checkbox], [type=radio], [type=file], [type=range])';

interface Tap {
  at: number;
  x: number;
  y: number;
  quick: Element | null;
  /** The row in which it lay, and what that stands in. */
  row: Element | null | undefined;
  layer: Element | null | undefined;
  /** What lay there, where that was no control. */
  ground: Element | undefined;
}

let last: Tap | undefined;
/** The finger that came down last, and the control that it means until its click has come. */
let finger: { means: Element | null; liftedAt?: number } | undefined;
/** What the label under the last tap hands it on to. */
let handsOnTo: Element | null | undefined;

window.addEventListener(
  'pointerdown',
  ({ pointerType, isPrimary, target }) => {
    const isTouch = pointerType === 'touch';
    finger = isTouch ? { means: isPrimary ? (target as Element).closest(CONTROLS) : null } : undefined;
  },
  true,
);
window.addEventListener(
  'pointerup',
  ({ timeStamp }) => {
    if (finger) finger.liftedAt = timeStamp;
  },
  true,
);
// No click follows a swipe or a long press, and who has moved the page means what lies there now.
for (const event of ['pointercancel', 'contextmenu']) {
  window.addEventListener(
    event,
    () => {
      finger = undefined;
      last = undefined;
    },
    true,
  );
}

// The focus stays where the first tap has led, and goes nowhere else than the finger.
window.addEventListener(
  'mousedown',
  (press) => {
    if (isFinger(press) && (missedControl(press) || meetsNothing(press, press.target as Element)))
      press.preventDefault();
  },
  true,
);

window.addEventListener(
  'click',
  (tap) => {
    const missed = missedControl(tap);
    if (finger) finger.means = null;
    // Keys and the app's own clicks have no place.
    if (tap.detail === 0) return;
    const target = missed ?? (tap.target as Element);
    if (target === handsOnTo) {
      handsOnTo = null;
      return;
    }
    const isVain = meetsNothing(tap, target);
    const control = target.closest('label')?.control;
    handsOnTo = isVain || missed || control?.contains(target) ? null : control;
    // One that does nothing has not reached its row.
    const row = isVain ? last?.row : target.closest(ROWS);
    last = {
      at: tap.timeStamp,
      x: tap.clientX,
      y: tap.clientY,
      quick: target.closest('[data-quick]'),
      row,
      layer: isVain ? last?.layer : row?.closest(LAYERS),
      ground: target.closest(`${CONTROLS}, [data-msg-id]`) ? undefined : target,
    };
    if (isVain || missed) stop(tap);
    if (missed && !isVain && isOnView(missed)) {
      if (missed.matches(TEXT_FIELDS)) missed.focus({ preventScroll: true });
      missed.click();
    }
  },
  true,
);

function isFinger({ timeStamp }: MouseEvent): boolean {
  return finger !== undefined && timeStamp - (finger.liftedAt ?? timeStamp) < CLICK_FOLLOWS_MS;
}

/** The control on which the tap began, where it has arrived elsewhere. */
function missedControl(tap: MouseEvent): HTMLElement | undefined {
  const { means = null, liftedAt } = finger ?? {};
  if (!means || liftedAt === undefined || !isFinger(tap)) return undefined;
  return (tap.target as Element).closest(CONTROLS) === means ? undefined : (means as HTMLElement);
}

/** Whether it is the second tap of two, and not on a control that takes it. */
function meetsNothing(tap: MouseEvent, target: Element): boolean {
  if (!last || target.closest(TEXT_FIELDS)) return false;
  const { at, x, y, quick, row, layer, ground } = last;
  const { timeStamp, clientX, clientY, detail } = tap;
  const rowNow = target.closest(ROWS);
  const isOtherRow = row && rowNow && rowNow !== row && rowNow.closest(LAYERS) === layer;
  const isNear = Math.hypot(clientX - x, clientY - y) < SAME_PLACE_PX;
  // Web views count no taps.
  const isSoon = timeStamp - at < (isOtherRow ? OTHER_ROW_MS : DOUBLE_TAP_MS);
  const isSecond = detail > 1 || (isFinger(tap) && isNear && isSoon);
  if (!isSecond || (quick && target.closest('[data-quick]') === quick)) return false;
  // Who taps beside a control may tap the control next, unless that has changed what lies there.
  return !ground || document.elementFromPoint(x, y) !== ground;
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
