import { html, nothing } from 'lit-html';
import { msgDisplayText } from '../../chat/message-text';
import { icon } from '../../shell/kit/icon';
import { t } from '../../shell/kit/language';
import { mixedText } from '../../shell/kit/mixed-text';
import { facts } from '../../shell/kit/row-texts';
import { listRow, rowList } from '../../shell/kit/rows';
import { openChat } from '../../shell/open-chat';
import type { Conversation } from '../../store/app-state';
import { categories, workspaces } from '../../store/labels';
import { cut } from '../../util/text';
import { displayDate } from '../../util/time';
import { type ChatAction, chatActionsMenu } from './chat-actions';

/** More than fits on a line; the whole of a long answer would only slow the drawing down. */
const PREVIEW_LENGTH = 160;

/** Conversations, each with its last words. A tap opens one; `actions` are what its menu offers. */
export function chatList(conversations: Conversation[], actions: ChatAction[] = []) {
  return rowList(conversations, (conversation) => chatRow(conversation, actions));
}

function chatRow(conversation: Conversation, actions: ChatAction[]) {
  const { id, pinned, archived, updatedAt, messages, categoryId, workspaceId } = conversation;
  const title = conversation.title || t('newChat');
  return listRow({
    title: html`${mixedText(title)}${pinned ? icon('wall') : nothing}`,
    details: [
      chatPreview(conversation),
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
    onTap: () => openChat(id),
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

/** The day of a stored time; nothing for one that names no day. */
export function shownDay(time: string): string {
  const day = displayDate(time);
  return /^\d{2}\/\d{2}\/\d{4}$/.test(day) ? day : '';
}
