import { Refusal } from '../refusal';
import type { Answer } from './answer';
import { tellsOfDeeds, withoutDeeds } from './claims';
import { carryOut, inTheChat } from './deeds/carry-out';
import { isSaidByUser } from './deeds/said-by-user';
import { wishOf } from './deeds/tools';
import { understand } from './deeds/understand';
import { askModel, type Call, type ModelSettings, type ToolResult } from './language-model';
import { nothingDone } from './out-of-reach';
import { whyNotDone } from './prompt';
import type { Question } from './question';
import { answering, type Texts, type Told } from './told';

const MOST_ROUNDS = 4;
const SHALL_I: Texts = { ar: 'هل أفعل هذا؟', en: 'Shall I do this?' };
const NOTHING_YET: Texts = {
  ar: 'لم أفعل شيئاً بعد. قل لي ما تريده بجملة واحدة؟',
  en: 'I have done nothing yet. Could you tell me in one sentence what you want?',
};
const UNCHANGED: Texts = {
  ar: '(لم يتغيّر بهذا الجواب شيء في سجلاتك.)',
  en: '(This answer has changed nothing in your records.)',
};

/** The model's words, and what is done for the user on the way to them. */
export function answerByModel(model: ModelSettings, question: Question): Answer {
  return answering(question, async () => {
    const { done, read, text } = await converse(model, question);
    const told = done.length ? tellDone(question, done, text) : await tellWords(question, read, text);
    // An answer to the model's own words is the model's.
    const source = told.receipts?.length ? 'local' : 'model';
    return { ...told, more: { ...told.more, source, model: model.name } };
  });
}

interface Conversation {
  /** What became of the changes that the model has asked for. */
  done: Told[];
  /** What it has only looked up. */
  read: Told[];
  text: string;
}

async function converse(model: ModelSettings, question: Question): Promise<Conversation> {
  const told: Conversation = { done: [], read: [], text: '' };
  const asked = new Set<string>();

  async function resultOf({ name, given }: Call): Promise<string> {
    const wish = wishOf(name, given);
    if (typeof wish === 'string') return wish;
    const call = JSON.stringify([name, wish.given]);
    if (asked.has(call)) return 'You have called this before.';
    asked.add(call);
    const isChange = wish.deed.takeBack !== undefined;
    const isSure = !isChange || isSaidByUser(wish, question);
    const done =
      !isSure && question.isTask
        ? inTheChat(wish)
        : await carryOut(question, { wishes: [wish], asks: isSure ? undefined : SHALL_I }, told.done.length > 0);
    told[isChange ? 'done' : 'read'].push(done);
    return (done.result ?? done.words ?? NOTHING_YET)[question.lang];
  }

  try {
    const goOn = askModel(model, question);
    let results: ToolResult[] = [];
    for (let round = 0; round < MOST_ROUNDS; round++) {
      const { text, calls } = await goOn(results);
      told.text = text || told.text;
      results = [];
      for (const call of calls) results.push({ id: call.id, result: await resultOf(call) });
      // What is offered waits for the user's answer.
      if (!calls.length || told.done.some(({ offers }) => offers?.length)) break;
    }
  } catch (error) {
    // What was done has to be told, or the same message would do it again.
    if (!told.done.length) throw error;
    if (!(error instanceof Refusal)) console.error('A language model’s turn broke off:', error);
  }
  return told;
}

/** What was done, refused or offered, in the platform's own sentences, and what the model says besides. */
function tellDone({ lang }: Question, done: Told[], text: string): Told {
  const results = done.flatMap(({ result }) => result?.[lang] ?? []).join('\n');
  const words = done.flatMap(({ words }) => words?.[lang] ?? []).join('\n');
  const said = inBoth([results, withoutDeeds(whyNotDone(text) ?? text), words].filter(Boolean).join('\n\n'));
  return {
    ...(results ? { result: said } : { words: said }),
    offers: done.flatMap(({ offers = [] }) => offers),
    receipts: done.flatMap(({ receipts = [] }) => receipts),
    more: Object.assign({}, ...done.map(({ more }) => more)),
  };
}

async function tellWords(question: Question, read: Told[], text: string): Promise<Told> {
  const { lang, isToBeDone, hands, isGuest } = question;
  if (!text) return read.at(-1) ?? { words: NOTHING_YET };
  const reason = isToBeDone ? whyNotDone(text) : undefined;
  if (reason !== undefined) throw new Refusal(422, reason || nothingDone(lang).error);
  // An expert writes about deeds, and does none.
  if (!(hands || isGuest) || !tellsOfDeeds(text)) return { result: inBoth(text) };
  const { wishes = [], asks = SHALL_I } = understand(question) ?? {};
  if (wishes.length) return carryOut(question, { wishes, asks });
  // It may also be a text that was asked for.
  return { words: withoutDeeds(text) ? inBoth(`${text}\n\n${UNCHANGED[lang]}`) : NOTHING_YET };
}

/** The model answers in the language in which it was asked. */
function inBoth(text: string): Texts {
  return { ar: text, en: text };
}
