/*
 * Gathers the store's modules into one object and puts it on `window`, together with the
 * addressing and the version. Reading calls are passed on as they are. Operations that change the
 * state go through `savedOnReturn`, which calls `writeDue` before handing back their result. The
 * file library's calls stand outside that wrapper, since their data goes to IndexedDB and they
 * answer with promises of their own.
 */
import { uid, uuid } from '../util/id';
import { displayDate, nowIso, todayNum } from '../util/time';
import { addressing } from './addressing';
import type { AppState } from './app-state';
import { decide, editDecision, newDecision } from './approval-papers';
import { audit } from './audit';
import { exportConversation, exportConversationText } from './conversation-export';
import { importConversations } from './conversation-import';
import { searchConversations } from './conversation-search';
import * as conversations from './conversations';
import * as decisionCards from './decision-cards';
import { libraryAdd, libraryDelete, libraryGet, libraryList, libraryWipe } from './file-library';
import { BACKUP_KEY, KEY } from './key-value-store';
import { categories, workspaces } from './labels';
import { recordEducationResult, recordLessonComplete, saveEducationPlan } from './learning';
import { replaceState, state } from './live-state';
import { currentOwnerEmail } from './owner';
import { load, saveNow, storage, writeDue } from './persistence';
import { normalizers, travelIsWeekend } from './records';
import { canDo, greetingKey, normalizeRole, userPermissions } from './roles';
import { blankState, migrate } from './state-fields';
import { recordSyncDelete } from './sync/deletions';
import { collectSyncChanges } from './sync/local-changes';
import { applySyncChanges } from './sync/merge';
import { markSynced } from './sync/push-results';
import { syncProbe, syncStatus } from './sync/status';
import { deleteForGood, emptyTrash } from './trash';
import { signOutWipe, wipeAll } from './wipes';

/**
 * The one source for both `published.version` and the global on `window`, so the two can't differ.
 */
export const APP_VERSION = '2.0.19';

/** The store as the host app, the model component and tools reach it; the page's own code imports its modules. */
export const published = {
  KEY,
  BACKUP_KEY,
  version: APP_VERSION,
  // Reads the imported binding at each access and so follows `replaceState`. A plain property
  // would keep the value from the moment this object was built.
  get state(): AppState {
    return state;
  },
  // An imported binding can't be assigned from here, so a new state has to go in through
  // `replaceState`.
  set state(next: AppState) {
    replaceState(next);
  },
  get onSaveError() {
    return storage.onSaveError;
  },
  // The hook must land on `storage` itself; a property kept here would be a separate copy.
  set onSaveError(hook) {
    storage.onSaveError = hook;
  },
  // Has no setter, so callers can read the outcome of a save but not set it.
  get lastSaveOk() {
    return storage.lastSaveOk;
  },
  // A function, so the flag is read when asked for and not while the module loads.
  lastLoadRestored: () => storage.restoredFromBackup,
  blankState,
  migrate,
  load,
  save: saveNow,
  uid,
  uuid,
  todayNum,
  nowIso,
  displayDate,
  normalizeRole,
  canDo,
  userPermissions,
  greetingKey,
  getConversation: conversations.getConversation,
  activeConversation: conversations.activeConversation,
  currentOwnerEmail,
  conversationVisible: conversations.conversationVisible,
  visibleConversations: conversations.visibleConversations,
  getConversationLang: conversations.getConversationLang,
  searchConversations,
  listCategories: categories.list,
  getCategory: categories.get,
  listWorkspaces: workspaces.list,
  getWorkspace: workspaces.get,
  exportConversationText,
  exportConversation,
  syncStatus,
  collectSyncChanges,
  wipeAll,
  signOutWipe,
  // The probe is asynchronous, so the wrapper below would call `writeDue` before it has finished.
  // `finally` waits for its end, whether it succeeds or fails, and passes the outcome on.
  syncProbe: () => syncProbe().finally(writeDue),
  libraryAdd,
  libraryList,
  libraryGet,
  libraryDelete,
  libraryWipe,
  ...normalizers,
  travelIsWeekend,
  ...savedOnReturn({
    audit,
    newConversation: conversations.newConversation,
    setConversationOwner: conversations.setConversationOwner,
    setConversationLang: conversations.setConversationLang,
    addMessage: conversations.addMessage,
    // Any truthy `permanent` deletes for good; without it the conversation only goes to the trash.
    trashConversation: (id: unknown, permanent?: unknown) =>
      permanent ? deleteForGood(id) : conversations.trashConversation(id),
    emptyTrash,
    restoreConversation: conversations.restoreConversation,
    archiveConversation: conversations.archiveConversation,
    unarchiveConversation: conversations.unarchiveConversation,
    pinConversation: conversations.pinConversation,
    setConversationVisibility: conversations.setConversationVisibility,
    addCategory: categories.add,
    renameCategory: categories.rename,
    deleteCategory: categories.remove,
    setCategory: categories.put,
    addWorkspace: workspaces.add,
    renameWorkspace: workspaces.rename,
    deleteWorkspace: workspaces.remove,
    setConversationWorkspace: workspaces.put,
    importConversations,
    recordSyncDelete,
    markSynced,
    applySyncChanges,
    newDecision,
    decide,
    editDecision,
    ...decisionCards,
    recordLessonComplete,
    recordEducationResult,
    saveEducationPlan,
  }),
};

/** Whoever changes something from outside has it on the device when the call returns. */
function savedOnReturn<Operations extends object>(operations: Operations): Operations {
  // Runs while `published` is being built, which works because function declarations are hoisted.
  // The names stay the same, and each call passes its arguments on unchanged.
  const saved = Object.entries(operations).map(([name, operation]) => [
    name,
    (...given: unknown[]) => {
      // An operation that throws skips `writeDue`, and the caller gets the error. For one that
      // returns a promise, `writeDue` would run before that promise settles.
      const result = operation(...given);
      writeDue();
      return result;
    },
  ]);
  // `Object.fromEntries` gives `any` here, so the compiler takes the return type on trust: the
  // wrappers must keep the signatures of what they wrap.
  return Object.fromEntries(saved);
}

// Set as the module is evaluated, so outside code finds these globals only after that.
window.BexaroStore = published;
window.BexaroAddressing = addressing;
window.BEXARO_APP_VERSION = APP_VERSION;
