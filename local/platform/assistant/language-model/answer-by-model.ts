import { Refusal } from '../../refusal';
import type { Answer } from '../answer';
import { carryOut, inTheChat } from '../deeds/carry-out';
import { type Meaning, offerOf, type Wish } from '../deeds/deed';
import { spend } from '../deeds/expenses';
import { CORRECTS, DENIED } from '../deeds/reading/talk';
import { after, find, isSame, wordsOf } from '../deeds/reading/words';
import { isQuestion, understand } from '../deeds/understand';
import { proposing } from '../offered/prepared';
import { nothingDone } from '../out-of-reach';
import type { Question } from '../question';
import { asksForDeed } from '../rules';
import { answering, type Receipt, type Texts, type Told } from '../told';
import { soundsDone, tellsOfDeeds, withoutDeeds } from './claims';
import { askModel, type Call, type ModelSettings, type ToolResult } from './language-model';
import { whyNotDone } from './prompt';
import { asksToBeReminded, isNamedByUser, isSaidByUser } from './said-by-user';
import { wishOf } from './tools';

const MOST_ROUNDS = 4;
const DO_IT =
  'You have called no tool, so nothing has happened. Call it now if the user wants this, or ask them for what is missing.';
const SHALL_I: Texts = { ar: 'هل أفعل هذا؟', en: 'Shall I do this?' };
const ASKS = /[?؟]/;
/** What is written for somebody may say and ask anything. */
const WANTS_TEXT = /:(?!\d)|[«"“]|\b(?:write|draft|translate|reply)\b|[اأ]كتب|ترجم|صيغ/i;
/** A text that was asked for is longer than "Paid!", in whatever words. */
const LONGEST_CLAIM = 100;
/** How a model says that it can't do what a task asks for. */
const REFUSES =
  /^[^\p{L}]*(?:sorry|unfortunately|للأسف|عذر|[آاأ]سف)|\bI(?:['’]m| am)? (?:can['’]?t|cannot|unable|not able)|لا (?:أستطيع|يمكنني)|ما بقدر/iu;
const YES = /yes|yeah|yep|sure|ok|okay|right|exactly|correct|نعم|ايو[ها]|اه|اي|اكيد|طبعا|تمام|ماشي|صح|بالضبط/;
const INSTEAD: Texts = { ar: 'هل هذا بدل السابق؟', en: 'Is this in place of the last one?' };
const IN_ITS_PLACE = proposing('نعم، بدل السابق', 'Yes, in its place');
const NOTHING_YET: Texts = {
  ar: 'لم أفعل شيئاً بعد. قل لي ما تريده بجملة واحدة؟',
  en: 'I have done nothing yet. Could you tell me in one sentence what you want?',
};
const UNCHANGED: Texts = {
  ar: '(لم يُنفَّذ بهذا الجواب شيء، ولم يتغيّر شيء في سجلاتك.)',
  en: '(This answer has done nothing, and changed nothing in your records.)',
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
    const meaning = { wishes: [wish], asks: isSure ? undefined : SHALL_I, ...(isChange && insteadOf(wish, question)) };
    const done = !isSure && question.isTask ? inTheChat(wish) : await carryOut(question, meaning, told.done.length > 0);
    told[isChange ? 'done' : 'read'].push(done);
    return (done.result ?? done.words ?? NOTHING_YET)[question.lang];
  }

  try {
    const goOn = askModel(model, question);
    let results: ToolResult[] = [];
    for (let round = 0; round < MOST_ROUNDS; round++) {
      let { text, calls } = await goOn(results);
      told.text = text || told.text;
      // What a model only claims to have done, it does at a second word. A text that was asked for may claim anything.
      if (!round && calls?.length === 0 && isClaim(text, question) && !WANTS_TEXT.test(question.command)) {
        const second = await goOn([], DO_IT).catch(() => ({ text, calls }));
        ({ calls } = second);
        // It may also ask for what is missing. What it says besides answers the remark, and not the user.
        if (text.length < LONGEST_CLAIM && asksBack(second.text)) told.text = second.text;
      }
      results = [];
      for (const call of calls ?? []) results.push({ id: call.id, result: await resultOf(call) });
      // What is offered waits for the user's answer, and what they have asked does not.
      if (!calls?.length || (told.done.some(({ offers }) => offers?.length) && !ASKS.test(question.command))) break;
    }
  } catch (error) {
    // What was done has to be told, or the same message would do it again.
    if (!told.done.length) throw error;
    if (!(error instanceof Refusal)) console.error('A language model’s turn broke off:', error);
  }
  return told;
}

/**
 * A model can only add. What it adds for the same thing as the last deed mostly shall take its place: that is asked, until
 * the user has said yes or no.
 */
function insteadOf(wish: Wish, question: Question): Partial<Meaning> {
  const words = wordsOf(question.command);
  const last = question.history.at(-1)?.content;
  const isAnswer = last?.endsWith(INSTEAD[question.lang]);
  const isUnnamed = (isAnswer || find(words, CORRECTS)) && !isNamedByUser(wish, question);
  const same = sameAsLast(wish, question, isUnnamed);
  if (!same.length || (isAnswer && after(words, DENIED))) return {};
  if (isAnswer && after(words, YES)) return { takesBack: same };
  return { asks: undefined, tell: () => ({ words: INSTEAD, offers: [IN_ITS_PLACE, offerOf(wish)] }) };
}

/** "No wait, it was 75" names nothing: whatever the model then calls it, the only thing that was done is meant. */
function sameAsLast(wish: Wish, { history }: Question, isUnnamed = false): Receipt[] {
  const done = history.findLast(({ reply }) => reply?.receipts?.length)?.reply?.receipts ?? [];
  const alike = done.filter(({ deed, given }) => deed === wish.deed.name && !isOfOtherDay(wish, given));
  const values = Object.values(wish.given).map(String);
  const same = alike.filter(({ name }) => values.some((value) => isSame(value, name)));
  return same.length || !isUnnamed || done.length > 1 ? same : alike;
}

/** Bread is paid for every day. A reminder that is moved to another day is still the same. */
function isOfOtherDay({ deed, given }: Wish, before: { day?: string }): boolean {
  return deed.name === spend.name && (given as typeof before).day !== before.day;
}

/** What was done, refused or offered, in the platform's own sentences, and what the model says besides. */
function tellDone({ lang }: Question, done: Told[], text: string): Told {
  const results = done.flatMap(({ result }) => result?.[lang] ?? []).join('\n');
  const words = [...new Set(done.flatMap(({ words }) => words?.[lang] ?? []))].join('\n');
  const said = inBoth([results, withoutDeeds(whyNotDone(text) ?? text), words].filter(Boolean).join('\n\n'));
  return {
    ...(results ? { result: said } : { words: said }),
    offers: done.flatMap(({ offers = [] }) => offers),
    receipts: done.flatMap(({ receipts = [] }) => receipts),
    more: Object.assign({}, ...done.map(({ more }) => more)),
  };
}

async function tellWords(question: Question, read: Told[], text: string): Promise<Told> {
  const { command, lang, isToBeDone, isTask, hands, isGuest } = question;
  if (!text) return read.at(-1) ?? { words: NOTHING_YET };
  const reason = isToBeDone ? whyNotDone(text) : undefined;
  const meaning = understand(question);
  // Who is told that it is done has asked for something.
  const isMeant = meaning && (!meaning.isDoubtful || isClaim(text, question));
  const { wishes = [], asks = SHALL_I, isForModel }: Partial<Meaning> = isMeant ? meaning : {};
  const isNoText = text.length < LONGEST_CLAIM || REFUSES.test(text) || tellsOfDeeds(text);
  if (reason !== undefined || (isTask && !isForModel && isNoText && asksForDeed(command)))
    throw new Refusal(422, reason || nothingDone(lang).error);
  // An expert writes about deeds, and does none.
  if (!(hands || isGuest)) return { result: inBoth(text) };
  const isBack = asksBack(text);
  // However the model words it, an order that the rules see is not carried out yet.
  if (wishes.some(({ deed }) => deed.takeBack) && !isBack && !(isTask && WANTS_TEXT.test(command))) {
    const told = await carryOut(question, { wishes, asks });
    return { ...told, words: inBoth([withoutDeeds(text), told.words?.[lang]].filter(Boolean).join('\n\n')) };
  }
  const claims = !isForModel && isClaim(text, question);
  const said = inBoth(claims ? `${text}\n\n${UNCHANGED[lang]}` : text);
  const isText = isForModel || ASKS.test(command) || WANTS_TEXT.test(command);
  return (claims || isBack) && !isText ? { words: said } : { result: said };
}

/**
 * Whether the user would believe that something was done. A text that they have asked for says so of others, and "Leave it
 * with me" says it only to who has asked for a deed.
 */
function isClaim(text: string, { command }: Question): boolean {
  const isShort = text.length < LONGEST_CLAIM;
  if (tellsOfDeeds(text)) return isShort || !WANTS_TEXT.test(command);
  const isAnswer = ASKS.test(command) || WANTS_TEXT.test(command) || REFUSES.test(text) || asksBack(text);
  return isShort && !isAnswer && (asksForDeed(command) || asksToBeReminded(command)) && soundsDone(text);
}

function asksBack(text: string): boolean {
  return isQuestion({ role: 'assistant', content: text });
}

/** The model answers in the language in which it was asked. */
function inBoth(text: string): Texts {
  return { ar: text, en: text };
}
