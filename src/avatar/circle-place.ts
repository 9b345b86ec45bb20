import { byId } from '../shell/kit/page';
import { isKeyboardOpen } from '../shell/kit/writing';
import { onRedraw } from '../shell/redraw';
import type { AvatarSize } from '../store/app-state';
import { state } from '../store/live-state';
import { save } from '../store/persistence';
import { listeners } from '../util/listeners';
import { clamp, isNumber } from '../util/number';
import { oneOf } from '../util/text';
import type { Point } from './gestures';

/** How large the avatar is and where he stands; both outlast the app's end. */

const SIZES: readonly AvatarSize[] = ['small', 'half', 'full'];
const SMALL_PX = 48;
/** Who leaves him so near to his own place has only slipped. */
const SLIP_PX = 60;

const shrinking = listeners();

/** Runs when he becomes smaller. */
export const onShrink = shrinking.add;

export function avatarSize(): AvatarSize {
  return oneOf(state.avatarSize, SIZES, 'small');
}

export function setSize(size: unknown): void {
  const before = avatarSize();
  state.avatarSize = oneOf(size, SIZES, 'small');
  save();
  place();
  // His way back from the full size goes with it.
  if (document.activeElement?.id === 'avatarExitFull') document.getElementById('avatarStage')?.focus();
  if (SIZES.indexOf(avatarSize()) < SIZES.indexOf(before)) shrinking.tell();
}

export function cycleSize(): void {
  setSize(SIZES[(SIZES.indexOf(avatarSize()) + 1) % SIZES.length]);
}

export function stepSize(direction: number): void {
  const next = SIZES[SIZES.indexOf(avatarSize()) + direction];
  if (next) setSize(next);
}

/**
 * Puts him where and as large as the state says; what was dragged there stays within the screen. The keyboard would push
 * him over what somebody types: while it is open, he stands in his own place.
 */
export function place(): void {
  const wrap = wrapElement();
  if (!wrap) return;
  const size = avatarSize();
  for (const each of SIZES) wrap.classList.toggle(`size-${each}`, each === size);
  const { x, y } = state.avatarPos ?? {};
  if (size !== 'full' && isNumber(x) && isNumber(y) && !isKeyboardOpen()) moveTo({ x: x - grownToTheLeft(wrap), y });
  else goHome(wrap);
}
// Another account, or none, has a place of its own; a turned phone has other edges.
onRedraw(place);
window.addEventListener('resize', place);

export function moveTo({ x, y }: Point): void {
  const wrap = wrapElement();
  if (!wrap) return;
  wrap.classList.add('is-dragged');
  const { width, height } = wrap.getBoundingClientRect();
  wrap.style.left = `${clamp(x, 0, Math.max(0, innerWidth - width))}px`;
  const least = avatarSize() === 'half' ? belowTopRow() : 0;
  wrap.style.top = `${clamp(y, least, Math.max(least, innerHeight - height))}px`;
}

/** Keeps him where he was left: the upper left corner of the small circle, into which he shrinks there. */
export function drop(): void {
  const wrap = wrapElement();
  if (!wrap) return;
  const { x, y } = wrap.getBoundingClientRect();
  goHome(wrap);
  if (isKeyboardOpen()) return;
  const own = wrap.getBoundingClientRect();
  const hasSlipped = Math.hypot(x - own.x, y - own.y) < SLIP_PX;
  state.avatarPos = hasSlipped ? undefined : { x: Math.round(x + grownToTheLeft(wrap)), y: Math.round(y) };
  save();
  place();
}

function goHome(wrap: HTMLElement): void {
  wrap.classList.remove('is-dragged');
  wrap.style.left = '';
  wrap.style.top = avatarSize() === 'half' ? `${belowTopRow()}px` : '';
}

/** At half size he is as wide as a phone, and would lie over its buttons. */
function belowTopRow(): number {
  return byId('topRow').getBoundingClientRect().bottom + 8;
}

/** He grows out of the corner in which a line begins. */
function grownToTheLeft(wrap: HTMLElement): number {
  return getComputedStyle(wrap).direction === 'rtl' ? wrap.offsetWidth - SMALL_PX : 0;
}

function wrapElement(): HTMLElement | null {
  return document.getElementById('avatarWrap');
}
