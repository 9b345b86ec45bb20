import { html, nothing, type TemplateResult } from 'lit-html';
import { changeVisibility } from '../../organiser/chats/visibility';
import type { PublicReviewFile } from '../../platform/endpoints/files';
import { act } from '../../shell/kit/act';
import { busy } from '../../shell/kit/busy';
import { t } from '../../shell/kit/language';
import { listReply } from '../../shell/kit/remote-source';
import { remoteView } from '../../shell/kit/remote-view';
import { emptyNote, listRow, rowButton, rowList } from '../../shell/kit/rows';
import { openChat } from '../../shell/open-chat';
import { rooms } from '../../shell/rooms';
import { redrawScreen } from '../../shell/screens';
import { visibleConversations } from '../../store/conversations';
import { recordsOf } from '../../util/record';

const hiding = busy(redrawScreen);

const files = remoteView({
  read: () => listReply(window.BexaroPlatform?.fetchPublicReview(), 'files'),
  content: (reply) => publicRows(recordsOf(reply.files), fileRow),
  guestNote: 'publicReviewGuestFiles',
  failed: 'publicReviewLoadFailed',
  redraw: redrawScreen,
});

/** All that others can see of the user, and the way to take it back. */
rooms.publicReview.onOpen = () => void files.load();
rooms.publicReview.content = () => html`
  <p class="note">${t('publicReviewIntro')}</p>
  <h2>${t('publicReviewChats')}</h2>
  <div id="publicChats">${publicRows(publicConversations(), (conversation) =>
    listRow({
      icon: 'public',
      title: conversation.title || t('newChat'),
      details: t('items', { n: conversation.messages.length }),
      onTap: () => openChat(conversation.id),
      controls: rowButton(t('conversationMakePrivate'), () => changeVisibility(conversation, 'private'), {
        of: conversation.title || t('newChat'),
      }),
    }),
  )}</div>
  ${visibleConversations().some(({ visibilityUnknown }) => visibilityUnknown) ? html`<p class="note">${t('publicReviewUnknown')}</p>` : nothing}
  <h2>${t('publicReviewFiles')}</h2>
  <div id="publicFiles">${files.view()}</div>`;

function publicConversations() {
  return visibleConversations().filter(({ visibility, trashed }) => visibility === 'public' && !trashed);
}

function publicRows<Item extends { id: unknown }>(items: Item[], row: (item: Item) => TemplateResult) {
  if (items.length === 0) return emptyNote(t('publicReviewEmpty'));
  return rowList(items, row);
}

function fileRow({ id, name, mime }: PublicReviewFile): TemplateResult {
  return listRow({
    icon: 'public',
    title: name || String(id),
    details: mime,
    controls: rowButton(t('conversationMakePrivate'), () => hide(id), {
      running: hiding.isRunning(id),
      of: name || String(id),
    }),
  });
}

function hide(id: string): void {
  void act(hiding, {
    key: id,
    send: () => window.BexaroPlatform?.setFileVisibility(id, 'private'),
    done: 'visibilityFilePrivate',
    failed: 'genericFailNote',
    after: files.load,
    onAccount: {
      read: files.load,
      wasMade: () => recordsOf(files.source.reply?.files).every((file) => file.id !== id),
    },
  });
}
