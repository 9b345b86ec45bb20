import { safeErrMsg } from '../shell/kit/failure-text';
import { t } from '../shell/kit/language';
import { failToast, toast } from '../shell/kit/toast';
import { accountMark } from '../store/account';
import { activeConversation } from '../store/conversations';
import { save } from '../store/persistence';
import { isGuest } from '../store/roles';
import { textOf } from '../util/text';
import { renderChat } from './conversation-view';

/** The messages whose request is on its way. */
const asking = new Set<string>();

/** Asks the platform for a skill that serves what the assistant could not do. An administrator decides there. */
export async function requestSkillBuildForMessage(messageId: string): Promise<void> {
  const message = activeConversation()?.messages.find(({ id }) => id === messageId);
  if (!message?.skillBuildOffer || message.skillBuildRequested || asking.has(messageId)) return;
  const skills = window.BexaroSkills;
  if (isGuest() || !skills?.requestCreation) {
    toast(t('skillBuildFailed'));
    return;
  }
  const sameAccount = accountMark();
  asking.add(messageId);
  try {
    const answer = await skills.requestCreation(window.BexaroPlatform, message.skillBuildOffer);
    message.skillBuildRequested = {
      approvalId: answer?.approvalId ? String(answer.approvalId) : null,
      stage: textOf(answer?.stage) || 'requested',
      status: textOf(answer?.status) || 'pending_approval',
    };
    save();
    if (!sameAccount()) return;
    renderChat();
    toast(t('skillBuildPending'));
  } catch (error) {
    if (!sameAccount()) return;
    failToast(safeErrMsg(error, 'skillBuildFailed'), () => requestSkillBuildForMessage(messageId));
  } finally {
    asking.delete(messageId);
  }
}
