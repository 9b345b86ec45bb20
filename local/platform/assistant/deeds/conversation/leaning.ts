import type { Texts } from '../../told';
import type { Context, Meaning } from '../deed';
import type { Kind } from '../hearing/examples';
import type { Heard } from '../hearing/hear';
import { meaningOfRequest } from '../hearing/meanings';
import { amountOf, type Request, requestsIn, whenOf } from '../hearing/request';
import { stemsOf } from '../reading/names';
import { amountIn } from '../reading/things';
import { find, isAll, plainOf, type Word } from '../reading/words';
import { changedTo } from './changes';
import { earlier, movedWith, saysEarlier } from './earlier';
import { oneMore } from './one-more';
import { withValue } from './renaming';
import { isNamed, isNameless, namedBy, openIn, type State, type Topic, taking, topicOf } from './state';
import { IT, leftAlone, nothing, offered, undone } from './taking-back';
import { asPartsOf, partFor, TAKES, withName, withoutSame, withValues } from './values';
import { ALL, bareWords, meantOf, piecesIn } from './which';

/*
 * Messages that lean on what was said before: answers, corrections, one more of the same, and what is to be left out. What
 * people mean by them is learned; what they speak of is looked up in the conversation.
 */

/** What a message says that leans on the conversation; nothing where it has nothing to lean on. */
export function leaningOn(said: Heard, state: State, context: Context): Meaning | undefined {
  const heard = withoutSame(said);
  const isAsked = state.asked.length + state.proposed.length > 0;
  switch (heard.kind) {
    case 'yes':
      return isAsked ? accepted(heard, state, context) : FINE;
    case 'no':
      return isAsked ? nothing(state) : FINE;
    case 'pick':
      return picked(heard, state, context);
    case 'undo':
    case 'shop.remove':
      return undone(heard, state, context);
    case 'only':
      return leftAlone(heard, state, context);
    default:
      return valued(heard, state, context);
  }
}

/** "Got it", «هيك ممتاز» */
const FINE: Meaning = {
  wishes: [],
  tell: () => ({ words: { ar: 'تمام. أنا هنا متى احتجتني.', en: 'All right. I am here whenever you need me.' } }),
};

/** "Yes" means the only thing that was offered. Of an appointment it is the reminder at its hour, which comes first. */
function accepted(heard: Heard, state: State, context: Context): Meaning | undefined {
  const { asked } = state;
  if (!asked.some(({ wishes }) => wishes.length)) return undefined;
  const isPlain = ({ wishes, requests: [request] = [] }: Meaning) =>
    wishes.length === 1 || (request?.kind === 'event' && request.when.times.length > 0);
  // "Yes, the evening one"
  if (!asked.every(isPlain)) return picked(withValues(heard, context), state, context);
  const first = asked.map(({ wishes, takesBack }) => ({ wishes: wishes.slice(0, 1), takesBack }));
  return taking(first, openIn(state));
}

/** Some of what was offered. */
function picked(heard: Heard, state: State, context: Context): Meaning | undefined {
  const said = piecesIn(heard, 'of', 'what', 'when', 'amount');
  const offers = state.asked.flatMap(({ wishes, takesBack }) => wishes.map((one) => ({ wishes: [one], takesBack })));
  const asTopic = ({ wishes: [one] }: Meaning) =>
    topicOf(one?.undoes ?? { id: '', name: '', deed: one?.deed.name ?? '', given: one?.given ?? {} })[0];
  const meant = meantOf(said, offers, asTopic, context);
  const isSure = meant.length > 0 && (meant.length <= said.length || find(heard.words, ALL));
  return isSure ? taking(meant, openIn(state)) : undefined;
}

const WHICH: Texts = { ar: 'أي واحد تقصد؟', en: 'Which one do you mean?' };

/** Each record of these has a name of its own, and no other words for it. */
const LISTED: Kind[] = ['shop.add', 'spend', 'bill.add', 'price.note'];

/** A value of something that was spoken of, or one more like it. */
function valued(said: Heard, state: State, context: Context): Meaning | undefined {
  // "At which hour?" – "It's in the morning"
  const isWhen = said.parts.length > 0 && said.parts.every(({ part }) => part === 'when');
  // "Tomorrow, half nine" is one time.
  const time = { part: 'when' as const, words: said.parts.flatMap(({ words }) => words) };
  const chosen = isWhen ? picked({ ...said, parts: [time] }, state, context) : undefined;
  if (chosen) return chosen;
  if (saysEarlier(said, state)) return earlier(said, state, context);
  const valued = withValues(withDays(said, state, context), context);
  const heard = isNameless(state) ? withName(valued) : valued;
  // «خلي التذكير الساعة 7» names nothing.
  const named = piecesIn(heard, 'what', 'of').filter((piece) => !isAll(bareWords(piece), IT));
  const wrong = piecesIn(heard, 'not').flat();
  const known = meantOf(named, state.topics, (topic) => topic, context);
  const { change, more } = heard.chances;
  const isNew = named.length > 0 && !known.length;
  // "And the milk, two" changes what stands there already, «والبيض طبقين» without eggs there is one more.
  const isOther =
    isNew && piecesIn(heard, 'of').length > 0 && LISTED.includes(state.topics.at(-1)?.request.kind ?? 'none');
  const isMore = isOther || (isNew ? more * 2 > change : !known.length && more > change * 2);
  if (isMore && !wrong.length && !isNameless(state)) return oneMore(heard, state, context);
  if (heard.parts.every(({ part }) => part === 'of' || part === 'not')) return withoutWrong(wrong, state, context);
  const taken = state.topics.filter(({ request }) => takes(request, heard, context));
  // «الكوشوك طلع فيه عيب، صار ٢٠٠»: its name may stand anywhere.
  const meant =
    [
      taken.filter((topic) => known.includes(topic)),
      taken.filter(({ request }) => wrong.length > 0 && placesOf(request, wrong, context) > 0),
      taken.filter(({ request }) => isNamed(request, heard.words)),
      taken.filter(({ request }) => isCounted(request, heard)),
      taken,
    ].find(({ length }) => length) ?? [];
  const last = meant.at(-1);
  // "25, not 20", said of 20 JD to be paid on the 20th, may mean either; "not cucumber" where there is none, nothing.
  const isWrongThere = !wrong.length || (last && placesOf(last.request, wrong, context) === 1);
  if (!last && state.last?.kind === 'price.ask') return priced(state.last, heard, context);
  // "Scrap that, I'm away on Friday" – "Saturday, same time"
  if (!last) return wrong.length ? undefined : oneMore(heard, state, context);
  const moved = movedWith(last, heard, state, context);
  if (moved) return moved;
  // Of two that are meant alike nobody knows which.
  const isAlike = ({ receipt, request }: Topic) =>
    receipt && request.kind === last.request.kind && (known.includes(last) || state.done.includes(receipt));
  const alike = last.receipt ? meant.filter(isAlike) : [];
  const isGuess = (isNew && piecesIn(heard, 'of').length > 0) || !isWrongThere;
  if (alike.length < 2) return changedTo(last, heard, state, context, isGuess);
  return { ...taking(alike.flatMap((topic) => changedTo(topic, heard, state, context) ?? [])), asks: WHICH };
}

/** "No, twelve bags", said of ten bags of cement and two rolls of wire. */
function isCounted({ items: [item] }: Request, heard: Heard): boolean {
  const units = piecesIn(heard, 'amount').map((words) => amountIn(words)?.unit.replace(/s$/, ''));
  return item !== undefined && item.unit !== '' && units.includes(item.unit.replace(/s$/, ''));
}

/** «الاربعا الساعة 10» points at nothing where nothing is on that day, and "not cucumbers, the zucchini" at no zucchini. */
function withDays(heard: Heard, { topics }: State, context: Context): Heard {
  const isDay = (words: Word[]) => {
    const { days, isUnclear } = whenOf([words], context, 'next');
    return days.length > 0 && !isUnclear && !meantOf([words], topics, (topic) => topic, context).length;
  };
  const isOther = (words: Word[]) => piecesIn(heard, 'not').length > 0 && !namedBy(words, topics).length;
  const parts = heard.parts.map((one): typeof one => {
    if (one.part !== 'of') return one;
    return { ...one, part: isDay(one.words) ? 'when' : isOther(one.words) ? 'what' : 'of' };
  });
  return { ...heard, parts };
}

function takes({ kind, what }: Request, { parts, rest }: Heard, context: Context): boolean {
  const values = parts.filter(({ part }) => part === 'amount' || part === 'when').flatMap(({ words }) => words);
  // "Make it Friday" is not said of the size of a ring, and "he gave me 5 now" is news.
  const isNews = stemsOf(rest.flat()).length > 1;
  if (kind === 'remember' && values.length && (isNews || !withValue(what, values, context))) return false;
  // "6 pm is good" is said of what has an hour.
  const { days, times } = whenOf(piecesIn({ parts } as Heard, 'when'), context, 'next');
  if (times.length && !days.length && !['remind', 'event'].includes(kind)) return false;
  const taken = ['of', 'not', ...(TAKES[kind] ?? [])];
  return parts.every((one) => taken.includes(partFor(kind, one, context)));
}

/** "Not Saturday, it's my day off" */
function withoutWrong(wrong: Word[], { topics }: State, context: Context): Meaning | undefined {
  const meant = topics.filter(({ request }) => placesOf(request, wrong, context) > 0);
  const receipts = meant.flatMap(({ receipt }) => receipt ?? []);
  return receipts.length === 1 ? offered(receipts) : undefined;
}

/** At how many places the wrong value stands there. */
function placesOf(request: Request, wrong: Word[], context: Context): number {
  const { kind, amount, items, when } = request;
  const said = bareWords(wrong);
  const { days, times } = whenOf([said], context, 'next');
  const isDue = (day: string) => kind === 'bill.add' && Number(day.slice(8)) === Number(plainOf(said));
  return [
    isNamed(request, said),
    [amount, ...items.map(({ qty }) => qty)].includes(amountOf(said) ?? 0),
    when.times.some((time) => times.includes(time)),
    when.days.some((day) => days.includes(day) || isDue(day)),
  ].filter(Boolean).length;
}

/** "0.75", said to "What is the price of tomatoes?" */
function priced(asked: Request, heard: Heard, context: Context): Meaning | undefined {
  const [said] = requestsIn(asPartsOf('price.note', heard, context), context);
  return meaningOfRequest({ ...asked, kind: 'price.note', amount: said?.amount, isClear: false }, context);
}
