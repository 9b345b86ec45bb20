import { html, nothing, render } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import { guarded } from '../shell/kit/guard';
import { t } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import { screens } from '../shell/screens';
import { applyWelcomeTitle } from '../shell/welcome';
import type { ChatMessage, Conversation } from '../store/app-state';
import { activeConversation } from '../store/conversations';
import { isGuest } from '../store/roles';
import { afterFrame } from '../util/async';
import { bubble } from './bubble';

const DRAWN_MESSAGES = 100;
/** As many as fill the view. A conversation opens with them, and the rest is drawn when they are on screen. */
const FIRST_MESSAGES = 12;
/** So many of the newest are always laid out: the log's end lies where they say, and none of them is near the view. */
const NEWEST_MESSAGES = 20;
/** Within this distance from its end the log follows new messages. */
const NEAR_END_PX = 80;

/** The conversation in the log. */
let shown: Conversation | null = null;
let lastScrollTop = 0;

/** Draws the open conversation, and decides what else the home screen shows around it. */
export function renderChat(): void {
  const conversation = activeConversation();
  const messages = conversation?.messages ?? [];
  const empty = messages.length === 0;
  for (const id of ['welcomeCard', 'suggestions']) byId(id).hidden = !empty;
  byId('guestChatNotice').hidden = !isGuest();

  const opens = conversation !== shown;
  shown = conversation;
  const drawn = messages.slice(opens ? -FIRST_MESSAGES : -DRAWN_MESSAGES);
  render(
    html`
      ${messages.length > DRAWN_MESSAGES ? html`<p class="msg sys">${t('showingLast100')}</p>` : nothing}
      ${
        conversation &&
        repeat(
          drawn,
          (message) => message.id,
          // A message that can't be drawn is left out: it must stop neither the others nor the turn that is to start.
          (message, place) => guarded(() => bubble(message, conversation, lookOf(drawn, place))),
        )
      }
      ${drawn.some(awaitsReply) ? typingBubble() : nothing}`,
    byId('chatLog'),
  );
  // The button shows while the user reads older messages. To measure it anew would cost a layout of the whole log.
  const jump = byId('scrollBottomBtn');
  if (empty) {
    jump.hidden = true;
    if (opens) byId('homeScroll').scrollTop = 0;
  } else if (opens || jump.hidden) scrollChatToBottom();
  if (opens && messages.length > FIRST_MESSAGES) afterFrame(renderChat);
}

/** The next drawing shows the newest message, wherever the user was reading. */
export function followNewest(): void {
  byId('scrollBottomBtn').hidden = true;
}

export function scrollChatToBottom(): void {
  const scroll = byId('homeScroll');
  scroll.scrollTop = scroll.scrollHeight;
  lastScrollTop = scroll.scrollTop;
  byId('scrollBottomBtn').hidden = true;
}

/** Offers the way back to the newest message once the user went up to older ones. */
export function updateScrollBottomBtn(): void {
  const { scrollHeight, scrollTop, clientHeight } = byId('homeScroll');
  const jump = byId('scrollBottomBtn');
  if (scrollHeight - scrollTop - clientHeight <= NEAR_END_PX) jump.hidden = true;
  // The end also moves away by itself, when the keyboard opens or a picture has loaded.
  else if (scrollTop < lastScrollTop) jump.hidden = !shown?.messages.length;
  lastScrollTop = scrollTop;
}

/** Keeps the newest message in view when the keyboard opens, the composer grows or a picture has loaded. */
export function keepNewestInView(): void {
  const observer = new ResizeObserver(() => {
    if (shown?.messages.length && byId('scrollBottomBtn').hidden) scrollChatToBottom();
  });
  for (const id of ['homeScroll', 'chatLog']) observer.observe(byId(id));
}

/** The classes that a message has by its place among the drawn ones. */
function lookOf(drawn: ChatMessage[], place: number): string {
  const firstInGroup = drawn[place]?.role === 'bexaro' && drawn[place - 1]?.role !== 'bexaro';
  const older = place < drawn.length - NEWEST_MESSAGES;
  return `${firstInGroup ? 'first-in-group' : ''} ${older ? 'older' : ''}`;
}

/** A reply will come without the user's doing. */
function awaitsReply({ status, underWay, refused, waitExpired }: ChatMessage): boolean {
  return underWay === true || (status === 'waiting' && !refused && !waitExpired);
}

function typingBubble() {
  return html`<div class="msg bexaro typing" role="img" aria-label=${t('avatarWorking')}><i></i><i></i><i></i></div>`;
}

screens.home.draw = () => {
  applyWelcomeTitle();
  renderChat();
};
