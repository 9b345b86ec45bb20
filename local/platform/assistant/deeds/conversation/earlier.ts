import { MINUTE_MS } from '../../../../../src/util/time';
import type { Receipt, Texts } from '../../told';
import type { Context, Meaning } from '../deed';
import type { Heard } from '../hearing/hear';
import { meaningOfRequest } from '../hearing/meanings';
import { type Request, requestsIn } from '../hearing/request';
import { lengthOfTimeIn } from '../reading/clock';
import type { Moment } from '../reading/moments';
import type { Said } from '../reading/when';
import { find, isSame } from '../reading/words';
import { eventOf } from '../reminders/asked';
import { earlierIn, WITH_HOUR, whenEarlier, withHour } from '../reminders/thing';
import { changed, thenAt } from './changes';
import { namedBy, type State, type Topic, taking } from './state';
import { LATER, partFor } from './values';
import { ALL } from './which';

/** "An hour before", and "make that two hours" of a reminder that comes before something. */
export function saysEarlier(heard: Heard, state: State): boolean {
  const { parts, words } = heard;
  if (find(words, LATER)) return false;
  return (
    parts.some(({ part, words }) => part === 'before' || (part === 'when' && earlierIn(words))) ||
    isLonger(heard, state)
  );
}

function isLonger({ parts, words }: Heard, { topics }: State): boolean {
  const last = topics.findLast(({ receipt }) => receipt);
  const lengths = (parts.length ? parts : [{ words }]).map(({ words }) => lengthOfTimeIn(words));
  return last !== undefined && WITH_HOUR.test(last.request.what) && !lengths.includes(undefined);
}

/** The reminder comes before what is named, the appointment that was told, or what the last reminder was set for. */
export function earlier(heard: Heard, state: State, context: Context, isNew = false): Meaning | undefined {
  const { topics } = state;
  const isLength = isLonger(heard, state);
  const parts = heard.parts.map((one): typeof one => ({
    ...one,
    part: isLength ? 'before' : partFor('remind', one, context),
  }));
  const [read] = requestsIn({ ...heard, kind: 'remind', parts, isAnswer: !isNew }, context);
  if (!read?.before) return undefined;
  // "Remind me to call dad an hour later"
  const { minutes } = read.before;
  const said = find(heard.words, LATER) ? { ...read, before: { minutes: -minutes } } : read;
  const events = topics.filter(({ request }) => request.kind === 'event');
  const isSet = ({ request: { kind, when } }: Topic) => kind === 'remind' && when.times.length > 0;
  const timed = events.length ? events : topics.filter(isSet);
  const topic = namedBy(heard.words, timed).at(-1) ?? timed.at(-1);
  const isWhole = said.when.times.length > 0 || said.when.days.length > 0;
  if (isWhole && (said.what || !topic)) return before(said, said, state, context, isNew);
  // "Remind me of both half an hour before"
  const meant = isNew && find(heard.words, ALL) ? timed : topic ? [topic] : [];
  const [first, ...more] = meant.flatMap(({ request: known, receipt }) => {
    // "They moved it to 3, same half hour before"
    const request = said.when.times.length ? { ...known, when: thenAt(known, said.when) } : known;
    const named = meant.length > 1 ? { ...said, what: '' } : said;
    // Of a flight at 4 nobody knows the half of the day.
    const { when } = request;
    const times = eventOf(request, context) ? [when.times] : when.times.map((time) => [time]);
    const possible = times.map((times) => ({ ...request, when: { ...when, times } }));
    const each = possible.flatMap((one) => before(one, named, state, context, isNew, receipt) ?? []);
    return each.length > 1
      ? [{ ...taking(each), asks: WHEN, requests: each.flatMap(({ requests = [] }) => requests) }]
      : each;
  });
  return first && { ...first, more };
}

const WHEN: Texts = { ar: 'أي ساعة؟', en: 'At which hour?' };

function before(
  event: Request,
  said: Request,
  { topics }: State,
  context: Context,
  isNew: boolean,
  receipt?: Receipt,
): Meaning | undefined {
  const moment = eventOf(event, context) ?? dayOf(event, said.hour);
  if (!event.what || !moment || !said.before) return undefined;
  const then = whenEarlier(moment, said.before, said.hour ?? { days: [], times: [] });
  // Of a day nobody knows the hour.
  const when = event.when.times.length || said.hour || said.before.part ? then : { ...then, times: [] };
  // Who is to study the night before the exam doesn't hear of the exam.
  const isOther = said.what !== '' && !isSame(said.what, event.what);
  const request: Request = {
    ...said,
    what: isOther
      ? said.what
      : withHour(event.what, event.when.times.length ? moment : { day: moment.day }, when.days[0]),
    when,
  };
  // Who wanted to hear of it when it begins now wants to hear of it before.
  const isReplaced = ({ receipt, request: { kind, what } }: Topic) =>
    receipt && kind === 'remind' && (isNew ? what === event.what : what.startsWith(event.what));
  const replaced = isOther || (isNew && receipt) ? undefined : topics.findLast(isReplaced)?.receipt;
  const meaning = meaningOfRequest(request, context, replaced && [replaced]);
  // What was only to be reminded of at its hour is an appointment now.
  const isTold = event === said || (event.kind === 'remind' && !receipt);
  const begins = { days: [moment.day], times: event.when.times.length ? [moment.time] : [] };
  return meaning && { ...meaning, told: isTold ? [{ ...event, kind: 'event', when: begins }] : [] };
}

/** "Her birthday is on Tuesday, remind me the day before" */
function dayOf({ when }: Request, hour?: Said): Moment | undefined {
  const [day, ...others] = when.days;
  return day && !when.times.length && !others.length ? { day, time: hour?.times[0] ?? '09:00' } : undefined;
}

/** A reminder that comes before something goes with it: "his plane is late, 10:30 now". */
export function movedWith({ request }: Topic, heard: Heard, state: State, context: Context): Meaning | undefined {
  const isEvent = ({ request: { kind, what } }: Topic) => kind === 'event' && request.what.startsWith(what);
  const event = WITH_HOUR.test(request.what) ? state.topics.findLast(isEvent)?.request : undefined;
  const next = event && changed(event, heard, true, context);
  const at = (one?: Request) => {
    const moment = one && eventOf(one, context);
    return moment && Date.parse(`${moment.day}T${moment.time}Z`);
  };
  const [from, reminded, said] = [at(event), at(request), at(changed(request, heard, true, context))];
  // What would come only after it begins is no hour to be reminded at.
  if (!next || !from || !reminded || !said || said < from) return undefined;
  const anew: Request = { ...next, kind: 'remind', what: '', before: { minutes: (from - reminded) / MINUTE_MS } };
  const meaning = before(next, anew, state, context, false);
  return meaning && { ...meaning, settles: [event], told: [next] };
}
