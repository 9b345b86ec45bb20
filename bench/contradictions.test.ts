/*
 * Each row gives two sentences with their kinds and tells whether `contradictions` has to group
 * them. The rows cover what may differ without hiding a contradiction, and what has to keep two
 * sentences apart.
 */
import { expect, test } from 'vitest';
import type { Kind } from '../local/platform/assistant/deeds/hearing/examples';
import { contradictions } from './contradictions';

type Said = [Kind, string];

test.each<[string, boolean, Said, Said]>([
  ['kinds', true, ['none', 'Friday is my birthday'], ['remember', '[what Tuesday is my birthday], please']],
  ['words in brackets', true, ['change', 'not 5, [amount 6]'], ['change', 'not [not 12], [amount 7]']],
  ['numbers of brackets', true, ['shop.add', '[item lamp oil]'], ['shop.add', '[item lamp] [item oil]']],
  ['things', false, ['spend', '[what tea] [amount 5]'], ['price.note', '[what coffee] [amount 5]']],
  ['lengths of a number', false, ['change', '[amount twenty five]'], ['change', '[amount 7]']],
  ['questions before them', false, ['pick', '[of the blue one]'], ['change', '[what the blue one]']],
])('other %s: two sentences contradict each other: %s', (_, contradict, ...said) => {
  const sentences = said.map(([kind, text], line) => ({ kind, text, from: `${kind}.txt:${line}` }));
  // A contradiction is one group with two ways of one sentence each. Ways of equal size keep the
  // order in which they were added, so the expected order is that of the row.
  expect(contradictions(sentences)).toEqual(contradict ? [sentences.map((one) => [one])] : []);
});
