import type { ChatAttachmentRef } from '../../platform/chat-turn';
import type { ChatMessage, Conversation } from '../../store/app-state';
import { textOf } from '../../util/text';
import { dropPending, tellPendingChange } from './pending-attachments';

/** The platform takes no more with one turn; a later one carries the rest. */
const MOST_PER_TURN = 6;

/** What a turn carries: the uploaded attachments that stand before its own message and that no answered turn had. */
export function undeliveredAttachments({ messages }: Conversation, own: ChatMessage): ChatAttachmentRef[] {
  return messages
    .slice(0, messages.indexOf(own))
    .flatMap(({ attach }) => {
      const { id, name, mime, url } = attach?.serverFile ?? {};
      if (!attach || !id || attach.delivered) return [];
      return {
        id: id as ChatAttachmentRef['id'],
        name: textOf(name) || attach.name || 'file',
        mime: textOf(mime) || attach.type,
        url: textOf(url),
      };
    })
    .slice(0, MOST_PER_TURN);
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
