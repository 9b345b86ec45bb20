import { type AssistantReply, type ChatSendOptions, isBlankReply } from '../platform/chat-turn';
import { isRecord } from '../util/record';
import { textOf } from '../util/text';

type PlatformAnswer =
  | { reply: AssistantReply }
  /** `isOver` when the platform has done what it could: the same request again would bring the same. */
  | { failure: string; isOver?: boolean };

/** Has the platform carry out one request, outside any conversation. Never rejects. */
export async function askPlatform(
  command: string,
  options: Pick<ChatSendOptions, 'expertRun' | 'messageId'>,
): Promise<PlatformAnswer> {
  try {
    const reply = await window.BexaroPlatform?.sendChat(command, { mode: 'task', ...options });
    return reply?.available ? { reply } : { failure: textOf(reply?.message) || 'الشات غير متاح' };
  } catch (error) {
    return { failure: failureText(error) || 'تعذّر النداء', isOver: isBlankReply(error) };
  }
}

/** The error's own words, if it has any. */
export function failureText(error: unknown): string {
  return isRecord(error) ? textOf(error.message) : '';
}
