/*
 * Compares paths built by the `path` tag with the text expected of them, from encoded segments to
 * whole queries.
 */
import { expect, test } from 'vitest';
import { given, path } from './path';

// An empty text and 0 stay in a query; only `given` drops them, as the last case shows.
test.each([
  [path`/goals/${'a/b?c'}/steps`, '/goals/a%2Fb%3Fc/steps'],
  [path`/goals/${undefined}`, '/goals/'],
  [path`/goals/${0}`, '/goals/0'],
  [path`/latest?q=${'خبز & ماء'}`, '/latest?q=%D8%AE%D8%A8%D8%B2%20%26%20%D9%85%D8%A7%D8%A1'],
  [path`/records${{ from: 'a', to: 'b&c' }}`, '/records?from=a&to=b%26c'],
  [path`/records${{ from: undefined, to: null }}`, '/records'],
  [path`/pull${{ since: '', tzOffset: 0 }}`, '/pull?since=&tzOffset=0'],
  [path`/records${given({ from: '', to: '2024-05-01' })}`, '/records?to=2024-05-01'],
])('%s', (made, expected) => {
  expect(made).toBe(expected);
});
