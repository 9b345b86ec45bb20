import { findSpelled, oneSpelling, type PlaceIn } from '../util/spelling';
import { asText } from '../util/text';
import type { ChatMessage, Conversation } from './app-state';
import { visibleConversations } from './conversations';

interface SearchOptions {
  includeTrashed?: boolean;
  categoryId?: string;
  workspaceId?: string;
}

/** A message that holds what was sought, and where in its text. */
export interface Passage {
  message: ChatMessage;
  place: number;
}

/** The current owner's conversations that hold the text, in their title or in a message; all of them without one. */
export function searchConversations(query: unknown, options: SearchOptions = {}): Conversation[] {
  return [...findPassages(query, options).keys()];
}

/** The same, each with its newest message that holds the text; with none where only the title does, or nothing is sought. */
export function findPassages(query: unknown, options: SearchOptions = {}): Map<Conversation, Passage | undefined> {
  const { includeTrashed, categoryId, workspaceId } = options;
  const conversations = visibleConversations().filter(
    (conversation) =>
      (includeTrashed || !conversation.trashed) &&
      (!categoryId || conversation.categoryId === categoryId) &&
      (!workspaceId || conversation.workspaceId === workspaceId),
  );
  const sought = asText(query);
  if (!oneSpelling(sought)) return new Map(conversations.map((conversation) => [conversation, undefined]));
  return new Map(
    findSpelled(sought, (placeIn) =>
      conversations.flatMap((conversation): [Conversation, Passage | undefined][] => {
        const passage = newestPassage(conversation, placeIn);
        return passage || placeIn(asText(conversation.title)) >= 0 ? [[conversation, passage]] : [];
      }),
    ),
  );
}

function newestPassage({ messages }: Conversation, placeIn: PlaceIn): Passage | undefined {
  for (const message of messages.toReversed()) {
    const place = placeIn(asText(message.text));
    if (place >= 0) return { message, place };
  }
  return undefined;
}
