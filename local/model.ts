import type { ChatSendOptions, TurnMessage } from '../src/platform/chat-turn';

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
};

/** The chat stays locked until a turn settles, so every turn does. */
function inTime<Result>(reply: Promise<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new DOMException('timeout', 'TimeoutError')), REPLY_TIMEOUT_MS);
    reply.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}
