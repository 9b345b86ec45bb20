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

/** Puts him where and as large as the state says; what was dragged there stays within the screen. */
export function place(): void {
  const wrap = wrapElement();
  if (!wrap) return;
  const size = avatarSize();
  for (const each of SIZES) wrap.classList.toggle(`size-${each}`, each === size);
  const { x, y } = state.avatarPos ?? {};
  if (size !== 'full' && isNumber(x) && isNumber(y)) {
    moveTo({ x: x - grownToTheLeft(wrap), y });
    return;
  }
  wrap.classList.remove('is-dragged');
  wrap.style.left = '';
  wrap.style.top = '';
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
  wrap.style.top = `${clamp(y, 0, Math.max(0, innerHeight - height))}px`;
}

/** Keeps him where he is now: the upper left corner of the small circle, into which he shrinks there. */
export function savePlace(): void {
  const wrap = wrapElement();
  if (!wrap) return;
  const { left, top } = wrap.getBoundingClientRect();
  state.avatarPos = { x: Math.round(left + grownToTheLeft(wrap)), y: Math.round(top) };
  save();
}

/** He grows out of the corner in which a line begins. */
function grownToTheLeft(wrap: HTMLElement): number {
  return getComputedStyle(wrap).direction === 'rtl' ? wrap.offsetWidth - SMALL_PX : 0;
}

function wrapElement(): HTMLElement | null {
  return document.getElementById('avatarWrap');
}
