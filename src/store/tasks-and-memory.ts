import { pushFront } from '../util/list';
import type { MemoryItem, Task } from './app-state';
import { state } from './live-state';
import { save } from './persistence';
import { recordSyncDelete } from './sync/deletions';
import { markDirty, nowAfter } from './sync/sync-identity';
import { newRecord, SYNC_KINDS } from './sync/sync-kinds';

/* Tasks and memory items follow the account to its other devices: every change goes out with the next sync. */

export function addTask(fields: Pick<Task, 'title'> & Partial<Task>): Task {
  return add(state.tasks, newRecord({ date: '', note: '', done: false, ...fields }));
}

export function addMemoryItem(text: string, fields: Partial<MemoryItem> = {}): MemoryItem {
  return add(state.memory, newRecord({ text, category: 'preferences', ...fields }));
}

export function changeRecord<Entry extends Task | MemoryItem>(record: Entry, change: Partial<Entry>): void {
  Object.assign(record, change, { updatedAt: nowAfter(record.updatedAt) });
  markDirty(record);
  save();
}

/** Deletes for good, on the account's other devices too. */
export function deleteRecord(kind: 'task' | 'memory', record: Task | MemoryItem): void {
  recordSyncDelete(kind, record);
  SYNC_KINDS.get(kind)?.remove(record);
  save();
}

function add<Entry>(list: Entry[], record: Entry): Entry {
  pushFront(list, record);
  save();
  return record;
}
