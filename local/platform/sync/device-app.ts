/* The app's own store and sync round, as a test's device runs them. */
export { syncNow } from '../../../src/platform/sync-round';
export * as conversations from '../../../src/store/conversations';
export { categories } from '../../../src/store/labels';
export * as live from '../../../src/store/live-state';
export { blankState, migrate } from '../../../src/store/state-fields';
export { SYNC_KINDS } from '../../../src/store/sync/sync-kinds';
export * as tasksAndMemory from '../../../src/store/tasks-and-memory';
export { deleteForGood } from '../../../src/store/trash';
export { signInAs } from '../../../src/testing/account';
