/*
 * Carries one chat turn to the platform and brings the reply back. The command is trimmed, cut and
 * given a language; then a guest's turn takes the guest route, and any other goes through
 * `withRenewal`, which may send it a second time. The answer comes as a live event stream or as
 * one whole text, and both ways end in `completeReply`. Without a host app the promise resolves to
 * a `ChatUnavailable` instead of rejecting, so callers have to look at `available`.
 */
import type { Lang } from '../store/app-state';
import { state } from '../store/live-state';
import { isGuest } from '../store/roles';
import { parseJson, recordsOf } from '../util/record';
import { cut, oneOf, textOf } from '../util/text';
import { resolveChatLang } from './chat-language';
import {
  type AssistantReply,
  CHAT_MAX_CHARS,
  CHAT_TIMEOUT_MS,
  type ChatSendOptions,
  completeReply,
  hasReplyText,
  type StageListener,
} from './chat-turn';
import { emitSseStages, isSseText, parseSseReply, readSseStream } from './event-stream';
import { sendGuestChatOnce } from './guest-chat';
import { hasNativeTransport } from './host-app';
import { PlatformError, SESSION_ENDED } from './platform-error';
import { receiptsCame } from './receipts';
import { withRenewal } from './renewal';
import { hostRequest, JSON_HEADERS } from './request';
import { contentTypeOf, PLATFORM_BASE_URL } from './transport';

const ID_LENGTH = 128;
const REPLY_TEXT_LENGTH = 200;
/** What a request carries of the user's standing instructions. */
export const INSTRUCTIONS_LENGTH = 2000;

export interface ChatPreview {
  text: string;
  truncated: boolean;
  /**
   * Counts the text after the cut, not what was typed.
   */
  chars: number;
}

export interface ChatUnavailable {
  available: false;
  reason: 'CHAT_NEEDS_NATIVE_TRANSPORT';
  message: string;
  detail: string;
  /**
   * Trimmed and cut like the `text` of the preview.
   */
  command: string;
}

/** The command exactly as `sendChat` will send it. */
export function previewCommand(command: string): ChatPreview {
  const whole = textOf(command).trim();
  const text = cut(whole, CHAT_MAX_CHARS);
  // `truncated` compares the whole length because `chars` may end below the limit: a cut that
  // would split an emoji leaves one character less.
  return { text, truncated: whole.length > CHAT_MAX_CHARS, chars: text.length };
}

/** Sends one turn to the assistant and brings its reply back. */
export async function sendChat(
  command: string,
  options: ChatSendOptions = {},
): Promise<AssistantReply | ChatUnavailable> {
  const { text } = previewCommand(command);
  if (!text) throw new PlatformError('اكتب طلبك أولًا');
  if (!hasNativeTransport()) return unavailable(text);
  // Settled once and outside the renewal, so a repeated turn goes out in the same language.
  const lang = resolveChatLang(text, options);
  if (isGuest()) return sendGuestChatOnce(text, lang, options);
  const reply = await withRenewal(() => sendChatOnce(text, lang, options));
  // A guest's reply has already returned above, so it announces no receipts.
  if (recordsOf(reply.receipts).length) receiptsCame.tell();
  return reply;
}

async function sendChatOnce(command: string, lang: Lang, options: ChatSendOptions): Promise<AssistantReply> {
  // One time limit covers both the request and the reading of its stream: if the answer takes ten
  // seconds to begin, the stream has ten seconds less. A repetition after a renewal starts with a
  // full limit.
  const end = performance.now() + CHAT_TIMEOUT_MS;
  const request = {
    method: 'POST',
    headers: { ...JSON_HEADERS, Accept: 'text/event-stream' },
    body: JSON.stringify(requestBody(command, lang, options)),
    stream: true,
  } as const;
  const refusals = { failed: 'تعذّر الرد', signedOut: SESSION_ENDED };
  const answer = await hostRequest(`${PLATFORM_BASE_URL}/api/vorla/assistant`, request, CHAT_TIMEOUT_MS, refusals);
  if (answer.stream && contentTypeOf(answer).includes('text/event-stream')) {
    return completeReply(await readSseStream(answer.stream, end - performance.now(), options.onStage));
  }
  return readWholeText(answer.bodyText, options.onStage);
}

/** What is undefined here does not go out. */
function requestBody(command: string, lang: Lang, options: ChatSendOptions) {
  // An empty id becomes undefined and takes `replyText` with it, so a quoted text does not go out
  // without the message it belongs to. `conversationId`, in contrast, is sent even when empty.
  const replyTo = idOf(options.replyTo) || undefined;
  return {
    command,
    lang,
    mode: oneOf(options.mode, ['auto', 'conversation', 'task'], 'auto'),
    access: oneOf(options.access, ['read'], 'full'),
    route: textOf(options.route),
    tab: textOf(options.tab),
    channel: oneOf(options.channel, ['chat', 'web', 'studio', 'buttons'], 'chat'),
    conversationId: idOf(options.conversationId),
    expertRun: options.expertRun === true,
    attachments: Array.isArray(options.attachments) ? options.attachments : [],
    instructions: cut(textOf(state.instructions).trim(), INSTRUCTIONS_LENGTH) || undefined,
    messageId: idOf(options.messageId) || undefined,
    replyTo,
    replyText: (replyTo && cut(textOf(options.replyText), REPLY_TEXT_LENGTH)) || undefined,
  };
}

function idOf(value: unknown): string {
  return cut(textOf(value), ID_LENGTH);
}

/** A host that answers once gives the reply's JSON, or all events of the stream as one text. */
function readWholeText(text: string, onStage?: StageListener): AssistantReply {
  const whole = parseJson(text);
  // JSON with a reply text wins, so a reply that merely quotes event lines is not taken apart as a
  // stream.
  const reply = !hasReplyText(whole) && isSseText(text) ? parseSseReply(text) : whole;
  // The text is already complete, so the listener hears of its stages only after the fact.
  emitSseStages(text, onStage);
  return completeReply(reply);
}

function unavailable(command: string): ChatUnavailable {
  return {
    available: false,
    reason: 'CHAT_NEEDS_NATIVE_TRANSPORT',
    message: 'الشات داخل التطبيق يتطلب نقطة شات — بانتظارها',
    detail:
      'نقطة الشات POST /api/vorla/assistant موجودة على المنصة، لكنها تحتاج عميل HTTP أصلياً يرسل كوكي الجلسة عبر الأصول؛ ' +
      'طبقة www وحدها تُرفض (originGuard + SameSite=Lax)، ولا مسار بديل داخل هذا البناء.',
    command,
  };
}
