/*
 * Lists the user's public conversations and files, each with a button that makes it private.
 * Conversations come straight from the store, while files are fetched each time the room opens and
 * are kept by the remote view. Both lists go through arrangedRows: a handler first announces that
 * its row may leave, then starts the change, and the row is later drawn with a note in place of
 * vanishing. For files the change runs as an account action that rereads the list afterwards.
 */
import { html, nothing, type TemplateResult } from 'lit-html';
import { changeVisibility } from '../../organiser/chats/visibility';
import type { PublicReviewFile } from '../../platform/endpoints/files';
import { act } from '../../shell/kit/account/act';
import { listReply } from '../../shell/kit/account/remote-source';
import { arrangedRows } from '../../shell/kit/arranged-rows';
import type { Left } from '../../shell/kit/arrangement';
import { busy } from '../../shell/kit/busy';
import { t } from '../../shell/kit/language';
import { remoteView } from '../../shell/kit/remote-view';
import { emptyNote, listRow, rowButton } from '../../shell/kit/rows';
import { openChat } from '../../shell/open-chat';
import { rooms } from '../../shell/rooms';
import { redrawScreen } from '../../shell/screens';
import type { Conversation } from '../../store/app-state';
import { visibleConversations } from '../../store/conversations';
import { recordsOf } from '../../util/record';

/**
 * Keeps which file ids have a request under way, so that fileRow can show its button as running.
 */
const hiding = busy(redrawScreen);
const conversationRows = arrangedRows<Conversation>(redrawScreen);
const fileRows = arrangedRows<PublicReviewFile>(redrawScreen);

const files = remoteView({
  // Without a platform the optional call gives undefined, and listReply has to judge that as well
  // as a real answer.
  read: () => listReply(window.BexaroPlatform?.fetchPublicReview(), 'files'),
  content: (reply) => fileRows.view(recordsOf(reply.files), fileRow, emptyNote(t('publicReviewEmpty'))),
  guestNote: 'publicReviewGuestFiles',
  failed: 'publicReviewLoadFailed',
  redraw: redrawScreen,
});

/** All that others can see of the user, and the way to take it back. */
rooms.publicReview.onOpen = () => void files.load();
rooms.publicReview.content = () => html`
  <p class="note">${t('publicReviewIntro')}</p>
  <h2>${t('publicReviewChats')}</h2>
  <div id="publicChats">${conversationRows.view(publicConversations(), conversationRow, emptyNote(t('publicReviewEmpty')))}</div>
  ${visibleConversations().some(({ visibilityUnknown }) => visibilityUnknown) ? html`<p class="note">${t('publicReviewUnknown')}</p>` : nothing}
  <h2>${t('publicReviewFiles')}</h2>
  <div id="publicFiles">${files.view()}</div>`;

/**
 * Trashed conversations can still carry visibility 'public', so they are left out explicitly.
 */
function publicConversations() {
  return visibleConversations().filter(({ visibility, trashed }) => visibility === 'public' && !trashed);
}

function conversationRow(conversation: Conversation, left?: Left): TemplateResult {
  const title = conversation.title || t('newChat');
  const makePrivate = () => {
    // Has to come before the change: once visibility is 'private', publicConversations no longer
    // returns this conversation.
    conversationRows.mayLeave(conversation, 'moved');
    changeVisibility(conversation, 'private');
  };
  return listRow({
    icon: 'public',
    title,
    details: t('items', { n: conversation.messages.length }),
    onTap: () => openChat(conversation.id),
    controls: rowButton(t('conversationMakePrivate'), makePrivate, { of: title }),
    left,
  });
}

function fileRow(file: PublicReviewFile, left?: Left): TemplateResult {
  const { id, name, mime } = file;
  // A file without a name is shown, and named to its button, by its id.
  return listRow({
    icon: 'public',
    title: name || String(id),
    details: mime,
    controls: rowButton(t('conversationMakePrivate'), () => hide(file), {
      running: hiding.isRunning(id),
      of: name || String(id),
    }),
    left,
  });
}

/**
 * Makes one file private on the platform. The row is announced as leaving before the request, and
 * the file id is the key under which hiding counts it as running.
 */
function hide(file: PublicReviewFile): void {
  const { id } = file;
  fileRows.mayLeave(file, 'moved');
  void act(hiding, {
    key: id,
    send: () => window.BexaroPlatform?.setFileVisibility(id, 'private'),
    done: 'visibilityFilePrivate',
    failed: 'genericFailNote',
    after: files.load,
    onAccount: {
      read: files.load,
      // Judges by the reread list whether the change took hold: with f1 still listed the answer is
      // false, with an empty list it is true.
      wasMade: () => recordsOf(files.source.reply?.files).every((file) => file.id !== id),
    },
  });
}
