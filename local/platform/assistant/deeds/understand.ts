import { ammanClock } from '../../../../src/util/time';
import type { Question, Said } from '../question';
import { readCorrection } from './corrections';
import type { Context, Meaning, Wish } from './deed';
import { readQuestion } from './questions';
import { withoutCourtesy } from './reading/courtesy';
import { DENIED, LAUGHS, SOMEBODY, UNREAL } from './reading/talk';
import { after, find, isAll, plainOf, trimmed, type Word, wordsOf } from './reading/words';
import { listAsTold } from './shopping';
import { families } from './table';
import { readTold } from './tasks';

/** Whoever writes more tells something, or has pasted it. */
const MOST_WORDS = 80;
/** «اه احفظها», "yes, go ahead" */
const YES =
  /نعم|ايوه?|اه|اي|تمام|ماشي|اوكي|اكيد|طبعا|موافقه?|(?:احفظ|سجل|ضيف|حط|اعمل)ي?(?:ها|ه)|yes|yeah|yep|yup|ok|okay|sure|of course|(?:please )?do(?: (?:it|that|so))?|go ahead|(?:add|note|save) (?:it|that)/;
const ALL_YES = new RegExp(
  `(?:${YES.source})(?: (?:${YES.source}|,|please|thanks|thank you|شكرا|لو سمحتي?|من فضلكي?))*`,
);
/** «الثانية», "the first one" */
const CHOICES = [
  /(?:ال)?اول(?:ي|ه| واحده?)?|(?:the )?first(?: one)?/,
  /(?:ال)?[تث]اني(?:ه| واحده?)?|(?:the )?second(?: one)?/,
  /(?:ال)?[تث]ال[تث](?:ه| واحده?)?|(?:the )?third(?: one)?/,
];

/** What a message asks for; nothing where it asks for no deed. */
export function understand(question: Question): Meaning | undefined {
  const { command, history, tasks } = question;
  return meaningOf([...history, { role: 'user', content: chosenBy(question) ?? command }], titlesOf(tasks));
}

/** What a whole sentence about records asks for, where a language model answers the rest and what its questions brought. */
export function understandWhole(question: Question): Meaning | undefined {
  const last = question.history.at(-1);
  const isToModel = last?.reply?.source === 'model' && !last.reply.professionButtons && isQuestion(last);
  const meaning = understand(isToModel ? { ...question, history: [] } : question);
  return meaning?.asks || meaning?.open || meaning?.isForModel ? undefined : meaning;
}

/** What the conversation has asked for so far, oldest first. */
export function wishesBefore({ history }: Question): Wish[] {
  return history.flatMap(({ role, content }, place) => {
    if (role === 'assistant') return listAsTold(content);
    const meaning = meaningOf(history.slice(0, place + 1));
    return meaning && !meaning.asks ? meaning.wishes : [];
  });
}

/** Each comes with its day. */
function titlesOf(tasks: string[] = []): string[] {
  return tasks.map((task) => task.replace(/ \d{4}-\d\d-\d\d$/, ''));
}

/** "Yes" means the only thing that was offered, and "the second one" one of several. */
function chosenBy(question: Question): string | undefined {
  const words = trimmed(wordsOf(question.command), /^[,.!]$/);
  const isYes = isAll(words, ALL_YES);
  const choice = CHOICES.findIndex((each) => isAll(words, each));
  if (!isYes && choice < 0) return undefined;
  const offers = offersBefore(question);
  return offers[isYes && offers.length === 1 ? 0 : choice];
}

/** The sentences that the last answer has offered. */
function offersBefore({ history, isGuest, lang }: Question): string[] {
  const offers = (history.at(-1)?.reply?.professionButtons ?? []) as { prompt: string }[];
  if (!isGuest) return offers.map(({ prompt }) => prompt);
  // Of the answers to a guest the platform gets the words alone.
  const { wishes = [], asks } = meaningOf(history.slice(0, -1)) ?? {};
  return asks ? wishes.map(({ deed, given }) => deed.sentence(given as never)[lang]) : [];
}

/** «وكمان بيض», "and Wednesday?" */
const GOES_ON = /^\s*(?:طيب\s+|ok\s+)?(?:و|and\s)/iu;

/** In a call, what is offered is read out behind the question. */
export function isQuestion(answer?: Said): boolean {
  return /[?؟]\s*(?:«[^»]*»[^«»]*)*$/.test(answer?.content ?? '');
}

/** Half of what people write in Arabic begins with «و», and most of it goes on with nothing. */
const MOST_BACK = 12;

/**
 * Read together with the message before, and further back only across the assistant's own questions and what goes on: what
 * somebody wanted then is mostly over. `back` is how many messages have followed this one.
 */
function meaningOf(conversation: Said[], tasks: string[] = [], back = 0): Meaning | undefined {
  const { content = '', at } = conversation.at(-1) ?? {};
  const answer = conversation.at(-2);
  const asked = conversation.at(-3);
  const goesOn = GOES_ON.test(content);
  const [today = '', now = ''] = ammanClock(new Date(at ?? Date.now()).toISOString()).split(' ');
  const before =
    asked?.role === 'user' && (!back || isQuestion(answer) || goesOn) && back < MOST_BACK
      ? meaningOf(conversation.slice(0, -2), tasks, back + 1)
      : undefined;
  const done = answer?.reply?.receipts ?? [];
  const lastDone = conversation.findLast(({ reply }) => reply?.receipts?.length)?.reply?.receipts ?? [];
  return meaningIn(withoutCourtesy(wordsOf(content)), { today, now, before, done, lastDone, tasks });
}

function meaningIn(words: Word[], context: Context): Meaning | undefined {
  if (!words.length || words.length > MOST_WORDS || !plainOf(words)) return undefined;
  return (
    readCorrection(words, context) ??
    wholeMeaning(words, context) ??
    readQuestion(words, context) ??
    partOf(words, context) ??
    readTold(words, context)
  );
}

const IS_MEANT = { ar: 'هل تقصد هذا؟', en: 'Do you mean this?' };

/** "Did I ask you to add butter?" */
const ASKS_WHETHER = /(?:did|have|has|was|were) (?:i|we|you|he|she|it|they)|who|هل|مين/;

/** Where only a part of a message is an order, that is offered: the rest says something that nobody has understood. */
function partOf(words: Word[], context: Context): Meaning | undefined {
  if (find(words, UNREAL) || after(words, ASKS_WHETHER)) return undefined;
  for (let from = 0; from < words.length - 1; from++) {
    if (find(words.slice(0, from), DENIED)) return undefined;
    const rest = words.slice(from);
    if (find(words.slice(0, from), SOMEBODY) && !after(rest, /i|we|انا|احنا/)) continue;
    const end = rest.findIndex(({ plain }) => plain === '.' || plain === ',');
    for (const part of [rest, rest.slice(0, Math.max(0, end))]) {
      const { wishes = [], asks } = wholeMeaning(part, { ...context, before: undefined, done: [] }) ?? {};
      if (!asks && wishes.some(({ deed }) => deed.takeBack)) return { wishes, asks: IS_MEANT };
    }
  }
  return undefined;
}

function wholeMeaning(words: Word[], context: Context): Meaning | undefined {
  if (!words.length) return undefined;
  const meanings = families.flatMap(({ read, isForModel }) => {
    const meaning = read(words, context);
    return meaning ? [{ ...meaning, isForModel }] : [];
  });
  const clear = meanings.filter(({ asks }) => !asks);
  // Who laughs may only joke.
  if (clear[0]?.wishes.some(({ deed }) => deed.takeBack) && find(words, LAUGHS)) return { ...clear[0], asks: IS_MEANT };
  if (clear.length < 2) return clear[0] ?? meanings[0];
  return { wishes: clear.flatMap(({ wishes }) => wishes), asks: { ar: 'ماذا تقصد؟', en: 'Which do you mean?' } };
}
