import { html, nothing } from 'lit-html';
import { openChatAt } from '../../chat/conversation-view';
import { msgDisplayText } from '../../chat/message-text';
import { icon } from '../../shell/kit/icon';
import { t } from '../../shell/kit/language';
import { mixedText } from '../../shell/kit/mixed-text';
import { facts } from '../../shell/kit/row-texts';
import { listRow, rowList } from '../../shell/kit/rows';
import { openChat } from '../../shell/open-chat';
import type { Conversation } from '../../store/app-state';
import type { Passage } from '../../store/conversation-search';
import { categories, workspaces } from '../../store/labels';
import { asText, cut } from '../../util/text';
import { displayDate } from '../../util/time';
import { type ChatAction, chatActionsMenu } from './chat-actions';

/** More than fits on a line; the whole of a long answer would only slow the drawing down. */
const PREVIEW_LENGTH = 160;
/** As much as leaves the found words on the line. */
const BEFORE_FOUND_LENGTH = 16;

/**
 * Conversations, each with its last words, or with what was found in it. A tap leads there; `actions` are what its menu
 * offers.
 */
export function chatList(
  conversations: Conversation[],
  actions: ChatAction[] = [],
  found?: Map<Conversation, Passage | undefined>,
) {
  return rowList(conversations, (conversation) => chatRow(conversation, actions, found?.get(conversation)));
}

function chatRow(conversation: Conversation, actions: ChatAction[], found: Passage | undefined) {
  const { id, pinned, archived, updatedAt, messages, categoryId, workspaceId } = conversation;
  const title = conversation.title || t('newChat');
  return listRow({
    title: html`${mixedText(title)}${pinned ? icon('wall') : nothing}`,
    details: [
      found ? foundText(found) : chatPreview(conversation),
      facts(
        shownDay(updatedAt),
        t('items', { n: messages.length }),
        categories.get(categoryId)?.name,
        workspaces.get(workspaceId)?.name,
        archived && t('chatIsArchived'),
      ),
    ],
    look: 'chat-row',
    brief: true,
    onTap: () => (found ? openChatAt(id, found) : openChat(id)),
    controls: actions.length
      ? html`<button
          class="tap"
          aria-label="${t('chatActions')}: ${title}"
          aria-haspopup="menu"
          @click=${() => chatActionsMenu(conversation, actions)}
        >${icon('tools')}</button>`
      : undefined,
  });
}

function chatPreview({ messages }: Conversation): string {
  for (let place = messages.length - 1; place >= 0; place--) {
    const message = messages[place];
    const text = message && msgDisplayText(message).trim();
    if (text) return cut(text, PREVIEW_LENGTH);
  }
  return t('chatPreviewEmpty');
}

/** The message from the words before those that were sought. */
function foundText({ message, place }: Passage): string {
  const text = asText(message.text);
  const start = place - BEFORE_FOUND_LENGTH;
  if (start <= 0) return cut(text.trimStart(), PREVIEW_LENGTH);
  const before = text.slice(start, place).replace(/^\S*\s+/, '');
  return cut(`…${before}${text.slice(place)}`, PREVIEW_LENGTH);
}

/** The day of a stored time; nothing for one that names no day. */
export function shownDay(time: string): string {
  const day = displayDate(time);
  return /^\d{2}\/\d{2}\/\d{4}$/.test(day) ? day : '';
}
