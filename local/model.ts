import type { ChatSendOptions, TurnMessage } from '../src/platform/chat-turn';
import type { VoiceCallOptions } from '../src/voice/call';

/** Somewhat above the 180 seconds of a chat request, so that the request's own failure comes first. */
const REPLY_TIMEOUT_MS = 200_000;

/** The model component with its one route: every chat turn goes to the platform. */
export const model = {
  async sendChat(messages: TurnMessage[], options: ChatSendOptions) {
    const platform = window.BexaroPlatform;
    if (!platform) return { error: 'NO_ROUTE_AVAILABLE' };
    const full = await inTime(platform.chatFull(messages, options));
    return { text: full.reply, full: { ...full } };
  },

  startCall(options: VoiceCallOptions): void {
    void window.BexaroVoice.start(options);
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

/** The chat stays locked until a turn settles, so every turn does. */
function inTime<Result>(reply: Promise<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new DOMException('timeout', 'TimeoutError')), REPLY_TIMEOUT_MS);
    reply.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}
