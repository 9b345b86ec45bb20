import { ammanClock, DAY_MS } from '../../../../src/util/time';
import type { Question, Said } from '../question';
import type { Receipt } from '../told';
import { thenAt } from './conversation/changes';
import { earlier } from './conversation/earlier';
import { leaningOn } from './conversation/leaning';
import {
  goneOn,
  isNameless,
  isNamed as isSpokenOf,
  NOTHING_YET,
  namedBy,
  type State,
  type Topic,
  taking,
} from './conversation/state';
import { offered } from './conversation/taking-back';
import { withoutSame } from './conversation/values';
import { ALL } from './conversation/which';
import { readDate } from './dates';
import { ASKS_WHEN } from './day';
import { type Context, type Meaning, telling, type Wish, wish } from './deed';
import { exceptedIn } from './hearing/denied';
import { KINDS, type Kind, LEANING } from './hearing/examples';
import { type Heard, hear, heardAs, type Likely } from './hearing/hear';
import { IS_MEANT, meaningOfRequest } from './hearing/meanings';
import { ownRequest } from './hearing/own-sentences';
import { type Request, requestsIn } from './hearing/request';
import { remember } from './memory';
import { isKindOf, isSameThing } from './reading/goods';
import { stemsOf } from './reading/names';
import { OWED } from './reading/talk';
import type { Thing } from './reading/things';
import { after, find, isAll, isSame, plainOf, saidIn, trimmed, type Word, wordsOf } from './reading/words';
import { readReckoning, withoutBrackets } from './reckoning';
import { eventOf } from './reminders/asked';
import { buy, listAsTold, type Named, takeOff } from './shopping';
import { remove, removedBy, TAKEN_BACK } from './take-back';
import { isThanks, replyToAll } from './talk';
import { readText } from './texts';
import { dayInWords, hourInWords } from './wording';

/** Whoever writes more tells something, or has pasted it. */
const MOST_WORDS = 80;
/** So many messages are heard again to know what the conversation is about. */
const MOST_BACK = 12;

/** What a message asks for; nothing where it asks for no deed. */
export function understand({ command, history, tasks }: Question): Meaning | undefined {
  return follow([...history, { role: 'user', content: command }], titlesOf(tasks)).at(-1)?.meaning;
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

/** Each comes with its day. */
function titlesOf(tasks: string[] = []): string[] {
  return tasks.map((task) => task.replace(/ \d{4}-\d\d-\d\d$/, ''));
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
  const turns: Turn[] = [];
  let state = NOTHING_YET;
  for (const [place, { role, content, at }] of lately.entries()) {
    if (role !== 'user') continue;
    const [today = '', now = ''] = ammanClock(new Date(at ?? Date.now()).toISOString()).split(' ');
    const price = state.topics.findLast(({ request: { kind } }) => kind === 'price.note')?.request.amount ?? 1;
    const context: Context = { today, now, isInPiasters: price < 1, tasks };
    const [meaning, ...more] = meaningsOf(content, state, context);
    const next = lately[place + 1];
    const answer = next?.role === 'assistant' ? next : undefined;
    turns.push({ meaning: meaning && more.length ? { ...meaning, more } : meaning, answer });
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
  const each = wishes.flatMap(({ deed, given }) => {
    const { items } = given as Partial<Named>;
    return (items?.map((item) => ({ items: [item] })) ?? [given]).map((one) => ({
      deed: deed.name,
      name: '',
      given: one,
    }));
  });
  return each.map((one, at) => ({ id: `${place}.${at}`, ...one }));
}

const TALK_KINDS: Kind[] = ['none', 'yes', 'no'];
/** Whatever the text says, it asks for no record. */
const WORKS_ON_TEXT = /(?:please )?(?:translate|proofread|summari[sz]e)|(?:ترجم|لخص)(?:ي|لي|يلي)?/;

/** Dictated along. */
const HESITATION = /^(?:u+[mh]+|erm?|hm+)$/;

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
  const read = readDate(words, context) ?? readText(words) ?? readReckoning(words, context);
  if (read && !(isAsked && LEANING.includes(heard[0]?.kind as Kind))) return [read];
  if (heard.length === 1 && heard[0]?.kind === 'yes' && !state.asked.length && state.proposed.length === 1)
    return meaningsOf(state.proposed[0] ?? '', { ...state, proposed: [] }, context);
  const isDoubtful = heard.some(({ chance }) => chance < BEYOND_DOUBT);
  const meanings: Meaning[] = [];
  let here = state;
  for (const one of heard) {
    const meant = meantBy(one, here, context);
    meanings.push(...meant);
    const day = meant.at(-1)?.requests?.at(-1)?.when.days[0] ?? here.day;
    if (heard.length > 1) here = { ...goneOn(here, meant, [], []), day };
  }
  return withoutAnswered(meanings).map((one) => (isDoubtful ? { ...one, isDoubtful } : one));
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
  return own && withRequest(meaningOfRequest(own, context), own);
}

function withRequest(meaning: Meaning | undefined, request: Request): Meaning | undefined {
  return meaning && { requests: [request], ...meaning };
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

/** What people speak of together. The first of each makes a record, the others go on with it. */
const FAMILIES: Kind[][] = [
  ['remind', 'event', 'reminders', 'day'],
  ['shop.add', 'shop.bought', 'shop.remove', 'shop.list'],
  ['spend', 'spent'],
  ['bill.add', 'bill.paid', 'bills'],
  ['task.add', 'task.done', 'tasks'],
  ['remember', 'recall', 'known'],
  ['price.note', 'price.ask'],
];
/** How many times likelier each kind is where nothing was said before, behind a question, and where something is named. */
const NOTHING: Likely = { change: 0.03, more: 0.03, pick: 0.01, yes: 0.003, no: 0.03, undo: 0.1, only: 0.01 };
export const ASKED: Likely = { yes: 5, no: 4, change: 1.5, more: 1, pick: 1, undo: 1, only: 0.3 };
const NAMED: Likely = { change: 2, more: 0.4, pick: 2, yes: 0.5, no: 0.5, undo: 2.5, only: 3.5, none: 0.3 };
const TALK: Likely = { change: 1, more: 2, pick: 0.3, yes: 1, no: 1, undo: 1, only: 0.3, none: 1.5 };

/** "What was it for?" is mostly answered with its name. */
const NAMELESS: Likely = { change: 8, none: 0.1 };

/** Where a message stands in a conversation says much of what it is. */
function likelyIn(state: State, words: Word[]): Likely {
  const { topics, asked, proposed, last } = state;
  if (!topics.length && !last && !proposed.length) return NOTHING;
  const isNamed = topics.some(({ request }) => isSpokenOf(request, words));
  const about = FAMILIES.find((family) => last && family.includes(last.kind)) ?? [];
  const likely: Likely = { ...TALK };
  for (const kinds of FAMILIES)
    for (const [place, kind] of kinds.entries()) {
      const goesOn = kinds === about ? (place ? 3 : 1.5) : place ? 0.7 : 0.6;
      likely[kind] = goesOn * (isNamed ? (place ? 1.5 : 0.3) : 1);
    }
  const factors = [
    ...(asked.length || proposed.length ? [ASKED] : []),
    ...(isNamed ? [NAMED] : []),
    ...(isNameless(state) && words.length < 5 ? [NAMELESS] : []),
  ];
  for (const factor of factors)
    for (const [kind, times] of Object.entries(factor) as [Kind, number][]) likely[kind] = (likely[kind] ?? 1) * times;
  return likely;
}

/** How likely something has to be that is done at once, and that is offered. */
const SURE = 0.6;
const LEAST = 0.3;
const RIVAL = 0.2;
/** What is less likely changes nothing. */
const POSSIBLE = 0.04;

/**
 * What the words most likely ask for. Several kinds of request may come to the same, and are as likely as all of them
 * together: "and eggs" goes on with the list, and would also stand on its own.
 */
function meantBy(heard: Heard, state: State, context: Context): Meaning[] {
  const possible = KINDS.filter((kind) => heard.chances[kind] > POSSIBLE && kind !== 'several');
  const ways = new Map<string, { meanings: Meaning[]; chance: number }>();
  for (const kind of possible.sort((one, other) => heard.chances[other] - heard.chances[one])) {
    const meanings = meaningsIn(heardAs(heard, kind), state, context);
    const outcome = JSON.stringify(meanings.map(outcomeOf), inShort);
    const known = ways.get(outcome);
    ways.set(outcome, { meanings: known?.meanings ?? meanings, chance: (known?.chance ?? 0) + heard.chances[kind] });
  }
  const [best, rival] = [...ways.values()].sort((one, other) => other.chance - one.chance);
  const isRival =
    rival !== undefined &&
    rival.chance > RIVAL &&
    rival.meanings.some(({ asks, wishes }) => !asks && wishes.some(({ deed }) => deed.takeBack));
  if (!best || best.chance < LEAST) return [];
  // What may well be wanted is not passed over.
  if (best.meanings.every(isNothing) && rival && rival.chance > LEAST) return rival.meanings.map(doubted);
  return best.chance < SURE || isRival ? best.meanings.map(doubted) : best.meanings;
}

function isNothing({ wishes, takesBack = [], asks }: Meaning): boolean {
  return !wishes.length && !takesBack.length && !asks;
}

function outcomeOf({ wishes, takesBack = [], tell }: Meaning): unknown {
  return [wishes.map(({ deed, given }) => [deed.name, given]), takesBack.map(({ id }) => id), Boolean(tell)];
}

/** Of a name its first word is enough: «زيتون» and «زيتون كيلو» come to the same. */
function inShort(_: string, value: unknown): unknown {
  return typeof value === 'string' && !/[\d_]/.test(value) ? (stemsOf(wordsOf(value))[0] ?? value) : value;
}

/** What is not sure is only offered. */
function doubted(meaning: Meaning): Meaning {
  const { wishes, takesBack = [], asks } = meaning;
  if (asks) return meaning;
  if (wishes.some(({ deed }) => deed.takeBack ?? deed.removes)) return { ...meaning, asks: IS_MEANT };
  return takesBack.length && !wishes.length ? offered(takesBack) : meaning;
}

function meaningsIn(heard: Heard, state: State, context: Context): Meaning[] {
  // «عليه 12 دينار» was not spent.
  const isOwed = heard.kind === 'spend' || heard.parts.some(({ part }) => part === 'amount');
  if (['none', 'spend', 'bill.add'].includes(heard.kind) && isOwed && find(heard.words, OWED))
    return [{ wishes: [wish(remember, { text: saidIn(heard.words) })], asks: IS_MEANT }];
  if (heard.kind === 'none') return [];
  if (heard.kind === 'remind' && find(heard.words, NO_REMINDER))
    return meaningsIn(heardAs(heard, 'undo'), state, context);
  // "Thursday at six, not five" is no appointment, unless it has a name.
  const name = heard.parts.flatMap(({ part, words }) => (part === 'what' && !replyToAll(words) ? words : []));
  const isKnown = namedBy(name, state.topics).some(({ receipt }) => receipt);
  if (heard.kind === 'event' && state.topics.length && (!name.length || isKnown))
    return meaningsIn(heardAs(heard, 'change'), state, context);
  const isTakenBack = heard.kind === 'shop.remove' && isOfTopic(heard, state);
  if (isTakenBack || LEANING.includes(heard.kind)) return [leaningOn(heard, state, context) ?? []].flat();
  const told = heard.kind === 'recall' && (toldEvent(heard, state, context) ?? askedOf(heard, state, context));
  if (told) return [told];
  return requestsIn(withoutSame(heard), context)
    .flatMap((said) => eachOf(said, state))
    .flatMap((said) => withPrice(said, state))
    .flatMap((said) => {
      const request = atItsHour(onItsDay(withAll(withSame(said, state), state), state, context), context);
      const meaning =
        completing(heard, request, state, context) ?? meaningOfRequest(request, context, recounted(request, state));
      return withRequest(meaning, request) ?? [];
    });
}

/** «لا تذكرني فيها» */
const NO_REMINDER = /(?:do not|don['’]?t|never) remind me|(?:لا|ما) تذكر(?:ي?ني|ي?نا)/;

/** When an appointment is that was told, and of which nobody wanted to be reminded. */
function toldEvent({ words }: Heard, { topics }: State, context: Context): Meaning | undefined {
  if (!find(words, ASKS_WHEN)) return undefined;
  const events = topics.filter(({ request }) => request.kind === 'event');
  const { what, when } = namedBy(words, events).at(-1)?.request ?? {};
  const moment = what && when && eventOf({ what, when }, context);
  if (!what || !moment) return undefined;
  const [on, at] = [dayInWords(moment.day, context.today), hourInWords(moment.time)];
  return telling({ ar: `${what}، ${on.ar} الساعة ${at.ar}.`, en: `${what}, ${on.en} at ${at.en}.` });
}

/** "What was the flour?" asks the book of prices, where its price was noted. */
function askedOf({ words }: Heard, { topics }: State, context: Context): Meaning | undefined {
  const known = topics.findLast(({ request }) => isSpokenOf(request, words))?.request;
  const kind = known && FAMILIES.find(([first]) => first === known.kind && first !== 'remember')?.at(-1);
  return kind && withRequest(meaningOfRequest({ ...known, kind }, context), known);
}

/** What was noted a moment ago is taken back, whatever it is. */
function isOfTopic({ parts }: Heard, { topics }: State): boolean {
  const said = parts.flatMap(({ words }) => words);
  return said.length > 0 && namedBy(said, topics).length > 0;
}

/** Of an appointment at 3 everybody knows which half of the day that is. */
function atItsHour(request: Request, context: Context): Request {
  const { what, when, kind } = request;
  // «الاثنين، بكرا يعني» is one day, though said twice.
  const moment = kind === 'event' && !when.rhythm && eventOf({ what, when: { ...when, isUnclear: false } }, context);
  return moment ? { ...request, when: { days: [moment.day], times: [moment.time] } } : request;
}

/** "2 milk", where milk has just come on the list. */
function recounted({ kind, items }: Request, { topics }: State): Receipt[] | undefined {
  const isOther = (listed?: Thing) =>
    items.some(({ name, qty, unit }) => listed && isSameThing(name, listed.name) && (unit || qty > 1));
  const before = topics.flatMap(({ receipt, request }) =>
    receipt && kind === 'shop.add' && request.kind === kind && isOther(request.items[0]) ? [receipt] : [],
  );
  return before.length ? before : undefined;
}

/** "Remind me at one to get ready", said of the guests on Tuesday at three, is that Tuesday. */
function onItsDay(request: Request, { topics, day }: State, context: Context): Request {
  const { kind, when, before } = request;
  const hasDay = when.days.length > 0 || when.rhythm !== undefined;
  if (day && kind === 'remind' && when.times.length && !hasDay) return { ...request, when: { ...when, days: [day] } };
  const event = topics.at(-1)?.request;
  const begins = event?.kind === 'event' && kind === 'remind' && !before ? eventOf(event, context) : undefined;
  const time = begins && when.times.findLast((time) => time < begins.time);
  if (!time || hasDay) return request;
  return { ...request, when: { ...when, days: [begins.day], times: [time] } };
}

const ALL_OF_IT = /it|them|(?:all|both)(?: of (?:it|them))?|everything|كل(?:هم|هن|ها| شي| اشي)/;

/** «اشتريتهم كلهم»: what the conversation has put on the list. */
function withAll(request: Request, { topics }: State): Request {
  const isNamed = request.items.some(({ name }) => !isAll(wordsOf(name), ALL_OF_IT));
  const isAllOfIt =
    find(request.words, ALL_OF_IT) ?? request.words.some(({ plain }) => /^\S{3,}(?:هم|هن)$/.test(plain));
  if (request.kind !== 'shop.bought' || isNamed || !isAllOfIt) return request;
  const excepted = exceptedIn(request.words);
  const listed = topics.flatMap(({ request: { kind, items }, receipt }) =>
    receipt && kind === 'shop.add' ? items : [],
  );
  return { ...request, items: listed.filter(({ name }) => !excepted.some(({ plain }) => isKindOf(name, plain))) };
}

/** «جبت الرز ب 3» ticks the rice and is an expense. */
function withPrice(request: Request, { topics }: State): Request[] {
  const { kind, items, amount, what } = request;
  const names = items.map(({ name }) => name).join(/[ء-ي]/.test(items[0]?.name ?? '') ? ' و' : ' and ');
  if (kind === 'shop.bought' && amount && names)
    return [request, { ...request, kind: 'spend', what: names, items: [] }];
  const listed = topics.flatMap(({ receipt, request: { kind, items } }) =>
    receipt && kind === 'shop.add' ? items.filter(({ name }) => isKindOf(name, what)) : [],
  );
  const isOfList = kind === 'spend' && amount && listed.length === 1;
  return isOfList ? [request, { ...request, kind: 'shop.bought', items: listed }] : [request];
}

/** «دفعتهم الثنتين» */
function eachOf(request: Request, { topics }: State): Request[] {
  const { kind, what } = request;
  const noted = topics.filter(({ receipt, request }) => receipt && ABOUT[kind]?.includes(request.kind));
  const isAllOfThem = ['bill.paid', 'task.done'].includes(kind) && isAll(wordsOf(what), ALL) && noted.length > 1;
  return isAllOfThem ? noted.map(({ request: { what } }) => ({ ...request, what })) : [request];
}

/** "The same day" is the day that was spoken of last. */
function withSame(request: Request, { topics }: State): Request {
  const said = plainOf(request.words);
  const { when } = topics.findLast(({ request: { when } }) => when.days.length)?.request ?? {};
  if (!when) return request;
  const before = when.days.map((day) => new Date(Date.parse(day) - DAY_MS).toISOString().slice(0, 10));
  const isBefore = !request.when.days.length && /(?:^| )(?:the )?day before(?: |$)/.test(said);
  const isThen = /(?:same|that) (?:day|morning|afternoon|evening|night)|(?:نفس|هداك|هذاك) ال?يوم|(?:^| )يومها/.test(
    said,
  );
  const days = isBefore ? before : isThen ? when.days : request.when.days;
  const times = /(?:same|نفس) (?:time|hour|ال?وقت|ال?ساعه)/.test(said) ? when.times : request.when.times;
  return { ...request, when: { ...request.when, days, times } };
}

/** «ذكرني قبلها بساعة», "the licence at 10", "I've paid it": what it is about was said before. */
function completing(heard: Heard, request: Request, state: State, context: Context): Meaning | undefined {
  const { kind, what, items } = request;
  if (request.before) return earlier(heard, state, context, true);
  const open = state.topics.filter(({ receipt }) => !receipt);
  const about = ABOUT[kind];
  if (!about || items.length) return undefined;
  const isPointing = kind === 'remind' && find(heard.words, POINTED);
  const of = (topics: Topic[]) =>
    isPointing ? topics.at(-1) : topics.filter(({ request }) => about.includes(request.kind)).at(-1);
  const meant = what ? of(namedBy(wordsOf(what), open)) : of(state.topics);
  if (!meant) return POINTS.test(what) ? pointing(request, state, context) : undefined;
  const { when } = meant.request;
  const isThen = request.when.days.length || request.when.times.length;
  const whole: Request = {
    ...request,
    // Who is asked for the hour of a reminder tells of no appointment.
    kind: meant.receipt || meant.request.kind !== 'remind' ? kind : 'remind',
    what: meant.request.what || what || meant.request.items.map(({ name }) => name).join(' '),
    when: kind === 'bill.paid' ? request.when : isThen ? thenAt(meant.request, request.when) : when,
    amount: request.amount ?? (kind === 'bill.add' ? meant.request.amount : undefined),
  };
  const meaning = meaningOfRequest(whole, context);
  return meaning && { ...meaning, requests: [whole], settles: meant.receipt ? [] : [meant.request] };
}

const ABOUT: Partial<Record<Kind, Kind[]>> = {
  remind: ['remind', 'event', 'task.add'],
  event: ['remind', 'event'],
  'task.add': ['task.add'],
  'bill.add': ['bill.add'],
  'bill.paid': ['bill.add'],
  'task.done': ['task.add'],
};

/** «ذكرني فيها» */
const POINTED = /[فب]يه[ام]?|عليها|عليه|ب?هالشي|(?:about|of) (?:it|that|them|this)/;
const POINTS = /^\S{3,}(?:ها|هم)$|^[اأن]\S{2,}يه$|^[اأن]دفعه$|(?:^| )(?:it|them)$/u;

/** «ذكرني ادفعها» after a bill is noted: "pay it" alone reminds of nothing. */
function pointing(request: Request, { topics }: State, context: Context): Meaning | undefined {
  const { what, items } = topics.at(-1)?.request ?? {};
  const name = what || items?.[0]?.name;
  const whole = { ...request, what: `${request.what} (${name})` };
  return name && request.kind === 'remind' ? withRequest(meaningOfRequest(whole, context), whole) : undefined;
}
