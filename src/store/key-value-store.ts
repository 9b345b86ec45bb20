/** The device's key-value store as it is, and the keys under which the app state lies there. */

export const KEY = 'bexaro.vorla.v2';
export const BACKUP_KEY = `${KEY}.bak`;
/** Where a text that could not be read is set aside. */
export const CORRUPT_KEY = `${KEY}.corrupt`;
/** What is known of the newest save. */
export const MARK_KEY = `${KEY}.mark`;

export interface Failure {
  error: unknown;
}

/**
 * Writes a text. Where it finds no room, others make way: what nobody can read, and then the backup, which the second
 * copy replaces.
 */
export function writeText(key: string, text: string, spares = [CORRUPT_KEY, BACKUP_KEY]): Failure | undefined {
  let failure = write(key, text);
  for (const spare of spares) {
    // A store that doesn't take an empty text either is not full, and keeps what it has.
    if (!failure || !storedText(spare) || write(spare, '')) continue;
    removeStored([spare]);
    failure = write(key, text);
  }
  return failure;
}

/** A stored text; empty where there is none or the store can't be read. */
export function storedText(key: string): string {
  try {
    return localStorage.getItem(key) ?? '';
  } catch {
    return '';
  }
}

/** Gives the keys that are gone. */
export function removeStored(keys: string[]): string[] {
  return keys.filter((key) => !attempt(() => localStorage.removeItem(key)));
}

function write(key: string, text: string): Failure | undefined {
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
