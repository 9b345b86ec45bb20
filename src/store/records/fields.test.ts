/*
 * Runs each field cleaner on awkward input as a table of label, cleaner, input and expected value,
 * then checks the length limit of text lists separately.
 */
import { expect, test } from 'vitest';
import {
  amount,
  amountOrNull,
  choice,
  clampPct,
  optionalText,
  priceOrNull,
  sizeOrNull,
  strList,
  text,
  trimmed,
  writtenOrNull,
} from './fields';

/**
 * Neither member is a function, so turning this object into a string or number throws a TypeError,
 * which the cleaners must not let through.
 */
const unwritable = { toString: 1, valueOf: 1 };

// The emoji takes two UTF-16 units, so a cut at 3 would split it and `text(3)` keeps just 'ab'.
// '7,25' is no number to `Number` and gives 0, while two spaces convert to 0 and so don't count as
// missing.
test.each<[string, (value: unknown) => unknown, unknown, unknown]>([
  ['text', text(3), ' abc', ' ab'],
  ['text', text(3), 12345, '123'],
  ['text', text(3), 0, ''],
  ['text', text(3), undefined, ''],
  ['text', text(3), 'ab😀', 'ab'],
  ['text', text(3), unwritable, ''],
  ['trimmed', trimmed(3), '  abcd ', 'abc'],
  ['optionalText', optionalText(3), 'abcd', 'abc'],
  ['optionalText', optionalText(3), '', null],
  ['optionalText', optionalText(3), 12, null],
  ['writtenOrNull', writtenOrNull(3), 0, '0'],
  ['writtenOrNull', writtenOrNull(3), '', null],
  ['choice', choice('draft', 'done'), 'done', 'done'],
  ['choice', choice('draft', 'done'), 'Done', 'draft'],
  ['amount', amount, ' 7.255 ', 7.255],
  ['amount', amount, '7,25', 0],
  ['amount', amount, '-3', 0],
  ['amount', amount, Infinity, 0],
  ['amount', amount, unwritable, 0],
  ['amountOrNull', amountOrNull, '', null],
  ['amountOrNull', amountOrNull, 'abc', 0],
  ['sizeOrNull', sizeOrNull, 3.255, 3.255],
  ['sizeOrNull', sizeOrNull, -2, null],
  ['priceOrNull', priceOrNull, '12.345', 12.35],
  ['priceOrNull', priceOrNull, -0.001, null],
  ['priceOrNull', priceOrNull, '  ', 0],
  ['clampPct', clampPct(20), undefined, 20],
  ['clampPct', clampPct(20), 'abc', 20],
  ['clampPct', clampPct(20), 0, 0],
  ['clampPct', clampPct(20), 150, 100],
  ['strList', strList(3), 'S, M،L\nXXXL,,', ['S', 'M', 'L', 'XXX']],
  ['strList', strList(3), [7, ' ', 'M'], ['M']],
  ['strList', strList(3), {}, []],
])('%s %#', (_, clean, value, expected) => {
  expect(clean(value)).toEqual(expected);
});

test('a text list keeps 50 entries, counted without the empty ones', () => {
  // One empty entry and then '0' to '59': the result is '0' to '49'. Slicing before filtering
  // would leave 49.
  const sizes = ['', ...Array.from({ length: 60 }, (_, index) => `${index}`)];
  expect(strList(80)(sizes)).toEqual(sizes.slice(1, 51));
});
