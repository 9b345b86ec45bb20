import { pushFront } from '../util/list';
import type { MemoryItem, Task } from './app-state';
import { state } from './live-state';
import { save } from './persistence';
import { recordSyncDelete } from './sync/deletions';
import { newRecord, SYNC_KINDS } from './sync/sync-kinds';

/** Remembers a text. It follows the account to its other devices with the next sync. */
export function addMemoryItem(text: string, fields: Partial<MemoryItem> = {}): MemoryItem {
  const item = newRecord({ text, category: 'preferences', ...fields });
  pushFront(state.memory, item);
  save();
  return item;
}

/** Deletes for good, on the account's other devices too. */
export function deleteRecord(kind: 'task' | 'memory', record: Task | MemoryItem): void {
  recordSyncDelete(kind, record);
  SYNC_KINDS.get(kind)?.remove(record);
  save();
}
