import { pushFront, takeOut } from '../../util/list';
import type { SyncConflict } from '../app-state';
import { state } from '../live-state';

const CONFLICTS_KEPT = 20;

/** Keeps what the platform answered in place of a change, newest first and once for each record. */
export function noteConflict(conflict: SyncConflict): void {
  settleConflict(conflict.kind, conflict.clientId);
  pushFront(state.sync.conflicts, conflict, CONFLICTS_KEPT);
  state.sync.conflictsCount = state.sync.conflicts.length;
}

/** The record's copies agree again, or it is gone. */
export function settleConflict(kind: string, clientId: string): void {
  const { conflicts } = state.sync;
  const settled = conflicts.find((conflict) => conflict.kind === kind && conflict.clientId === clientId);
  takeOut(conflicts, settled);
  state.sync.conflictsCount = conflicts.length;
}
