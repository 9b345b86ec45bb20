import type { AssistantHistory } from '../../../src/platform/endpoints/assistant';
import { type Feature, get, remove } from '../feature';
import { answeredTurns, type Turn } from '../turns';

const HISTORY_LENGTH = 50;

/** What the assistant remembers of its conversations with the account. */
export const historyFeatures: Feature[] = [
  get<AssistantHistory>('/api/vorla/assistant/history', ({ mine }) => ({
    messages: mine(answeredTurns).all().flatMap(messagesOf).slice(-HISTORY_LENGTH),
  })),
  remove('/api/vorla/assistant/history', ({ mine }) => mine(answeredTurns).clear()),
];

function messagesOf({ command, reply }: Turn): NonNullable<AssistantHistory['messages']> {
  const answer = { role: 'assistant', text: reply.reply } as const;
  // Some answers come unasked.
  return command ? [{ role: 'user', text: command }, answer] : [answer];
}
