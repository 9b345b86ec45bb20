import { wait } from '../util/async';
import { BACKUP_KEY, CORRUPT_KEY, type Failure, KEY, MARK_KEY, removeStored, storeText } from './key-value-store';
import { haveOthersChanged, restoreOthers, takeOthers } from './other-texts';
import { keepSecondCopy, readSecondCopy, type SecondCopy } from './second-copy';

/*
 * The saved state as the device holds it: its text and a backup in the key-value store, and a second copy that is newer
 * than both when the phone ended the app. Each save raises the mark, so the highest one is the newest.
 */

/** The splash stands for longer, so nobody waits. */
const SECOND_COPY_WITHIN_MS = 2500;

let lastMark = 0;
let secondCopy: SecondCopy | undefined;

/** Gets the second copy when the start may need it. A device that doesn't give it starts without it. */
export async function fetchSecondCopy(): Promise<void> {
  const stored = markOf(localStorage.getItem(KEY));
  const fetched = readSecondCopy((mark) => {
    lastMark = mark;
    return mark > stored || stored === UNKNOWN;
  });
  secondCopy = (await Promise.race([fetched, wait(SECOND_COPY_WITHIN_MS)])) ?? undefined;
}

/** The texts of the saved state, the newest first. Fails when the key-value store can't be read. */
export function storedStates(): (string | null)[] {
  const main = localStorage.getItem(KEY);
  const texts = [main, localStorage.getItem(BACKUP_KEY)];
  const mark = markOf(main);
  if (secondCopy) {
    const isNewest = secondCopy.mark > mark;
    if (isNewest) restoreOthers(secondCopy.others);
    if (secondCopy.text) texts.splice(isNewest ? 0 : 1, 0, secondCopy.text);
    secondCopy = undefined;
  }
  takeOthers();
  lastMark = Math.max(lastMark, readMark().mark);
  // What is saved from now on is newer, also when the key-value store has no room for it.
  if (main && mark === UNKNOWN) storeMark(main, raiseMark());
  return texts;
}

/** Another page has saved since this one last read or saved the state. */
export function isOutdated(): boolean {
  return readMark().mark > lastMark;
}

/** Stores the text of a save. A failure means that the text and its backup are still those of an earlier one. */
export function storeState(text: string): Failure | undefined {
  keepSecondCopy({ mark: raiseMark(), text, others: takeOthers });
  const [failure, ...others] = storePair(text);
  const isFull = [failure, ...others].some(Boolean);
  // What nobody can read makes room for what somebody needs.
  if (!isFull || !Object.hasOwn(localStorage, CORRUPT_KEY)) return failure;
  removeStored([CORRUPT_KEY]);
  return storePair(text)[0];
}

/** The phone may end the app now: what changed beside the state since the last save is kept too. */
export function keepOthers(): void {
  if (!haveOthersChanged()) return;
  const main = readMark().mark === lastMark && localStorage.getItem(KEY);
  keepSecondCopy({ mark: raiseMark(), others: takeOthers });
  if (main) storeMark(main);
}

function storePair(text: string): (Failure | undefined)[] {
  const failure = storeText(KEY, text);
  return failure ? [failure] : [undefined, storeMark(text), storeText(BACKUP_KEY, text)];
}

function storeMark({ length }: string, mark = lastMark): Failure | undefined {
  return storeText(MARK_KEY, `${mark} ${length}`);
}

function raiseMark(): number {
  lastMark = Math.max(Date.now(), lastMark + 1);
  return lastMark;
}

const UNKNOWN = Number.POSITIVE_INFINITY;

/** The mark of the text under `KEY`; unknown, and so the newest, when something else wrote it after the last save. */
function markOf(main: string | null): number {
  const { mark, length } = readMark();
  return length === undefined || length === main?.length ? mark : UNKNOWN;
}

function readMark(): { mark: number; length?: number } {
  const [mark = 0, length] = (localStorage.getItem(MARK_KEY) ?? '').split(' ').map(Number);
  return { mark, length };
}
