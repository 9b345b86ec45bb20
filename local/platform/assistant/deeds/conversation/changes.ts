import { MINUTE_MS } from '../../../../../src/util/time';
import { type Context, type Meaning, wish } from '../deed';
import type { Heard } from '../hearing/hear';
import { IS_MEANT, meaningOfRequest } from '../hearing/meanings';
import { amountOf, type Request, requestsIn, whenOf } from '../hearing/request';
import { lengthOfTimeIn } from '../reading/clock';
import { isSameThing } from '../reading/goods';
import { amountIn, type Thing } from '../reading/things';
import { around, type Said, spansIn } from '../reading/when';
import { find, isSame, saidIn, type Word, wordsOf } from '../reading/words';
import { completed, inOtherHalf, nearest } from '../reminders/answers';
import { eventOf } from '../reminders/asked';
import { WITH_HOUR, whenEarlier, withHour } from '../reminders/thing';
import { buy } from '../shopping';
import { renamed, withOther, withValue } from './renaming';
import { isNamed, type State, type Topic } from './state';
import { asPartsOf, LATER, TAKES } from './values';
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
  const isAccepted = isAsked && !isSameRequest(next, request);
  const anew: Request = { ...next, kind: isAccepted ? 'remind' : next.kind, isClear: next.isClear && !isGuess };
  const meaning: Meaning | undefined =
    request.kind === 'shop.add'
      ? { wishes: [wish(buy, { items: next.items })], takesBack: replaces, ...(!anew.isClear && { asks: IS_MEANT }) }
      : meaningOfRequest(anew, context, replaces);
  if (!meaning) return undefined;
  // An appointment is moved with its reminder.
  const events = state.topics.flatMap(({ request: one }) =>
    one.kind === 'event' && one.what === request.what ? [one] : [],
  );
  const told = anew.kind === 'event' ? [] : events.map((event) => ({ ...event, when: next.when }));
  return { requests: [anew], ...meaning, settles: [...(receipt ? [] : [request]), ...events], told };
}

function isSameRequest(one: Request, other: Request): boolean {
  const values = ({ what, items, amount, when }: Request) =>
    JSON.stringify([what, items, amount, when.days, when.times, when.rhythm]);
  return values(one) === values(other);
}

function changed(request: Request, heard: Heard, isDone: boolean, context: Context): Request | undefined {
  const { kind, what, when } = request;
  const later = postponed(request, heard, context);
  if (later) return { ...request, when: later, isClear: true };
  const rest = heard.rest.flatMap((piece) => withoutKnown(piece, request, context));
  const said = withoutOld(asPartsOf(kind, heard, context), request, context);
  const [first, ...others] = requestsIn({ ...said, rest }, context);
  if (!first) return undefined;
  // «زيدها دينارين، ٢٠»: of two values nobody knows which holds.
  const anew = { ...first, isClear: first.isClear && !others.length };
  if (kind === 'shop.add') return relisted(request, anew, heard, isDone);
  const takes = (part: 'amount' | 'when') => kind !== 'remember' && TAKES[kind]?.includes(part);
  const name = renamedBy(request, heard, anew.what, isDone, context);
  const isSameName =
    what === '' || name === what || !isDone || kind === 'remember' || piecesIn(heard, 'not').length > 0;
  return name === undefined
    ? undefined
    : {
        ...request,
        what: name,
        amount: (takes('amount') ? anew.amount : undefined) ?? request.amount,
        when: takes('when') ? thenAt(request, anew.when) : when,
        // «وقفها الجمعة» may mean that day alone, or never on it.
        isClear: anew.isClear && isSameName && !find(heard.words, EXCEPT) && !(when.rhythm && anew.when.days.length),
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

const EXCEPT = /except|excluding|(?:ما )?عدا|باستثناء/;

function renamedBy(
  request: Request,
  heard: Heard,
  said: string,
  isDone: boolean,
  context: Context,
): string | undefined {
  const { kind, what } = request;
  const wrong = saidIn(piecesIn(heard, 'not').flat());
  // Who answers with a word of its name says nothing new of it.
  const name = !isDone && said && isNamed(request, wordsOf(said)) ? '' : said;
  if (wrong && name) return withOther(what, wrong, name) ?? renamed(what, name) ?? name;
  if (kind === 'remember' && !name) return withValue(what, piecesIn(heard, 'amount', 'when').flat(), context);
  if (!name || !what) return name || what;
  return isSame(name, what) ? what : (renamed(what, name) ?? name);
}

/** The new words hold; what they leave open is known from before. */
export function thenAt({ when, kind }: Request, said: Said): Said {
  if (!said.days.length && !said.times.length && !said.part && !said.rhythm) return when;
  const meant = inOtherHalf(said, when.times);
  const [time = '', ...others] = when.times;
  const near = time && !others.length && kind !== 'spend' ? { ...meant, times: nearest(meant, time) } : meant;
  const isStillUnclear = when.isUnclear && !said.days.length;
  // «بعد الظهر» is no 10 o'clock.
  const isElsewhere = said.part !== undefined && !meant.times.length;
  return {
    ...completed(isElsewhere ? { ...when, times: [] } : when, near),
    isUnclear: said.isUnclear || isStillUnclear,
  };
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
function relisted(request: Request, said: Request, heard: Heard, isDone: boolean): Request | undefined {
  const about = piecesIn(heard, 'what', 'of', 'not').flat();
  const isMeant = (item: Thing) => isNamed({ ...request, what: '', items: [item] }, about);
  // "No, make it twelve bags"
  const unit = piecesIn(heard, 'amount').flatMap((words) => countIn(words)?.unit || [])[0];
  const old =
    request.items.find(isMeant) ?? request.items.findLast((item) => item.unit === unit) ?? request.items.at(-1);
  const [anew, ...more] = said.items.filter(({ name }) => !old || !isSameThing(name, old.name));
  if (!old || more.length) return undefined;
  const amounts = piecesIn(heard, 'amount');
  const [amount] = amounts.flatMap((words) => countIn(words) ?? []);
  if (amounts.length && !amount) return undefined;
  // "Not the brown one, the white one"
  const [wrong, right] = [piecesIn(heard, 'not'), piecesIn(heard, 'what')].map((said) =>
    saidIn(bareWords(said.flat())),
  );
  const other = wrong && right ? withOther(old.name, wrong, right) : undefined;
  // What is only offered stays offered as a whole.
  const withOld = (item: Thing) => (isDone ? [item] : request.items.map((one) => (one === old ? item : one)));
  if (other) return { ...request, items: withOld({ ...old, name: other }), isClear: !amount };
  const item: Thing = {
    ...(anew ?? old),
    ...(amount && { qty: amount.qty, unit: amount.unit || old.unit }),
    ...(!anew && !amount && said.items[0]),
  };
  return { ...request, items: withOld(item), isClear: said.isClear && (amount !== undefined || said.items.length > 0) };
}

/** «لعشرة» is ten of them. */
function countIn(words: Word[]): Omit<Thing, 'name'> | undefined {
  const qty = amountOf(words);
  // Nobody buys 2.75 of something: that is its price.
  if (qty && !Number.isInteger(qty) && !amountIn(words)?.unit) return undefined;
  return amountIn(words) ?? (qty ? { qty, unit: '' } : undefined);
}

/** A reminder that comes before something goes with it: "his plane is late, 10:30 now". */
export function movedWith(
  { request, receipt }: Topic,
  heard: Heard,
  { topics }: State,
  context: Context,
): Meaning | undefined {
  const isEvent = ({ request: { kind, what } }: Topic) => kind === 'event' && request.what.startsWith(what);
  const event = topics.findLast(isEvent)?.request;
  const next = event && WITH_HOUR.test(request.what) ? changed(event, heard, true, context) : undefined;
  const anew = changed(request, heard, true, context);
  const [from, to, reminded, said] = [event, next, request, anew].map((one) => one && eventOf(one, context));
  const at = ({ day, time }: { day: string; time: string }) => Date.parse(`${day}T${time}Z`);
  // What would come only after it begins is no hour to be reminded at.
  if (!event || !receipt || !next || !from || !to || !reminded || !said || at(said) < at(from)) return undefined;
  const when = whenEarlier(to, { minutes: (at(from) - at(reminded)) / MINUTE_MS }, { days: [], times: [] });
  const whole: Request = { ...next, kind: 'remind', what: withHour(next.what, to, when.days[0]), when };
  const meaning = meaningOfRequest(whole, context, [receipt]);
  return meaning && { requests: [whole], ...meaning, settles: [event], told: [next] };
}
