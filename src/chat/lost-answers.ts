import type { ChatMessage, Conversation } from '../store/app-state';
import { visibleConversations } from '../store/conversations';
import { pageMerged } from '../store/sync/round-news';
import { isNumber } from '../util/number';
import { settleAttachments } from './attachments/turn-attachments';
import { dropNotesOn } from './delivery-notes';

/*
 * An answer may get lost on its way here. The account has it all the same, and the next sync shows it.
 */

/**
 * Whether the account shows an answer right behind a question. It doesn't say which question it answers: where one of
 * another phone stands between or still waits above, it may be that one's.
 */
export function isAnsweredOnAccount({ messages }: Conversation, question: ChatMessage): boolean {
  const talk = messages.filter(({ serverId, attach, requestId }) => isNumber(serverId) && !attach && requestId !== '');
  const place = talk.indexOf(question);
  const [before, behind] = [talk[place - 1], talk[place + 1]];
  const isAnother = before?.role === 'user' && !before.status;
  return place >= 0 && behind?.role === 'bexaro' && (behind.requestId ?? question.id) === question.id && !isAnother;
}

/** The account shows a reply's words alone. Asking the same once more brings what came with them, such as a paper to sign. */
export const bringRest = new WeakMap<ChatMessage, () => void>();

/** What was said to have failed has its answer after all. */
export function takeBackRefusals(): void {
  for (const conversation of visibleConversations()) {
    const answered = conversation.messages.filter(
      (message) => message.refused && message.status === 'waiting' && isAnsweredOnAccount(conversation, message),
    );
    for (const message of answered) {
      Object.assign(message, { status: 'sent', refused: undefined });
      dropNotesOn(conversation, message);
      settleAttachments(conversation, message);
      bringRest.get(message)?.();
    }
  }
}

pageMerged.add(takeBackRefusals);
