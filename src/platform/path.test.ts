import { expect, test } from 'vitest';
import { path } from './path';

test.each([
  [path`/goals/${'a/b?c'}/steps`, '/goals/a%2Fb%3Fc/steps'],
  [path`/goals/${undefined}`, '/goals/'],
  [path`/latest?q=${'خبز & ماء'}`, '/latest?q=%D8%AE%D8%A8%D8%B2%20%26%20%D9%85%D8%A7%D8%A1'],
  [path`/records${{ since: '', offset: 0, to: undefined }}`, '/records?since=&offset=0'],
  [path`/records${{ from: undefined }}`, '/records'],
])('%s', (made, expected) => {
  expect(made).toBe(expected);
});
