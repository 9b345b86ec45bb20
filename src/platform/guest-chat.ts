/*
 * Sends one guest turn: it shortens the latest messages, posts them beside the command and lets
 * completeReply judge the parsed answer. The request asks for plain JSON and no stream, so no
 * stages are told on this path.
 */
import type { Lang } from '../store/app-state';
import { parseJson } from '../util/record';
import { cut, isText } from '../util/text';
import {
  type AssistantReply,
  CHAT_TIMEOUT_MS,
  type ChatSendOptions,
  completeReply,
  type TurnMessage,
} from './chat-turn';
import { hostRequest, JSON_HEADERS } from './request';
import { PLATFORM_BASE_URL } from './transport';

const HISTORY_LENGTH = 8;
const HISTORY_TEXT_LENGTH = 1200;

/** A guest's turn: the platform keeps nothing of it, so it takes the latest messages along. */
export async function sendGuestChatOnce(
  command: string,
  lang: Lang,
  { messages }: ChatSendOptions,
): Promise<AssistantReply> {
  const request = {
    method: 'POST',
    headers: { ...JSON_HEADERS, Accept: 'application/json' },
    body: JSON.stringify({ command, lang, history: historyOf(messages) }),
    stream: false,
  } as const;
  const url = `${PLATFORM_BASE_URL}/api/vorla/guest-chat`;
  const { bodyText } = await hostRequest(url, request, CHAT_TIMEOUT_MS, { failed: 'تعذّر الرد' });
  return completeReply(parseJson(bodyText));
}

function historyOf(messages: TurnMessage[] = []): TurnMessage[] {
  // The slice comes before the filter, so dropped messages are not replaced by older ones: eight
  // messages with two blank ones send six. Without messages the history is an empty list.
  return messages
    .slice(-HISTORY_LENGTH)
    .filter(({ role, content }) => (role === 'user' || role === 'assistant') && isText(content) && content.trim())
    .map(({ role, content }) => ({ role, content: cut(content, HISTORY_TEXT_LENGTH) }));
}
