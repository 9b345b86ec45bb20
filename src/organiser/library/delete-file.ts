import { forgetLibraryAddress } from '../../chat/attachments/file-addresses';
import { notePendingChange, pendingAttachments } from '../../chat/attachments/pending-attachments';
import { removePendingAttachment } from '../../chat/attachments/uploads';
import { accountMark } from '../../store/account';
import { accountCopies, forgetAccountCopies } from '../../store/account-copies';
import type { ChatMessage, MessageAttachmentRef } from '../../store/app-state';
import { libraryDelete } from '../../store/file-library';
import { state } from '../../store/live-state';
import { isGuest } from '../../store/roles';

/**
 * Deletes a file for good: first what conversations have brought of it to the account, and then the device's own. Gives
 * whether nothing is left; otherwise the file stays, since it knows its copies.
 */
export async function deleteEverywhere(id: string): Promise<boolean> {
  // An older version noted the copies with the conversations alone.
  const attached = state.conversations
    .flatMap(({ messages }) => messages.map(({ attach }) => attach))
    .filter((attach): attach is MessageAttachmentRef => attach?.libraryId === id && attach.serverFile !== undefined);
  const copies = new Set([...accountCopies(id), ...attached.map(({ serverFile }) => String(serverFile?.id))]);
  if (!isGuest() && !(await areDeleted([...copies]))) return false;
  await libraryDelete(id);
  forgetAccountCopies(id);
  forgetLibraryAddress(id);
  forgetCopies(copies);
  for (const attach of attached) attach.libraryId = null;
  // What no question has taken along can't be sent any more.
  for (const { attach } of pendingAttachments.filter((entry) => entry.attach.libraryId === id)) {
    removePendingAttachment(attach.pendingUid ?? '');
  }
  notePendingChange();
  return true;
}

/** Deletes what the account keeps of a file, whichever phone has brought it there. This phone's own stays. */
export async function deleteFromAccount(copy: string): Promise<boolean> {
  if (!(await areDeleted([copy]))) return false;
  forgetCopies(new Set([copy]));
  notePendingChange();
  return true;
}

/** No question takes along what the account has no more. */
function forgetCopies(copies: Set<string>): void {
  const isGone = ({ attach }: Pick<ChatMessage, 'attach'>) =>
    attach?.serverFile !== undefined && copies.has(String(attach.serverFile.id));
  const waiting = pendingAttachments.filter(isGone);
  // The conversation of one that waits may be deleted.
  const messages = [...waiting.map(({ message }) => message), ...state.conversations.flatMap((chat) => chat.messages)];
  for (const message of messages.filter(isGone)) {
    Object.assign(message, { attachments: undefined });
    Object.assign(message.attach ?? {}, { serverFile: undefined });
  }
  for (const { attach } of waiting) removePendingAttachment(attach.pendingUid ?? '');
}

/** One that the account lists no more is deleted, whatever was answered. */
async function areDeleted(copies: string[]): Promise<boolean> {
  const platform = window.BexaroPlatform;
  const sameAccount = accountMark();
  const answers = await Promise.all(copies.map((copy) => platform?.deleteSessionFile(copy)));
  const doubtful = copies.filter((_, place) => !answers[place]);
  if (!doubtful.length) return true;
  const listed = await platform?.listSessionFiles().catch(() => undefined);
  // The next account lists none of them.
  return sameAccount() && listed !== undefined && !listed.some(({ id }) => doubtful.includes(String(id)));
}
