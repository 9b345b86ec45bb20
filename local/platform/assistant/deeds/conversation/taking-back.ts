import type { Receipt } from '../../told';
import type { Context, Meaning } from '../deed';
import type { Heard } from '../hearing/hear';
import { find, isAll, saidIn, type Word } from '../reading/words';
import { choice, kinds, NOTHING_NOTED, places, removalsOf } from '../take-back';
import { openIn, type State, type Topic } from './state';
import { withValues } from './values';
import { ALL, bareWords, LAST_ONE, meantOf, piecesIn, saysWhen } from './which';

const itself = (topic: Topic) => topic;

/** What is to be taken back: what was named, or what was done last. */
export function undone(heard: Heard, state: State, context: Context): Meaning | undefined {
  const { topics, asked, done } = state;
  const kind = kinds.find((kind) => find(heard.words, places[kind].asked));
  const possible = topics.filter(({ receipt }) => !receipt || !kind || places[kind].deeds.includes(receipt.deed));
  const others = topics.filter((topic) => !possible.includes(topic));
  // «شيل التذكير، الشامبو خليه»
  const isElsewhere = (piece: Word[]) => meantOf([piece], others, itself, context).length > 0;
  const spokenOf = piecesIn(heard, 'of', 'what', 'item').filter((piece) => !isElsewhere(piece));
  const time = heard.rest.find((piece) => saysWhen(piece, context));
  const pieces = spokenOf.length === 1 && time ? [...spokenOf, time] : spokenOf;
  const said = bareWords(pieces.flat());
  // "The plumber on Sunday" is not the one on Monday.
  const [first = [], second] = pieces.map((piece) => meantOf([piece], possible, itself, context));
  const isBoth = pieces.length === 2 && pieces.some((piece) => saysWhen(piece, context));
  const named = isBoth ? first.filter((one) => second?.includes(one)) : meantOf(pieces, possible, itself, context);
  const receipts = named.flatMap(({ receipt }) => receipt ?? []);
  if (receipts.length)
    return receipts.length <= Math.max(1, pieces.length) || isAll(said, ALL)
      ? { wishes: [], takesBack: receipts }
      : offered(receipts);
  if (named.length) return { ...NOTHING_NOTED, settles: named.map(({ request }) => request) };
  // «الغيها» says it all.
  const isPointing = [0, heard.words.length].includes(said.length) || isAll(said, ALL) || isAll(said, IT);
  if (isPointing && asked.length) return nothing(state);
  // «احذف آخر وحدة» means one, though a message has made three.
  const isOne = kind !== undefined || find(heard.words, LAST_ONE) !== undefined;
  const last = isOne ? possible.flatMap(({ receipt }) => receipt ?? []).slice(-1) : done;
  if (isPointing && last.length) return { wishes: [], takesBack: last.toReversed() };
  if (isPointing && !kind) return undefined;
  return { wishes: [], tell: (question) => choice(question, kind ?? 'reminder', isPointing ? '' : saidIn(said)) };
}

export const IT =
  /(?:the |that |this )?(?:it|that|this|them|thing|reminder|task|expense|alarm)|هاد|هاي|هذا|هذه|(?:ال)?(?:تذكير|منبه|مهمه|مصروف|موعد)/;

/** Nothing of what was offered is wanted. */
export function nothing(state: State): Meaning {
  return { ...NOTHING_NOTED, settles: openIn(state) };
}

/** Asks before it takes anything back. */
export function offered(receipts: Receipt[]): Meaning {
  return { wishes: removalsOf(receipts), asks: { ar: 'أحذف هذه؟', en: 'Shall I delete this?' } };
}

/** «بس الصبح بكفي»: of what was done alike, the others go. */
export function leftAlone(heard: Heard, { topics }: State, context: Context): Meaning | undefined {
  const last = topics.findLast(({ receipt }) => receipt)?.request;
  const alike = topics.filter(({ receipt, request }) => receipt && request.kind === last?.kind);
  const stays = meantOf(piecesIn(withValues(heard, context), 'of', 'what', 'when', 'item'), alike, itself, context);
  const others = alike.filter((topic) => !stays.includes(topic)).flatMap(({ receipt }) => receipt ?? []);
  return stays.length && others.length ? { wishes: [], takesBack: others } : undefined;
}
