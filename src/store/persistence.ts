import { isRecord, parseJson } from '../util/record';
import type { AppState } from './app-state';
import { replaceState, state } from './live-state';
import { blankState, migrate } from './state-fields';

export const KEY = 'bexaro.vorla.v2';
export const BACKUP_KEY = `${KEY}.bak`;
/** Where a text that could not be read is set aside. */
export const CORRUPT_KEY = `${KEY}.corrupt`;
/** Unasked failures are told at most once in this time. */
const QUIET_MS = 30000;

/** How the last load and the last save went, and who is told of a failed save. */
export const storage = {
  onSaveError: null as ((error: unknown) => void) | null,
  lastSaveOk: true,
  restoredFromBackup: false,
};

let lastSaveErrorAt = Number.NEGATIVE_INFINITY;
/** Why nothing may be written until the next start: a save would replace texts that nobody could read. */
let writeBan: unknown;

/** Reads the stored state, from its backup copy when need be, and makes it the live one. Runs once, at the start. */
export function load(): AppState {
  storage.restoredFromBackup = false;
  storage.lastSaveOk = true;
  writeBan = undefined;
  lastSaveErrorAt = Number.NEGATIVE_INFINITY;
  let text: string | null;
  try {
    text = localStorage.getItem(KEY);
  } catch (error) {
    // A store that can't be read is not an empty one.
    return stayInMemory(error);
  }
  if (!text) return makeLive(blankState());
  const stored = readState(text);
  if (stored) {
    makeLive(stored);
    // Most starts change nothing, and writing a long text takes far longer than comparing it.
    return JSON.stringify(state) === text && readBackup() === text ? state : save();
  }

  const setAsideFailure = write(CORRUPT_KEY, text);
  const backup = readState(readBackup());
  if (backup) {
    storage.restoredFromBackup = true;
    makeLive(backup);
    return save();
  }
  return setAsideFailure ? stayInMemory(setAsideFailure.error) : makeLive(blankState());
}

/** Writes the whole live state, then its backup copy. Never throws: a failure is told through `onSaveError`. */
export function save(): AppState {
  const failure = writeBan ? { error: writeBan } : writeState();
  storage.lastSaveOk = !failure;
  if (failure && Date.now() - lastSaveErrorAt > QUIET_MS) report(failure.error);
  return state;
}

/** The user asked to save again, so a further failure is told at once. */
export function retrySave(): void {
  lastSaveErrorAt = Number.NEGATIVE_INFINITY;
  save();
}

/** The user gives the stored texts up, also those that a save must not replace. Gives the keys that are gone. */
export function removeStored(keys: string[]): string[] {
  writeBan = undefined;
  return keys.filter((key) => {
    try {
      localStorage.removeItem(key);
      return true;
    } catch {
      return false;
    }
  });
}

function writeState(): Failure | undefined {
  try {
    const text = JSON.stringify(state);
    localStorage.setItem(KEY, text);
    write(BACKUP_KEY, text);
    return undefined;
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
  return save();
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

function readState(text: string | null): AppState | undefined {
  const stored = text ? parseJson(text) : undefined;
  if (!isRecord(stored)) return undefined;
  try {
    return migrate(stored);
  } catch (error) {
    console.error(error);
    return undefined;
  }
}

function readBackup(): string | null {
  try {
    return localStorage.getItem(BACKUP_KEY);
  } catch {
    return null;
  }
}

interface Failure {
  error: unknown;
}

function write(key: string, text: string): Failure | undefined {
  try {
    localStorage.setItem(key, text);
    return undefined;
  } catch (error) {
    return { error };
  }
}
