import { readFile } from 'node:fs/promises';
import { isTextType } from '../../../../src/platform/file-types';
import { cut } from '../../../../src/util/text';
import { ammanClock, ammanDay, nowIso } from '../../../../src/util/time';
import { pictureBeside } from '../../files';
import { aboutMessage, BRIEFLY, READ_ALOUD } from '../../remarks';
import { appCommands } from '../app-commands';
import type { KnownOfUser, Question, Said, SentFile } from '../question';
import { sentencesOfDeeds, tools } from './tools';

/*
 * What the language model is told. A server on somebody's own machine reads anew whatever follows the first changed
 * word: so what stays comes first, and what is different each time stands right before the question.
 */

/** One message to the model. */
export interface Message {
  role: 'system' | 'user' | 'assistant';
  text: string;
  /** The files of what it shall see. */
  pictures: string[];
}

/** As much Arabic as has room in 8,192 tokens, with some left for the answer. */
const ALL_CHARS = 15_000;
/** They are English, which takes half the tokens. */
const TOOLS_CHARS = JSON.stringify(tools).length / 2;
const MEMORY_CHARS = 3000;
const HISTORY_CHARS = 6000;
const FILE_CHARS = 4000;
/** With this the answer begins when a task asks for more than words. */
const NOT_DONE = 'NOT DONE';
const ONLY_WORDS = `(If the following asks for more than words, such as to book, buy, pay, send, change, cancel or remind, begin with "${NOT_DONE}:" and say in one sentence that nothing has happened and what would help. If words are enough, just write them.)`;
const WORDS_AND_TOOLS = `(Nobody can answer you now. If the following asks for more than words and your tools, such as to book, buy, pay or send, or if you would have to ask something, begin with "${NOT_DONE}:" and say in one sentence what is missing. If words are enough, just write them.)`;
const LANGUAGES = { ar: 'Arabic', en: 'English' };

export async function messagesFor(question: Question, hasTools = false): Promise<Message[]> {
  const { command, quoted, files } = question;
  const asked: Said = { role: 'user', content: `${remark(question, hasTools)}\n\n${command}`, quoted, files };
  const last = await withWhatCameAlong(asked);
  const all = ALL_CHARS - (hasTools ? TOOLS_CHARS : 0) - last.text.length;
  const stays: Message = { role: 'system', text: whatStays(question, hasTools, all), pictures: [] };
  const room = all - stays.text.length;
  const history = await Promise.all(question.history.map(withWhatCameAlong));
  const conversation = inTurns([...newestOf(history, Math.min(HISTORY_CHARS, room)), last]);
  const newestSeen = conversation.findLast(({ pictures }) => pictures.length);
  return [stays, ...conversation.map((told) => (told === newestSeen ? told : { ...told, pictures: [] }))];
}

/** Why a task was not carried out, if the answer says that it wasn't. */
export function whyNotDone(answer: string): string | undefined {
  const [mark] = new RegExp(`^[^\\p{L}]*(?:${NOT_DONE}|لم ي[\\p{L}\\p{M}]+:)[^\\p{L}\\p{N}]*`, 'iu').exec(answer) ?? [];
  return mark && answer.slice(mark.length);
}

function whatStays(question: Question, hasTools: boolean, room: number): string {
  const { instructions, dialect, profession, tasks = [], ...known } = question;
  const firm = [
    'You are Bexaro, a personal assistant. Answer in plain text without Markdown.',
    ...(hasTools ? WITH_TOOLS : WITHOUT_TOOLS),
    `The app itself carries out the following. When the user wants one of them, give them the sentence that they have to send for it, filled in and on a line of its own:\n${sentences(hasTools)}`,
    dialect && `Your Arabic is ${dialect} Arabic, unless another one is asked for.`,
    instructions && `What the user wants you to keep to:\n${instructions}`,
    profession && `The user's profession: ${profession}`,
  ];
  // Beside a long message or file, less is known of the user: both would otherwise lose their beginning.
  const left = room - inParagraphs(firm).length;
  const due = fitting(tasks, left / 3);
  const open = due.length > 0 && `The user's open tasks: ${due.join('; ')}`;
  return inParagraphs([...firm, remembered(known, Math.min(MEMORY_CHARS, left - due.join('; ').length)), open]);
}

function inParagraphs(parts: (string | false | undefined)[]): string {
  return parts.filter(Boolean).join('\n\n');
}

const WITH_TOOLS = [
  'You act through your tools alone. Call one as soon as the user asks for what it does, with their own words, and ask for what they have not said: never guess a day, an hour or an amount. What they only tell asks for nothing. The app tells them what was done, so you need not. You have no way to send, book, buy or pay.',
  'Of what the user keeps in the app you see only what stands here and what your tools tell. Say so when they ask for other records.',
];
const WITHOUT_TOOLS = [
  'All you can do is write. You have no way to send, book, buy, save or remind, so never say that you did or will.',
  'Of what the user keeps in the app you see only what stands here. Say so when they ask for their appointments, prices or other records.',
];

/** What people can write to the app, and what it does. */
function sentences(hasTools: boolean): string {
  const commands = appCommands().filter(({ isDeed }) => !hasTools || !isDeed);
  const known = commands.map(({ title, example }) => ({ about: title.en, sentence: example }));
  return [...known, ...sentencesOfDeeds(hasTools)]
    .map(({ about, sentence }) => `• ${about}\n${sentence.ar}\n${sentence.en}`)
    .join('\n');
}

function remark({ lang, isSpoken, isToBeDone }: Question, hasTools: boolean): string {
  const weekday = new Date(ammanDay()).toLocaleDateString('en', { weekday: 'long', timeZone: 'UTC' });
  const now = `It is ${weekday}, ${ammanClock(nowIso())}. Answer in ${LANGUAGES[lang]}, unless another language is asked for.`;
  return [
    isSpoken && (hasTools ? BRIEFLY : READ_ALOUD),
    `(${now})`,
    isToBeDone && (hasTools ? WORDS_AND_TOOLS : ONLY_WORDS),
  ]
    .filter(Boolean)
    .join('\n');
}

/** The newest cards, each whole, and of the imported texts what then has room: no notebook drives out an allergy. */
function remembered({ cards = [], imports = '' }: Pick<KnownOfUser, 'cards' | 'imports'>, room: number): string {
  const kept = fitting(cards.toReversed(), room).toReversed();
  const known = [...kept, cut(imports, Math.max(0, room - kept.join('').length))].filter(Boolean).join('\n');
  return known && `What you know of the user:\n${known}`;
}

/** As many as have room, each whole, the first ones first. */
function fitting(texts: string[], room: number): string[] {
  let left = room;
  return texts.filter((text) => {
    const fits = text.length <= left;
    if (fits) left -= text.length;
    return fits;
  });
}

/** What somebody said, behind what they quoted and took along. */
async function withWhatCameAlong({ role, content, quoted, files = [] }: Said): Promise<Message> {
  const room = FILE_CHARS / files.filter(({ mime }) => isTextType(mime)).length;
  const texts = await Promise.all(files.map((file) => textOf(file, room)));
  return {
    role,
    text: [quoted && aboutMessage(quoted), ...texts, content].filter(Boolean).join('\n\n'),
    pictures: files.filter(({ mime }) => mime.startsWith('image/')).map(({ path }) => pictureBeside(path)),
  };
}

async function textOf({ name, mime, path }: SentFile, room: number): Promise<string> {
  if (!isTextType(mime)) return `(With the file “${name}”. If you can't see it, say so.)`;
  const text = await readFile(path, 'utf8').catch(() => '');
  const known = cut(text, Math.floor(room));
  // Or a summary of the first page would pass for one of the whole.
  return `${name}${known === text ? '' : ' (only its beginning)'}:\n${known}`;
}

/**
 * As much of the conversation as has room, with the newest answer in any case. The older half goes at once, so that the
 * rest begins with the same words for many questions.
 */
function newestOf(history: Message[], room: number): Message[] {
  let kept: Message[] = [];
  for (const told of history) {
    kept.push(told);
    while (kept.reduce((length, { text }) => length + text.length, 0) > room) {
      const half = kept.findIndex(({ role }, place) => place >= kept.length / 2 && role === 'user');
      if (half < 0) break;
      kept = kept.slice(half);
    }
  }
  return kept;
}

/** Some models take only a conversation that begins with the user and in which nobody speaks twice in a row. */
function inTurns(conversation: Message[]): Message[] {
  const turns: Message[] = [];
  for (const { role, text, pictures } of conversation) {
    const last = turns.at(-1);
    if (!text) continue;
    if (last?.role === role) {
      turns[turns.length - 1] = { role, text: `${last.text}\n\n${text}`, pictures: [...last.pictures, ...pictures] };
    } else if (last || role === 'user') {
      turns.push({ role, text, pictures });
    }
  }
  return turns;
}
