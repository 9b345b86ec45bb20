import { html } from 'lit-html';
import { confirmDelete, confirmDialog } from '../../shell/kit/dialogs';
import { t } from '../../shell/kit/language';
import { emptyNote, listRow, rowButton, rowList } from '../../shell/kit/rows';
import { screens } from '../../shell/screens';
import type { Conversation } from '../../store/app-state';
import { restoreConversation, visibleConversations } from '../../store/conversations';
import { deleteForGood, emptyTrash } from '../../store/trash';
import { shownDay } from './chat-list';
import { finish } from './finish';

screens.trash.content = () => {
  const chats = visibleConversations().filter(({ trashed }) => trashed);
  return html`
    <div id="trashList">${chats.length ? rowList(chats, trashRow) : emptyNote(t('trashEmpty'))}</div>
    <button id="emptyTrashBtn" class="btn danger wide" ?hidden=${chats.length === 0} @click=${emptyAll}>
      ${t('emptyTrash')}
    </button>`;
};

function trashRow({ id, title, updatedAt }: Conversation) {
  const of = title || t('newChat');
  return listRow({
    title: of,
    details: shownDay(updatedAt),
    controls: [
      rowButton(
        t('restore'),
        () => {
          restoreConversation(id);
          finish('saved');
        },
        { of },
      ),
      rowButton(
        t('deletePermanent'),
        async () => {
          if (!(await confirmDelete())) return;
          deleteForGood(id);
          finish();
        },
        { look: 'danger', of },
      ),
    ],
  });
}

async function emptyAll(): Promise<void> {
  if (!(await confirmDialog(t('emptyTrash'), t('emptyTrashConfirm'), t('emptyTrash'), 'danger'))) return;
  emptyTrash();
  finish('saved');
}
