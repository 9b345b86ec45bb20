import type { ChatAttachmentRef } from '../platform/chat-turn';
import type { AnyRecord } from '../util/record';

/** The model component, which routes a chat turn to a model. */
export interface ModelComponent {
  sendChat?(history: ChatHistoryEntry[], options: ChatTurnOptions): Promise<ModelChatResult | undefined>;
  /** Gives all that was heard so far with each call; a promise settles when the dictation ends. */
  startVoiceInput?(heard: (text: unknown) => void, options: { context: string }): Promise<unknown> | undefined;
  snapshot?(): ModelSnapshot;
  /** Draws the controls of the model on the device. */
  renderModelSettings?(place: HTMLElement): void;
}

/** Also the detail of the page's event "bexaro:model-state", which tells of every change. */
export interface ModelSnapshot {
  state: 'not-installed' | 'downloading' | 'ready' | 'error';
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
