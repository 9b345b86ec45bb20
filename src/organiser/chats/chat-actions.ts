import { confirmDialog } from '../../shell/kit/dialogs';
import type { IconName } from '../../shell/kit/icon';
import { t } from '../../shell/kit/language';
import { type MenuRow, openMenu } from '../../shell/kit/menu';
import { toastSaved } from '../../shell/kit/toast';
import { startChat } from '../../shell/open-chat';
import { renderAll } from '../../shell/redraw';
import type { TextKey } from '../../shell/strings';
import type { Conversation } from '../../store/app-state';
import {
  archiveConversation,
  pinConversation,
  trashConversation,
  unarchiveConversation,
} from '../../store/conversations';
import { exportChatMenu } from './export-menu';
import { categoryMenu, workspaceMenu } from './label-menus';
import { toggleVisibility } from './visibility';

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
  visibility: {
    icon: 'public',
    label: ({ visibility }) => (visibility === 'public' ? 'conversationMakePrivate' : 'conversationMakePublic'),
    run: toggleVisibility,
  },
  archive: { icon: 'archive', label: () => 'archiveAction', run: archive },
  unarchive: { icon: 'archive', label: () => 'unarchive', run: unarchive },
  trash: { icon: 'trash', label: () => 'trashChat', run: trash },
} satisfies Record<string, Action>;

export type ChatAction = keyof typeof actions;

export function chatActionsMenu(conversation: Conversation, names: ChatAction[]): void {
  openMenu(
    t('chatActions'),
    names.map((name) => actionRow(conversation, name)),
  );
}

export function actionRow(conversation: Conversation, name: ChatAction): MenuRow {
  const { icon, label, run }: Action = actions[name];
  return { icon, label: t(label(conversation)), run: () => run(conversation) };
}

function togglePin({ id, pinned }: Conversation): void {
  pinConversation(id, !pinned);
  finish(pinned ? 'unpinned' : 'pinned');
}

function archive({ id }: Conversation): void {
  archiveConversation(id);
  startChat();
  finish('archived');
}

function unarchive({ id }: Conversation): void {
  unarchiveConversation(id);
  finish('unarchived');
}

async function trash({ id }: Conversation): Promise<void> {
  if (!(await confirmDialog(t('confirmTitle'), t('trashConfirm'), t('trashChat')))) return;
  trashConversation(id);
  finish('trashed');
}

function finish(outcome: TextKey): void {
  toastSaved(outcome);
  renderAll();
}
