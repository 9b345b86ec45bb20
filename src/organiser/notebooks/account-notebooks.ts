import type { AccountNotebook } from '../../platform/endpoints/notebooks';
import { t } from '../../shell/kit/language';
import { remoteView } from '../../shell/kit/remote-view';
import { facts } from '../../shell/kit/row-texts';
import { emptyNote, listRow, rowList } from '../../shell/kit/rows';
import { toast } from '../../shell/kit/toast';
import { currentScreen, redrawScreen, screenMark } from '../../shell/screens';
import { displayDate } from '../../util/time';
import { localPinFor } from '../space-pins';
import { pinButton, pinOpeners } from '../space-view';
import { copyOf, openServerNotebook, settleNotebooks } from './notebooks';

/** The notebooks that the account holds, from any device. */
export const accountNotebooks = remoteView({
  async read() {
    await settleNotebooks();
    return (await window.BexaroPlatform?.fetchNotebooks())?.notebooks ?? null;
  },
  content: (notebooks: AccountNotebook[]) =>
    notebooks.length ? rowList(notebooks, notebookRow) : emptyNote(t('libraryNotebooksEmpty')),
  guestNote: 'libraryNotebooksGuest',
  failed: 'libraryNotebooksError',
  loading: 'libraryNotebooksLoading',
  redraw: () => {
    if (currentScreen === 'library') redrawScreen();
  },
});

pinOpeners.notebook = async (refId) => {
  const stillHere = screenMark();
  const { source } = accountNotebooks;
  const isRead = await source.load();
  // Of two taps, one has opened it already.
  if (!stillHere()) return;
  const notebook = source.reply?.find(({ id }) => String(id) === refId);
  if (source.failure) toast(t('spaceLoadFailed'));
  else if (isRead && notebook) openServerNotebook(notebook);
  else if (isRead) toast(t('spaceUnavailable'));
};

function notebookRow(notebook: AccountNotebook) {
  const { id, title, chatCount, createdAt } = notebook;
  // The account's number is that of the day on which it got its copy.
  const held = copyOf(notebook)?.chatIds.length ?? chatCount ?? 0;
  return listRow({
    title,
    details: facts(t('items', { n: held }), displayDate(createdAt)),
    icon: 'notebook',
    onTap: () => openServerNotebook(notebook),
    controls: pinButton('notebook', id, title, localPinFor('notebook', id) !== undefined),
  });
}
