import type { ChatMessage, Conversation, MessageAttachmentRef } from '../../store/app-state';
import { activeConversation } from '../../store/conversations';
import { save } from '../../store/persistence';
import { listeners } from '../../util/listeners';
import { renderChat } from '../conversation-view';

/**
 * An attachment that no answered turn has carried yet: a card above the composer. How far it has come stands on its
 * message and nowhere else.
 */
export interface PendingAttachment {
  conversation: Conversation;
  message: ChatMessage;
  attach: MessageAttachmentRef;
}

/** In the order of adding, whatever conversation they belong to. */
export const pendingAttachments: PendingAttachment[] = [];

const change = listeners();

/** Runs whenever a pending attachment came, went or changed. */
export const onPendingChange = change.add;

export function notePendingChange(): void {
  save();
  renderChat();
  tellPendingChange();
}

/** The same for who saves and draws the conversation anyway. */
export const tellPendingChange = change.tell;

/** An attachment by its uid; one without a card is looked for in the open conversation. */
export function findPendingEntry(uid: string): PendingAttachment | undefined {
  const isMeant = ({ attach }: Pick<ChatMessage, 'attach'>) => attach?.pendingUid === uid;
  const listed = pendingAttachments.find(isMeant);
  const conversation = activeConversation();
  const message = conversation?.messages.findLast(isMeant);
  return listed ?? (conversation && message ? pendingEntry(conversation, message) : undefined);
}

export function pendingEntry(conversation: Conversation, message: ChatMessage): PendingAttachment | undefined {
  return message.attach && { conversation, message, attach: message.attach };
}

export function dropPending(isOver: (entry: PendingAttachment) => boolean): void {
  const rest = pendingAttachments.filter((entry) => !isOver(entry));
  pendingAttachments.splice(0, pendingAttachments.length, ...rest);
}
