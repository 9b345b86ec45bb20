import type { DecisionCard, Lang } from '../store/app-state';
import { isRecord, recordsOf } from '../util/record';
import { isText } from '../util/text';
import { PlatformError } from './platform-error';

/** The longest command that the assistant takes. */
export const CHAT_MAX_CHARS = 4000;
/** The longest step of an expert that fits whole into a command, with what stands around it. */
export const STEP_MAX_CHARS = 3400;
export const CHAT_TIMEOUT_MS = 180000;

/** What a caller says about its turn; the texts go out cut to their lengths. */
export interface ChatSendOptions {
  mode?: 'auto' | 'conversation' | 'task';
  access?: 'read' | 'full';
  route?: string;
  tab?: string;
  /** Where the user gave the command. */
  channel?: 'chat' | 'web' | 'studio' | 'buttons';
  /** The conversation's identity on the platform. */
  conversationId?: string;
  /** The conversation's id on this device, under which its language is kept. */
  localConversationId?: string;
  /** An older name of the same. */
  convId?: string;
  expertRun?: boolean;
  attachments?: ChatAttachmentRef[];
  /** The identity of the user's message. The platform answers one message once, however often it is sent. */
  messageId?: string;
  /** The message that this one answers, and a piece of its text. */
  replyTo?: string;
  replyText?: string;
  /** The language of the reply; without it, the command's own. */
  lang?: Lang;
  onStage?: StageListener;
  /** The conversation so far. Only a guest's turn carries it, since the platform keeps none of a guest's. */
  messages?: TurnMessage[];
}

/** Told of each step of a turn, as the platform names it: a code, or a record with a code and a label. */
export type StageListener = (stage: unknown) => void;

export interface TurnMessage {
  role: 'user' | 'assistant';
  content: string;
}

/** An uploaded file that goes with a turn. */
export interface ChatAttachmentRef {
  id: string | number;
  name: string;
  mime: string;
  url: string;
}

/** The platform's whole reply. Only `reply` has been checked: who uses another field checks that. */
export interface AssistantReply {
  available: true;
  reply: string;
  /** Where the reply came from. */
  source?: string;
  model?: string;
  /** What the platform asks the device to do. */
  actions?: { type: string; route?: string; url?: string }[];
  /** The Markdown text of an "export" action. */
  download?: string | null;
  /** The approval requests that the turn raised. */
  requests?: { id: string | number }[];
  approval?: { title?: string; what?: string; why?: string; risk?: string };
  decisionCards?: DecisionCard[];
  /** The identity of the reply as the platform keeps it. */
  assistantMessageId?: string;
  media?: { kind: 'image' | 'video'; source?: string; dataUrl?: string; url?: string; seconds?: number };
  memoryUsed?: unknown[];
  translation?: { targetLang: string; targetName?: string };
  thinking?: { activityId?: string; steps?: { label: string; status: string }[] };
  professionButtons?: unknown[];
  selfCheck?: unknown[];
  connections?: unknown[];
  /** What the assistant has done for the user, each a change to the account's records. */
  receipts?: unknown[];
}

/** The code of the failure of a turn that was carried out to its end, and said nothing. */
const BLANK_REPLY = 'BLANK_REPLY';

export function isBlankReply(error: unknown): boolean {
  return error instanceof PlatformError && error.code === BLANK_REPLY;
}

/**
 * The reply as its caller gets it. A turn that ended without a text has failed, unless it asks for an approval first:
 * then there is nothing to say yet.
 */
export function completeReply(reply: unknown): AssistantReply {
  if (hasReplyText(reply)) return { available: true, ...reply };
  if (isRecord(reply) && recordsOf(reply.requests).length) return { ...reply, available: true, reply: '' };
  throw new PlatformError('لم يصل رد مكتمل', undefined, isRecord(reply) ? { code: BLANK_REPLY } : {});
}

export function hasReplyText(reply: unknown): reply is Pick<AssistantReply, 'reply'> {
  return isRecord(reply) && isText(reply.reply) && reply.reply.trim() !== '';
}
