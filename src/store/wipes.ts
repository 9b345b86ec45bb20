import { uuid } from '../util/id';
import { noteAccountChange } from './account';
import { libraryWipe } from './file-library';
import { BACKUP_KEY, CORRUPT_KEY, KEY, removeStored } from './key-value-store';
import { replaceState, state } from './live-state';
import { saveAnew, storage } from './persistence';
import { blankState } from './state-fields';
import { noteWipe } from './stored-state';

/** The platform client's own list of conversations and notebooks on this device. */
export const PLATFORM_LIBRARY_KEY = 'bexaro.library.v1';

const COUNTED = ['conversations', 'notebooks', 'decisions', 'tasks', 'appointments', 'memory'] as const;
/** How many entries there were just before a wipe, those of all accounts together. */
type WipeCounts = Record<(typeof COUNTED)[number], number>;

interface SignOutWipeResult extends WipeCounts {
  libraryCleared: boolean;
  localKeysRemoved: string[];
}

/** Empties the app state of all accounts. The file library stays; `libraryWipe` empties it. */
export function wipeAll(): WipeCounts {
  const counts = startAnew();
  // The backup holds the blank state now; after a failed save it would still hold the old one.
  removeStored([KEY, CORRUPT_KEY, PLATFORM_LIBRARY_KEY]);
  if (!storage.lastSaveOk) {
    removeStored([BACKUP_KEY]);
    noteWipe();
  }
  return counts;
}

/** Takes from the device what the app keeps for whoever signs out. The next save writes the blank state. */
export async function signOutWipe(): Promise<SignOutWipeResult> {
  const counts = startAnew();
  const localKeysRemoved = removeStored([KEY, BACKUP_KEY, CORRUPT_KEY, PLATFORM_LIBRARY_KEY]);
  noteWipe();
  return { ...counts, libraryCleared: await libraryWipe(), localKeysRemoved };
}

/**
 * Goes on with a blank state, on the same device. It is saved, since the device may write a removal down as late as any
 * other change: the next start then finds the blank state to be the newest.
 */
function startAnew(): WipeCounts {
  const counts = Object.fromEntries(COUNTED.map((list) => [list, state[list].length])) as WipeCounts;
  replaceState({ ...blankState(), deviceId: state.deviceId || uuid() });
  // What was asked for before concerns nobody any more.
  noteAccountChange();
  saveAnew();
  return counts;
}
