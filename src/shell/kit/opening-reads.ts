import { guarded } from '../../util/guard';

/*
 * What a place reads when it is opened. It is read again when somebody comes back to it hours later.
 */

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
}
