import { html, nothing, render } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import { t } from '../shell/kit/language';
import { byId, leadTo } from '../shell/kit/page';
import { emptyNote } from '../shell/kit/rows';
import { openChat } from '../shell/open-chat';
import { onRedraw } from '../shell/redraw';
import { currentScreen, screens } from '../shell/screens';
import type { TextKey } from '../shell/strings';
import { applyWelcomeTitle } from '../shell/welcome';
import type { ChatMessage, Conversation } from '../store/app-state';
import type { Passage } from '../store/conversation-search';
import { activeConversation, awaitsReply, openConversations } from '../store/conversations';
import { isGuest } from '../store/roles';
import { isFirstPullDue } from '../store/sync/status';
import { afterFrame } from '../util/async';
import { guarded } from '../util/guard';
import { speech } from '../voice/speech';
import { bubble } from './bubble';
import { startPendingTicker } from './countdown';
import { sayArrived } from './heard';
import { drawHomeStrips, homeReads } from './home-strips';
import { belowNew, followNewest, goesToNewest, lineOf, showNewest, showPassage } from './log-scroll';
import { isSelected } from './selection';

const DRAWN_MESSAGES = 100;
/** As many as fill the view. A conversation opens with them, and the rest is drawn when they are on screen. */
const FIRST_MESSAGES = 12;
/** So many of the newest are always laid out: the log's end lies where they say, and none of them is near the view. */
const NEWEST_MESSAGES = 20;

/** The conversation in the log. */
let shown: Conversation | null = null;
let newest: string | undefined;
/** The rest of an opened conversation is still to be drawn. */
let opening = false;
/** The first message in the log, once the user has asked for older ones or was led to one. */
let oldest: ChatMessage | undefined;
/** What this drawing leads to. */
let sought: Passage | undefined;
/** What the log holds of the conversation so far, while it grows from there. */
let part: { from: number; to: number } | undefined;

/** Draws the open conversation, and decides what else the home screen shows around it. */
export function renderChat(): void {
  const conversation = activeConversation();
  const messages = conversation?.messages ?? [];
  const empty = messages.length === 0;
  for (const id of ['welcomeCard', 'suggestions']) byId(id).hidden = !empty;
  byId('chatTools').hidden = empty;
  byId('guestChatNotice').hidden = !isGuest();

  const opens = conversation !== shown;
  const bringsNew = messages.at(-1)?.id !== newest;
  const leadsTo = sought && messages.includes(sought.message) ? sought : undefined;
  const goes = (goesToNewest(bringsNew) || opens || opening) && !leadsTo;
  const last = newest;
  shown = conversation;
  newest = messages.at(-1)?.id;
  opening = opens && !leadsTo && messages.length > FIRST_MESSAGES;
  // Who reads the newest message has done with the oldest.
  if (goes) oldest = part = undefined;
  if (leadsTo) beginAt(leadsTo.message, messages);
  const first = firstDrawn(messages);
  const drawn = opening ? messages.slice(-FIRST_MESSAGES) : messages.slice(part?.from ?? first, part?.to);
  byId('chatLog').ariaLabel = conversation?.title || t('newChat');
  drawLog(
    drawn,
    () => html`
      ${first > 0 ? olderLine(messages.length - first) : nothing}
      ${conversation && !empty ? repeat(drawn, keyOf, bubbleIn(conversation, drawn)) : emptyNote(t(emptyChatText()))}
      ${drawn.some(awaitsReply) ? typingBubble() : nothing}`,
  );
  startPendingTicker();
  for (const read of homeReads) guarded(read);
  drawHomeStrips();
  if (empty) {
    followNewest();
    if (opens) byId('homeScroll').scrollTop = 0;
  } else if (leadsTo) {
    showPassage(leadsTo);
  } else if (goes) {
    // Out of sight nothing can be measured: the home screen goes there when it shows again.
    if (currentScreen === 'home') showNewest();
    else followNewest();
  }
  if (!opens && newest !== last) sayArrived(messages, last);
  if (opening) afterFrame(renderChat);
  speech.endElsewhere();
}

/** Opens a conversation at one of its messages, however old that is. */
export function openChatAt(id: string, passage: Passage): void {
  sought = passage;
  openChat(id);
  sought = undefined;
  // A screen reader goes on there.
  leadTo(lineOf(passage.message));
  afterFrame(drawFurther);
}

function beginAt(message: ChatMessage, messages: ChatMessage[]): void {
  oldest = message;
  const from = Math.max(0, Math.min(messages.indexOf(message), messages.length - FIRST_MESSAGES));
  part = { from, to: from + FIRST_MESSAGES };
}

/** Years of messages may follow the one that was sought: each frame draws a hundred more of them. */
function drawFurther(): void {
  if (!part) return;
  const messages = shown?.messages ?? [];
  const to = part.to + DRAWN_MESSAGES;
  part = to < messages.length ? { from: firstDrawn(messages), to } : undefined;
  belowNew(renderChat);
  afterFrame(drawFurther);
}

/** While the log still grows, its end is not the newest message. */
export function endGrowing(): void {
  if (!part) return;
  followNewest();
  renderChat();
}

/** Draws a hundred older messages above those in the log. */
export function showOlder(): void {
  const messages = activeConversation()?.messages ?? [];
  oldest = messages[Math.max(0, firstDrawn(messages) - DRAWN_MESSAGES)];
  belowNew(renderChat);
}

function firstDrawn(messages: ChatMessage[]): number {
  const usual = Math.max(0, messages.length - DRAWN_MESSAGES);
  const asked = oldest ? messages.indexOf(oldest) : -1;
  return asked < 0 ? usual : Math.min(asked, usual);
}

function olderLine(shownNow: number) {
  const text = shownNow === DRAWN_MESSAGES ? t('showingLast100') : t('showingLast', { n: shownNow });
  return html`<button class="msg sys" data-show-older>${text} <b>${t('showMore')}</b></button>`;
}

/** What is said where the open conversation holds nothing yet. */
export function emptyChatText(): TextKey {
  if (isFirstPullDue()) return 'chatsComing';
  return openConversations().some(({ messages }) => messages.length) ? 'newChatHint' : 'noChatYet';
}

function keyOf({ id }: ChatMessage): string {
  return id;
}

/** Messages that hold something that can't be drawn. */
const faulty = new WeakSet<ChatMessage>();

/** A faulty message is left out: it must stop neither the others nor the turn that is to start. */
function drawLog(drawn: ChatMessage[], content: () => unknown): void {
  const log = byId('chatLog');
  if (guarded(() => render(content(), log))) return;
  render(nothing, log);
  const bubbleOf = bubbleIn(shown as Conversation, drawn);
  for (const [place, message] of drawn.entries()) {
    if (!guarded(() => render(bubbleOf(message, place), document.createElement('div')))) faulty.add(message);
  }
  render(content(), log);
}

function bubbleIn(conversation: Conversation, drawn: ChatMessage[]) {
  return (message: ChatMessage, place: number) =>
    faulty.has(message)
      ? nothing
      : bubble(message, {
          conversation,
          look: lookOf(drawn, place),
          question: () => questionOf(conversation, drawn, place),
        });
}

/** What a message answers. Where nobody has noted that, it is what the user last asked for above it. */
function questionOf({ messages }: Conversation, drawn: ChatMessage[], place: number): ChatMessage | undefined {
  const asked = drawn[place]?.requestId;
  const isQuestion = ({ role, text, attach }: ChatMessage) => role === 'user' && !attach && text.trim() !== '';
  return messages.find(({ id }) => id === asked) ?? drawn.slice(0, place).findLast(isQuestion);
}

/** The classes that a message has by its place among the drawn ones. */
function lookOf(drawn: ChatMessage[], place: number): string {
  const firstInGroup = drawn[place]?.role === 'bexaro' && drawn[place - 1]?.role !== 'bexaro';
  const older = place < drawn.length - NEWEST_MESSAGES;
  const selected = isSelected(drawn[place]?.id ?? '');
  return `${firstInGroup ? 'first-in-group' : ''} ${older ? 'older' : ''} ${selected ? 'msg-selected' : ''}`;
}

function typingBubble() {
  return html`<div class="msg bexaro typing" role="img" aria-label=${t('avatarWorking')}><i></i><i></i><i></i></div>`;
}

screens.home.draw = () => {
  applyWelcomeTitle();
  renderChat();
};

// Behind another screen too, or the log would still hold what the account before has said.
onRedraw(() => currentScreen === 'home' || renderChat());
