import { BACKUP_KEY, CORRUPT_KEY, KEY, MARK_KEY, removeStored, writeText } from './key-value-store';

/*
 * The small texts that other parts of the app keep beside the state, such as a PIN or a sign-out that is still owed. The
 * second copy has them too, and they come back with it.
 */

/** As they were when the second copy took them over. */
let kept = '';

export function takeOthers(): Record<string, string> {
  const others = otherTexts();
  kept = JSON.stringify(others);
  return others;
}

export function haveOthersChanged(): boolean {
  return JSON.stringify(otherTexts()) !== kept;
}

export function restoreOthers(others: Record<string, string>): void {
  removeStored(Object.keys(otherTexts()).filter((key) => !Object.hasOwn(others, key)));
  for (const [key, text] of Object.entries(others)) writeText(key, text);
}

function otherTexts(): Record<string, string> {
  const own = [KEY, BACKUP_KEY, CORRUPT_KEY, MARK_KEY];
  const keys = Object.keys(localStorage).filter((key) => !own.includes(key));
  return Object.fromEntries(keys.map((key) => [key, localStorage.getItem(key) ?? '']));
}
