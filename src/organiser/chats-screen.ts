/*
 * Draws the list of open conversations under a note on the sync and a button that checks it; a tap
 * on a row opens that conversation.
 */
import { html } from 'lit-html';
import { openChat } from '../shell/drawer';
import { t } from '../shell/kit/language';
import { ownSentence } from '../shell/kit/mixed-text';
import { emptyNote, listRow } from '../shell/kit/rows';
import { screens } from '../shell/screens';
import { openConversations } from '../store/conversations';
import { displayDate } from '../util/time';
import { checkSync } from './sync-check';
import { syncNote } from './sync-note';

/** The account's conversations, the newest first. */
screens.chats.content = () => {
  // Read anew at each draw. An empty list gives a note in place of rows, and a conversation
  // without a title goes by the text for a new chat.
  const chats = openConversations();
  return html`
    <p class="note">${ownSentence(syncNote())}</p>
    <div class="buttons start"><button class="btn" id="syncCheckBtn" @click=${checkSync}>${t('syncCheck')}</button></div>
    ${chats.length === 0 ? emptyNote(t('noChatYet')) : ''}
    <div class="rows">${chats.map(({ id, title, updatedAt }) =>
      listRow({
        title: title || t('newChat'),
        details: displayDate(updatedAt),
        icon: 'chat',
        onTap: () => openChat(id),
      }),
    )}</div>`;
};
