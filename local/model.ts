import type { AssistantReply, ChatSendOptions, TurnMessage } from '../src/platform/chat-turn';
import { wait } from '../src/util/async';
import { uuid } from '../src/util/id';
import type { VoiceCallOptions } from '../src/voice/call';
import { leavePictures } from './photo-for-model';
import { aboutMessage, READ_ALOUD } from './platform/remarks';

/** Somewhat above the 180 seconds of a chat request, so that the request's own failure comes first. */
const REPLY_TIMEOUT_MS = 200_000;
/** Over a weak network a question rather goes without its photo. */
const PICTURES_MS = 15_000;

type Platform = NonNullable<Window['BexaroPlatform']>;

interface Call {
  /** Under this name the platform knows what an account has said before, and shows it in no conversation. */
  conversationId: string;
  /** A guest's own words go along with each question. */
  said: TurnMessage[];
}

let call: Call | undefined;

/** The model component with its one route: every chat turn goes to the platform. */
export const model = {
  async sendChat(messages: TurnMessage[], options: ChatSendOptions) {
    const platform = window.BexaroPlatform;
    if (!platform) return { error: 'NO_ROUTE_AVAILABLE' };
    // Of all that is asked during a call, only its own sentences belong to no conversation.
    const spokenIn = options.conversationId ? undefined : call;
    const full = await inTime(spokenIn ? inCall(platform, spokenIn, messages) : inChat(platform, messages, options));
    return { text: full.reply, full: { ...full } };
  },

  startCall(options: VoiceCallOptions): void {
    const begun: Call = { conversationId: `call-${uuid()}`, said: [] };
    call = begun;
    void window.BexaroVoice.start(options).finally(() => {
      if (call === begun) call = undefined;
    });
  },
  stopCall: () => window.BexaroVoice.stop(),
  setCallMuted: (muted: boolean) => window.BexaroVoice.setMuted(muted),
  setCallSpeaker: (on: boolean) => window.BexaroVoice.setSpeaker(on),

  async startVoiceInput(onText: (text: string) => void, { context }: { context: string }) {
    const heard = await window.BexaroVoice.listenOnce({ context, onPartial: onText });
    if (heard.available) onText(heard.text);
    return heard;
  },

  /** Every turn goes to the platform, so there is nothing to wait for. */
  snapshot: () => ({ state: 'ready' as const }),

  /** There is no model here to download, and the one control says so when it is tapped. */
  renderModelSettings(place: HTMLElement): void {
    const english = document.documentElement.lang === 'en';
    const button = document.createElement('button');
    button.className = 'btn wide is-disabled bexaro-model-settings__btn';
    button.ariaDisabled = 'true';
    button.textContent = english ? 'Download the model' : 'نزّل النموذج';
    button.dataset.blockedWhy = english
      ? 'This stand-in has no model of its own: every message goes to the platform.'
      : 'لا نموذج في هذه النسخة التجريبية: كل رسالة تذهب إلى المنصة.';
    place.replaceChildren(button);
  },
};

async function inChat(platform: Platform, messages: TurnMessage[], options: ChatSendOptions): Promise<AssistantReply> {
  const { attachments, replyText } = options;
  if (attachments) {
    const asking = window.BexaroStore.currentOwnerEmail();
    await Promise.race([leavePictures(attachments), wait(PICTURES_MS)]);
    // Whoever uses the app by now must not send it in the name of who wrote it.
    if (window.BexaroStore.currentOwnerEmail() !== asking)
      throw Object.assign(new Error('Signed out'), { status: 401 });
  }
  return platform.chatFull(replyText ? withRemark(aboutMessage(replyText), messages) : messages, options);
}

async function inCall(
  platform: Platform,
  { conversationId, said }: Call,
  question: TurnMessage[],
): Promise<AssistantReply> {
  const messages = withRemark(READ_ALOUD, [...said, ...question]);
  const full = await platform.chatFull(messages, { conversationId, mode: 'conversation' });
  said.push(...question, { role: 'assistant', content: full.reply });
  return full;
}

/** A guest's request carries nothing but the messages: what else belongs to the question stands before it. */
function withRemark(content: string, messages: TurnMessage[]): TurnMessage[] {
  return [...messages.slice(0, -1), { role: 'user', content }, ...messages.slice(-1)];
}

/** The chat stays locked until a turn settles, so every turn does. */
function inTime<Result>(reply: Promise<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new DOMException('timeout', 'TimeoutError')), REPLY_TIMEOUT_MS);
    reply.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}
