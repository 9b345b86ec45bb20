import type { MemoryCard } from '../../../src/platform/endpoints/memory';
import { cut } from '../../../src/util/text';

const CARD_LENGTH = 180;

/** How people begin when they tell something of themselves. */
const BEGINNINGS: [group: NonNullable<MemoryCard['group']>, words: RegExp][] = [
  [
    'personal',
    /(?:^|\s)(?:أنا من|أسكن|اسكن|أعيش|اعيش|ساكنة?|اسمي|عمري|عندي حساسية)\s|\b(?:i live in|i am from|my name is|i(?: a|['’])m allergic)\b/i,
  ],
  ['work', /(?:^|\s)(?:أعمل|أشتغل|بشتغل)\s|\bi work\b/i],
  ['contact', /(?:^|\s)(?:رقمي|هاتفي|بريدي|عنواني)\s|\bmy (?:phone|number|e-?mail|address) is\b/i],
  ['preferences', /(?:^|\s)(?:أحب|احب|بحب|أفضّل)\s|\bi (?:like|love|prefer)\b/i],
];

/** The sentence in which a message tells something of its writer; questions tell nothing. */
export function factIn(message: string): { text: string; category: string } | undefined {
  for (const sentence of message.match(/[^\n.!?؟]+[.!?؟]*/g) ?? []) {
    const group = /[?؟]/.test(sentence) ? undefined : BEGINNINGS.find(([, words]) => words.test(sentence))?.[0];
    if (group) return { text: cut(sentence.replace(/[.!]+$/, '').trim(), CARD_LENGTH), category: group };
  }
  return undefined;
}
