/*
 * Runs both label lists against a blank state: how names are cleaned and matched, where a list is
 * full, and what a removal does to conversations. The last test runs once for each list, because
 * they differ in whether a change of label concerns the sync.
 */
import { beforeEach, expect, test } from 'vitest';
import { signInAs } from '../testing/account';
import { newConversation } from './conversations';
import { categories, workspaces } from './labels';
import { replaceState } from './live-state';
import { blankState } from './state-fields';

beforeEach(() => replaceState(blankState()));

test('a name makes one label, trimmed and cut', () => {
  const family = categories.add(`  ${'ع'.repeat(35)} `);
  expect(family?.name).toBe('ع'.repeat(30));
  // The name already cut to 30 letters finds the very same object, not a second label.
  expect(categories.add(family?.name)).toBe(family);
  expect(categories.add('  ')).toBeNull();
  expect(categories.rename(family?.id, ' ')).toBe(false);
  expect(categories.rename(family?.id, '__proto__')).toBe(true);
  expect(categories.list()).toEqual([{ ...family, name: '__proto__' }]);
});

test('a full list takes no further workspace, and still gives those that are there', () => {
  for (let count = 0; count < 20; count++) expect(workspaces.add(`ورشة ${count}`)).not.toBeNull();
  expect(workspaces.add('ورشة 20')).toBeNull();
  expect(workspaces.add('ورشة 1')?.name).toBe('ورشة 1');
});

test.each([
  ['category', categories, 'categoryId', 'dirty'],
  ['workspace', workspaces, 'workspaceId', 'clean'],
] as const)(
  'a %s that goes leaves every conversation, and the sync hears of it when it must',
  (_, list, ref, state) => {
    const label = list.add('بيت');
    const guests = newConversation();
    signInAs('a@example.com');
    const mine = newConversation();
    for (const { id } of [guests, mine]) expect(list.put(id, label?.id)).toBe(true);
    expect(list.put(mine.id, 'constructor')).toBe(false);
    expect(list.put('missing', label?.id)).toBe(false);
    // Putting the label on may have changed the mark, so it is reset to show what the removal
    // alone does.
    mine.syncState = 'clean';

    signInAs('b@example.com');
    expect(list.remove(label?.id)).toBe(true);
    expect([guests[ref], mine[ref]]).toEqual(['', '']);
    // The removal marks the account's conversation dirty for a category and leaves it clean for a
    // workspace; the guest's stays at `never` in both cases.
    expect([guests.syncState, mine.syncState]).toEqual(['never', state]);
    expect(list.remove(label?.id)).toBe(false);
  },
);
