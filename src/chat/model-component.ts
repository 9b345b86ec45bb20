import type { ChatAttachmentRef } from '../platform/chat-turn';
import type { Lang } from '../store/app-state';
import type { AnyRecord } from '../util/record';
import type { VoiceCallOptions } from '../voice/call';

/** The model component, which routes a chat turn to a model. */
export interface ModelComponent {
  sendChat?(history: ChatHistoryEntry[], options: Partial<ChatTurnOptions>): Promise<ModelChatResult | undefined>;
  snapshot?(): ModelSnapshot;
  /** Runs a call through `BexaroVoice`. */
  startCall?(options: VoiceCallOptions): void;
  stopCall?(): void;
  setCallMuted?(muted: boolean): void;
  setCallSpeaker?(on: boolean): void;
  /** Listens once; each text that the callback receives is the whole text so far. */
  startVoiceInput?(onText: (text: string) => void, options: { context: string }): Promise<VoiceInputResult | undefined>;
  /** Draws the controls of the model on the device. */
  renderModelSettings?(place: HTMLElement): void;
}

/** Also the detail of the page's event "bexaro:model-state", which tells of every change. */
export interface ModelSnapshot {
  state: 'not-installed' | 'downloading' | 'ready' | 'error';
}

export interface VoiceInputResult {
  available: boolean;
  text?: string;
  reason?: string;
  message?: string;
}

export interface ChatHistoryEntry {
  role: 'user' | 'assistant';
  content: string;
}

export interface ChatTurnOptions {
  conversationId: string;
  localConversationId: string;
  messageId?: string;
  channel: 'chat' | 'buttons';
  /** The language of the reply. */
  lang: Lang;
  /** What was uploaded for this turn; left out when there is nothing. */
  attachments?: ChatAttachmentRef[];
  replyTo?: string;
  replyText?: string;
  onStage: (payload: unknown) => void;
}

export interface ModelChatResult {
  text?: string;
  /** The platform's whole reply. */
  full?: AnyRecord;
  error?: string;
  message?: string;
}

/** A reply as the conversation takes it: from a turn, or straight from the model component. */
export interface ModelReply {
  text?: string;
  full?: AnyRecord;
  assistantMessageId?: unknown;
  steps?: string[];
  approval?: unknown;
}
