import { MINUTE_MS } from '../../../../../src/util/time';
import type { Context, Meaning } from '../deed';
import type { Heard } from '../hearing/hear';
import { meaningOfRequest } from '../hearing/meanings';
import { amountOf, type Request, requestsIn, whenOf } from '../hearing/request';
import { lengthOfTimeIn } from '../reading/clock';
import { isSameThing } from '../reading/goods';
import { amountIn, type Thing } from '../reading/things';
import { around, type Said, spansIn } from '../reading/when';
import { find, saidIn, type Word, wordsOf } from '../reading/words';
import { completed, inOtherHalf, nearest } from '../reminders/answers';
import { renamed, withOther, withValue } from './renaming';
import { isNamed, type State, type Topic } from './state';
import { asPartsOf, LATER } from './values';
import { bareWords, piecesIn } from './which';

/** What becomes of something that was spoken of, when somebody says another value of it. */

const AS_IT_IS: Meaning = {
  wishes: [],
  tell: () => ({ words: { ar: 'تمام، هكذا سجّلتها.', en: 'Yes, that is how I noted it.' } }),
};

/** The same topic with the new value: it takes the place of what was done. `isGuess` where it was called by another name. */
export function changedTo(
  topic: Topic,
  heard: Heard,
  state: State,
  context: Context,
  isGuess = false,
): Meaning | undefined {
  const { request, receipt, replaces = receipt && [receipt] } = topic;
  const next = changed(request, heard, Boolean(receipt), context);
  if (!next) return undefined;
  if (receipt && isSameRequest(next, request)) return next.isClear ? AS_IT_IS : undefined;
  // Who answers "Shall I remind you at 5?" with another hour wants the reminder.
  const isAsked = request.kind === 'event' && state.asked.some(({ requests = [] }) => requests.includes(request));
  const anew: Request = {
    ...next,
    kind: isAsked && !isSameRequest(next, request) ? 'remind' : next.kind,
    isClear: next.isClear && !isGuess,
  };
  const meaning = meaningOfRequest(anew, context, replaces);
  if (!meaning) return undefined;
  // An appointment is moved with its reminder.
  const spoken = state.topics.map(({ request }) => request);
  const events = spoken.filter(({ kind, what }) => kind === 'event' && what === request.what);
  const told = anew.kind === 'event' ? [] : events.map((event) => ({ ...event, when: next.when }));
  return { ...meaning, settles: [...(receipt ? [] : [request]), ...events], told };
}

function isSameRequest(one: Request, other: Request): boolean {
  const values = ({ what, items, amount, when }: Request) =>
    JSON.stringify([what, items, amount, when.days, when.times, when.rhythm]);
  return values(one) === values(other);
}

export function changed(request: Request, heard: Heard, isDone: boolean, context: Context): Request | undefined {
  const { kind, what } = request;
  const later = postponed(request, heard, context);
  if (later) return { ...request, when: later, isClear: true };
  const rest = heard.rest.flatMap((piece) => withoutKnown(piece, request, context));
  const said = withoutOld(asPartsOf(kind, heard, context), request, context);
  const [first, ...others] = requestsIn({ ...said, rest }, context);
  if (!first) return undefined;
  const { days, times, part, rhythm } = first.when;
  const isRead = !piecesIn(heard, 'when').length || days.length > 0 || times.length > 0 || Boolean(part ?? rhythm);
  // «زيدها دينارين، ٢٠»: of two values nobody knows which holds.
  const anew = { ...first, isClear: first.isClear && isRead && !others.length };
  if (kind === 'shop.add') return relisted(request, anew, heard);
  const name = renamedBy(request, heard, anew.what, isDone, context);
  const isSameName = name === what || !isDone || kind === 'remember' || piecesIn(heard, 'not').length > 0;
  return {
    ...request,
    what: name,
    amount: anew.amount ?? request.amount,
    when: thenAt(request, anew.when),
    // «وقفها الجمعة» may mean that day alone, or never on it.
    isClear: anew.isClear && isSameName && !(request.when.rhythm && anew.when.days.length),
  };
}

/** "An hour later" is later than it stands there, and not than now. */
function postponed({ when }: Request, heard: Heard, { today }: Context): Said | undefined {
  const [said, ...others] = piecesIn(heard, 'when', 'amount', 'before');
  const minutes = said && !others.length && find(heard.words, LATER) ? lengthOfTimeIn(said) : undefined;
  if (!minutes || when.times.length !== 1) return undefined;
  const before = Date.parse(`${when.days[0] ?? today}T${when.times[0]}Z`);
  const at = new Date(before + minutes * MINUTE_MS).toISOString();
  return { ...when, days: when.days.length ? [at.slice(0, 10)] : [], times: [at.slice(11, 16)] };
}

function renamedBy(request: Request, heard: Heard, said: string, isDone: boolean, context: Context): string {
  const { kind, what } = request;
  const wrong = saidIn(piecesIn(heard, 'not').flat());
  // Who answers with a word of its name says nothing new of it.
  const name = !isDone && said && isNamed(request, wordsOf(said)) ? '' : said;
  if (kind === 'remember' && !name) return withValue(what, piecesIn(heard, 'amount', 'when').flat(), context) ?? what;
  if (!name || !what) return name || what;
  return (wrong && withOther(what, wrong, name)) || (renamed(what, name) ?? name);
}

/** The new words hold; what they leave open is known from before. */
export function thenAt({ when }: Request, said: Said): Said {
  if (!said.days.length && !said.times.length && !said.part && !said.rhythm) return when;
  const meant = inOtherHalf(said, when.times);
  const [time = '', ...others] = when.times;
  const near = time && !others.length ? { ...meant, times: nearest(meant, time) } : meant;
  // «بعد الظهر» is no 10 o'clock.
  const known = said.part && !meant.times.length ? { ...when, times: [] } : when;
  return completed(known, near);
}

/** "It has to be Thursday, I can't do Wednesday": of two values the one that is known is the old one. */
function withoutOld(heard: Heard, { amount, when }: Request, context: Context): Heard {
  const isOld = ({ part, words }: Heard['parts'][number]) => {
    if (part === 'amount') return amountOf(words) === amount;
    const { days, times } = whenOf([words], context, 'next');
    const isDay = days.length > 0 && days.every((day) => when.days.includes(day));
    return part === 'when' && (times.length ? times.some((time) => when.times.includes(time)) : isDay);
  };
  const isLeft = ({ part }: Heard['parts'][number]) => heard.parts.some((one) => one.part === part && !isOld(one));
  return { ...heard, parts: heard.parts.filter((one) => !isOld(one) || !isLeft(one)) };
}

/** «الجمعة مشغول، السبت», «ستة بدري، سبعة»: who says the old value once more says why it no longer holds. */
function withoutKnown(words: Word[], { amount, when: { days, times } }: Request, context: Context): Word[][] {
  // "The 15th is a Friday"
  const weekdays = days.map((day) => new Date(day).getUTCDay());
  const isKnown = ({ when }: { when: Said }) =>
    when.days.every((day) => weekdays.includes(new Date(day).getUTCDay())) &&
    when.times.every((time) => times.includes(time));
  const hours = times.map((time) => Number(time.slice(0, 2)) % 12);
  const isOld = (word: Word) => {
    const value = amountOf([word]);
    return value !== undefined && (value === amount || hours.includes(value % 12));
  };
  return around(words, spansIn(words, context).filter(isKnown)).map((piece) => piece.filter((word) => !isOld(word)));
}

/** «والبيض خليه طبقين», "not bread, milk" */
function relisted(request: Request, said: Request, heard: Heard): Request | undefined {
  const about = piecesIn(heard, 'what', 'of', 'not').flat();
  const isMeant = (item: Thing) => isNamed({ ...request, what: '', items: [item] }, about);
  const old = request.items.find(isMeant) ?? request.items.at(-1);
  const [anew, ...more] = said.items.filter(({ name }) => !old || !isSameThing(name, old.name));
  if (!old || more.length) return undefined;
  const [amount] = piecesIn(heard, 'amount').flatMap((words) => amountIn(words) ?? []);
  // Nobody buys 2.75 of something: that is its price.
  if (amount && !amount.unit && !Number.isInteger(amount.qty)) return undefined;
  // "Not the brown one, the white one"
  const [wrong, right] = [piecesIn(heard, 'not'), piecesIn(heard, 'what')].map((said) =>
    saidIn(bareWords(said.flat())),
  );
  const other = wrong && right ? withOther(old.name, wrong, right) : undefined;
  const withOld = (item: Thing) => request.items.map((one) => (one === old ? item : one));
  if (other) return { ...request, items: withOld({ ...old, name: other }), isClear: !amount };
  const counted = amount && { qty: amount.qty, unit: amount.unit || old.unit };
  // "Eggs, and make the meat 3 kg": whose amount it is has to be asked.
  const isOneThing = !anew || !counted || !piecesIn(heard, 'of').length;
  return { ...request, items: withOld({ ...(anew ?? old), ...counted }), isClear: said.isClear && isOneThing };
}
