import { plainOf, type Word } from '../reading/words';
import { type Example, KINDS, LABELS } from './examples';
import { type Chain, known, learnChain, learnClass, newChain, newWeights, rounded, type Weights } from './linear';
import { type Shape, SIGNS, signsOf } from './signs';

/** What was learned from the examples. */
export interface Learned {
  /** What each word says, as far as that shows before one knows what the sentence asks for. */
  outline: Chain;
  /** What a sentence with such an outline asks for. */
  kinds: Weights;
  /** What each word says in a sentence of that kind. */
  parts: Chain;
  /** What people say around that. */
  around: Set<string>;
}

const ROUNDS = 3;

export function learnFrom(examples: Example[]): Learned {
  const shapes = new Map<string, Shape>();
  const seen = examples.map((example) => ({
    ...example,
    signs: signsOf(example.words, shapes),
    lot: lotOf(example.words),
  }));
  const firstSigns = seen.flatMap(({ signs }) => signs.words);
  const outline = newChain(firstSigns, SIGNS, LABELS);
  // Each is guessed at before it is learned from: so the others learn what to make of guesses that may be wrong.
  const guessed = shuffled(seen, ROUNDS).map(({ kind, labels, signs, lot }) => {
    const guess = partsOf(learnChain(outline, known(outline.words, signs.words), labels));
    return {
      lot,
      labels,
      kind: KINDS.indexOf(kind),
      sentence: [signs.sentence(guess)],
      words: signs.asked(kind, guess),
    };
  });
  const sentenceSigns = guessed.flatMap(({ sentence }) => sentence);
  const kinds = newWeights(sentenceSigns, SIGNS, KINDS.length);
  const wordSigns = guessed.flatMap(({ words }) => words);
  const parts = newChain(wordSigns, SIGNS, LABELS);
  // What is known by now is left out of the rounds that follow.
  let sentences = guessed.map(({ lot, kind, sentence }) => ({ lot, kind, signs: known(kinds, sentence) }));
  let labelled = guessed
    .filter(({ labels }) => labels.some(Boolean))
    .map(({ lot, labels, words }) => ({ lot, labels, signs: known(parts.words, words) }));
  const tables = [kinds.values, parts.words.values, parts.follows].map((now) => ({ now, before: now }));
  for (let round = 0; round < ROUNDS; round++) {
    for (const table of tables) table.before = table.now.slice();
    sentences = shuffled(sentences, round).filter(({ signs, kind }) => !learnClass(kinds, signs, kind));
    labelled = shuffled(labelled, round).filter(({ signs, labels }) => learnChain(parts, signs, labels) !== labels);
  }
  // Half of it is what held a round ago, and not what the very last examples have taught.
  for (const { now, before } of tables)
    for (let at = 0; at < now.length; at++) now[at] = ((now[at] as number) + (before[at] as number)) / 2;
  const around = examples.flatMap(({ words, labels }) =>
    labels.some(Boolean) ? words.filter((_, place) => !labels[place]).map(stemOf) : [],
  );
  return {
    outline: { ...outline, words: rounded(outline.words) },
    kinds: rounded(kinds),
    parts: { ...parts, words: rounded(parts.words) },
    around: new Set(around),
  };
}

/** To which part each word belongs, whether it begins that or goes on with it. */
export function partsOf(labels: number[]): number[] {
  return labels.map((label) => (label + 1) >> 1);
}

/** «عالمشتريات», «للمشتريات» */
export function stemOf({ plain }: Word): string {
  return plain.replace(/^[وف]?(?:[عبك]?ال|لل|[عبل])?(?=..)/u, '');
}

interface Seen {
  /** As good as thrown by a dice, and yet the same whatever is learned beside it: a new example changes little else. */
  lot: number;
}

function shuffled<One extends Seen>(all: One[], round: number): One[] {
  const at = ({ lot }: One) => Math.imul(lot ^ (lot >>> 15), LARGE_ODD + 2 * round) >>> 0;
  return all.toSorted((one, other) => at(one) - at(other));
}

const LARGE_ODD = 0x9e3779b1;

function lotOf(words: Word[]): number {
  let lot = 0;
  for (const letter of plainOf(words)) lot = Math.imul(lot ^ letter.charCodeAt(0), LARGE_ODD) ^ (lot >>> 13);
  return lot;
}
