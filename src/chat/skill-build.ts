import { safeErrMsg } from '../shell/kit/failure-text';
import { t } from '../shell/kit/language';
import { failToast, toast } from '../shell/kit/toast';
import { accountMark, onAccountChange } from '../store/account';
import type { ChatMessage } from '../store/app-state';
import { activeConversation } from '../store/conversations';
import { save } from '../store/persistence';
import { isGuest } from '../store/roles';
import { recordsOf } from '../util/record';
import { asText, textOf } from '../util/text';
import { renderChat } from './conversation-view';
import { homeReads } from './home-strips';
import { offerSignIn } from './offer-sign-in';
import { isSkillDecided, skillOutcomeText } from './skill-outcomes';

/** The messages of the open conversation whose skill still waits for a decision, as far as anybody here knows. */
function waitingWishes(): NonNullable<ChatMessage['skillBuildRequested']>[] {
  const wishes = [];
  // Every drawing of a conversation looks here, and some have thousands of messages.
  for (const { skillBuildRequested: wish } of activeConversation()?.messages ?? [])
    if (wish?.approvalId && !isSkillDecided(wish.status)) wishes.push(wish);
  return wishes;
}

/** The conversation in which the platform was last asked for them: once each time that one is opened. */
let askedIn: string | undefined;
onAccountChange(() => {
  askedIn = undefined;
});

homeReads.push(() => {
  const wishes = waitingWishes();
  const place = wishes.length ? activeConversation()?.id : undefined;
  if (place === askedIn) return;
  askedIn = place;
  if (place && !isGuest()) void readOutcomes(wishes);
});

async function readOutcomes(wishes: ReturnType<typeof waitingWishes>): Promise<void> {
  const lists = await window.BexaroPlatform?.assistantRequests?.().catch(() => undefined);
  const decided = new Map(recordsOf(lists?.recent).map(({ id, status }) => [asText(id), textOf(status)]));
  const news = wishes.filter(({ approvalId }) => decided.has(approvalId ?? ''));
  for (const wish of news) wish.status = decided.get(wish.approvalId ?? '') ?? '';
  if (!news.length) return;
  save();
  renderChat();
}

/** The messages whose request is on its way. */
const asking = new Set<string>();

/** Asks the platform for a skill that serves what the assistant could not do. An administrator decides there. */
export async function requestSkillBuildForMessage(messageId: string): Promise<void> {
  const message = activeConversation()?.messages.find(({ id }) => id === messageId);
  if (!message?.skillBuildOffer || message.skillBuildRequested || asking.has(messageId)) return;
  if (isGuest()) {
    offerSignIn('skillBuildNeedLogin', 'skillBuildNeedLoginWhy', 'connectNeedLoginWhen');
    return;
  }
  const skills = window.BexaroSkills;
  if (!skills?.requestCreation) {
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
    toast(t(skillOutcomeText(message.skillBuildRequested.status)));
  } catch (error) {
    if (!sameAccount()) return;
    failToast(safeErrMsg(error, 'skillBuildFailed'), () => requestSkillBuildForMessage(messageId));
  } finally {
    asking.delete(messageId);
  }
}
