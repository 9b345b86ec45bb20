import { html } from 'lit-html';
import { arrangedRows } from '../../shell/kit/arranged-rows';
import type { Left } from '../../shell/kit/arrangement';
import { confirmDelete, confirmDialog } from '../../shell/kit/dialogs';
import { t } from '../../shell/kit/language';
import { emptyNote, listRow, rowButton } from '../../shell/kit/rows';
import { redrawScreen, screens } from '../../shell/screens';
import type { Conversation } from '../../store/app-state';
import { restoreConversation, visibleConversations } from '../../store/conversations';
import { deleteForGood, emptyTrash } from '../../store/trash';
import { shownDay } from './chat-list';
import { finish } from './finish';

const rows = arrangedRows<Conversation>(redrawScreen);

screens.trash.content = () => {
  const chats = visibleConversations().filter(({ trashed }) => trashed);
  return html`
    <div id="trashList">${rows.view(chats, trashRow, emptyNote(t('trashEmpty')))}</div>
    <button id="emptyTrashBtn" class="btn danger wide" ?hidden=${chats.length === 0} @click=${emptyAll}>
      ${t('emptyTrash')}
    </button>`;
};

function trashRow(conversation: Conversation, left?: Left) {
  const { id, title, updatedAt } = conversation;
  const of = title || t('newChat');
  return listRow({
    title: of,
    details: shownDay(updatedAt),
    controls: [
      rowButton(
        t('restore'),
        () => {
          rows.mayLeave(conversation, 'moved');
          restoreConversation(id);
          finish('saved');
        },
        { of },
      ),
      rowButton(
        t('deletePermanent'),
        async () => {
          if (!(await confirmDelete())) return;
          rows.mayLeave(conversation, 'deleted');
          deleteForGood(id);
          finish();
        },
        { look: 'danger', of },
      ),
    ],
    left,
  });
}

async function emptyAll(): Promise<void> {
  if (!(await confirmDialog(t('emptyTrash'), t('emptyTrashConfirm'), t('emptyTrash'), 'danger'))) return;
  emptyTrash();
  finish('saved');
}
