import { wait } from '../util/async';
import { keepSecondCopy, readSecondCopy, type SecondCopy } from './second-copy';

/*
 * The saved state as the device holds it: its text and a backup in the key-value store, and a second copy that is newer
 * than both when the phone ended the app. Each save raises the mark, so the highest one is the newest.
 */

export const KEY = 'bexaro.vorla.v2';
export const BACKUP_KEY = `${KEY}.bak`;
/** Where a text that could not be read is set aside. */
export const CORRUPT_KEY = `${KEY}.corrupt`;
/** The mark of the text under `KEY`, and how long that text is. */
const MARK_KEY = `${KEY}.mark`;
/** The splash stands for longer, so nobody waits. */
const SECOND_COPY_WITHIN_MS = 2500;

export interface Failure {
  error: unknown;
}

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
export function storedTexts(): (string | null)[] {
  const main = localStorage.getItem(KEY);
  const texts = [main, localStorage.getItem(BACKUP_KEY)];
  const mark = markOf(main);
  if (secondCopy) texts.splice(secondCopy.mark > mark ? 0 : 1, 0, secondCopy.text);
  secondCopy = undefined;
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
export function storeText(text: string): Failure | undefined {
  keepSecondCopy({ mark: raiseMark(), text });
  const [failure, ...others] = storePair(text);
  const isFull = [failure, ...others].some(Boolean);
  // What nobody can read makes room for what somebody needs.
  if (!isFull || !Object.hasOwn(localStorage, CORRUPT_KEY)) return failure;
  removeStored([CORRUPT_KEY]);
  return storePair(text)[0];
}

export function setAside(text: string): Failure | undefined {
  return store(CORRUPT_KEY, text);
}

/** Gives the keys that are gone. */
export function removeStored(keys: string[]): string[] {
  return keys.filter((key) => !attempt(() => localStorage.removeItem(key)));
}

function storePair(text: string): (Failure | undefined)[] {
  const failure = store(KEY, text);
  return failure ? [failure] : [undefined, storeMark(text), store(BACKUP_KEY, text)];
}

function storeMark({ length }: string, mark = lastMark): Failure | undefined {
  return store(MARK_KEY, `${mark} ${length}`);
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

function store(key: string, text: string): Failure | undefined {
  return attempt(() => localStorage.setItem(key, text));
}

function attempt(work: () => void): Failure | undefined {
  try {
    work();
    return undefined;
  } catch (error) {
    return { error };
  }
}
