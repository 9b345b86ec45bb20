import type { MemoryItem, Task } from '../store/app-state';
import { state } from '../store/live-state';
import { save } from '../store/persistence';
import { markDirty, nowAfter } from '../store/sync/sync-identity';
import { newRecord } from '../store/sync/sync-kinds';
import { pushFront } from '../util/list';

/* Records and changes that wait for the next sync. In the app the requests of `organiser/tasks.ts` go out beside it. */

export function waitingTask(fields: Pick<Task, 'title'> & Partial<Task>): Task {
  const task = newRecord({ date: '', note: '', done: false, ...fields });
  pushFront(state.tasks, task);
  save();
  return task;
}

export function waitingChange<Entry extends Task | MemoryItem>(record: Entry, change: Partial<Entry>): void {
  Object.assign(record, change, { updatedAt: nowAfter(record.updatedAt) });
  markDirty(record);
  save();
}
