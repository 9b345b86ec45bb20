import { webAddress } from '../../../src/util/address';
import { isFilled } from '../../../src/util/text';
import { CannotStart } from '../cannot-start';
import { messagesFor } from './prompt';
import type { Question } from './question';

/** A server with the usual chat-completions interface. The key comes from the environment and goes nowhere else. */
export interface ModelSettings {
  /** Up to the version: "http://localhost:11434/v1". */
  url: string;
  key?: string;
  name?: string;
}

const PATIENCE_MS = 170_000;

export function checkModel({ url }: ModelSettings): void {
  if (webAddress(url, '')) return;
  throw new CannotStart(
    `LOCAL_MODEL_URL is no address: ${url}. It begins with http:// or https://, as in http://localhost:11434/v1`,
  );
}

/** The model's answer. A failure tells no more than the status: the server's own text might repeat the key. */
export async function askModel({ url, key, name }: ModelSettings, question: Question): Promise<string> {
  const messages = (await messagesFor(question)).map(({ role, text }) => ({ role, content: text }));
  const answer = await fetch(`${url.replace(/\/$/, '')}/chat/completions`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', ...(key && { Authorization: `Bearer ${key}` }) },
    body: JSON.stringify({ model: name, messages, stream: false }),
    signal: AbortSignal.timeout(PATIENCE_MS),
  });
  if (!answer.ok) throw new Error(`The language model answered with status ${answer.status}`);
  const text = (await answer.json()).choices?.[0]?.message?.content;
  if (!isFilled(text)) throw new Error('The language model answered without a text');
  return text;
}

/** How the platform's language model is set up, as the client shows it. */
export function modelState(model?: ModelSettings) {
  return {
    configured: Boolean(model),
    model: model?.name ?? '',
    provider: model ? new URL(model.url).host : '',
    missingKeys: { gemini: [], provider: model ? [] : ['LOCAL_MODEL_URL'] },
  };
}
