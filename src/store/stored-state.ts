import { wait } from '../util/async';
import { BACKUP_KEY, type Failure, KEY, MARK_KEY, storedText, writeText } from './key-value-store';
import { restoreOthers, takeOthers } from './other-texts';
import { hasSecondCopy, isTextCopied, keepSecondCopy, readSecondCopy, type SecondCopy } from './second-copy';
import { firstRunSeed } from './state-fields';

/*
 * The saved state as the device holds it: its text and a backup in the key-value store, and a second copy. That one is
 * newer than both when the phone ended the app, and it alone is new once the state has outgrown the key-value store.
 * Each save raises the mark, and of the three texts the one with the highest mark counts.
 */

export interface StoredState {
  text: string;
  isBackup: boolean;
  /** It stands where a save would put it, so that nothing has to be written again. */
  isInPlace: boolean;
}

/** What the key-value store knows of the newest save. */
interface Mark {
  mark: number;
  /** How long its text is; zero after a wipe, and missing until the first save. */
  length?: number;
  /** Only the second copy had room for it. */
  isInCopy?: boolean;
}

/** By then a device says whether the second copy is newer. The splash stands for longer, so nobody waits. */
const SECOND_COPY_WITHIN_MS = 2500;
/** As much of an outdated text stays: the page's first script looks there for the theme. */
const BEGINNING = 200;

let lastMark = 0;
/** The text under `KEY` is older than the last save, which found no room there. */
let isOutgrown = false;
let secondCopy: SecondCopy | undefined;
/** Why the second copy, which alone has the newest text, can't be read. */
let unreadable: Failure | undefined;

/** Gets the second copy when the start may need it. A device that says nothing of it starts with what it has. */
export async function fetchSecondCopy(): Promise<void> {
  const main = markOfMain(localStorage.getItem(KEY));
  let isNewest = readMark().isInCopy;
  const fetched = readSecondCopy((mark) => {
    lastMark = mark;
    isNewest ||= mark > main;
    return mark > main || main === FOREIGN;
  });
  unreadable = undefined;
  try {
    secondCopy = (await Promise.race([fetched, wait(SECOND_COPY_WITHIN_MS)])) ?? (isNewest ? await fetched : undefined);
  } catch (error) {
    if (readMark().isInCopy) unreadable = { error };
  }
}

/** The texts of the saved state, the newest first. Fails when the newest can't be read. */
export function storedStates(): StoredState[] {
  if (unreadable) throw unreadable.error;
  const { mark, length, isInCopy = false } = readMark();
  const main = localStorage.getItem(KEY) ?? '';
  const backup = localStorage.getItem(BACKUP_KEY) ?? '';
  const mainMark = markOfMain(main);
  const found = [
    { text: main, mark: mainMark, isBackup: false, isInPlace: true },
    { text: backup, mark: isInCopy || length !== backup.length ? 0 : mark, isBackup: true, isInPlace: false },
  ];
  if (secondCopy) {
    const { mark: copyMark, text = '', others } = secondCopy;
    // The phone ended the app, and the whole key-value store fell back to what it held before.
    if (copyMark > Math.max(mark, mainMark)) restoreOthers(others);
    // What was wiped since doesn't come back.
    if (length !== 0 || copyMark >= mark) found.push({ text, mark: copyMark, isBackup: false, isInPlace: isInCopy });
    secondCopy = undefined;
  }
  takeOthers();
  lastMark = Math.max(lastMark, readMark().mark);
  // What is saved from now on is newer, also when the key-value store has no room for it.
  if (mainMark === FOREIGN) writeMark({ mark: raiseMark(), length: main.length });
  return found.filter(({ text }) => text).sort((one, other) => other.mark - one.mark);
}

/** Another page has saved since this one last read or saved the state. */
export function isOutdated(): boolean {
  return readMark().mark > lastMark;
}

/** Stores the text of a save. A failure means that the key-value store holds that of an earlier one. */
export function storeState(text: string): Failure | undefined {
  keepSecondCopy({ mark: raiseMark(), text, others: takeOthers });
  const failure = writeText(KEY, text);
  isOutgrown = failure !== undefined;
  if (isOutgrown) {
    void noteOutgrown();
  } else {
    writeMark({ mark: lastMark, length: text.length });
    writeText(BACKUP_KEY, text);
  }
  return failure;
}

/** From now on the next start waits for the second copy, however long it takes. */
async function noteOutgrown(): Promise<void> {
  if ((await hasSecondCopy()) && isOutgrown) writeMark({ ...readMark(), mark: lastMark, isInCopy: true });
}

/** Copies what other parts of the app keep beside the state. */
export function keepOthers(): void {
  const known = readMark();
  const isCurrent = known.mark === lastMark;
  keepSecondCopy({ mark: raiseMark(), others: takeOthers });
  if (isCurrent) writeMark({ ...known, mark: lastMark });
}

/** Makes room for what other parts of the app keep, where the second copy has the newest text. */
export function dropCopiedText(): boolean {
  const known = readMark();
  if (!known.isInCopy && !isTextCopied()) return false;
  if (writeText(KEY, storedText(KEY).slice(0, BEGINNING))) return false;
  writeMark({ ...known, isInCopy: true });
  return true;
}

/** Nothing is stored any more, and an earlier second copy counts no longer. */
export function noteWipe(): void {
  writeMark({ mark: lastMark, length: 0 });
}

function raiseMark(): number {
  lastMark = Math.max(Date.now(), lastMark + 1);
  return lastMark;
}

/** Newer than any mark: something else wrote the text after the last save. */
const FOREIGN = Number.POSITIVE_INFINITY;

function markOfMain(main: string | null): number {
  const { mark, length, isInCopy } = readMark();
  // Where the page's first script finds no text, it puts the first state of a new device there.
  if (isInCopy || !main || (mark && main === JSON.stringify(firstRunSeed()))) return 0;
  return length === undefined || length === main.length ? mark : FOREIGN;
}

function writeMark({ mark, length, isInCopy }: Mark): void {
  writeText(MARK_KEY, [mark, length, ...(isInCopy ? ['copy'] : [])].join(' '));
}

function readMark(): Mark {
  const [mark, length, place] = storedText(MARK_KEY).split(' ');
  return { mark: Number(mark), length: length ? Number(length) : undefined, isInCopy: place === 'copy' };
}
