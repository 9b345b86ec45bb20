import type { ChatMessage, Conversation } from '../store/app-state';
import type { ChatHistoryEntry, ChatTurnOptions } from './model-component';

/** What the assistant knows of the conversation: every message that doesn't wait, and the turn's own at the end. */
export function turnHistory(conversation: Conversation, own: ChatMessage): ChatHistoryEntry[] {
  const settled = conversation.messages.filter(
    (message) => isSaid(message) && message !== own && message.status !== 'waiting',
  );
  return [...settled, own].map(({ role, text }) => ({ role: role === 'user' ? 'user' : 'assistant', content: text }));
}

/** Lines of the app itself are no part of the talk. */
function isSaid({ role }: ChatMessage): boolean {
  return role === 'user' || role === 'bexaro';
}

export function turnOptions(
  conversation: Conversation,
  { clientId, replyTo, replyText }: ChatMessage,
  rest: Pick<ChatTurnOptions, 'channel' | 'onStage'>,
): ChatTurnOptions {
  return {
    conversationId: conversation.clientId || conversation.id,
    localConversationId: conversation.id,
    ...(clientId && { messageId: clientId }),
    ...(replyTo && { replyTo }),
    ...(replyTo && replyText && { replyText }),
    ...rest,
  };
}
