import { anySpelling } from '../util/spelling';
import { asText } from '../util/text';
import type { Conversation } from './app-state';
import { visibleConversations } from './conversations';

interface SearchOptions {
  includeTrashed?: boolean;
  categoryId?: string;
  workspaceId?: string;
}

/** The current owner's conversations that hold the text, in their title or in a message; all of them without one. */
export function searchConversations(query: unknown, options: SearchOptions = {}): Conversation[] {
  const { includeTrashed, categoryId, workspaceId } = options;
  const sought = anySpelling(asText(query));
  const holds = (text: unknown) => sought.test(asText(text));
  return visibleConversations().filter(
    (conversation) =>
      (includeTrashed || !conversation.trashed) &&
      (!categoryId || conversation.categoryId === categoryId) &&
      (!workspaceId || conversation.workspaceId === workspaceId) &&
      (holds(conversation.title) || conversation.messages.some((message) => holds(message.text))),
  );
}
