import { drawInPlace } from '../../shell/kit/held-view';
import { t } from '../../shell/kit/language';
import { FAILURE_MS, toastSaved } from '../../shell/kit/toast';
import { currentScreen, redrawScreen } from '../../shell/screens';
import { toastDoor } from '../../shell/toast-door';
import { noteWaitingChange } from '../../shell/waiting-changes';
import type { ApprovalPaper } from '../../store/app-state';
import { newDecision } from '../../store/approval-papers';
import { state } from '../../store/live-state';
import { recordsOf } from '../../util/record';
import { loadPlatformApprovals } from './platform-requests';

/** Files a paper that asks for the user's word, and tells them of it. */
export function fileApprovalPaper(paper: unknown): ApprovalPaper {
  const filed = newDecision(paper);
  if (!state.settings.notifyApprovals) toastSaved('paperSaved');
  tellOfApproval('pending');
  return filed;
}

/** What a reply asks the user's word for: a paper of the device, or requests that the platform keeps. */
export function takeAsked(paper: unknown, requests: unknown): void {
  if (paper) fileApprovalPaper(paper);
  else if (recordsOf(requests).length) tellOfApproval();
}

let toldAt = Number.NEGATIVE_INFINITY;

/** What the account lists of it comes somewhat later, and is no news then. */
export function wasJustToldOfApproval(): boolean {
  return Math.abs(Date.now() - toldAt) < 60_000;
}

/** Something new awaits the user's word: among the papers of the device, or among those that the platform keeps. */
export function tellOfApproval(among: 'pending' | 'platform' = 'platform'): void {
  window.BexaroAvatarUI?.shrinkForApproval();
  if (currentScreen === 'approvals') {
    drawInPlace(redrawScreen);
    void loadPlatformApprovals();
  }
  noteWaitingChange();
  if (state.settings.notifyApprovals) {
    toldAt = Date.now();
    // There is a reply to read first.
    toastDoor(t('controlApprovalArrived'), t('approvals'), 'approvals', { id: among }, FAILURE_MS);
  }
}
