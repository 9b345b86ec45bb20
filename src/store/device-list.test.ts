/*
 * Checks lists that stand in localStorage under their own keys and are divided by owner. Each test
 * starts with empty storage and one account signed in, which is also the last one known to the
 * state. Records then pass between accounts and a guest, and a second list on the same key shows
 * what was really stored.
 */
import { beforeEach, expect, test } from 'vitest';
import { signInAs } from '../testing/account';
import { noteAccountChange } from './account';
import { deviceList, inField } from './device-list';
import { replaceState, state } from './live-state';
import { handRecordsOver, owned } from './owner';
import { defineBareRecord } from './records/define';
import { filledOr, text } from './records/fields';
import { blankState } from './state-fields';

const shape = defineBareRecord({ id: filledOr(() => 'new'), title: text(5) });

beforeEach(() => {
  localStorage.clear();
  replaceState({ ...blankState(), lastSignedInEmail: 'a@example.com' });
  signInAs('a@example.com');
});

// In the last case the number is no record and the second note belongs to another account. The
// first has no owner, so it falls to the last signed-in account, and its title is cut to five
// characters.
test.each([
  ['nothing', null, []],
  ['a broken text', '{"notes":[', []],
  ['another thing', '{"notes":7}', []],
  ['a list', '{"notes":[{"title":"خبز وجبن"},3,{"id":"b","ownerEmail":"b@example.com"}]}', ['خبز و']],
])('a list is read from %s', (_, stored, titles) => {
  if (stored) localStorage.setItem('notes', stored);
  expect(
    deviceList('notes', shape, inField('notes'))
      .own()
      .map(({ title }) => title),
  ).toEqual(titles);
});

test('everybody finds their own records, and a guest’s go to who signs in', () => {
  const notes = deviceList('notes', shape);
  const add = (title: string) => notes.replace((all) => [owned(shape({ id: title, title })), ...all]);
  const change = (email: string) => {
    signInAs(email);
    // The hand-over must come before the notice: the list's listener stores the records as they
    // are then, and earlier the text would still name a guest as owner.
    handRecordsOver(state.lastSignedInEmail);
    noteAccountChange();
  };
  add('سرّ');
  change('');
  add('ضيف');
  change('b@example.com');
  expect(notes.own().map(({ title }) => title)).toEqual(['ضيف']);
  // A new list has no entries in memory, so it reads the stored text.
  const again = deviceList('notes', shape);
  expect(again.own().map(({ title }) => title)).toEqual(['ضيف']);
  expect(again.all()).toHaveLength(2);
  // Also where nobody has looked at the list since the start.
  localStorage.setItem('unread', '[{"title":"ضيف","ownerEmail":""},{"title":"قديم"}]');
  signInAs('');
  const unread = deviceList('unread', shape);
  change('c@example.com');
  // Only the empty owner marks a guest's record. The one without an owner goes to
  // `state.lastSignedInEmail`, not to the account signing in.
  expect(unread.own().map(({ title }) => title)).toEqual(['ضيف']);
});
