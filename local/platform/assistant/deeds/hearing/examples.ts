import { type Word, wordsOf } from '../reading/words';

/*
 * Sentences as people say them. The file says what they ask for, and brackets which words say what:
 *   ذكرني [when بكرا الساعة 8 الصبح] [what آخذ الدوا] الله يخليك
 * Where one message asks for several things, each bracket also says of which it is a part:
 *   we need [shop.add.item milk] , and wake me [remind.when at six]
 *
 * Brackets hold what one expects to read in one's records, and all do it alike. Inside: letters written in one with a
 * word («وخبز», «بدينار»), what leads to a time ("by Friday", but not "for"), for whom an expense was, a fact from its
 * first word on. Outside: articles (but "a dozen eggs"), «فاتورة» and "bill", what a thing on the list is for.
 * A thing and what it cost is an expense, with a unit or a word for it a price. Paid for the home (power, rent, school)
 * is a bill, who owes whom a fact. "And eggs too" is a reply, "add eggs too" is not; a bare number in it is an amount.
 * Two of one kind are no "several", but two reminders, appointments or bills are.
 */

export const KINDS = [
  ...['none', 'several', 'remind', 'event', 'reminders', 'shop.add', 'shop.bought', 'shop.remove'],
  ...['shop.list', 'spend', 'spent', 'bill.add', 'bill.paid', 'bills', 'task.add', 'task.done', 'tasks', 'day'],
  ...['remember', 'recall', 'known', 'price.note', 'price.ask'],
  // These lean on what was said before.
  ...['change', 'more', 'pick', 'yes', 'no', 'undo', 'only'],
] as const;
export type Kind = (typeof KINDS)[number];

/** What says nothing without what was said before. */
export const LEANING: Kind[] = ['change', 'more', 'pick', 'yes', 'no', 'undo', 'only'];

export const PARTS = ['what', 'when', 'before', 'item', 'amount', 'of', 'not'] as const;
export type Part = (typeof PARTS)[number];

/** A word belongs to no part, begins one or goes on with it. */
export const LABELS = 1 + 2 * PARTS.length;

export interface Example {
  kind: Kind;
  words: Word[];
  labels: number[];
}

interface Place {
  kind: Kind;
  part: Part;
  from: number;
  to: number;
}

/** What a sentence teaches. Each order of several is an example of its own as well. */
export function examplesIn(kind: Kind, sentence: string): Example[] {
  const places: Place[] = [];
  let text = '';
  for (const piece of sentence.split(/(\[[\w.]+ [^\]]*\])/)) {
    const [, name = '', said] = /^\[([\w.]+) ([^\]]*)\]$/.exec(piece) ?? [];
    const [, own = kind, part = ''] = /^(?:(.+)\.)?(\w+)$/.exec(name) ?? [];
    if (said !== undefined && !(isPart(part) && isKind(own))) throw new Error(`No part [${name}]: ${sentence}`);
    if (isPart(part) && isKind(own))
      places.push({ kind: own, part, from: text.length, to: text.length + (said ?? '').length });
    text += said ?? piece;
  }
  const words = wordsOf(text);
  let end = 0;
  const parts = words.map(({ said }) => {
    const from = text.indexOf(said, end);
    end = from + said.length;
    // «و[item خبز]» is one word.
    return places.find((place) => from < place.to && end > place.from);
  });
  const labels = parts.map((place, at) => (place ? labelOf(place.part, parts[at - 1] !== place) : 0));
  return [{ kind, words, labels }, ...(kind === 'several' ? ordersOf(words, labels, parts) : [])];
}

export function labelOf(part: Part, isFirst: boolean): number {
  return 1 + 2 * PARTS.indexOf(part) + (isFirst ? 0 : 1);
}

export function isKind(name = ''): name is Kind {
  return (KINDS as readonly string[]).includes(name);
}

function isPart(name: string): name is Part {
  return (PARTS as readonly string[]).includes(name);
}

/** Where another order may begin. */
export function mayBegin({ plain }: Word): boolean {
  return /^(?:[,.!?]|and|then|also|plus|so|و|و..+|ف|ف..+|بعدين|كمان)$/u.test(plain);
}

function ordersOf(words: Word[], labels: number[], parts: (Place | undefined)[]): Example[] {
  const cuts = [0];
  const seen = new Set<string>();
  let last: Place | undefined;
  for (const [place, part] of parts.entries()) {
    if (!part || part === last) continue;
    const isNext = last && (part.kind !== last.kind || (part.part !== 'item' && seen.has(part.part)));
    if (isNext) {
      const end = parts.lastIndexOf(last) + 1;
      const begin = words.findIndex((word, at) => at >= end && at <= place && mayBegin(word));
      cuts.push(begin < 0 ? end : begin);
      seen.clear();
    }
    seen.add(part.part);
    last = part;
  }
  return cuts.flatMap((from, at) => {
    const kind = parts.slice(from, cuts[at + 1]).find(Boolean)?.kind;
    return kind ? [{ kind, words: words.slice(from, cuts[at + 1]), labels: labels.slice(from, cuts[at + 1]) }] : [];
  });
}
