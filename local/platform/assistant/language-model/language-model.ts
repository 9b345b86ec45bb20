import { readFile } from 'node:fs/promises';
import { inspect } from 'node:util';
import { webAddress } from '../../../../src/util/address';
import { parseJson } from '../../../../src/util/record';
import { isText } from '../../../../src/util/text';
import { CannotStart } from '../../cannot-start';
import { Refusal } from '../../refusal';
import type { Question } from '../question';
import { plainAnswer } from './plain-answer';
import { type Message, messagesFor } from './prompt';
import { tools } from './tools';

/** A server with the usual chat-completions interface. The key comes from the environment and goes nowhere else. */
export interface ModelSettings {
  /** Up to the version: "http://localhost:11434/v1". */
  url: string;
  key?: string;
  name?: string;
}

const PATIENCE_MS = 170_000;
/** With one of these a server refuses what it can't read, or fails at it. */
const REFUSED = [400, 422, 500, 501];

export function checkModel({ url }: ModelSettings): void {
  if (webAddress(url, '')) return;
  throw new CannotStart(
    `LOCAL_MODEL_URL is no address: ${url}. It begins with http:// or https://, as in http://localhost:11434/v1`,
  );
}

/** What the model says: words, and what it wants to have done first. */
export interface Spoken {
  text: string;
  /** Nothing from a model that takes no tools. */
  calls?: Call[];
}

export interface Call {
  /** Under it the model expects the result. */
  id: string;
  name: string;
  given: unknown;
}

export interface ToolResult {
  id: string;
  result: string;
}

/** They have refused tools, and are not asked with any again. */
const withoutTools = new WeakSet<ModelSettings>();

/**
 * Puts a question to the model. Each call of what this returns gives what the model says next, once it has the results of
 * its own calls. All of it comes within the time that one answer may take.
 */
export function askModel(
  model: ModelSettings,
  question: Question,
): (results: ToolResult[], remark?: string) => Promise<Spoken> {
  const patience = AbortSignal.timeout(PATIENCE_MS);
  const since: object[] = [];
  let hasTools = question.hands !== undefined && !withoutTools.has(model);
  let canSee = true;
  let messages = messagesFor(question, hasTools);

  async function answer(): Promise<Answered> {
    const told = await Promise.all((await messages).map((message) => inParts(message, canSee)));
    const body = { messages: [...told, ...since], ...(hasTools && { tools }), stream: false };
    const answered = await send(model, body, patience);
    if (answered.status === 200) return answered;
    // Some servers refuse what their model can't see, and some tools that it can't use: not all of them say so.
    const isOfTools = hasTools && /\btools?\b|function.?call/i.test(answered.said);
    if (canSee && !isOfTools && told.some(({ content }) => Array.isArray(content))) {
      canSee = false;
      return answer();
    }
    if (hasTools && !since.length && (isOfTools || REFUSED.includes(answered.status))) {
      if (isOfTools && answered.status === 400) withoutTools.add(model);
      hasTools = false;
      messages = messagesFor(question);
      return answer();
    }
    return answered;
  }

  return async (results, remark) => {
    since.push(...results.map(({ id, result }) => ({ role: 'tool', tool_call_id: id, content: result })));
    if (remark) since.push({ role: 'user', content: remark });
    const answered = await answer().catch((error) => {
      // Of itself, a failed request says nothing but that.
      const { cause = error } = error as { cause?: unknown };
      return { status: patience.aborted ? 504 : 0, said: inspect(cause) };
    });
    const [choice] = choicesOf(answered) ?? [];
    const { content, tool_calls } = choice?.message ?? {};
    const parts = [content ?? ''].flat().map((part) => (typeof part === 'string' ? part : (part.text ?? '')));
    const written = plainAnswer(parts.join(''));
    const { text, calls } =
      hasTools && !tool_calls?.length
        ? withoutCalls(written)
        : { text: written, calls: (hasTools && tool_calls) || [] };
    // After a call the model may have nothing to add.
    if (!text && !calls.length && !(choice && since.length)) throw noAnswer(model, question, answered);
    since.push({ role: 'assistant', content: text, tool_calls: calls.length ? calls : undefined });
    return {
      text: choice?.finish_reason === 'length' ? `${text}…` : text,
      calls: hasTools ? calls.map(callOf) : undefined,
    };
  };
}

interface Answered {
  status: number;
  said: string;
}

interface Completion {
  choices?: {
    message?: { content?: string | { text?: string }[] | null; tool_calls?: ToolCall[] | null };
    finish_reason?: string;
  }[];
}

interface ToolCall {
  id: string;
  type: 'function';
  function: { name: string; arguments: unknown };
}

function choicesOf({ status, said }: Answered): Completion['choices'] {
  return status === 200 ? (parseJson(said) as Completion | undefined)?.choices : undefined;
}

/**
 * Some servers don't know their model's own signs for a call, and hand it on as text. Whatever the signs are, the tool's name
 * stands before the object that it is given.
 */
const WRITTEN_CALL = new RegExp(`\\b(${tools.map((tool) => tool.function.name).join('|')})\\b[^{}()]*(?=\\{)`, 'g');

function withoutCalls(written: string): { text: string; calls: ToolCall[] } {
  const found = [...written.matchAll(WRITTEN_CALL)].flatMap((match) => {
    const given = objectAt(written, match.index + match[0].length);
    return given ? [{ place: match.index, name: match[1] as string, given }] : [];
  });
  const [first] = found;
  return {
    text: first
      ? written
          .slice(0, first.place)
          .replace(/[<[{`].*/s, '')
          .trim()
      : written,
    calls: found.map(({ place, name, given }) => ({
      id: `written-${place}`,
      type: 'function',
      function: { name, arguments: given },
    })),
  };
}

/** The text of the object that begins there. */
function objectAt(text: string, from: number): string | undefined {
  for (let end = text.indexOf('}', from); end >= 0; end = text.indexOf('}', end + 1)) {
    const object = text.slice(from, end + 1);
    if (parseJson(object)) return object;
  }
  return undefined;
}

function callOf({ id, function: called }: ToolCall): Call {
  // Some servers give them as they are, and not as a text.
  const given = isText(called.arguments) ? parseJson(called.arguments) : called.arguments;
  return { id, name: called.name, given };
}

async function send({ url, key, name }: ModelSettings, body: object, signal: AbortSignal): Promise<Answered> {
  const answer = await fetch(`${url.replace(/\/$/, '')}/chat/completions`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', ...(key && { Authorization: `Bearer ${key}` }) },
    body: JSON.stringify({ model: name, ...body }),
    signal,
  });
  return { status: answer.status, said: await answer.text() };
}

/** What the server says of a failure stands in the terminal alone, without the key. */
function noAnswer(model: ModelSettings, { lang }: Question, answered: Answered): Refusal {
  const { status, said } = answered;
  console.error(`No answer from the language model: ${status} ${unkeyed(said, model).slice(0, 1000)}`);
  // A page for people stands at another address of the server.
  const met = status !== 200 || choicesOf(answered)?.length ? status : 404;
  const told = failures.find(({ of }) => of.includes(met)) ?? OTHER_FAILURE;
  return new Refusal(502, told[lang]);
}

async function inParts({ role, text, pictures }: Message, canSee: boolean) {
  // A photo that the page could not draw has none.
  const read = (canSee ? pictures : []).map((picture) => readFile(picture, 'base64').catch(() => ''));
  const images = (await Promise.all(read)).filter(Boolean).map((data) => ({
    type: 'image_url',
    image_url: { url: `data:image/jpeg;base64,${data}` },
  }));
  return { role, content: images.length ? [...images, { type: 'text', text }] : text };
}

function unkeyed(text: string, { key }: ModelSettings): string {
  return key ? text.replaceAll(key, '…') : text;
}

/** What is told of the server's status: 0 where there is no server, 504 where it took too long, 200 for an empty answer. */
const failures: { of: number[]; ar: string; en: string }[] = [
  {
    of: [200],
    ar: 'لم يصل النموذج اللغوي إلى جواب. أعد السؤال، أو اسأله بكلمات أقل.',
    en: 'The language model came to no answer. Ask again, or in fewer words.',
  },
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
