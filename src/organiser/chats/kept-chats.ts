/*
 * Gives the wall and the archive their content, when this module is imported. Both go through one
 * function that differs by a test for what belongs there, the note for an empty list and the
 * actions of a row.
 */
import { html } from 'lit-html';
import { t } from '../../shell/kit/language';
import { emptyNote } from '../../shell/kit/rows';
import { type ScreenName, screens } from '../../shell/screens';
import type { TextKey } from '../../shell/strings';
import type { Conversation } from '../../store/app-state';
import { visibleConversations } from '../../store/conversations';
import { isFirstPullDue } from '../../store/sync/status';
import type { ChatAction } from './chat-actions';
import { chatList } from './chat-list';

/* The lists of conversations that were put aside: what is pinned on the wall, and the archive. */

keptChats('wall', ({ pinned }) => pinned, 'wallEmpty');
// The wall passes no actions, so its rows have no menu button; here a row can be brought back,
// exported or put in the trash.
keptChats('archive', ({ archived }) => archived, 'archiveEmpty', ['unarchive', 'export', 'trash']);

function keptChats(
  name: ScreenName,
  isKept: (conversation: Conversation) => boolean,
  empty: TextKey,
  actions: ChatAction[] = [],
): void {
  // Filters anew at each drawing, so a conversation that was unpinned or brought back is gone from
  // the list after a redraw.
  screens[name].content = () => {
    // The trash outranks both: a pinned or archived conversation in it is not listed.
    const chats = visibleConversations().filter((conversation) => !conversation.trashed && isKept(conversation));
    return html`<div id="${name}List">${chats.length ? chatList(chats, actions) : emptyNote(t(isFirstPullDue() ? 'chatsComing' : empty))}</div>`;
  };
}
