/*
 * Runs a table of outside values through the address check, with one fixed origin.
 */
import { expect, test } from 'vitest';
import { webAddress } from './address';

// A backslash after the first slash still counts as a path; URL parsing turns it into a slash, so
// the host stays.
test.each([
  ['/plans?id=1', 'https://platform.example/plans?id=1'],
  ['/\\elsewhere.example', 'https://platform.example//elsewhere.example'],
  ['//elsewhere.example/x', undefined],
  ['.elsewhere.example', undefined],
  ['https://news.example/a', 'https://news.example/a'],
  ['javascript:alert(1)', undefined],
  [7, undefined],
])('%s opens %s', (value, address) => {
  expect(webAddress(value, 'https://platform.example')).toBe(address);
});
