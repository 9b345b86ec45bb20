import { openDialog } from '../../shell/kit/dialog';
import { textField } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { menuRows } from '../../shell/kit/menu';
import { recordForm } from '../../shell/kit/record-form';
import { renderAll } from '../../shell/redraw';
import { toastDoor } from '../../shell/toast-door';
import type { Notebook } from '../../store/app-state';
import { state } from '../../store/live-state';
import { addChatToNotebook, addNotebook } from './notebooks';

/** Asks for a name and makes the notebook; `after` gets it. */
export function notebookForm(after?: (notebook: Notebook) => void): void {
  const fields = { title: textField('newNotebook', { required: true, placeholder: 'notebookNamePh' }) };
  recordForm('newNotebook', fields, ({ title }) => {
    const notebook = addNotebook(title);
    toastDoor(t('notebookCreated'), t('openNotebook'), 'notebook', { id: notebook.id });
    renderAll();
    after?.(notebook);
  });
}

/** Asks for the notebook that a conversation goes into. */
export function saveChatToNotebook(conversationId: string): void {
  const add = (notebook: Notebook) => addChatToNotebook(notebook, conversationId);
  if (state.notebooks.length === 0) {
    notebookForm(add);
    return;
  }
  const known = state.notebooks.map((notebook) => ({ label: notebook.title, run: () => add(notebook) }));
  openDialog({
    title: t('saveToNotebook'),
    content: (dialog) =>
      menuRows([...known, { icon: 'add', label: t('newNotebook'), run: () => notebookForm(add) }], dialog),
  });
}
