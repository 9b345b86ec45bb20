/** The device's key-value store, and the keys under which the app state lies there. */

export const KEY = 'bexaro.vorla.v2';
export const BACKUP_KEY = `${KEY}.bak`;
/** Where a text that could not be read is set aside. */
export const CORRUPT_KEY = `${KEY}.corrupt`;
/** The mark of the text under `KEY`, and how long that text is. */
export const MARK_KEY = `${KEY}.mark`;

export interface Failure {
  error: unknown;
}

export function storeText(key: string, text: string): Failure | undefined {
  return attempt(() => localStorage.setItem(key, text));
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

function attempt(work: () => void): Failure | undefined {
  try {
    work();
    return undefined;
  } catch (error) {
    return { error };
  }
}
