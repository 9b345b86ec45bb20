import { uid } from '../util/id';
import { pushFront } from '../util/list';
import { todayNum } from '../util/time';
import { state } from './live-state';
import { save } from './persistence';

const ENTRIES_KEPT = 200;

/** Records what the user did, newest first, and saves. */
export function audit(action: string, detail?: unknown): void {
  noteAudit(action, detail);
  save();
}

/** The same without the save, for an operation that saves its own change right after. */
export function noteAudit(action: string, detail?: unknown): void {
  const entry = { id: uid(), action, detail: detail ? String(detail) : '', ts: todayNum() };
  pushFront(state.audit, entry, ENTRIES_KEPT);
}
