import { takeAsked } from '../chat/approvals/file-paper';
import { isUnreachable, readFailure } from '../chat/turn-failure';
import { type AssistantReply, type ChatSendOptions, isBlankReply } from '../platform/chat-turn';
import { accountMark } from '../store/account';
import { isRecord } from '../util/record';
import { textOf } from '../util/text';

type PlatformAnswer =
  | { reply: AssistantReply }
  /**
   * `isOver` when the platform has done what it could: the same request again would bring the same. `isLost` when no
   * answer came, and nobody knows what became of it.
   */
  | { failure: string; isOver?: boolean; isLost?: boolean };

/**
 * Has the platform carry out one request, outside any conversation. Never rejects. What it asks in return concerns the
 * user as long as somebody waits for the answer.
 */
export async function askPlatform(
  command: string,
  options: Pick<ChatSendOptions, 'expertRun' | 'messageId' | 'lang'>,
  isAwaited = accountMark(),
): Promise<PlatformAnswer> {
  try {
    const reply = await window.BexaroPlatform?.sendChat(command, { mode: 'task', ...options });
    if (!reply?.available) return { failure: textOf(reply?.message) || 'الشات غير متاح' };
    // No conversation shows what the platform asks.
    if (isAwaited()) takeAsked(reply.approval, reply.requests);
    return { reply };
  } catch (error) {
    const failure = failureText(error) || 'تعذّر النداء';
    return { failure, isOver: isBlankReply(error), isLost: isUnreachable(readFailure(error)) };
  }
}

/** The error's own words, if it has any. */
export function failureText(error: unknown): string {
  return isRecord(error) ? textOf(error.message) : '';
}
