import { readFile } from 'node:fs/promises';
import { inspect } from 'node:util';
import { webAddress } from '../../../src/util/address';
import { parseJson } from '../../../src/util/record';
import { CannotStart } from '../cannot-start';
import { Refusal } from '../refusal';
import { plainAnswer } from './plain-answer';
import { messagesFor, type Told } from './prompt';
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

/** The model's answer. What the server says of a failure stands in the terminal alone, without the key. */
export async function askModel(model: ModelSettings, question: Question): Promise<string> {
  const { status, said } = await answerTo(model, await messagesFor(question));
  const [choice] = (status === 200 && (parseJson(said) as Completion | undefined)?.choices) || [];
  const text = plainAnswer(choice?.message?.content ?? '');
  if (text) return choice?.finish_reason === 'length' ? `${text}…` : text;
  console.error(`No answer from the language model: ${status} ${unkeyed(said, model).slice(0, 1000)}`);
  // A page for people stands at another address of the server.
  const meant = status === 200 && !choice ? 404 : status;
  const told = failures.find(({ of }) => of.includes(meant)) ?? OTHER_FAILURE;
  throw new Refusal(502, told[question.lang]);
}

interface Completion {
  choices?: { message?: { content?: string }; finish_reason?: string }[];
}

async function answerTo(model: ModelSettings, messages: Told[]): Promise<{ status: number; said: string }> {
  const patience = AbortSignal.timeout(PATIENCE_MS);
  const ask = async (parts: object[]) => {
    const { url, key, name } = model;
    const answer = await fetch(`${url.replace(/\/$/, '')}/chat/completions`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', ...(key && { Authorization: `Bearer ${key}` }) },
      body: JSON.stringify({ model: name, messages: parts, stream: false }),
      signal: patience,
    });
    return { status: answer.status, said: await answer.text() };
  };
  try {
    const words = messages.map(({ role, text }) => ({ role, content: text }));
    const whole = await Promise.all(messages.map(withPictures));
    const first = await ask(whole);
    // Some servers refuse what their model can't see.
    const isSeen = whole.some(({ content }) => Array.isArray(content));
    return isSeen && first.status !== 200 ? await ask(words) : first;
  } catch (error) {
    // Of itself, a failed request says nothing but that.
    const { cause = error } = error as { cause?: unknown };
    return { status: patience.aborted ? 504 : 0, said: inspect(cause) };
  }
}

async function withPictures({ role, text, pictures }: Told) {
  // A photo that the page could not draw has none.
  const read = pictures.map((picture) => readFile(picture, 'base64').catch(() => ''));
  const images = (await Promise.all(read)).filter(Boolean).map((data) => ({
    type: 'image_url',
    image_url: { url: `data:image/jpeg;base64,${data}` },
  }));
  return { role, content: images.length ? [...images, { type: 'text', text }] : text };
}

function unkeyed(text: string, { key }: ModelSettings): string {
  return key ? text.replaceAll(key, '…') : text;
}

/** What is told of the server's status: 0 where there is no server, 504 where it took too long. */
const failures: { of: number[]; ar: string; en: string }[] = [
  {
    of: [0],
    ar: 'لا خادم على عنوان النموذج اللغوي. شغّله، أو صحّح LOCAL_MODEL_URL.',
    en: 'There is no server at the language model’s address. Start it, or correct LOCAL_MODEL_URL.',
  },
  {
    of: [401, 403],
    ar: 'رفض خادم النموذج اللغوي المفتاح. صحّح LOCAL_MODEL_KEY.',
    en: 'The language model’s server refused the key. Correct LOCAL_MODEL_KEY.',
  },
  {
    of: [404, 405],
    ar: 'لا يعرف الخادم هذا النموذج أو هذا العنوان. راجع LOCAL_MODEL_NAME وLOCAL_MODEL_URL.',
    en: 'The server does not know this model or this address. Check LOCAL_MODEL_NAME and LOCAL_MODEL_URL.',
  },
  {
    of: [400],
    ar: 'رفض خادم النموذج اللغوي السؤال. راجع LOCAL_MODEL_NAME، واجعل فيه متسعًا لـ 8192 رمزًا.',
    en: 'The language model’s server refused the question. Check LOCAL_MODEL_NAME, and give it room for 8,192 tokens.',
  },
  {
    of: [503, 504],
    ar: 'ما زال النموذج اللغوي يُحمَّل. أعد السؤال بعد قليل.',
    en: 'The language model is still loading. Ask again in a moment.',
  },
];
const OTHER_FAILURE = {
  ar: 'لم يُجب النموذج اللغوي. السبب مكتوب في الطرفية التي تعمل فيها المنصة.',
  en: 'The language model gave no answer. The terminal in which the platform runs says why.',
};

/** How the platform's language model is set up, as the client shows it. */
export function modelState(model?: ModelSettings) {
  return {
    configured: Boolean(model),
    model: model?.name ?? '',
    provider: model ? new URL(model.url).host : '',
    missingKeys: { gemini: [], provider: model ? [] : ['LOCAL_MODEL_URL'] },
  };
}
