/*
 * Checks in two tables what is left of a text for speaking and how long its pieces become.
 */
import { expect, test } from 'vitest';
import { cleanSpeechText, splitSpeechSentences } from './speech-text';

test.each([
  ['**مرحبا** [الموقع](https://example.com/a?b=1) 🌷', 'مرحبا الموقع'],
  ['شغّل `npm start` ثم:\n```js\nlet a = 1\n```\nانتهى', 'شغّل ثم: انتهى'],
  ['• حليب\n• خبز', '، حليب، خبز'],
  ['راسل sara@example.com أو www.example.com .', 'راسل أو.'],
  ['https://example.com 👍', ''],
])('%s is spoken as %s', (text, spoken) => {
  expect(cleanSpeechText(text)).toBe(spoken);
});

// With the limit of 180, a cut falls after the last comma from index 72 on, else at the last
// space, else after 181 characters: 400 letters give 181, 181 and 38.
test.each([
  ['nothing to breathe at', 'ا'.repeat(400), [181, 181, 38]],
  ['a comma too early', `${'ا'.repeat(50)}،${'ب'.repeat(119)} ${'ج'.repeat(29)}`, [170, 29]],
  ['a comma late enough', `${'ا'.repeat(100)}،${'ب'.repeat(150)}`, [101, 150]],
  ['points in numbers', 'السعر 12.500 دينار. والضريبة ٢.٥ دينار. Room 7. 3 beds', [19, 19, 7, 6]],
  ['marks alone', '...', [3]],
  ['nothing', ' ', []],
])('a text with %s is cut where a speaker would breathe', (_, text, lengths) => {
  expect(splitSpeechSentences(text).map(({ length }) => length)).toEqual(lengths);
});
