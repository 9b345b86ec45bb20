import type { AppState } from './app-state';
import { blankState } from './state-fields';

/** The one live app state. Read it anew at each use: a load or a wipe replaces it. */
export let state: AppState = blankState();

export function replaceState(next: AppState): void {
  state = next;
}
