/*
 * Checks permanent deletion on the shared live state: conversations are made as a guest and under
 * accounts, deleted singly or by emptying the trash, and then the conversation list, the
 * notebooks, the deletions noted for the sync and the audit are read back. Because the tests share
 * one `state`, it is replaced by a blank one before each of them.
 */
import { beforeEach, expect, test } from 'vitest';
import { signInAs } from '../testing/account';
import { newConversation, trashConversation } from './conversations';
import { replaceState, state } from './live-state';
import { blankState } from './state-fields';
import { deleteForGood, emptyTrash } from './trash';

beforeEach(() => replaceState(blankState()));

test('what is deleted for good leaves its notebooks, and the platform hears of it', () => {
  const guests = newConversation();
  signInAs('a@example.com');
  const [kept, gone] = [newConversation(), newConversation()];
  state.notebooks.push({ id: 'n', title: 'سفر', createdAt: '', chatIds: [gone.id, kept.id, gone.id], serverId: null });
  expect(deleteForGood(gone.id)).toBe(true);
  expect(deleteForGood(gone.id)).toBe(false);
  expect(deleteForGood(guests.id)).toBe(true);
  expect(state.conversations).toEqual([kept]);
  expect(state.notebooks[0]?.chatIds).toEqual([kept.id]);
  expect(state.activeConversationId).toBeNull();
  // `toMatchObject` compares the length of an array too, so the guest's conversation, deleted just
  // before, must have left no entry here.
  expect(state.sync.deleted).toMatchObject([{ kind: 'conversation', clientId: gone.clientId, localId: gone.id }]);
});

test("emptying the trash leaves everybody else's alone", () => {
  signInAs('b@example.com');
  const others = newConversation();
  trashConversation(others.id);
  signInAs('a@example.com');
  for (let count = 0; count < 3; count++) trashConversation(newConversation().id);
  expect(emptyTrash()).toBe(3);
  expect(state.conversations).toEqual([others]);
  expect(state.sync.deleted).toHaveLength(3);
  expect(state.audit[0]).toMatchObject({ action: 'إفراغ السلة', detail: '3 محادثة' });
  expect(emptyTrash()).toBe(0);
});
