import { setSkillsCatalog } from '../agent/skills-chip';
import { setConnState } from '../chat/connection';
import type { ModelReply } from '../chat/model-component';
import { handleModelReply } from '../chat/reply';
import { flushWaitingOnReconnect, noteNoReply, setModelReady } from '../chat/turn';
import { handleBlobDownload } from '../shell/downloads';
import { drawInPlace } from '../shell/kit/held-view';
import { toastSaved } from '../shell/kit/toast';
import { currentScreen, redrawScreen } from '../shell/screens';
import { newDecision } from '../store/approval-papers';
import { openCall } from '../voice/call-screen';
import { refreshCapabilities } from '../voice/dictation';
import { onGoogleOAuthReturn } from './browser-return';
import { setRole } from './role-change';

/** The one door through which the platform client, the host app and the model component reach the page. */
export const bridge = {
  onReply(conversationId: string, reply?: string | ModelReply): void {
    if (reply) handleModelReply(conversationId, reply);
    else noteNoReply(conversationId);
  },
  openCall,
  onBlobDownload: handleBlobDownload,
  /** Files a paper that asks for the user's word, and gives its id. */
  requestApproval(paper?: unknown): string {
    const { id } = newDecision(paper);
    window.BexaroAvatarUI?.shrinkForApproval();
    toastSaved('paperSaved');
    if (currentScreen === 'approvals') drawInPlace(redrawScreen);
    return id;
  },
  setModelReady(ready: unknown): void {
    setModelReady(Boolean(ready));
    refreshCapabilities();
  },
  setRole,
  setPlatformOnline(online: boolean): void {
    setConnState(online ? 'online' : 'offline');
    if (online) flushWaitingOnReconnect();
  },
  onGoogleOAuthReturn,
  setSkillsCatalog,
  setAvatarState: (state: string) => window.BexaroAvatarUI?.setState(state),
};
window.BexaroBridge = bridge;
