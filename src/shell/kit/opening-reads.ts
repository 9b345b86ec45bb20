import { guarded } from '../../util/guard';
import { listeners } from '../../util/listeners';

/*
 * What a place reads when it is opened. It is read again when somebody comes back to it hours later.
 */

const lasting = listeners();

/** Reads again what one start reads once, whatever place is open. */
export const onReadAgain = lasting.add;

let reads = new Set<() => unknown>();
let isOpening = false;

/** Opens a screen or a panel; what the one before had read is forgotten. */
export function opening(open: () => void): void {
  reads = new Set();
  isOpening = true;
  guarded(open);
  isOpening = false;
}

/** Takes note of a reading that an opening begins. */
export function noteRead(read: () => unknown): void {
  if (isOpening) reads.add(read);
}

export function readAgain(): void {
  for (const read of reads) guarded(read);
  lasting.tell();
}
