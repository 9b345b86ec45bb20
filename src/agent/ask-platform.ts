import { tellOfApproval } from '../chat/approvals/file-paper';
import { type AssistantReply, type ChatSendOptions, isBlankReply } from '../platform/chat-turn';
import { accountMark } from '../store/account';
import { isRecord, recordsOf } from '../util/record';
import { textOf } from '../util/text';

type PlatformAnswer =
  | { reply: AssistantReply }
  /** `isOver` when the platform has done what it could: the same request again would bring the same. */
  | { failure: string; isOver?: boolean };

/** Has the platform carry out one request, outside any conversation. Never rejects. */
export async function askPlatform(
  command: string,
  options: Pick<ChatSendOptions, 'expertRun' | 'messageId' | 'lang'>,
): Promise<PlatformAnswer> {
  const sameAccount = accountMark();
  try {
    const reply = await window.BexaroPlatform?.sendChat(command, { mode: 'task', ...options });
    if (!reply?.available) return { failure: textOf(reply?.message) || 'الشات غير متاح' };
    // No conversation shows what the platform asks.
    if (recordsOf(reply.requests).length && sameAccount()) tellOfApproval();
    return { reply };
  } catch (error) {
    return { failure: failureText(error) || 'تعذّر النداء', isOver: isBlankReply(error) };
  }
}

/** The error's own words, if it has any. */
export function failureText(error: unknown): string {
  return isRecord(error) ? textOf(error.message) : '';
}
