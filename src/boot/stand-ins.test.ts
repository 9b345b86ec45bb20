import { expect, test } from 'vitest';
import { growFields, ofLists } from './stand-ins';

test.each([
  ['at', -1],
  ['at', 3],
  ['findLast', (entry: number) => entry > 1],
  ['findLast', (entry: number) => entry > 3],
  ['findLastIndex', (entry: number) => entry > 3],
  ['toReversed'],
  ['toSorted', (one: number, other: number) => other - one],
  ['toSpliced', 1, 1, 7, 8],
  ['with', -2, 7],
])('%s(%s) gives what the browser’s own gives, and changes no list', (name, ...given) => {
  const list = [3, 1, 2];
  const own = list[name as 'at'] as (...given: unknown[]) => unknown;
  expect((ofLists[name] as typeof own).apply(list, given)).toEqual(own.apply([3, 1, 2], given));
  expect(list).toEqual([3, 1, 2]);
});

test('a field of several lines grows and shrinks with its text, whoever writes there', async () => {
  growFields();
  const form = document.body.appendChild(document.createElement('form'));
  const field = form.appendChild(document.createElement('textarea'));
  field.rows = 1;
  const low = field.offsetHeight;
  const changes: [change: () => void, grows: boolean][] = [
    [() => document.execCommand('insertText', false, '1\n2\n3'), true],
    [() => (field.value = ''), false],
    [() => field.setRangeText('1\n2\n3'), true],
    [() => form.reset(), false],
  ];
  field.focus();
  for (const [change, grows] of changes) {
    change();
    await expect.poll(() => field.offsetHeight > low + 20).toBe(grows);
  }
});
