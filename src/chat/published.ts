/*
 * Puts two objects on `window`, through which code that does not import these modules can read the
 * chat's connection and stage and call some of its functions. Nearly everything is handed on as it
 * is; only the getters and two small adapters add a step.
 */
import {
  drawDeviceAlerts,
  readDeviceHealth,
  refreshDeviceAlerts,
  refreshDeviceHealth,
} from '../rooms/account/device-health';
import { getConversation } from '../store/conversations';
import { connectionState, recheckConnection, setConnState } from './connection';
import { pendingText, updatePendingCountdowns } from './countdown';
import { isCannotReply } from './reply';
import { requestSkillBuildForMessage } from './skill-build';
import { hideChatNote, setChatStage, showChatDone, shownStage } from './stage';
import { markWaitingExpired } from './turn';

/** What the chat tells of the connection and of the turn under way, for the host app and tools. */
export const chatStatus = {
  // A getter asks anew at each read; a plain property would keep the value from load time.
  get conn() {
    return connectionState();
  },
  get stage() {
    return shownStage();
  },
  setConn: setConnState,
  setStage: setChatStage,
  showDone: showChatDone,
  hideNote: hideChatNote,
  pendingText,
  updatePending: updatePendingCountdowns,
  recheck: recheckConnection,
  // An id that finds no conversation changes nothing.
  markExpired(conversationId: string): void {
    const conversation = getConversation(conversationId);
    if (conversation) markWaitingExpired(conversation);
  },
};
window.BexaroChatStatus = chatStatus;

export const chatHelpers = {
  isCannotReply,
  readDeviceHealth,
  refreshDeviceHealth,
  refreshDeviceAlerts,
  drawDeviceAlerts,
  // Takes the conversation id for the caller's sake and drops it: the message id alone is passed
  // on.
  requestSkillBuildForMessage: (_conversationId: string, messageId: string) => requestSkillBuildForMessage(messageId),
};
window.BexaroChatHelpers = chatHelpers;
