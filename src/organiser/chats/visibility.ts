import { t } from '../../shell/kit/language';
import { toast, toastSaved } from '../../shell/kit/toast';
import { renderAll } from '../../shell/redraw';
import { accountMark } from '../../store/account';
import type { Conversation } from '../../store/app-state';
import { setConversationVisibility, visibleConversations } from '../../store/conversations';
import { isGuest } from '../../store/roles';
import { onSyncRound } from '../../store/sync/round-end';

/** The conversations whose visibility is on its way to the platform. */
const sending = new Set<Conversation>();

/** Makes a conversation public or private. The sync round doesn't carry this, so the platform hears of it at once. */
export function toggleVisibility(conversation: Conversation): void {
  const isPublic = conversation.visibility !== 'public';
  if (!isGuest()) conversation.visibilityUnsent = true;
  setConversationVisibility(conversation.id, isPublic ? 'public' : 'private');
  toastSaved(isPublic ? 'visibilityNowPublic' : 'visibilityNowPrivate');
  renderAll();
  if (isGuest()) return;
  const sameAccount = accountMark();
  void send(conversation).then((taken) => {
    if (!taken && sameAccount()) toast(t('visibilitySyncFailed'));
  });
}

onSyncRound(() => void sendUnsent());

/** What the platform did not take goes again, without a word: a private conversation must not stay public there. */
async function sendUnsent(): Promise<void> {
  const sameAccount = accountMark();
  for (const conversation of visibleConversations().filter(({ visibilityUnsent }) => visibilityUnsent)) {
    if (sameAccount()) await send(conversation);
  }
}

/** One change after the other, so that the platform ends with the last. Gives whether it has that. */
async function send(conversation: Conversation): Promise<boolean> {
  // Who sends already looks again when the answer is there.
  if (sending.has(conversation)) return true;
  const sameAccount = accountMark();
  sending.add(conversation);
  try {
    let sent: Conversation['visibility'];
    do {
      sent = conversation.visibility;
      if (!window.BexaroPlatform) return false;
      await window.BexaroPlatform.setConversationVisibility(conversation.id, sent);
    } while (sameAccount() && sent !== conversation.visibility);
    // Without a save of its own: should the mark come back with the next start, the change only goes once more.
    if (sent === conversation.visibility) conversation.visibilityUnsent = undefined;
    return true;
  } catch {
    return false;
  } finally {
    sending.delete(conversation);
  }
}
