import type { Context } from '../deed';
import type { Kind, Part } from '../hearing/examples';
import type { Heard } from '../hearing/hear';
import { amountOf, whenOf } from '../hearing/request';
import { amountIn } from '../reading/things';
import { spansIn } from '../reading/when';
import { saidIn, type Word, without } from '../reading/words';

/** The values that an answer or a correction brings, and what each kind of record makes of them. */

type Said = Heard['parts'][number];

export const TAKES: Partial<Record<Kind, Part[]>> = {
  remind: ['when', 'before', 'what'],
  event: ['when', 'before', 'what'],
  'shop.add': ['what', 'amount'],
  'shop.bought': ['what'],
  'shop.remove': ['what'],
  spend: ['amount', 'when', 'what'],
  'bill.add': ['amount', 'when', 'what'],
  'bill.paid': ['amount', 'what'],
  'task.add': ['when', 'what'],
  'task.done': ['what'],
  'price.note': ['amount', 'what'],
  remember: ['what', 'amount', 'when'],
  'price.ask': ['what'],
  spent: ['what', 'when'],
  day: ['when'],
  recall: ['what'],
};

/** What is put off. */
export const LATER = /later|(?:push|delay|postpone)\S*|[اتيبو]*(?:اخر|اجل)\S*/;

/** A number alone is an hour of what has one, and an amount of the rest. */
export function partFor(kind: Kind, { part, words }: Said, context: Context): Part {
  if (part === 'item') return 'what';
  const isHour = part === 'amount' && !TAKES[kind]?.includes('amount');
  return isHour && whenOf([words], context, 'next').times.length ? 'when' : part;
}

/** The new values under the names that a request of this kind has for them. */
export function asPartsOf(kind: Kind, heard: Heard, context: Context): Heard {
  const parts = heard.parts
    .filter(({ part }) => part !== 'of' && part !== 'not')
    .map((one): Said => ({ part: partFor(kind, one, context), words: one.words }));
  if (!kind.startsWith('shop.')) return { ...heard, kind, parts, isAnswer: true };
  // On a list an amount belongs to the thing beside it. One that stands alone is read for itself.
  const isNamed = parts.some(({ part }) => part === 'what');
  const items = parts.flatMap(({ words }): Said[] => (isNamed ? [{ part: 'item', words }] : []));
  return { ...heard, kind, parts: items, isAnswer: true };
}

/** Where nothing is known to say a value, the strict readers may find one in what is left. */
export function withValues(heard: Heard, context: Context): Heard {
  if (!heard.parts.every(({ part }) => part === 'of' || part === 'not')) return heard;
  const found = heard.rest.flatMap((piece) => valueIn(piece, context));
  const said = found.flatMap(({ words }) => words);
  const rest = heard.rest.map((piece) => piece.filter((word) => !said.includes(word))).filter(({ length }) => length);
  return { ...heard, parts: [...heard.parts, ...found], rest };
}

/** «بالدوا», said to "What shall I remind you of?", is no time. */
export function withName(heard: Heard): Heard {
  return heard.parts.length ? heard : { ...heard, parts: [{ part: 'what', words: heard.words }], rest: [] };
}

function valueIn(words: Word[], context: Context): Said[] {
  const spans = spansIn(words, context).filter(({ when }) => when.days.length || when.times.length || when.part);
  if (spans.length) return spans.map(({ from, to }) => ({ part: 'when', words: words.slice(from, to) }));
  for (const place of words.keys())
    for (const length of [3, 2, 1]) {
      const said = words.slice(place, place + length);
      if (amountIn(said) ?? amountOf(said)) return [{ part: 'amount', words: said }];
    }
  return [];
}

export const SAME =
  /(?:(?:at|on|in) )?(?:the )?(?:same (?:time|hour|day|date)|that day)|(?:ب|في |ع)?نفس (?:ال)?(?:وقت|ساعه|يوم|موعد|تاريخ)|(?:في )?(?:ال)?(?:وقت|ساعه|يوم) نفس(?:ه|ها)/;

/** "That morning at 9" */
const THAT = /(?:the )?(?:same|that)(?= (?:morning|afternoon|evening|night))/;

/** "At the same hour" is the hour that stands there already. */
export function withoutSame(heard: Heard): Heard {
  const parts = heard.parts
    .map(({ part, words }) => ({ part, words: part === 'when' ? without(without(words, SAME), THAT) : words }))
    .filter(({ words }) => saidIn(words) !== '');
  return { ...heard, parts, rest: heard.rest.map((piece) => without(piece, SAME)) };
}
