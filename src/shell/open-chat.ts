import { activeConversation, getConversation, openUnused, unarchiveConversation } from '../store/conversations';
import { state } from '../store/live-state';
import { save } from '../store/persistence';
import { listeners } from '../util/listeners';
import { t } from './kit/language';
import { byId } from './kit/page';
import { toast, toastSaved } from './kit/toast';
import { showScreen } from './screens';

/** Who led to a conversation wants to read it: what else takes up its place then makes room. */
const leading = listeners();
export const onLedToConversation = leading.add;

/** Makes a conversation the open one and shows it. One from the archive comes back from there. */
export function openChat(id: string): void {
  const isArchived = getConversation(id)?.archived;
  state.activeConversationId = id;
  if (isArchived) unarchiveConversation(id);
  showConversation();
  if (isArchived) toastSaved('unarchived');
  else save();
}

export function openNewChat(): void {
  startChat();
  showConversation();
  toast(t('newChatDone'));
}

/** Makes an empty conversation the open one. The one that is open is new enough while it is still empty. */
export function startChat(): void {
  if (activeConversation()?.messages.length !== 0) openUnused();
}

/** A screen reader goes on in the conversation, and says its title. */
export function showConversation(): void {
  leading.tell();
  showScreen('home');
  byId('chatLog').focus({ preventScroll: true });
}
