import type { ChatAttachmentRef } from '../../platform/chat-turn';
import type { ChatMessage, Conversation, MessageAttachmentRef } from '../../store/app-state';
import { textOf } from '../../util/text';
import type { PlatformFile } from './file-addresses';
import { dropPending, tellPendingChange } from './pending-attachments';

/** The platform takes no more with one turn; a later one carries the rest. */
const MOST_PER_TURN = 6;

/** What a turn carries: the uploaded attachments that stand before its own message and that no answered turn had. */
export function undeliveredAttachments({ messages }: Conversation, own: ChatMessage): ChatAttachmentRef[] {
  const carried: ChatAttachmentRef[] = [];
  for (const message of messages) {
    if (message === own || carried.length === MOST_PER_TURN) break;
    const { attach } = message;
    if (attach?.serverFile?.id && !attach.delivered) carried.push(reference(attach, attach.serverFile));
  }
  return carried;
}

function reference({ name, type }: MessageAttachmentRef, stored: PlatformFile): ChatAttachmentRef {
  return {
    id: stored.id as ChatAttachmentRef['id'],
    name: textOf(stored.name) || name || 'file',
    mime: textOf(stored.mime) || type,
    url: textOf(stored.url),
  };
}

/** The reply that follows saves it. */
export function markAttachmentsDelivered({ messages }: Conversation, carried: ChatAttachmentRef[]): void {
  if (!carried.length) return;
  const ids = new Set(carried.map(({ id }) => String(id)));
  for (const { attach } of messages) {
    if (attach?.serverFile && ids.has(String(attach.serverFile.id))) attach.delivered = true;
  }
  dropPending(({ attach }) => attach.delivered === true);
  tellPendingChange();
}
