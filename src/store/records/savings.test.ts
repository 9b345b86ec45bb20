/*
 * Checks the savings values that are derived or limited, and which objects survive normalizing.
 */
import { expect, test } from 'vitest';
import { savingsComparison, savingsOption, savingsRefund } from './savings';

test.each([
  ['12.5', 10, 2.5],
  [10, 12, 0],
  [0.3, 0.1, 0.2],
  [5, -1, 5],
])('a price that went from %s to %s saves %s, whatever was stored', (oldPrice, newPrice, savedAmount) => {
  // The stored 999 must give way to the computed value. 0.3 - 0.1 is slightly below 0.2 in
  // floating point until rounded, and a price of -1 counts as 0.
  expect(savingsRefund({ oldPrice, newPrice, savedAmount: 999, purchaseId: 'p1' })).toMatchObject({
    savedAmount,
    purchaseId: 'p1',
  });
});

test.each([
  ['', null],
  [6, null],
  [-1, null],
  ['4.5', 4.5],
  [0, 0],
])('a rating of %j becomes %j', (rating, expected) => {
  expect(savingsOption({ rating }).rating).toBe(expected);
});

test('a comparison gets a new list of the same options, none dropped', () => {
  const option = { name: 'first' };
  const options = [option, null];
  const comparison = savingsComparison({ options });
  // `listOf` maps into a new array, while `savingsOption` mends each record in place and replaces
  // null.
  expect(comparison.options).not.toBe(options);
  expect(comparison.options[0]).toBe(option);
  expect(comparison.options[1]).toMatchObject({ name: '', price: 0 });
  expect(savingsComparison({ options: 'none' }).options).toEqual([]);
});
