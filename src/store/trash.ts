import type { Conversation } from './app-state';
import { noteAudit } from './audit';
import { closeConversation, getConversation, visibleConversations } from './conversations';
import { state } from './live-state';
import { save } from './persistence';
import { noteSyncDelete } from './sync/deletions';

/** Deletes a conversation for good, wherever it stands. */
export function deleteForGood(id: unknown): boolean {
  const conversation = getConversation(id);
  if (!conversation) return false;
  removeForGood([conversation]);
  noteAudit('حذف نهائي لمحادثة', conversation.title || conversation.id);
  save();
  return true;
}

/** Deletes the owner's trashed conversations for good, and tells how many there were. */
export function emptyTrash(): number {
  const trashed = visibleConversations().filter((conversation) => conversation.trashed);
  removeForGood(trashed);
  noteAudit('إفراغ السلة', `${trashed.length} محادثة`);
  save();
  return trashed.length;
}

/** The platform hears of each, or its next pull would bring them back. */
function removeForGood(leaving: Conversation[]): void {
  for (const conversation of leaving) {
    noteSyncDelete('conversation', conversation);
    closeConversation(conversation);
  }
  const gone = new Set(leaving);
  const goneIds = new Set(leaving.map(({ id }) => id));
  state.conversations = state.conversations.filter((conversation) => !gone.has(conversation));
  for (const notebook of state.notebooks) notebook.chatIds = notebook.chatIds.filter((id) => !goneIds.has(id));
}
