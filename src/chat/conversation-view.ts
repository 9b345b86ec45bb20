import { html, nothing, render } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import { t } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import { screens } from '../shell/screens';
import { applyWelcomeTitle } from '../shell/welcome';
import type { ChatMessage } from '../store/app-state';
import { activeConversation } from '../store/conversations';
import { isGuest } from '../store/roles';
import { bubble } from './bubble';

const DRAWN_MESSAGES = 100;
/** Within this distance from its end the log follows new messages. */
const NEAR_END_PX = 80;

/** Draws the open conversation, and decides what else the home screen shows around it. */
export function renderChat(): void {
  const conversation = activeConversation();
  const messages = conversation?.messages ?? [];
  const empty = messages.length === 0;
  for (const id of ['welcomeCard', 'suggestions']) byId(id).hidden = !empty;
  byId('guestChatNotice').hidden = !isGuest();

  const follow = distanceToEnd() <= NEAR_END_PX;
  const drawn = messages.slice(-DRAWN_MESSAGES);
  const previous = (place: number): ChatMessage | undefined => drawn[place - 1];
  render(
    html`
      ${messages.length > DRAWN_MESSAGES ? html`<p class="msg sys">${t('showingLast100')}</p>` : nothing}
      ${
        conversation &&
        repeat(
          drawn,
          (message) => message.id,
          (message, place) => bubble(message, conversation, previous(place)?.role !== 'bexaro'),
        )
      }
      ${drawn.some(awaitsReply) ? typingBubble() : nothing}`,
    byId('chatLog'),
  );
  if (follow) scrollChatToBottom();
  else updateScrollBottomBtn();
}

export function scrollChatToBottom(): void {
  const scroll = byId('homeScroll');
  scroll.scrollTop = scroll.scrollHeight;
  updateScrollBottomBtn();
}

/** Offers the way back to the newest message while the user reads older ones. */
export function updateScrollBottomBtn(): void {
  const reading = distanceToEnd() > NEAR_END_PX && (activeConversation()?.messages.length ?? 0) > 0;
  byId('scrollBottomBtn').hidden = !reading;
}

function distanceToEnd(): number {
  const { scrollHeight, scrollTop, clientHeight } = byId('homeScroll');
  return scrollHeight - scrollTop - clientHeight;
}

/** A reply will come without the user's doing. */
function awaitsReply({ status, underWay, refused }: ChatMessage): boolean {
  return underWay === true || (status === 'waiting' && !refused);
}

function typingBubble() {
  return html`<div class="msg bexaro typing" role="img" aria-label=${t('avatarWorking')}><i></i><i></i><i></i></div>`;
}

screens.home.draw = () => {
  applyWelcomeTitle();
  renderChat();
};
