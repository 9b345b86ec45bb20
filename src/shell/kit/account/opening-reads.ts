import { guarded } from '../../../util/guard';
import { listeners } from '../../../util/listeners';
import { MINUTE_MS } from '../../../util/time';
import { takeRoomBack } from '../held-view';

/*
 * What a place reads when it is opened. It is read again when somebody comes back to the app: the account's other phone
 * may have been in use meanwhile.
 */

const lasting = listeners();

/** Reads again what one start reads once, whatever place is open: when a day begins, or somebody comes back hours later. */
export const onReadAgain = lasting.add;

/** The readings of the place that is open, with the moment in which each began last. */
let reads = new Map<() => unknown, number>();
let isComing = false;
let isBack = false;
let openings = 0;

/** Holds until a place is opened, a day begins, or somebody comes back hours later. */
export function openingMark(): () => boolean {
  const asked = openings;
  return () => asked === openings;
}

/**
 * Opens a screen or a panel; what the one before had read is forgotten. Only a reading that begins before the first
 * `await` of `open` belongs to the place.
 */
export function opening(open: () => void): void {
  reads = new Map();
  openings++;
  takeRoomBack();
  comeIntoView(open);
}

/** Begins a reading whose outcome comes into view, and should be no older than a minute. */
export function comeIntoView(read: () => unknown): void {
  isComing = true;
  guarded(read);
  isComing = false;
}

/** Something comes into view just now, and should be no older than a minute. */
export function comesIntoView(): boolean {
  return isComing;
}

/** Somebody comes back to the place that is open, and all of it stays on view until the answers are there. */
export function comesBack(): boolean {
  return isBack;
}

/** Takes note of a reading that an opening begins. */
export function noteRead(read: () => unknown): void {
  if (isComing || reads.has(read)) reads.set(read, Date.now());
}

/** Begins a reading that is noted as a whole, and not by what it consists of. */
export function asWhole<Begun>(begin: () => Begun): Begun {
  const noted = new Map(reads);
  const begun = begin();
  reads = noted;
  return begun;
}

/** Whether the place that is open has begun with this reading. */
export function isOfOpenPlace(read: () => unknown): boolean {
  return reads.has(read);
}

/** Somebody comes back: what is older than a minute is read again. */
export function readAgain(): void {
  for (const [read, at] of reads) if (Math.abs(Date.now() - at) >= MINUTE_MS) comeBackTo(read);
}

/** Begins a reading that somebody's return asks for, and not a tap. */
export function comeBackTo(read: () => unknown): void {
  isBack = true;
  comeIntoView(read);
  isBack = false;
}

/** The lists on view are arranged anew, as at an opening. */
export function arrangeAnew(): void {
  openings++;
}

/** A day begins, or hours have passed: all is read again, with what lasts from one start to the next. */
export function readAnew(): void {
  for (const read of [...reads.keys()]) comeBackTo(read);
  lasting.tell();
}
