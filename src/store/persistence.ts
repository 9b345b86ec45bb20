import { afterFrame } from '../util/async';
import { isRecord, parseJson } from '../util/record';
import type { AppState } from './app-state';
import { CORRUPT_KEY, type Failure, writeText } from './key-value-store';
import { replaceState, state } from './live-state';
import { haveOthersChanged } from './other-texts';
import { isInCharge } from './page-in-charge';
import { hasSecondCopy } from './second-copy';
import { blankState, migrate } from './state-fields';
import { fetchSecondCopy, keepOthers, type StoredState, storedStates, storeState } from './stored-state';

/** Unasked failures are told at most once in this time. */
const QUIET_MS = 30000;
/** A web view that draws no frames has its changes written all the same. */
const LONGEST_FRAME_MS = 1000;

/** How the last load and the last save went, and who is told of a failed save. */
export const storage = {
  onSaveError: null as ((error: unknown) => void) | null,
  lastSaveOk: true,
  restoredFromBackup: false,
};

let lastSaveErrorAt = Number.NEGATIVE_INFINITY;
/** Why nothing may be written until the next start: a save would replace texts that nobody could read. */
let writeBan: unknown;
/** The live state is still blank, and a save would put it in the place of the stored one. */
let awaitsLoad = false;
let announceLoad = () => {};

/** Holds up what would change the blank state before the stored one takes its place. */
export let stateLoaded: Promise<void> = Promise.resolve();

/** Comes before `load`, which can't wait for what the device gives later. */
export async function prepareLoad(): Promise<void> {
  awaitsLoad = true;
  stateLoaded = new Promise((resolve) => {
    announceLoad = resolve;
  });
  await fetchSecondCopy();
}

/** Makes the newest stored state that can be read the live one. Runs once, at the start. */
export function load(): AppState {
  awaitsLoad = false;
  announceLoad();
  storage.restoredFromBackup = false;
  storage.lastSaveOk = true;
  writeBan = undefined;
  lastSaveErrorAt = Number.NEGATIVE_INFINITY;
  let found: StoredState[];
  try {
    found = storedStates();
  } catch (error) {
    // A store that can't be read is not an empty one.
    return stayInMemory(error);
  }
  for (const { text, isBackup, isInPlace } of found) {
    const stored = readState(text);
    if (!stored) continue;
    if (text !== found[0]?.text) setAside(found);
    storage.restoredFromBackup = isBackup;
    makeLive(stored);
    // Most starts change nothing, and writing a long text takes far longer than comparing it.
    return isInPlace && JSON.stringify(state) === text ? state : saveNow();
  }
  const failure = setAside(found);
  return failure ? stayInMemory(failure.error) : makeLive(blankState());
}

/** Keeps the newest text, which can't be read, for whoever can. */
function setAside([newest]: StoredState[]): Failure | undefined {
  return newest && writeText(CORRUPT_KEY, newest.text, []);
}

/** Holds until what was saved is written; only while a write is due. */
let dueWrite: Promise<void> | undefined;
let settleDueWrite = () => {};
let frameLimit: ReturnType<typeof setTimeout> | undefined;

/**
 * Has the live state written right after the frame that shows the change, once for all that came together. Whatever goes
 * to the platform waits for that.
 */
export function save(): void {
  if (document.hidden) {
    saveNow();
    return;
  }
  if (dueWrite) return;
  dueWrite = new Promise((resolve) => {
    settleDueWrite = resolve;
  });
  afterFrame(writeDue);
  frameLimit = setTimeout(writeDue, LONGEST_FRAME_MS);
}

/** Holds up what may be sent or told only once the device has it. How the write went stands in `storage`. */
export async function stateWritten(): Promise<void> {
  await dueWrite;
}

/** Something that does no harm if it gets lost, and goes with the next write. */
let isIdleDue = false;

/** Leaves a change to the next write, which comes at the latest when the page goes out of sight. */
export function saveInPassing(): void {
  isIdleDue = true;
  if (document.hidden) saveNow();
}

/** Writes at once what waits for its frame. */
export function writeDue(): void {
  if (dueWrite) saveNow();
}

/** Writes the whole live state, then its backup copy. Never throws: a failure is told through `onSaveError`. */
export function saveNow(): AppState {
  clearTimeout(frameLimit);
  dueWrite = undefined;
  isIdleDue = false;
  if (!awaitsLoad && isInCharge()) {
    const failure = writeBan ? { error: writeBan } : writeState();
    storage.lastSaveOk = !failure;
    if (failure && Date.now() - lastSaveErrorAt > QUIET_MS) report(failure.error);
  }
  settleDueWrite();
  return state;
}

// A page that goes away or out of sight gets no more frames, and the phone may end it at any moment.
window.addEventListener('pagehide', writeAll);
document.addEventListener('visibilitychange', () => {
  writeAll();
  if (!document.hidden) void saveWhatFoundNoRoom();
  else if (haveOthersChanged()) copyOthers();
});

function writeAll(): void {
  if (dueWrite || isIdleDue) saveNow();
}

/** Whoever was told of it may have made room meanwhile. */
async function saveWhatFoundNoRoom(): Promise<void> {
  if (!(await isStateKept())) saveNow();
}

/** Copies the texts that other parts of the app keep beside the state, so that they outlive a sudden end too. */
export function copyOthers(): void {
  if (!awaitsLoad && !writeBan && isInCharge()) keepOthers();
}

/** Whether the device has what was saved last: under the state's key, or where that has no room, in the second copy. */
export async function isStateKept(): Promise<boolean> {
  await dueWrite;
  return storage.lastSaveOk || (!writeBan && (await hasSecondCopy()));
}

/** The user asked to save again, so a further failure is told at once. */
export function retrySave(): void {
  lastSaveErrorAt = Number.NEGATIVE_INFINITY;
  saveNow();
}

/** Saves over everything that is stored, also over what nobody could read: the user gave it up. */
export function saveAnew(): void {
  writeBan = undefined;
  saveNow();
}

function writeState(): Failure | undefined {
  try {
    return storeState(JSON.stringify(state));
  } catch (error) {
    return { error };
  }
}

function makeLive(next: AppState): AppState {
  replaceState(next);
  return next;
}

function stayInMemory(error: unknown): AppState {
  writeBan = error;
  makeLive(blankState());
  return saveNow();
}

function report(error: unknown): void {
  // Under a ban every save fails alike, so only the user's own retry is answered again.
  lastSaveErrorAt = writeBan ? Number.POSITIVE_INFINITY : Date.now();
  try {
    storage.onSaveError?.(error);
  } catch (fault) {
    console.error(fault);
  }
}

function readState(text: string | null | undefined): AppState | undefined {
  const stored = text ? parseJson(text) : undefined;
  if (!isRecord(stored)) return undefined;
  try {
    return migrate(stored);
  } catch (error) {
    console.error(error);
    return undefined;
  }
}
