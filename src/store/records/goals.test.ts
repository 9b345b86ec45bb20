/*
 * Checks the goal fields with rules of their own: the fallback for `desc`, category, progress,
 * done and answers.
 */
import { expect, test } from 'vitest';
import { goal } from './goals';

test.each([
  [{ description: 'old' }, { desc: 'old', description: 'old' }],
  [{ desc: 'new', description: 'old' }, { desc: 'new' }],
  [{ category: 'Work' }, { category: 'other' }],
  [{ progress: '45.5' }, { progress: 46 }],
  [{ progress: 150 }, { progress: 100 }],
  [{ done: 'true' }, { done: false }],
])('%j', (stored, expected) => {
  expect(goal(stored)).toMatchObject(expected);
});

test('answers are built anew from the two questions', () => {
  // `JSON.parse` makes `__proto__` an ordinary own key; in an object literal it would set the
  // prototype instead.
  const stored = JSON.parse('{"answers": {"q1": " run ", "q2": "  ", "q3": "x", "__proto__": {"q2": "inherited"}}}');
  const { answers } = goal(stored);
  expect(answers).toStrictEqual({ q1: 'run' });
  expect(answers.q2).toBeUndefined();
});
