import type { AccountNotebook } from '../../platform/endpoints/notebooks';
import { policies } from '../../shell/kit/account/account-rows';
import { collection } from '../../shell/kit/account/collection';
import { t } from '../../shell/kit/language';
import { showScreen } from '../../shell/screens';
import { toastDoor } from '../../shell/toast-door';
import type { Notebook } from '../../store/app-state';
import { state } from '../../store/live-state';
import { save } from '../../store/persistence';
import { defineRecord } from '../../store/records/define';
import { textOf, textsOf } from '../../util/text';

/**
 * Named collections of conversations. They belong to the phone, whoever uses it; the account gets a copy when one is made,
 * and its others come here when they are opened.
 */
const notebooks = collection({
  list: () => state.notebooks,
  normalize: defineRecord({ title: textOf, chatIds: textsOf }),
  redraw: () => {},
  policy: policies.copied,
  notes: { created: 'notebookSavedLocalOnly', changed: 'notebookSavedLocalOnly' },
  madeOf: ['title', 'chatIds'],
  sameBy: ['title'],
  create: ({ title, chatIds }) =>
    window.BexaroPlatform?.createNotebookOnPlatform(title, chatIds).then((reply) => reply?.notebook),
  changes: {},
  pull: () => window.BexaroPlatform?.fetchNotebooks().then((reply) => reply?.notebooks),
  fieldsOf: ({ title, chatIds }: AccountNotebook) => ({ title, chatIds }),
});

export function addNotebook(title: string): Notebook {
  return notebooks.add({ title });
}

/** Finds on the account what was made there without an answer, or it would be opened from there as another notebook. */
export const settleNotebooks = notebooks.settle;

export function addChatToNotebook({ id, title, chatIds }: Notebook, conversationId: string): void {
  if (!chatIds.includes(conversationId)) chatIds.push(conversationId);
  save();
  toastDoor(t('savedToNotebook', { name: title }), t('openNotebook'), 'notebook', { id });
}

/** Makes the device's copy of a notebook of the account, unless there is one. */
export const copyNotebook = notebooks.take;

/** Shows a notebook of the account by its copy on this device, which is made at the first time. */
export function openServerNotebook(notebook: AccountNotebook): void {
  copyNotebook(notebook);
  showScreen('notebook', { id: copyOf(notebook)?.id });
}

/** The one on this device, which knows what has been put into it since. */
export function copyOf({ id }: AccountNotebook): Notebook | undefined {
  return state.notebooks.find(({ serverId }) => serverId === id);
}
