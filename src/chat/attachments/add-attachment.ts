/*
 * Turns a picked file or a link into a user message with an attachment, and into an entry in the
 * shared pending list. A file is first copied into the device's library and goes no further if
 * that fails; a link has no copy and skips that step. Both then take the same path, where a guest
 * is asked to sign in and anyone else's upload starts at once.
 */
import { inferMimeFromName } from '../../platform/file-types';
import { failureAndReason } from '../../shell/kit/failure-text';
import { t } from '../../shell/kit/language';
import { toast } from '../../shell/kit/toast';
import { toastUnkept } from '../../shell/kit/toast-unkept';
import type { Conversation, MessageAttachmentRef } from '../../store/app-state';
import { activeConversation, appendMessage, getConversation, newConversation } from '../../store/conversations';
import { libraryAdd } from '../../store/file-library';
import { isGuest } from '../../store/roles';
import { uid } from '../../util/id';
import { followNewest } from '../log-scroll';
import { LINK_TYPE } from './attachment-view';
import { notePendingChange, pendingAttachments } from './pending-attachments';
import { askToSignIn, upload } from './uploads';

/** Adds a picked file to the open conversation, once the device holds a copy of it. */
export async function addAttachmentToChat(file: File): Promise<void> {
  const { name, size } = file;
  const type = file.type || inferMimeFromName(name);
  // The result goes to the log and explains the toast for an empty file. It doesn't stop a file
  // that has bytes.
  const refusal = window.BexaroPlatform?.__uploadCheck(file, name, type);
  const outcome = refusal ? refusal.code || refusal.status || 'rejected' : 'ok';
  console.info(`[bexaro-attach] ${name} type=${file.type} as=${type} size=${size} ${outcome}`);
  // There is nothing to keep.
  if (size === 0) {
    toast(failureAndReason('attachFailed', refusal));
    return;
  }
  // Chosen before the wait below, so the file goes to the conversation that was open when it was
  // picked, even if another is opened meanwhile.
  const conversation = activeConversation() ?? newConversation();
  const kept = await libraryAdd(file).catch(() => undefined);
  if (!kept) toastUnkept('attachFailed');
  else add(conversation, { libraryId: kept.id, name, type, size }, file);
}

export function addLinkToChat(address: string): void {
  const conversation = activeConversation() ?? newConversation();
  add(conversation, { libraryId: null, name: address, type: LINK_TYPE, size: 0 });
}

function add(conversation: Conversation, file: MessageAttachmentRef, bytes?: Blob): void {
  // Wiped while the device wrote its copy.
  if (getConversation(conversation.id) !== conversation) return;
  // A fresh id for each call keeps two picks of the same file apart.
  const attach = { ...file, pendingUid: uid() };
  const message = appendMessage(conversation, 'user', file.name, { status: 'need-login', attach });
  const entry = { conversation, message, attach };
  pendingAttachments.push(entry);
  followNewest();
  // For a guest the entry stays pending and the message keeps "need-login"; no upload starts here.
  if (isGuest()) {
    notePendingChange();
    askToSignIn();
    return;
  }
  void upload(entry, bytes);
  toast(t('attachAdded'));
}
