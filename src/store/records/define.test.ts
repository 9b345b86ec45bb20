/*
 * Checks that a normalizer from `defineRecord` mends a record on the object itself, cutting or
 * replacing bad values, and answers anything else with a new record that has its own id.
 */
import { expect, test } from 'vitest';
import { defineRecord } from './define';
import { text } from './fields';

const note = defineRecord({ title: text(5) });

test('a record is mended in place and keeps the fields that have no row', () => {
  const stored = { id: 7, title: 'longer', createdAt: '2024-03-05T10:00:00Z', serverId: '12', colour: 'red' };
  const mended = note(stored);
  expect(mended).toBe(stored);
  expect(mended).toEqual({
    id: expect.stringMatching(/^id-/),
    title: 'longe',
    createdAt: '2024-03-05T10:00:00Z',
    serverId: null,
    colour: 'red',
  });

  // The second pass writes onto the same object, so without a clone the result would be compared
  // with itself.
  const once = structuredClone(mended);
  expect(note(mended)).toEqual(once);
});

test.each([[undefined], [null], ['text'], [[{ title: 'in a list' }]]])('%j gives a new record of defaults', (value) => {
  const made = note(value);
  expect(Object.keys(made)).toEqual(['id', 'title', 'createdAt', 'serverId']);
  expect(made).toMatchObject({ title: '', createdAt: expect.stringMatching(/^\d\d\/\d\d\/\d{4}$/), serverId: null });
  expect(note(value).id).not.toBe(made.id);
});
