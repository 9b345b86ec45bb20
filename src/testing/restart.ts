import type { AppState } from '../store/app-state';
import { load, writeDue } from '../store/persistence';

/** The app starts again, with what it had saved. */
export function restart(): AppState {
  writeDue();
  return load();
}
