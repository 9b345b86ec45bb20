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
  return [
    { role: 'user', text: command },
    { role: 'assistant', text: reply.reply },
  ];
}
