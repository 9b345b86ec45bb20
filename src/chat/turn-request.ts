import type { ChatMessage, Conversation } from '../store/app-state';
import { setConversationLang } from '../store/conversations';
import type { ChatHistoryEntry, ChatTurnOptions } from './model-component';
import { languageAfter, turnLanguage } from './turn-language';

/** What the assistant knows of the conversation: every message that doesn't wait, and the turn's own at the end. */
export function turnHistory({ messages }: Conversation, own: ChatMessage): ChatHistoryEntry[] {
  const history: ChatHistoryEntry[] = [];
  for (const message of messages) {
    if (message.status === 'waiting' || message === own) continue;
    // Lines of the app itself are no part of the talk.
    if (message.role === 'user') history.push({ role: 'user', content: message.text });
    else if (message.role === 'bexaro') history.push({ role: 'assistant', content: message.text });
  }
  history.push({ role: 'user', content: own.text });
  return history;
}

export function turnOptions(
  conversation: Conversation,
  { text, clientId, replyTo, replyText }: ChatMessage,
  { attachments = [], ...rest }: Pick<ChatTurnOptions, 'channel' | 'onStage' | 'attachments'>,
): ChatTurnOptions {
  const lang = turnLanguage(text, conversation.chatLang);
  // The platform client keeps only what it finds out by itself.
  setConversationLang(conversation.id, languageAfter(text, conversation.chatLang, lang));
  return {
    conversationId: conversation.clientId || conversation.id,
    localConversationId: conversation.id,
    ...(clientId && { messageId: clientId }),
    lang,
    ...(replyTo && { replyTo }),
    ...(replyTo && replyText && { replyText }),
    ...(attachments.length && { attachments }),
    ...rest,
  };
}
