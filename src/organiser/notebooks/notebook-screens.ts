import { html } from 'lit-html';
import { drawerEntries } from '../../shell/drawer';
import { t } from '../../shell/kit/language';
import { facts } from '../../shell/kit/row-texts';
import { emptyNote, listRow, rowList } from '../../shell/kit/rows';
import { rooms } from '../../shell/rooms';
import { screens, showScreen } from '../../shell/screens';
import type { Notebook } from '../../store/app-state';
import { conversationVisible, getConversation } from '../../store/conversations';
import { state } from '../../store/live-state';
import { displayDate } from '../../util/time';
import { chatList } from '../chats/chat-list';
import { notebookForm } from './notebook-form';

/** The notebook that its screen shows. */
let currentNotebookId: string | undefined;

drawerEntries.newNotebook.open = () => notebookForm();
drawerEntries.notebooks.each = () =>
  state.notebooks.map(({ id, title }) => ({
    label: title,
    open: () => showScreen('notebook', { id }),
    isShown: id === currentNotebookId,
  }));

screens.notebooks.content = () => html`
  <div id="notebooksList">${notebookRows()}</div>
  <button id="newNotebookBtn" class="btn main wide" @click=${() => notebookForm()}>${t('newNotebook')}</button>`;

/** The same list inside the house. */
rooms.notebook.content = () => html`
  <div>${notebookRows()}</div>
  <button class="btn main wide" @click=${() => notebookForm()}>${t('newNotebook')}</button>`;

screens.notebook.onOpen = ({ id }) => {
  currentNotebookId = id ?? currentNotebookId;
};
screens.notebook.title = () => currentNotebook()?.title ?? t('notebooks');
screens.notebook.content = () => {
  const notebook = currentNotebook();
  const chats = (notebook?.chatIds ?? []).flatMap((id) => getConversation(id) ?? []);
  const shown = chats.filter((conversation) => !conversation.trashed && conversationVisible(conversation));
  return html`<div id="notebookChats">${
    shown.length || !notebook ? chatList(shown) : emptyNote(t('notebookEmpty'))
  }</div>`;
};

function notebookRows() {
  const { notebooks } = state;
  if (notebooks.length === 0) return emptyNote(t('notebookEmpty'));
  return rowList(notebooks, notebookRow);
}

function notebookRow({ id, title, chatIds, createdAt }: Notebook) {
  return listRow({
    title,
    details: facts(t('items', { n: chatIds.length }), displayDate(createdAt)),
    icon: 'notebook',
    onTap: () => showScreen('notebook', { id }),
  });
}

function currentNotebook(): Notebook | undefined {
  return state.notebooks.find(({ id }) => id === currentNotebookId);
}
