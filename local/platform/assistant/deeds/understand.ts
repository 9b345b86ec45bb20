import { ammanClock } from '../../../../src/util/time';
import type { Question, Said } from '../question';
import type { Receipt } from '../told';
import { recalled, requested } from './conversation/completing';
import { leaningOn } from './conversation/leaning';
import { likelyIn } from './conversation/likely';
import { goneOn, NOTHING_YET, namedBy, type State, taking } from './conversation/state';
import { likeliest } from './conversation/weighing';
import { readDate } from './dates';
import { type Context, type Meaning, type Wish, wish } from './deed';
import { type Kind, LEANING } from './hearing/examples';
import { type Heard, hear, heardAs } from './hearing/hear';
import { IS_MEANT, meaningOfRequest } from './hearing/meanings';
import { ownRequest } from './hearing/own-sentences';
import { remember } from './memory';
import { OWED } from './reading/talk';
import { after, find, isSame, saidIn, trimmed, wordsOf } from './reading/words';
import { readReckoning, withoutBrackets } from './reckoning';
import { buy, listAsTold, type Named, takeOff } from './shopping';
import { remove, removedBy, TAKEN_BACK } from './take-back';
import { isThanks, replyToAll } from './talk';
import { readText } from './texts';

export { ASKED } from './conversation/likely';

/** Whoever writes more tells something, or has pasted it. */
const MOST_WORDS = 80;
/** So many messages are heard again to know what the conversation is about. */
const MOST_BACK = 12;

/** What a message asks for; nothing where it asks for no deed. */
export function understand({ command, history, tasks }: Question): Meaning | undefined {
  return follow([...history, { role: 'user', content: command }], tasks).at(-1)?.meaning;
}

/** What a whole sentence about records asks for, where a language model answers the rest and what its questions brought. */
export function understandWhole(question: Question): Meaning | undefined {
  const last = question.history.at(-1);
  const isToModel = last?.reply?.source === 'model' && !last.reply.professionButtons && isQuestion(last);
  const meaning = understand(isToModel ? { ...question, history: [] } : question);
  // "Put milk on the list! What else does a cake need?"
  const isOrderAndQuestion = meaning?.wishes.some(({ deed }) => deed.takeBack) && /[?؟]/.test(question.command);
  const isLeft = isOrderAndQuestion || meaning?.asks || meaning?.isForModel || meaning?.isDoubtful;
  return isLeft ? undefined : meaning;
}

/** What the conversation has asked for so far, oldest first. */
export function wishesBefore({ history }: Question): Wish[] {
  return follow(history).flatMap(({ meaning, answer }) => [
    ...(meaning && !meaning.asks ? [...withoutThese(meaning.takesBack), ...meaning.wishes] : []),
    ...listAsTold(answer?.content ?? ''),
  ]);
}

/** Of a guest's list nothing is kept: what was taken off it is wished away. */
export function withoutThese(receipts: Receipt[] = []): Wish[] {
  return receipts.flatMap(({ deed, given }) => (deed === buy.name ? [wish(takeOff, given as Named)] : []));
}

/** In a call, what is offered is read out behind the question. */
export function isQuestion(answer?: Said): boolean {
  return /[?؟]\s*(?:«[^»]*»[^«»]*)*$/.test(answer?.content ?? '');
}

interface Turn {
  meaning?: Meaning;
  answer?: Said;
}

/** The answers that no language model has made. */
const OWN = 'rules';

/** Hears the last messages one after the other, each with what the conversation was about by then. */
export function follow(conversation: Said[], tasks: string[] = []): Turn[] {
  const lately = conversation.slice(-2 * MOST_BACK - 1);
  // Each comes with its day.
  const titles = tasks.map((task) => task.replace(/ \d{4}-\d\d-\d\d$/, ''));
  const turns: Turn[] = [];
  let state = NOTHING_YET;
  for (const [place, { role, content, at }] of lately.entries()) {
    if (role !== 'user') continue;
    const [today = '', now = ''] = ammanClock(new Date(at ?? Date.now()).toISOString()).split(' ');
    const price = state.topics.findLast(({ request: { kind } }) => kind === 'price.note')?.request.amount ?? 1;
    const context: Context = { today, now, isInPiasters: price < 1, tasks: titles };
    const [meaning, ...more] = meaningsOf(content, state, context);
    const next = lately[place + 1];
    const answer = next?.role === 'assistant' ? next : undefined;
    turns.push({ meaning: meaning && more.length ? { ...meaning, more } : meaning, answer });
    // What was asked waits on.
    if (!meaning && isThanks(wordsOf(content))) continue;
    const { receipts, professionButtons = [], source, model = OWN } = answer?.reply ?? {};
    // A language model answers what it has heard itself, unless it passes on what was asked here.
    const isAskedOn = Object.values(meaning?.asks ?? {}).some((asks) => answer?.content.includes(asks));
    const all = meaning && (model === OWN || isAskedOn) ? [meaning, ...more] : [];
    const proposed = source === 'introduction' ? [] : (professionButtons as { prompt: string }[]);
    // What a deed itself has offered waits like what was understood so: "I know of no such bill. An expense?"
    const own = proposed.flatMap(({ prompt }) => ownMeaning(prompt, context) ?? []);
    const offered = all.some(({ asks }) => asks) || own.length < proposed.length ? [] : own;
    state = goneOn(
      state,
      [...all, ...offered.map((one) => ({ ...one, asks: IS_MEANT }))],
      (answer?.reply ? (receipts ?? []) : asReceipts(all, place)).filter(({ deed }) => deed !== TAKEN_BACK),
      proposed.map(({ prompt }) => prompt),
    );
  }
  return turns;
}

/** Of a guest nothing is kept: what was understood whole counts as done. */
function asReceipts(meanings: Meaning[], place: number): Receipt[] {
  const wishes = meanings.flatMap(({ asks, wishes }) => (asks ? [] : wishes.filter(({ deed }) => deed.takeBack)));
  const each = wishes.flatMap(({ deed: { name: deed }, given }) => {
    const { items } = given as Partial<Named>;
    return items ? items.map((item) => ({ deed, given: { items: [item] } })) : [{ deed, given }];
  });
  return each.map((one, at) => ({ id: `${place}.${at}`, name: '', ...one }));
}

const TALK_KINDS: Kind[] = ['none', 'yes', 'no'];
/** Whatever the text says, it asks for no record. */
const WORKS_ON_TEXT = /(?:please )?(?:translate|proofread|summari[sz]e)|(?:ترجم|لخص)(?:ي|لي|يلي)?/;

/** Dictated along. */
const HESITATION = /^(?:u+[mh]+|erm?|hm+)$/;

/** What one message asks for, as the conversation stands. */
function meaningsOf(message: string, state: State, context: Context): Meaning[] {
  const removed = removedBy(trimmed(wordsOf(message), /^[,.:?!]$/));
  if (removed) return [{ wishes: [wish(remove, removed)] }];
  const own = offeredAs(message, state) ?? ownMeaning(message, context);
  if (own) return [own];
  const words = wordsOf(withoutBrackets(message)).filter(({ plain }) => !HESITATION.test(plain));
  if (!words.length || words.length > MOST_WORDS || after(words, WORKS_ON_TEXT)) return [];
  const heard = hear(words, likelyIn(state, words));
  // "Yes" and "fine" are only small talk where nothing was asked. A blessing may lead to a request.
  const isAsked = state.asked.length > 0 || state.proposed.length > 0;
  if (!isAsked && heard.every(({ kind }) => TALK_KINDS.includes(kind)) && replyToAll(words)) return [];
  // Who gives thanks for the only thing that was offered takes it for done.
  const [offer, ...others] = state.asked.flatMap(({ wishes }) => wishes);
  if (offer && !others.length && !offer.deed.removes && isThanks(words))
    return [leaningOn(heardAs(heard[0] as Heard, 'yes'), state, context) ?? []].flat();
  // Of several offers it takes none.
  if (isThanks(words)) return [];
  const read = readDate(words, context) ?? readText(words) ?? readReckoning(words, context);
  if (read && !(isAsked && LEANING.includes(heard[0]?.kind as Kind))) return [read];
  const isDoubtful = heard.some(({ chance }) => chance < BEYOND_DOUBT);
  return withoutAnswered(inTurn(heard, state, context)).map((one) => (isDoubtful ? { ...one, isDoubtful } : one));
}

/** Where a language model answers too, the rest is better left to it. */
const BEYOND_DOUBT = 0.9;

/** A button's whole sentence is what was offered, with what that takes the place of. */
function offeredAs(message: string, { asked }: State): Meaning | undefined {
  for (const { wishes, takesBack, requests } of asked)
    for (const one of wishes)
      if (Object.values(one.deed.sentence(one.given as never)).some((sentence) => isSame(sentence, message)))
        return { ...taking([{ wishes: [one], takesBack }], requests), requests };
  return undefined;
}

function ownMeaning(message: string, context: Context): Meaning | undefined {
  const own = ownRequest(message, context);
  return own && meaningOfRequest(own, context);
}

/** Each order of a message may go on with those before it. */
function inTurn([first, ...others]: Heard[], state: State, context: Context): Meaning[] {
  if (!first) return [];
  const meant = likeliest(first, (heard) => meaningsIn(heard, state, context));
  const day = meant.at(-1)?.requests?.at(-1)?.when.days[0] ?? state.day;
  return [...meant, ...inTurn(others, { ...goneOn(state, meant, [], []), day }, context)];
}

/** "Dentist Thursday at 3, remind me an hour before": nobody has to be asked about the appointment any more. */
function withoutAnswered(meanings: Meaning[]): Meaning[] {
  const isEvent = ({ requests = [] }: Meaning) => requests[0]?.kind === 'event';
  if (!meanings.some(({ requests = [] }) => requests[0]?.kind === 'remind')) return meanings;
  const told = meanings.filter(isEvent).flatMap(({ requests = [] }) => requests);
  return meanings
    .filter((one) => !isEvent(one))
    .map((one, place) => (place ? one : { ...one, told: [...told, ...(one.told ?? [])] }));
}

/** «لا تذكرني فيها» */
const NO_REMINDER = /(?:do not|don['’]?t|never) remind me|(?:لا|ما) تذكر(?:ي?ني|ي?نا)/;

/** What it asks for if it is what it was heard as. */
function meaningsIn(heard: Heard, state: State, context: Context): Meaning[] {
  // «عليه 12 دينار» was not spent.
  const isOwed = heard.parts.some(({ part }) => part === 'amount') && find(heard.words, OWED);
  if (['none', 'spend', 'bill.add'].includes(heard.kind) && isOwed)
    return [{ wishes: [wish(remember, { text: saidIn(heard.words) })], asks: IS_MEANT }];
  if (heard.kind === 'none') return [];
  if (heard.kind === 'remind' && find(heard.words, NO_REMINDER))
    return meaningsIn(heardAs(heard, 'undo'), state, context);
  // "Thursday at six, not five" is no appointment, unless it has a name.
  const name = heard.parts.flatMap(({ part, words }) => (part === 'what' && !replyToAll(words) ? words : []));
  if (heard.kind === 'event' && state.topics.length && !name.length)
    return meaningsIn(heardAs(heard, 'change'), state, context);
  // What was noted a moment ago is taken back, whatever it is.
  const said = heard.parts.flatMap(({ words }) => words);
  const isTakenBack = heard.kind === 'shop.remove' && namedBy(said, state.topics).length > 0;
  if (isTakenBack || LEANING.includes(heard.kind)) return [leaningOn(heard, state, context) ?? []].flat();
  const told = heard.kind === 'recall' && recalled(heard, state, context);
  return told ? [told] : requested(heard, state, context);
}
