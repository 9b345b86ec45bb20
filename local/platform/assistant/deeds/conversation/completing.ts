import type { Receipt } from '../../told';
import { ASKS_WHEN } from '../day';
import { type Context, type Meaning, telling } from '../deed';
import { exceptedIn } from '../hearing/denied';
import type { Kind } from '../hearing/examples';
import type { Heard } from '../hearing/hear';
import { meaningOfRequest } from '../hearing/meanings';
import { type Request, requestsIn } from '../hearing/request';
import { isKindOf, isSameThing } from '../reading/goods';
import type { Thing } from '../reading/things';
import { find, isAll, plainOf, wordsOf } from '../reading/words';
import { eventOf } from '../reminders/asked';
import { momentInWords, say } from '../wording';
import { thenAt } from './changes';
import { earlier } from './earlier';
import { FAMILIES } from './likely';
import { isNamed, namedBy, type State, type Topic } from './state';
import { withoutSame } from './values';
import { ALL } from './which';

/** What a request leaves open was said before: "the same day", «ذكرني قبلها بساعة», "I've paid it". */

export function requested(heard: Heard, state: State, context: Context): Meaning[] {
  return requestsIn(withoutSame(heard), context)
    .flatMap((said) => eachOf(said, state))
    .flatMap((said) => withPrice(said, state))
    .flatMap((said) => {
      const request = atItsHour(onItsDay(withSame(said, state), state, context), context);
      const meaning = withTopic(heard, request, state, context);
      return meaning ?? meaningOfRequest(request, context, recounted(request, state)) ?? [];
    });
}

/** What each kind of request may be about. */
const ABOUT: Partial<Record<Kind, Kind[]>> = {
  remind: ['remind', 'event', 'task.add'],
  event: ['remind', 'event'],
  'shop.bought': ['shop.add'],
  'task.add': ['task.add'],
  'bill.add': ['bill.add'],
  'bill.paid': ['bill.add'],
  'task.done': ['task.add'],
};

/** «اشتريتهم كلهم», «دفعتهم الثنتين»: what the conversation has noted. */
function eachOf(request: Request, { topics }: State): Request[] {
  const { kind, what, items, words } = request;
  const noted = topics.filter(({ receipt, request }) => receipt && ABOUT[kind]?.includes(request.kind));
  const isAllOfIt = find(words, ALL) ?? words.some(({ plain }) => THEM.test(plain));
  if (kind === 'shop.bought' && isAllOfIt && items.every(({ name }) => isAll(wordsOf(name), ALL))) {
    const listed = noted.flatMap(({ request }) => request.items);
    const isExcepted = ({ name }: Thing) => exceptedIn(words).some(({ plain }) => isKindOf(name, plain));
    return [{ ...request, items: listed.filter((item) => !isExcepted(item)) }];
  }
  return isAll(wordsOf(what), ALL) && noted.length
    ? noted.map(({ request: { what } }) => ({ ...request, what }))
    : [request];
}

/** «اشتريتهم», "got them" */
const THEM = /^\S{3,}(?:هم|هن)$|^(?:it|them)$/;

/** «جبت الرز ب 3» ticks the rice, and is an expense. */
function withPrice(request: Request, { topics }: State): Request[] {
  const { kind, items, amount, what } = request;
  const names = items.map(({ name }) => name).join(/[ء-ي]/.test(items[0]?.name ?? '') ? ' و' : ' and ');
  if (kind === 'shop.bought' && amount && names)
    return [request, { ...request, kind: 'spend', what: names, items: [] }];
  const noted = topics.filter(({ receipt, request }) => receipt && request.kind === 'shop.add');
  const listed = noted.flatMap(({ request }) => request.items.filter(({ name }) => isKindOf(name, what)));
  const isOfList = kind === 'spend' && amount && listed.length === 1;
  return isOfList ? [request, { ...request, kind: 'shop.bought', items: listed }] : [request];
}

/** "The same day" is the day that was spoken of last. */
function withSame(request: Request, { topics }: State): Request {
  const said = plainOf(request.words);
  const { when } = topics.findLast(({ request: { when } }) => when.days.length)?.request ?? request;
  const { days } = SAME_DAY.test(said) ? when : request.when;
  const { times } = SAME_HOUR.test(said) ? when : request.when;
  return { ...request, when: { ...request.when, days, times } };
}

const SAME_DAY = /(?:same|that) (?:day|morning|afternoon|evening|night)|(?:نفس|هداك|هذاك) ال?يوم|(?:^| )يومها/;
const SAME_HOUR = /(?:same|نفس) (?:time|hour|ال?وقت|ال?ساعه)/;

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

/** Of an appointment at 3 everybody knows which half of the day that is. */
function atItsHour(request: Request, context: Context): Request {
  const { what, when, kind } = request;
  // «الاثنين، بكرا يعني» is one day, though said twice.
  const moment = kind === 'event' && !when.rhythm && eventOf({ what, when: { ...when, isUnclear: false } }, context);
  return moment ? { ...request, when: { days: [moment.day], times: [moment.time] } } : request;
}

/** «ذكرني قبلها بساعة», "the licence at 10", "I've paid it": what it is about was said before. */
function withTopic(heard: Heard, request: Request, state: State, context: Context): Meaning | undefined {
  const { kind, what, items } = request;
  if (request.before) return earlier(heard, state, context, true);
  const about = ABOUT[kind];
  if (!about || items.length) return undefined;
  const open = state.topics.filter(({ receipt }) => !receipt);
  const topics = what ? namedBy(wordsOf(what), open) : state.topics;
  const meant = topics.findLast(({ request }) => about.includes(request.kind));
  if (!meant) return kind === 'remind' && POINTS.test(what) ? pointing(request, state, context) : undefined;
  const whole: Request = {
    ...request,
    // Who is asked for the hour of a reminder tells of no appointment.
    kind: meant.request.kind === 'remind' ? 'remind' : kind,
    what: meant.request.what || what,
    when: thenAt(meant.request, request.when),
    amount: request.amount ?? (kind === 'bill.add' ? meant.request.amount : undefined),
  };
  const meaning = meaningOfRequest(whole, context);
  return meaning && { ...meaning, settles: meant.receipt ? [] : [meant.request] };
}

const POINTS = /^\S{3,}(?:ها|هم)$|^[اأن]\S{2,}يه$|^[اأن]دفعه$|(?:^| )(?:it|them)$/u;

/** «ذكرني ادفعها» after a bill is noted: "pay it" alone reminds of nothing. */
function pointing(request: Request, { topics }: State, context: Context): Meaning | undefined {
  const { what, items } = topics.at(-1)?.request ?? {};
  const name = what || items?.[0]?.name;
  return name ? meaningOfRequest({ ...request, what: `${request.what} (${name})` }, context) : undefined;
}

/** "2 milk", where milk has just come on the list: what this takes the place of. */
function recounted({ kind, items }: Request, { topics }: State): Receipt[] | undefined {
  const isCounted = ({ request }: Topic) =>
    items.some(({ name, qty, unit }) => (unit || qty > 1) && isSameThing(name, request.items[0]?.name ?? ''));
  const before = kind === 'shop.add' ? topics.filter((topic) => topic.request.kind === kind && isCounted(topic)) : [];
  return before.length ? before.flatMap(({ receipt }) => receipt ?? []) : undefined;
}

/** What somebody asks of something that was spoken of. */
export function recalled(heard: Heard, state: State, context: Context): Meaning | undefined {
  return toldEvent(heard, state, context) ?? lookedUp(heard, state, context);
}

/** When an appointment is that was told, and of which nobody wanted to be reminded. */
function toldEvent({ words }: Heard, { topics }: State, context: Context): Meaning | undefined {
  const events = find(words, ASKS_WHEN) ? topics.filter(({ request }) => request.kind === 'event') : [];
  const event = namedBy(words, events).at(-1)?.request;
  const moment = event?.what && eventOf(event, context);
  if (!moment) return undefined;
  const when = momentInWords(moment, context.today);
  return telling(say('{what}، {when}.', '{what}, {when}.', { what: event.what, when }));
}

/** "What was the flour?" asks the book of prices, where its price was noted. */
function lookedUp({ words }: Heard, { topics }: State, context: Context): Meaning | undefined {
  const known = topics.findLast(({ request }) => isNamed(request, words))?.request;
  const kind = known && FAMILIES.find(([first]) => first === known.kind && first !== 'remember')?.at(-1);
  return kind && meaningOfRequest({ ...known, kind }, context);
}
