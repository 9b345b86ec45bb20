/*
 * Checks the store of conversations: who sees which, when an unused one is taken up again, how a
 * title arises, what the trash allows and which changes mark a conversation for the sync. The
 * tests work on the shared state, which starts blank before each of them.
 */
import { beforeEach, expect, test } from 'vitest';
import { signInAs } from '../testing/account';
import * as conversations from './conversations';
import { replaceState, state } from './live-state';
import { blankState } from './state-fields';

beforeEach(() => replaceState(blankState()));

test('each account sees its own conversations, and nothing is lost at a change', () => {
  const guests = conversations.newConversation();
  signInAs('a@example.com');
  const first = conversations.newConversation();
  signInAs('b@example.com');
  expect(conversations.visibleConversations()).toEqual([]);
  expect(conversations.activeConversation()).toBeNull();
  signInAs('a@example.com');
  expect(conversations.visibleConversations()).toEqual([first]);
  // A guest has no account to sync with, so only the conversation made after signing in starts as
  // "dirty".
  expect([guests.syncState, first.syncState]).toEqual(['never', 'dirty']);
});

test('an unused conversation is used before another is made', () => {
  const unused = conversations.newConversation();
  const used = conversations.newConversation();
  conversations.addMessage(used.id, 'user', 'مرحبا');
  // The very same object must come back, moved from behind the used one to the front and made
  // active.
  expect(conversations.openUnused()).toBe(unused);
  expect([state.conversations, state.activeConversationId]).toEqual([[unused, used], unused.id]);
  conversations.addMessage(unused.id, 'user', 'أهلا');
  expect(conversations.openUnused().messages).toEqual([]);
  expect(state.conversations).toHaveLength(3);
  // Still empty, but public now, so it no longer counts as untouched and a private one is made
  // instead.
  conversations.setConversationVisibility(state.activeConversationId, 'public');
  expect(conversations.openUnused().visibility).toBe('private');
});

test('the first thing that the user writes names the conversation, without half a character', () => {
  const { id } = conversations.newConversation();
  conversations.addMessage(id, 'bexaro', 'أهلاً');
  // The emoji takes two UTF-16 units, the 40th and 41st. The limit of 40 would split it, so the
  // title ends after 39 letters.
  conversations.addMessage(id, 'user', `${'a'.repeat(39)}😀 and more`);
  conversations.addMessage(id, 'user', 'later');
  expect(conversations.getConversation(id)?.title).toBe('a'.repeat(39));
});

test('the trash unpins, keeps the archive mark and refuses other changes', () => {
  signInAs('a@example.com');
  const conversation = conversations.newConversation();
  conversations.pinConversation(conversation.id);
  conversations.archiveConversation(conversation.id);
  conversations.trashConversation(conversation.id);
  expect(conversation).toMatchObject({ trashed: true, pinned: false, archived: true });
  // Pinning and unarchiving are refused in the trash, which is why the archive mark is still there
  // after the restore.
  expect(conversations.pinConversation(conversation.id)).toBe(false);
  expect(conversations.unarchiveConversation(conversation.id)).toBe(false);
  conversations.restoreConversation(conversation.id);
  expect(conversation).toMatchObject({ trashed: false, archived: true, deletedAt: null });
  expect(state.audit.map((entry) => entry.action)).toContain('استعادة محادثة من السلة');
});

// Only the language is a change that goes out with the sync here; the other two leave the state as
// it was.
test.each([
  ['language', conversations.setConversationLang, 'en', 'dirty'],
  ['visibility', conversations.setConversationVisibility, 'public', 'clean'],
  ['owner', conversations.setConversationOwner, 'c@example.com', 'clean'],
])('a new %s leaves the conversation as the sync needs it', (_, change, value, syncState) => {
  signInAs('a@example.com');
  const conversation = conversations.newConversation();
  // A new conversation of an account is already "dirty", so it is set to "clean" first to make the
  // mark of the change visible.
  conversation.syncState = 'clean';
  expect(change(conversation.id, value)).toBe(true);
  expect(conversation.syncState).toBe(syncState);
  expect(change('missing', value)).toBe(false);
});
