/*
 * Builds the menu of what can be done with a conversation. The caller names the actions; offered
 * turns each name into those that fit the conversation's present state, and actionRow makes a menu
 * row of each. Pinning, archiving and trashing change the store first and then call finish with a
 * word for what was done, while the other actions hand the conversation to a menu of their own or
 * to changeVisibility.
 */
import { confirmDialog } from '../../shell/kit/dialogs';
import type { IconName } from '../../shell/kit/icon';
import { t } from '../../shell/kit/language';
import { type MenuRow, openMenu } from '../../shell/kit/menu';
import { startChat } from '../../shell/open-chat';
import type { TextKey } from '../../shell/strings';
import type { Conversation } from '../../store/app-state';
import {
  archiveConversation,
  pinConversation,
  trashConversation,
  unarchiveConversation,
} from '../../store/conversations';
import { exportChatMenu } from './export-menu';
import { finish } from './finish';
import { categoryMenu, workspaceMenu } from './label-menus';
import { changeVisibility } from './visibility';

interface Action {
  icon: IconName;
  label: (conversation: Conversation) => TextKey;
  run: (conversation: Conversation) => unknown;
}

/** What can be done with a conversation. */
const actions = {
  pin: { icon: 'wall', label: ({ pinned }) => (pinned ? 'unpinChat' : 'pinChat'), run: togglePin },
  export: { icon: 'download', label: () => 'exportChat', run: exportChatMenu },
  category: { icon: 'category', label: () => 'setCategory', run: categoryMenu },
  workspace: { icon: 'workspace', label: () => 'setWorkspace', run: workspaceMenu },
  makePublic: {
    icon: 'public',
    label: () => 'conversationMakePublic',
    run: (chat) => changeVisibility(chat, 'public'),
  },
  makePrivate: {
    icon: 'public',
    label: () => 'conversationMakePrivate',
    run: (chat) => changeVisibility(chat, 'private'),
  },
  archive: { icon: 'archive', label: () => 'archiveAction', run: archive },
  unarchive: { icon: 'archive', label: () => 'unarchive', run: unarchive },
  trash: { icon: 'trash', label: () => 'trashChat', run: trash },
} satisfies Record<string, Action>;

/** `visibility` stands for the way to the other one, and for both ways where this phone doesn't know which it is. */
export type ChatAction = keyof typeof actions | 'visibility';

export function chatActionsMenu(conversation: Conversation, names: ChatAction[]): void {
  openMenu(
    t('chatActions'),
    names.flatMap((name) => offered(conversation, name)).map((name) => actionRow(conversation, name)),
  );
}

export function actionRow(conversation: Conversation, name: keyof typeof actions): MenuRow {
  // `satisfies` keeps the narrow type of each entry, such as a label that takes no argument.
  // Widening to Action lets the same two calls fit them all.
  const { icon, label, run }: Action = actions[name];
  return { icon, label: t(label(conversation)), run: () => run(conversation) };
}

/**
 * Gives a list because 'visibility' can stand for two actions. 'archive' becomes 'unarchive' for a
 * conversation that is already archived, so callers needn't check.
 */
function offered(conversation: Conversation, name: ChatAction): (keyof typeof actions)[] {
  if (name === 'visibility') return visibilityActions(conversation);
  return [name === 'archive' && conversation.archived ? 'unarchive' : name];
}

function visibilityActions({ visibility, visibilityUnknown }: Conversation): (keyof typeof actions)[] {
  if (visibilityUnknown) return ['makePublic', 'makePrivate'];
  return [visibility === 'public' ? 'makePrivate' : 'makePublic'];
}

function togglePin({ id, pinned }: Conversation): void {
  pinConversation(id, !pinned);
  // pinned was read before the store changed, so it tells the former state: a conversation that
  // was pinned is now 'unpinned'.
  finish(pinned ? 'unpinned' : 'pinned');
}

function archive({ id }: Conversation): void {
  archiveConversation(id);
  // Leaves the user in a chat other than the one just archived, which may have been open.
  startChat();
  finish('archived');
}

function unarchive({ id }: Conversation): void {
  unarchiveConversation(id);
  finish('unarchived');
}

async function trash({ id }: Conversation): Promise<void> {
  // Without a yes the conversation stays as it was, and finish is not called.
  if (!(await confirmDialog(t('confirmTitle'), t('trashConfirm'), t('trashChat')))) return;
  trashConversation(id);
  finish('trashed');
}
