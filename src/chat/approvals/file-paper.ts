import { t } from '../../shell/kit/language';
import { toast, toastAction } from '../../shell/kit/toast';
import { showScreen } from '../../shell/screens';
import type { ApprovalPaper } from '../../store/app-state';
import { newDecision } from '../../store/approval-papers';
import { state } from '../../store/live-state';

/** Files a paper that asks for the user's word, and tells them of it. */
export function fileApprovalPaper(paper: unknown): ApprovalPaper {
  const filed = newDecision(paper);
  window.BexaroAvatarUI?.shrinkForApproval();
  if (!state.settings.notifyApprovals) toast(t('paperSaved'));
  else toastAction(t('controlApprovalArrived'), t('approvals'), () => showScreen('approvals'));
  return filed;
}
