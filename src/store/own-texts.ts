import { type Failure, removeStored, storedText, writeText } from './key-value-store';
import { copyOthers } from './persistence';
import { dropCopiedText } from './stored-state';

export { storedText };

/*
 * The small texts that parts of the app keep on the device beside the state, each under a key of its own. The phone may
 * end the app right after a change, so each goes to the second copy at once.
 */

export function storeText(key: string, text: string): Failure | undefined {
  let failure = writeText(key, text);
  if (failure && dropCopiedText()) failure = writeText(key, text);
  copyOthers();
  return failure;
}

export function removeText(key: string): void {
  if (!storedText(key)) return;
  removeStored([key]);
  copyOthers();
}
