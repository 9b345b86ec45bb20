import type { ChatAttachmentRef } from '../../platform/chat-turn';
import type { ChatMessage, Conversation, MessageAttachmentRef } from '../../store/app-state';
import { textOf } from '../../util/text';
import type { PlatformFile } from './file-addresses';
import { dropPending, tellPendingChange } from './pending-attachments';

/** The platform takes no more with one turn; a later one carries the rest. */
const MOST_PER_TURN = 6;

/**
 * What a turn carries: the files that its message took along before, and the uploaded attachments that stand above it and
 * that no answered turn had.
 */
export function turnAttachments({ messages }: Conversation, own: ChatMessage): ChatAttachmentRef[] {
  const again: ChatAttachmentRef[] = [];
  const others: ChatAttachmentRef[] = [];
  for (const message of messages) {
    if (message === own) break;
    const { attach } = message;
    if (!attach?.serverFile?.id) continue;
    if (own.files?.includes(String(attach.serverFile.id))) again.push(reference(attach, attach.serverFile));
    else if (!attach.delivered) others.push(reference(attach, attach.serverFile));
  }
  return [...again, ...others].slice(0, MOST_PER_TURN);
}

function reference({ name, type }: MessageAttachmentRef, stored: PlatformFile): ChatAttachmentRef {
  return {
    id: stored.id as ChatAttachmentRef['id'],
    name: textOf(stored.name) || name || 'file',
    mime: textOf(stored.mime) || type,
    url: textOf(stored.url),
  };
}

/** A message has its answer, and what it carried is delivered. */
export function settleAttachments({ messages }: Conversation, { files }: ChatMessage): void {
  if (!files) return;
  for (const { attach } of messages) {
    if (attach?.serverFile && files.includes(String(attach.serverFile.id))) attach.delivered = true;
  }
  dropPending(({ attach }) => attach.delivered === true);
  tellPendingChange();
}
