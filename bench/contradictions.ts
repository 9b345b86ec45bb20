import { type Example, examplesIn, type Kind, LEANING } from '../local/platform/assistant/deeds/hearing/examples';
import { partsOf } from '../local/platform/assistant/deeds/hearing/learn';
import type { Sentence } from '../local/platform/assistant/deeds/hearing/learned';
import { takenFor } from '../local/platform/assistant/deeds/hearing/signs';
import { without } from '../local/platform/assistant/deeds/reading/words';

/** People say this around a request, wherever they like. */
const COURTESY =
  /(?:can|could|would|will) (?:you|u)|please|pls|thanks|thank you|hi|hey|hello|ok|لو سمحت[يو]?|من فضلك|بليز|ممكن|شكرا|مرحبا/;

/** What was said before tells what these mean, also which list "what's left?" asks for. */
const BY_CONTEXT: Kind[] = [...LEANING, 'shop.list', 'reminders', 'tasks', 'bills'];

/**
 * Sentences that say the same and yet are of different kinds, or have different words in their brackets. How polite they
 * are doesn't matter, nor which number, day or hour they name. In each group are the ways to take it, the commonest first.
 */
export function contradictions(sentences: Sentence[]): Sentence[][][] {
  const groups = new Map<string, Map<string, Sentence[]>>();
  const add = (group: string, way: string, sentence: Sentence) => {
    const ways = groups.get(group) ?? new Map<string, Sentence[]>();
    groups.set(group, ways.set(way, [...(ways.get(way) ?? []), sentence]));
  };
  for (const sentence of sentences) {
    const { kind } = sentence;
    const { outline, brackets } = outlineOf(sentence);
    add(`${kind}: ${outline}`, brackets, sentence);
    if (!BY_CONTEXT.includes(kind)) add(outline, kind, sentence);
  }
  return [...groups.values()]
    .filter(({ size }) => size > 1)
    .map((ways) => [...ways.values()].sort((one, other) => other.length - one.length));
}

function outlineOf({ kind, text }: Sentence): { outline: string; brackets: string } {
  const { words, labels } = examplesIn(kind, text)[0] as Example;
  const labelOf = new Map(words.map((word, place) => [word, labels[place]]));
  const all = without(words, COURTESY)
    .map((word) => ({ is: outlined(word.plain), label: labelOf.get(word) ?? 0 }))
    .filter(({ is }) => is !== 'stop')
    // «مية وخمسين» is one number.
    .filter(({ is, label }, place, all) => is !== all[place - 1]?.is || label % 2);
  const parts = partsOf(all.map(({ label }) => label));
  // Two brackets beside each other are not one.
  const brackets = all.map(({ label }, place) => (label % 2 && parts[place] === parts[place - 1] ? '+' : parts[place]));
  return { outline: all.map(({ is }) => is).join(' '), brackets: brackets.join(' ') };
}

const outlines = new Map<string, string>();

function outlined(plain: string): string {
  const before = outlines.get(plain);
  if (before) return before;
  const is = takenFor(plain);
  const outline = /^(?:number|money|stop)$|true/.test(is) ? is : plain;
  outlines.set(plain, outline);
  return outline;
}
