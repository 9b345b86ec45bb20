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
import { load, save, storage } from './persistence';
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

export const APP_VERSION = '2.0.19';

/** The store as the host app, the model component and tools reach it; the page's own code imports its modules. */
export const published = {
  KEY,
  BACKUP_KEY,
  version: APP_VERSION,
  get state(): AppState {
    return state;
  },
  set state(next: AppState) {
    replaceState(next);
  },
  get onSaveError() {
    return storage.onSaveError;
  },
  set onSaveError(hook) {
    storage.onSaveError = hook;
  },
  get lastSaveOk() {
    return storage.lastSaveOk;
  },
  lastLoadRestored: () => storage.restoredFromBackup,
  blankState,
  migrate,
  load,
  save,
  uid,
  uuid,
  todayNum,
  nowIso,
  displayDate,
  audit,
  normalizeRole,
  canDo,
  userPermissions,
  greetingKey,
  newConversation: conversations.newConversation,
  getConversation: conversations.getConversation,
  activeConversation: conversations.activeConversation,
  currentOwnerEmail,
  conversationVisible: conversations.conversationVisible,
  visibleConversations: conversations.visibleConversations,
  setConversationOwner: conversations.setConversationOwner,
  setConversationLang: conversations.setConversationLang,
  getConversationLang: conversations.getConversationLang,
  addMessage: conversations.addMessage,
  trashConversation: (id: unknown, permanent?: unknown) =>
    permanent ? deleteForGood(id) : conversations.trashConversation(id),
  emptyTrash,
  restoreConversation: conversations.restoreConversation,
  archiveConversation: conversations.archiveConversation,
  unarchiveConversation: conversations.unarchiveConversation,
  pinConversation: conversations.pinConversation,
  setConversationVisibility: conversations.setConversationVisibility,
  searchConversations,
  listCategories: categories.list,
  getCategory: categories.get,
  addCategory: categories.add,
  renameCategory: categories.rename,
  deleteCategory: categories.remove,
  setCategory: categories.put,
  listWorkspaces: workspaces.list,
  getWorkspace: workspaces.get,
  addWorkspace: workspaces.add,
  renameWorkspace: workspaces.rename,
  deleteWorkspace: workspaces.remove,
  setConversationWorkspace: workspaces.put,
  exportConversationText,
  exportConversation,
  importConversations,
  syncStatus,
  syncProbe,
  collectSyncChanges,
  recordSyncDelete,
  markSynced,
  applySyncChanges,
  newDecision,
  wipeAll,
  signOutWipe,
  libraryAdd,
  libraryList,
  libraryGet,
  libraryDelete,
  libraryWipe,
  decide,
  editDecision,
  ...decisionCards,
  recordLessonComplete,
  recordEducationResult,
  saveEducationPlan,
  ...normalizers,
  travelIsWeekend,
};

window.BexaroStore = published;
window.BexaroAddressing = addressing;
window.BEXARO_APP_VERSION = APP_VERSION;
