import { statusOf } from '../../platform/platform-error';
import { withSecondTry } from '../../shell/kit/account/lost-answer';
import { cameOf } from '../../shell/kit/account/tried-again';
import { sentAgain } from '../../shell/kit/account/unsent';
import { t } from '../../shell/kit/language';
import { toast, toastSaved } from '../../shell/kit/toast';
import { renderAll } from '../../shell/redraw';
import { accountMark } from '../../store/account';
import type { Conversation } from '../../store/app-state';
import { setConversationVisibility, visibleConversations } from '../../store/conversations';
import { isGuest } from '../../store/roles';
import { onSyncRound } from '../../store/sync/round-end';
import { isRefusal } from '../../util/refusal';

/** The conversations whose visibility is on its way to the platform. */
const sending = new Map<Conversation, Promise<boolean>>();

/** Makes a conversation public or private. The sync round doesn't carry this, so the platform hears of it at once. */
export function changeVisibility(conversation: Conversation, visibility: Conversation['visibility']): void {
  if (!isGuest()) conversation.visibilityUnsent = true;
  conversation.visibilityUnknown = undefined;
  setConversationVisibility(conversation.id, visibility);
  toastSaved(visibility === 'public' ? 'visibilityNowPublic' : 'visibilityNowPrivate');
  renderAll();
  if (isGuest()) return;
  const sameAccount = accountMark();
  void send(conversation).then((taken) => {
    if (!taken && sameAccount()) toast(t('visibilitySyncFailed'));
  });
}

/** One that the platform doesn't have yet waits until it does. */
function unsent(): Conversation[] {
  return visibleConversations().filter(({ visibilityUnsent, syncState }) => visibilityUnsent && syncState === 'clean');
}

/** What the platform did not take goes again, without a word: a private conversation must not stay public there. */
async function sendUnsent(): Promise<void> {
  const sameAccount = accountMark();
  for (const conversation of unsent()) if (sameAccount()) await send(conversation);
}

const sendLater = sentAgain({ isDue: () => unsent().length > 0, send: sendUnsent });
onSyncRound(() => void sendUnsent());

/** Gives whether the platform has the last change. Who sends already looks for a further one when the answer is there. */
function send(conversation: Conversation): Promise<boolean> {
  const sent = sending.get(conversation) ?? sendChanges(conversation).finally(() => sending.delete(conversation));
  sending.set(conversation, sent);
  return sent;
}

/** One change after the other, so that the platform ends with the last. */
async function sendChanges(conversation: Conversation): Promise<boolean> {
  const sameAccount = accountMark();
  try {
    let sent: Conversation['visibility'];
    do {
      sent = conversation.visibility;
      if (!window.BexaroPlatform) return false;
      await withSecondTry(() => tellPlatform(conversation, sent));
    } while (sameAccount() && sent !== conversation.visibility);
    // Without a save of its own: should the mark come back with the next start, the change only goes once more.
    if (sent === conversation.visibility) conversation.visibilityUnsent = undefined;
    sendLater(true);
    return true;
  } catch (error) {
    if (isRefusal(error) && conversation.syncState === 'clean') {
      Object.assign(conversation, { visibilityUnsent: undefined, visibilityUnknown: true });
    }
    sendLater(cameOf(error));
    return false;
  }
}

/** The platform knows a conversation by the local id of the phone that made it, and on every phone by its identity. */
async function tellPlatform({ id, clientId }: Conversation, visibility: Conversation['visibility']): Promise<void> {
  try {
    await window.BexaroPlatform?.setConversationVisibility(id, visibility);
  } catch (error) {
    if (statusOf(error) !== 404) throw error;
    await window.BexaroPlatform?.setConversationVisibility(clientId, visibility);
  }
}
