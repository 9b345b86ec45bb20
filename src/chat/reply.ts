import { announce } from '../shell/kit/announce';
import { t } from '../shell/kit/language';
import { toast } from '../shell/kit/toast';
import type { ChatMessage, Conversation, MessageExtras } from '../store/app-state';
import { activeConversation, appendMessage, conversationVisible, getConversation } from '../store/conversations';
import { addDecisionCards } from '../store/decision-cards';
import { state } from '../store/live-state';
import { save } from '../store/persistence';
import { guarded } from '../util/guard';
import { type AnyRecord, isRecord, recordsOf } from '../util/record';
import { cut, isFilled, isText, textOf, textsOf } from '../util/text';
import { settleAvatar } from '../voice/settle-avatar';
import { type ReadingEnd, speech } from '../voice/speech';
import { takeAsked } from './approvals/file-paper';
import { sanitizeChatControls } from './chat-controls';
import { renderChat } from './conversation-view';
import { dropNotesOn } from './delivery-notes';
import { isPictureData, keepGeneratedPicture } from './generated-pictures';
import type { ModelReply } from './model-component';
import { applyChatActions, foreignAddresses } from './reply-actions';
import { showChatDone } from './stage';

/** What the assistant writes when it can't do what was asked. */
const CANNOT_REPLY_MARKERS = ['لم أتعرّف على أمر تنفيذي واضح', 'لم أجد أداة', 'لا أستطيع'];
const SPEAKING_MS = 3000;
/** How often a reply that waits for a speaker looks for them. */
const LOOK_MS = 500;

/**
 * Applies a finished reply to its conversation. The reply keeps the id of the message that it answers; without one it
 * answers everything that waits.
 */
export function handleModelReply(conversationId: string, given: string | ModelReply, requestId?: string): void {
  const reply: ModelReply = isText(given) ? { text: given } : given;
  const full = isRecord(reply.full) ? reply.full : {};
  const conversation = getConversation(conversationId);
  const message = conversation && writeReply(conversation, reply, full, requestId);
  if (conversation && !requestId) closeQueue(conversation);
  // The account may have changed meanwhile: then the reply waits in its own conversation and touches nothing else.
  if (conversation && !conversationVisible(conversation)) {
    save();
    return;
  }
  showChatDone();
  if (recordsOf(full.decisionCards).length) guarded(() => addDecisionCards(full.decisionCards));
  applyChatActions(conversation, full);
  save();
  speakReply(message?.text ?? textOf(reply.text), message);
  renderChat();
  takeAsked(reply.approval ?? full.approval, full.requests);
}

export function isCannotReply(text: string): boolean {
  return CANNOT_REPLY_MARKERS.some((marker) => text.includes(marker));
}

function writeReply(
  conversation: Conversation,
  { text, steps, assistantMessageId }: ModelReply,
  full: AnyRecord,
  requestId?: string,
): ChatMessage {
  const shown = textOf(text);
  const clientId = isFilled(assistantMessageId) ? assistantMessageId : undefined;
  const known = clientId && conversation.messages.find((message) => message.clientId === clientId);
  // A sync may have brought the platform's own copy first: that one is completed, and no other message.
  const completes = known && known.role === 'bexaro' && (known.requestId ?? requestId) === requestId;
  const message = completes
    ? known
    : appendMessage(conversation, 'bexaro', shown, clientId && !known ? { clientId } : {});
  Object.assign(
    message,
    { text: shown },
    requestId && { requestId },
    steps && { steps: textsOf(steps) },
    extrasOf(message.id, full),
  );
  const description = isCannotReply(shown) && requestText(conversation, requestId);
  // The platform refuses shorter descriptions.
  if (description && description.length >= 10) message.skillBuildOffer = { description: cut(description, 2000) };
  return message;
}

/** What the message shows beside its text. */
function extrasOf(messageId: string, full: AnyRecord): MessageExtras {
  const { memoryUsed, translation } = full;
  const media = mediaOf(messageId, full.media);
  const thinking = thinkingOf(full.thinking);
  const addresses = foreignAddresses(full);
  return {
    ...(media && { media }),
    ...sanitizeChatControls(full),
    ...(addresses.length && { addresses }),
    ...(Array.isArray(memoryUsed) && memoryUsed.length && { memoryUsedCount: memoryUsed.length }),
    ...(isRecord(translation) &&
      isFilled(translation.targetLang) && {
        translation: {
          targetLang: translation.targetLang,
          targetName: textOf(translation.targetName) || translation.targetLang,
        },
      }),
    ...(thinking && { thinking }),
  };
}

function mediaOf(messageId: string, media: unknown): MessageExtras['media'] {
  if (!isRecord(media)) return undefined;
  const source = textOf(media.source);
  if (media.kind === 'video' && isFilled(media.url)) {
    return { kind: 'video', source, url: media.url, seconds: (media.seconds as number) ?? null };
  }
  if (media.kind !== 'image' || !isPictureData(media.dataUrl)) return undefined;
  if (source !== 'model') return { kind: 'image', source: source || 'artwork', dataUrl: media.dataUrl };
  keepGeneratedPicture(messageId, media.dataUrl);
  return { kind: 'image', source };
}

function thinkingOf(thinking: unknown): MessageExtras['thinking'] {
  if (!isRecord(thinking)) return undefined;
  const steps = recordsOf(thinking.steps)
    .filter(({ label }) => textOf(label).trim() !== '')
    .map(({ label, status }) => ({
      label: cut(textOf(label), 120),
      status: status === 'failed' ? ('failed' as const) : ('done' as const),
    }));
  return steps.length ? { activityId: textOf(thinking.activityId) || null, steps } : undefined;
}

function requestText({ messages }: Conversation, requestId?: string): string {
  const request = requestId
    ? messages.find(({ id }) => id === requestId)
    : messages.findLast(({ role }) => role === 'user');
  return textOf(request?.text).trim();
}

function closeQueue(conversation: Conversation): void {
  for (const message of conversation.messages.filter(({ status }) => status === 'waiting')) {
    message.status = 'sent';
    dropNotesOn(conversation, message);
  }
}

let speaking: ReturnType<typeof setTimeout> | undefined;

/** The avatar speaks while the reply is read aloud, or for a moment; a turn that started meanwhile keeps it working. */
function speakReply(text: string, message: ChatMessage | null): void {
  clearTimeout(speaking);
  if (state.settings.readAloud && speech.mayRead()) {
    readReply(text, message);
    return;
  }
  window.BexaroAvatarUI?.setState('speaking');
  speaking = setTimeout(restAvatar, SPEAKING_MS);
  if (state.settings.readAloud && message) readOnceQuiet(message);
}

/** Lets who is speaking finish. Only the newest reply of the open conversation is still wanted then. */
function readOnceQuiet(message: ChatMessage): void {
  setTimeout(() => {
    const newest = activeConversation()?.messages.findLast(({ role }) => role !== 'sys');
    if (newest !== message || !state.settings.readAloud || speech.isReading()) return;
    if (!speech.mayRead()) {
      readOnceQuiet(message);
      return;
    }
    readReply(message.text, message);
    renderChat();
  }, LOOK_MS);
}

function readReply(text: string, message: ChatMessage | null): void {
  // Only a reply that is read itself ends the reading of another.
  speech.stop();
  window.BexaroAvatarUI?.setState('speaking');
  const isTold = speech.isMute;
  const onEnd = (how: ReadingEnd) => {
    if (how === 'failed') {
      // The conversation has kept silent for it.
      announce(text);
      if (!isTold) toast(t('voiceReadUnavailable'));
    }
    restAvatar();
    renderChat();
  };
  speech.read(text, onEnd, message?.id);
}

function restAvatar(): void {
  if (window.BexaroAvatarUI?.state === 'speaking') settleAvatar();
}
