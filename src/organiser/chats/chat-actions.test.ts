/*
 * Checks the actions on a conversation through the menu that a user taps, and follows them to the
 * stored state, the toast and the calls to the platform. choose opens the menu for the first
 * conversation and taps a label; tap alone answers the dialogs that follow. The platform is a set
 * of mocks put on window before each test, so that a test decides when and how it answers.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { PlatformError } from '../../platform/platform-error';
import { closeDialogs, closeTopDialog } from '../../shell/kit/dialog';
import { t } from '../../shell/kit/language';
import { byId } from '../../shell/kit/page';
import { showScreen } from '../../shell/screens';
import type { TextKey } from '../../shell/strings';
import { noteAccountChange } from '../../store/account';
import { addMessage, archiveConversation, newConversation } from '../../store/conversations';
import { workspaces } from '../../store/labels';
import { replaceState, state } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { noteSyncRound } from '../../store/sync/round-end';
import { signInAs } from '../../testing/account';
import { showPage } from '../../testing/page';
import { type ChatAction, chatActionsMenu } from './chat-actions';
import { workspaceForm } from './label-menus';
import './trash-screen';

const setConversationVisibility = vi.fn();
const saveWorkspaces = vi.fn();
const told = () => byId('toast').textContent ?? '';
/**
 * A timer fires after the promise callbacks already queued, so awaiting this lets chains on
 * settled mocks run to their end.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));

beforeEach(() => {
  closeDialogs();
  showPage();
  vi.resetAllMocks();
  replaceState(blankState());
  signInAs('a@example.com');
  // Modules are loaded once for all the tests here, so the change of account is announced to those
  // that keep something from one test to the next.
  noteAccountChange();
  // Stands for what the account already has from another device; a later save must not lose it.
  const me = async () => ({ user: { workspaces: [{ id: 'there', name: 'من الهاتف الآخر' }] } });
  window.BexaroPlatform = { setConversationVisibility, saveWorkspaces, me } as unknown as Window['BexaroPlatform'];
});

function tap(label: TextKey): void {
  // The last wrap is the dialog on top, so a button with the same label in one beneath it is left
  // alone.
  const buttons = [...document.querySelectorAll<HTMLElement>('.modal-wrap:last-of-type button')];
  // Where no button has the label, nothing is tapped and no error is raised; a later expectation
  // has to notice.
  buttons.find((button) => button.textContent?.trim() === t(label))?.click();
}

function choose(action: ChatAction, label: TextKey) {
  // The first conversation is used again, so repeated choices in one test act on the same one.
  const conversation = state.conversations[0] ?? newConversation();
  chatActionsMenu(conversation, [action]);
  tap(label);
  return conversation;
}

test('what the platform did not take of a conversation’s visibility goes again after each sync round until it does', async () => {
  newConversation().syncState = 'clean';
  let refuse = (_: Error) => {};
  // The first call hangs until refuse is called, and later ones reject at once. That lets the test
  // see the change announced before its failure is.
  setConversationVisibility
    .mockRejectedValue(new Error('asleep'))
    .mockImplementationOnce(() => new Promise((_, reject) => (refuse = reject)));
  const conversation = choose('visibility', 'conversationMakePublic');
  await vi.waitFor(() => expect(told()).toContain(t('visibilityNowPublic')));
  refuse(new Error('asleep'));
  await vi.waitFor(() => expect(told()).toContain(t('visibilitySyncFailed')));
  // This round meets the same refusal, so the change is still owed when the opposite one is
  // chosen.
  noteSyncRound();
  await settled();
  choose('visibility', 'conversationMakePrivate');
  await settled();
  // From here the platform accepts. Two rounds follow, yet one call is expected: only the last
  // choice goes out, and once taken it isn't sent again.
  setConversationVisibility.mockReset().mockResolvedValue({});
  noteSyncRound();
  await settled();
  noteSyncRound();
  expect(setConversationVisibility.mock.calls).toEqual([[conversation.id, 'private']]);
});

test('what is archived is offered the way back from there', () => {
  archiveConversation(newConversation().id);
  expect(choose('archive', 'unarchive').archived).toBe(false);
});

test('a conversation from another phone can be made private, under the identity that the platform has it by', async () => {
  const missing = new PlatformError('المحادثة غير موجودة', 404);
  // Only 'shared' is known to the platform. The conversation's own id gets a 404, which leads to
  // the second call under its clientId.
  setConversationVisibility.mockImplementation(async (id) => {
    if (id !== 'shared') throw missing;
  });
  const conversation = Object.assign(newConversation(), { clientId: 'shared', syncState: 'clean' });
  conversation.visibilityUnknown = true;
  expect(choose('visibility', 'conversationMakePrivate').visibility).toBe('private');
  await settled();
  expect(setConversationVisibility.mock.calls).toEqual([
    [conversation.id, 'private'],
    ['shared', 'private'],
  ]);
  // Once the platform has taken the change, nothing is left to send and the visibility is known.
  expect([conversation.visibilityUnsent, conversation.visibilityUnknown]).toEqual([undefined, undefined]);

  setConversationVisibility.mockReset().mockRejectedValue(missing);
  choose('visibility', 'conversationMakePublic');
  await vi.waitFor(() => expect(told()).toContain(t('visibilitySyncFailed')));
  noteSyncRound();
  await settled();
  // One call for each of the two identities and none from the sync round: what the platform has
  // under neither is not tried again.
  expect(setConversationVisibility).toHaveBeenCalledTimes(2);
  chatActionsMenu(conversation, ['visibility']);
  // Both ways are offered, as the visibility counts as unknown after the refusal.
  expect(document.querySelectorAll('.modal-wrap:last-of-type .row')).toHaveLength(2);
});

test('of two quick changes of the visibility the platform ends with the last', async () => {
  let answer = () => {};
  // Each call puts its own resolver in answer, so answer() settles the latest one.
  setConversationVisibility.mockImplementation(() => new Promise<void>((resolve) => (answer = resolve)));
  const { id } = choose('visibility', 'conversationMakePublic');
  choose('visibility', 'conversationMakePrivate');
  // The second change waits while the first is under way, so the two requests can't overtake each
  // other.
  expect(setConversationVisibility.mock.calls).toEqual([[id, 'public']]);
  answer();
  await settled();
  expect(setConversationVisibility.mock.lastCall).toEqual([id, 'private']);
});

test('a guest’s conversation changes here alone', () => {
  signInAs('');
  expect(choose('visibility', 'conversationMakePublic').visibility).toBe('public');
  expect(setConversationVisibility).not.toHaveBeenCalled();
});

test('a new workspace joins those that the account has from elsewhere', async () => {
  const conversation = choose('workspace', 'setWorkspace');
  // The name is still empty, so this save is refused and the dialog stays for the next one.
  tap('save');
  expect(told()).toContain(t('required'));
  (byId('newLabel') as HTMLInputElement).value = ' المخبز ';
  tap('save');
  const id = workspaces.list()[0]?.id;
  expect(conversation.workspaceId).toBe(id);
  await vi.waitFor(() => expect(saveWorkspaces).toHaveBeenCalledOnce());
  // The list that is sent begins with what the account already had; the new workspace follows it.
  expect(saveWorkspaces.mock.lastCall?.[0].map((one: { id: string }) => one.id)).toEqual(['there', id]);
});

test('a workspace of the same name as another user’s reaches this user’s account too', async () => {
  // Added under the first user, so the name is already known on this device when the second user
  // enters it.
  const theirs = workspaces.add('العمل');
  signInAs('b@example.com');
  noteAccountChange();
  choose('workspace', 'setWorkspace');
  (byId('newLabel') as HTMLInputElement).value = 'العمل';
  tap('save');
  await vi.waitFor(() => expect(saveWorkspaces).toHaveBeenCalledOnce());
  // The first user's id is expected: the workspace is found by its name and used again, and it
  // still has to be sent for the second account.
  expect(saveWorkspaces.mock.lastCall?.[0]).toContainEqual(expect.objectContaining({ id: theirs?.id }));
});

test('with twenty workspaces a further one is refused, and the dialog stays', () => {
  // Numbers 0 to 19 take the twenty places.
  for (let number = 0; number < 20; number++) workspaces.add(`ورشة ${number}`);
  choose('workspace', 'setWorkspace');
  (byId('newLabel') as HTMLInputElement).value = 'ورشة 21';
  tap('save');
  expect(told()).toContain(t('workspacesFull'));
  expect(document.querySelector('.modal')).not.toBeNull();
});

test('a conversation goes to the trash only after a yes, and one that is archived leaves an empty one open', async () => {
  const conversation = newConversation();
  addMessage(conversation.id, 'user', 'مرحبا');
  choose('trash', 'trashChat');
  tap('cancel');
  await settled();
  expect(conversation.trashed).toBe(false);
  choose('archive', 'archiveAction');
  // Archiving starts a new chat, which stands first and is the open one; the archived conversation
  // makes the second.
  expect(state.conversations).toHaveLength(2);
  expect(state.activeConversationId).toBe(state.conversations[0]?.id);
  expect(conversation.archived).toBe(true);
});

test('the account hears at once that a conversation was pinned, trashed and restored', async () => {
  const syncNow = vi.fn(async () => ({ ok: false }));
  window.BexaroPlatform = { syncNow } as unknown as Window['BexaroPlatform'];
  choose('pin', 'pinChat');
  expect(syncNow).toHaveBeenCalledTimes(1);
  choose('trash', 'trashChat');
  // The menu row and the confirming button share a label. The confirmation is on top by now, so
  // this tap is the yes.
  tap('trashChat');
  await vi.waitFor(() => expect(syncNow).toHaveBeenCalledTimes(2));
  showScreen('trash');
  byId('trashList').querySelector('button')?.click();
  // The count runs on from above: one call for the pin, a second for the trash, a third for the
  // way back.
  expect([state.conversations[0]?.trashed, syncNow.mock.calls.length]).toEqual([false, 3]);
});

test('the way back leads out of a new workspace, and a tap beside it does not', () => {
  workspaceForm();
  // A click on the wrap itself is a tap beside the dialog.
  document.querySelector<HTMLElement>('.modal-wrap')?.click();
  expect(document.querySelector('.modal')).not.toBeNull();
  closeTopDialog();
  expect(document.querySelector('.modal')).toBeNull();
});
