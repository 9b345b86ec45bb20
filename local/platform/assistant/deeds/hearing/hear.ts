import { lately } from '../reading/lately';
import { plainOf, type Word } from '../reading/words';
import { KINDS, type Kind, labelOf, mayBegin, PARTS, type Part } from './examples';
import { type Learned, partsOf } from './learn';
import { whatIsLearned } from './learned';
import { chances, known, type Labelled, labelsOf } from './linear';
import { type Signs, signsOf } from './signs';

/** What a message asks for, or one of several orders in it. */
export interface Heard {
  kind: Kind;
  /** How likely this is what it asks for, and that these words say what. */
  chance: number;
  /** The same for each kind. */
  chances: Record<Kind, number>;
  partsChance: number;
  words: Word[];
  parts: { part: Part; words: Word[] }[];
  /** It answers or corrects something. */
  isAnswer?: boolean;
  /** What says nothing of all this, piece by piece. */
  rest: Word[][];
}

/** How many times likelier a kind is where it stands in a conversation. */
export type Likely = Partial<Record<Kind, number>>;

/** What the whole message asks for: one thing after the other, where there are several. */
export function hear(words: Word[], likely: Likely = {}, learned = whatIsLearned()): Heard[] {
  const whole = heardIn(words, likely, learned);
  if (whole.kind !== 'several' && !isTimedTwice(whole)) return [whole];
  const orders = ordersIn(whole, learned);
  if (whole.kind !== 'several') return isEventWithReminder(orders) ? orders : [whole];
  return orders.length ? orders : [heardIn(words, { ...likely, several: 0 }, learned)];
}

/** "A viewing at four, remind me at three": which hour is whose shows only in the pieces. */
function isTimedTwice({ kind, parts }: Heard): boolean {
  return ['remind', 'event'].includes(kind) && parts.filter(({ part }) => part === 'when').length > 1;
}

function isEventWithReminder([event, reminder, ...others]: Heard[]): boolean {
  return event?.kind === 'event' && event.chance > SURE && reminder?.kind === 'remind' && !others.length;
}

const SURE = 0.7;

function heardIn(words: Word[], likely: Likely, learned: Learned): Heard {
  const { kinds } = learned;
  const alone = heardLately(learned).kinds(plainOf(words), () => {
    const { signs, guess } = lookedAt(words, learned);
    return chances(kinds, known(kinds, [signs.sentence(guess)]));
  });
  const here = alone.map((chance, place) => chance * (likely[KINDS[place] as Kind] ?? 1));
  const all = here.reduce((sum, one) => sum + one);
  const each = Object.fromEntries(KINDS.map((kind, place) => [kind, (here[place] as number) / all])) as Record<
    Kind,
    number
  >;
  const kind = KINDS[here.indexOf(Math.max(...here))] as Kind;
  return { kind, chance: each[kind], chances: each, words, ...partsIn(words, kind, learned) };
}

/** What it said of the last sentences. */
interface Lately {
  kinds: ReturnType<typeof lately<Float64Array>>;
  parts: ReturnType<typeof lately<Labelled>>;
}

const said = new WeakMap<Learned, Lately>();

function heardLately(learned: Learned): Lately {
  const known = said.get(learned) ?? { kinds: lately(), parts: lately() };
  said.set(learned, known);
  return known;
}

/** The same words are taken as one kind after the other. */
const looked = new WeakMap<Word[], { signs: Signs; guess: number[] }>();

function lookedAt(words: Word[], { outline }: Learned): { signs: Signs; guess: number[] } {
  const before = looked.get(words);
  if (before) return before;
  const signs = signsOf(words);
  const { labels } = labelsOf(outline, known(outline.words, signs.words));
  const seen = { signs, guess: partsOf(labels) };
  looked.set(words, seen);
  return seen;
}

/** The same words, taken as another kind of request. */
export function heardAs(heard: Heard, kind: Kind): Heard {
  if (kind === heard.kind) return heard;
  const { words, chances } = heard;
  return { kind, chance: chances[kind], chances, words, ...partsIn(words, kind, whatIsLearned()) };
}

/** Without this, nothing can be done. */
const NEEDS: Partial<Record<Kind, Part>> = {
  ...{ remind: 'what', event: 'what', 'task.add': 'what', 'task.done': 'what', remember: 'what', spend: 'what' },
  ...{ 'bill.add': 'what', 'price.note': 'what', 'shop.add': 'item', 'shop.bought': 'item', 'shop.remove': 'item' },
};

function partsIn(words: Word[], kind: Kind, learned: Learned): Pick<Heard, 'partsChance' | 'parts' | 'rest'> {
  const { parts } = learned;
  const needed = NEEDS[kind];
  const { labels, chance } = heardLately(learned).parts(`${kind} ${plainOf(words)}`, () => {
    const { signs, guess } = lookedAt(words, learned);
    return labelsOf(parts, known(parts.words, signs.asked(kind, guess)), needed && labelOf(needed, true));
  });
  // Of many parts each may be as sure as a single one.
  const { parts: all, rest } = labelled(words, labels);
  return { parts: withoutSlips(words, all), rest, partsChance: chance ** (1 / (all.length || 1)) };
}

const SLIP = /^(?:لا|استن[اي]|قصدي|اقصد|no|wait|sorry|i|mean|actually|[,.])$/;

/** "Two boxes, no, three" are three. */
function withoutSlips(words: Word[], parts: Heard['parts']): Heard['parts'] {
  const isSlip = ({ part, words: said }: Heard['parts'][number], place: number) => {
    const next = parts[place + 1];
    if (next?.part !== part || !['amount', 'when'].includes(part)) return false;
    const between = words.slice(words.indexOf(said.at(-1) as Word) + 1, words.indexOf(next.words[0] as Word));
    return between.every(({ plain }) => SLIP.test(plain)) && between.some(({ plain }) => /\p{L}/u.test(plain));
  };
  return parts.filter((one, place) => !isSlip(one, place));
}

/** The words that say something, and piece by piece what is left. */
export function labelled(words: Word[], labels: number[]): Pick<Heard, 'parts' | 'rest'> {
  const parts: Heard['parts'] = [];
  const rest: Word[][] = [];
  for (const [place, word] of words.entries()) {
    const label = labels[place] as number;
    const goesOn = place > 0 && label === (labels[place - 1] as number) + ((labels[place - 1] as number) % 2);
    if (!label) {
      if (place && !labels[place - 1]) rest.at(-1)?.push(word);
      else rest.push([word]);
    } else if (goesOn && label % 2 === 0) parts.at(-1)?.words.push(word);
    else parts.push({ part: PARTS[(label - 1) >> 1] as Part, words: [word] });
  }
  return { parts, rest };
}

/** Cut where the pieces are heard best, and never within what one part says. */
function ordersIn({ words, parts }: Heard, learned: Learned): Heard[] {
  const inside = new Set(parts.flatMap((part) => part.words.slice(1)));
  const cuts = words.flatMap((word, place) => (place > 1 && !inside.has(word) && mayBegin(word) ? [place] : []));
  const ends = [0, ...cuts.slice(0, MOST_CUTS), words.length];
  const best: { orders: Heard[]; chance: number }[] = [{ orders: [], chance: 1 }];
  for (let end = 1; end < ends.length; end++)
    for (let from = 0; from < end; from++) {
      const before = best[from];
      const piece = words.slice(ends[from], ends[end]);
      if (!before || piece.length < 2 || piece.length === words.length) continue;
      const order = heardIn(piece, {}, learned);
      const chance = before.chance * (order.kind === 'several' ? 0 : order.chance * EACH);
      if (chance > (best[end]?.chance ?? 0)) best[end] = { orders: [...before.orders, order], chance };
    }
  return best[ends.length - 1]?.orders ?? [];
}

const MOST_CUTS = 12;
/** Fewer pieces are likelier. */
const EACH = 0.95;
