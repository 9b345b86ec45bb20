import type { TurnMessage } from '../../../src/platform/chat-turn';
import type { Lang } from '../../../src/store/app-state';
import { webAddress } from '../../../src/util/address';
import { isFilled } from '../../../src/util/text';
import { CannotStart } from '../cannot-start';
import type { ActiveSkill } from '../features/skills';

/** A server with the usual chat-completions interface. The key comes from the environment and goes nowhere else. */
export interface ModelSettings {
  /** Up to the version: "http://localhost:11434/v1". */
  url: string;
  key?: string;
  name?: string;
}

export interface Question {
  command: string;
  lang: Lang;
  /** What the user has told the assistant to keep to. */
  instructions: string;
  /** The conversation so far, oldest first. */
  history: TurnMessage[];
  /** Whether the command is a task, which is carried out and not talked about. */
  isTask?: boolean;
  /** Whether the command is a step of an expert. */
  expertRun?: boolean;
  /** The user's own, as the account has it. */
  profession?: string;
  /** What the assistant, or an expert, may know of the user. */
  profile?: string;
  /** What the assistant may run for the user. */
  skills?: ActiveSkill[];
}

const PATIENCE_MS = 170_000;
/** A small model forgets the question behind a long history. */
const HISTORY_CHARS = 6000;
const LANGUAGE_NAMES = { ar: 'Arabic', en: 'English' };

export function checkModel({ url }: ModelSettings): void {
  if (webAddress(url, '')) return;
  throw new CannotStart(
    `LOCAL_MODEL_URL is no address: ${url}. It begins with http:// or https://, as in http://localhost:11434/v1`,
  );
}

/** The model's answer. A failure tells no more than the status: the server's own text might repeat the key. */
export async function askModel({ url, key, name }: ModelSettings, question: Question): Promise<string> {
  const answer = await fetch(`${url.replace(/\/$/, '')}/chat/completions`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', ...(key && { Authorization: `Bearer ${key}` }) },
    body: JSON.stringify({ model: name, messages: messagesFor(question), stream: false }),
    signal: AbortSignal.timeout(PATIENCE_MS),
  });
  if (!answer.ok) throw new Error(`The language model answered with status ${answer.status}`);
  const text = (await answer.json()).choices?.[0]?.message?.content;
  if (!isFilled(text)) throw new Error('The language model answered without a text');
  return text;
}

function messagesFor({ command, lang, instructions, history, profile }: Question) {
  // The conversation shows every mark as it was written.
  const task = `You are Bexaro, a personal assistant. Answer in ${LANGUAGE_NAMES[lang]}, in plain text without Markdown.`;
  return [
    { role: 'system', content: [task, instructions, profile].filter(Boolean).join('\n\n') },
    ...newestOf(history),
    { role: 'user', content: command },
  ];
}

/** As much as has room, from a question on: some models take no history that begins with an answer. */
function newestOf(history: TurnMessage[]): TurnMessage[] {
  let room = HISTORY_CHARS;
  const tooOld = history.findLastIndex(({ content }) => {
    room -= content.length;
    return room < 0;
  });
  const start = history.findIndex(({ role }, place) => place > tooOld && role === 'user');
  return start < 0 ? [] : history.slice(start);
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
