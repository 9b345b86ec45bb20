import { confirmDialog } from '../shell/kit/dialogs';
import { t } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import { toast } from '../shell/kit/toast';
import { accountMark } from '../store/account';
import { activeConversation, openUnused, trashConversation } from '../store/conversations';
import { isGuest } from '../store/roles';
import { renderChat } from './conversation-view';
import { syncQuietly } from './quiet-sync';

/** Moves the open conversation to the trash after a yes, and begins a new one. */
export async function clearConversation(): Promise<void> {
  const conversation = activeConversation();
  if (!conversation?.messages.length) return;
  const sameAccount = accountMark();
  const agreed = await confirmDialog(t('clearChatTitle'), t('clearChatConfirm'), t('trashChat'));
  if (!agreed || !sameAccount()) return;
  trashConversation(conversation.id);
  openUnused();
  renderChat();
  // The button that was tapped has gone.
  byId('chatLog').focus({ preventScroll: true });
  toast(t('trashed'));
  if (!isGuest()) void syncQuietly();
}
