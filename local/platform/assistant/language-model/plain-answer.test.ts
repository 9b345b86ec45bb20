import { expect, test } from 'vitest';
import { plainAnswer } from './plain-answer';

test.each([
  ['<think>Is it 2?\n</think>\n\nTwo.', 'Two.'],
  ['So, hm.\n</think>Two.', 'Two.'],
  ['<think>Is it 2', ''],
  ['## Tea\n* **Mint:** و**مهم** **2** spoons', 'Tea\n* Mint: ومهم 2 spoons'],
  ['2**3 is 8, 2 ** 3 too, and f(**a) is not g(**b)', '2**3 is 8, 2 ** 3 too, and f(**a) is not g(**b)'],
])('of %j stays %j', (written, shown) => {
  expect(plainAnswer(written)).toBe(shown);
});
