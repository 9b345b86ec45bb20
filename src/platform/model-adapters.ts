import { textOf } from '../util/text';
import { sendChat } from './assistant-chat';
import { type AssistantReply, type ChatSendOptions, completeReply, type TurnMessage } from './chat-turn';
import { PlatformError } from './platform-error';

/** For the model component: answers the last thing that the user wrote, with the reply's text. */
export async function chat(messages: TurnMessage[], options?: ChatSendOptions): Promise<string> {
  return (await answerLast(messages, options)).reply;
}

/** As `chat`, with the whole reply. */
export async function chatFull(messages: TurnMessage[], options?: ChatSendOptions): Promise<AssistantReply> {
  const published = window.BexaroPlatform?.chat ?? chat;
  if (published === chat) return answerLast(messages, options);
  // Somebody else's chat answers with a text only: no action is ever taken on a reply that is not the platform's.
  const reply = await published(messages, options);
  return completeReply({ reply, source: 'local', model: 'بكسارو', actions: [], receipts: [] });
}

async function answerLast(messages: TurnMessage[], options?: ChatSendOptions): Promise<AssistantReply> {
  const list = Array.isArray(messages) ? messages : [];
  const asked = list.filter(({ role }) => role === 'user').at(-1);
  const result = await sendChat(textOf(asked?.content), { ...options, messages: list });
  // The platform may mark its own reply as not available, and then gives no message.
  if (!result.available) throw new PlatformError(textOf(result.message) || 'الشات غير متاح');
  return result;
}
