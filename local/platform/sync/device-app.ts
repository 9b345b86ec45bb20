/* The app's own store, tasks and sync round, as a test's device runs them. */
export * as tasks from '../../../src/organiser/tasks';
export { syncNow } from '../../../src/platform/sync-round';
export * as conversations from '../../../src/store/conversations';
export { categories } from '../../../src/store/labels';
export * as live from '../../../src/store/live-state';
export { blankState, migrate } from '../../../src/store/state-fields';
export { SYNC_KINDS } from '../../../src/store/sync/sync-kinds';
export * as memory from '../../../src/store/tasks-and-memory';
export { deleteForGood } from '../../../src/store/trash';
export { signInAs } from '../../../src/testing/account';
export { waitingChange } from '../../../src/testing/waiting-records';
