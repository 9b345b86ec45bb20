import type { AccountNotebook } from '../../platform/endpoints/notebooks';
import { t } from '../../shell/kit/language';
import { toastAction, toastNote } from '../../shell/kit/toast';
import { showScreen } from '../../shell/screens';
import { accountMark } from '../../store/account';
import type { Notebook } from '../../store/app-state';
import { state } from '../../store/live-state';
import { save } from '../../store/persistence';
import { isGuest } from '../../store/roles';
import { uid } from '../../util/id';
import { pushFront } from '../../util/list';
import { todayNum } from '../../util/time';

/*
 * Named collections of conversations. They belong to the phone, whoever uses it; the account gets a copy when one is
 * made.
 */

export function addNotebook(title: string, copyOf?: AccountNotebook): Notebook {
  const notebook: Notebook = { id: uid(), title, createdAt: todayNum(), chatIds: [...(copyOf?.chatIds ?? [])] };
  if (copyOf) notebook.serverId = copyOf.id;
  pushFront(state.notebooks, notebook);
  save();
  return notebook;
}

export async function saveNotebookToPlatform(notebook: Notebook): Promise<void> {
  if (isGuest() || !window.BexaroPlatform) return;
  const sameAccount = accountMark();
  try {
    const reply = await window.BexaroPlatform.createNotebookOnPlatform(notebook.title, notebook.chatIds);
    if (!reply?.notebook.id) throw new Error('The account gave no notebook');
    notebook.serverId = reply.notebook.id;
    save();
  } catch {
    if (sameAccount()) toastNote(t('notebookSavedLocalOnly'));
  }
}

export function addChatToNotebook({ id, title, chatIds }: Notebook, conversationId: string): void {
  if (!chatIds.includes(conversationId)) chatIds.push(conversationId);
  save();
  toastAction(t('savedToNotebook', { name: title }), t('openNotebook'), () => showScreen('notebook', { id }));
}

/** Shows a notebook of the account by its copy on this device, which is made at the first time. */
export function openServerNotebook(notebook: AccountNotebook): void {
  const copy = state.notebooks.find(({ serverId }) => serverId === notebook.id);
  const { id } = copy ?? addNotebook(notebook.title, notebook);
  showScreen('notebook', { id });
}
