import { byId } from '../shell/kit/page';
import { currentScreen } from '../shell/screens';
import type { ChatMessage } from '../store/app-state';
import type { Passage } from '../store/conversation-search';
import { activeConversation } from '../store/conversations';
import { afterFrame } from '../util/async';

/** Within this distance from its end the log follows new messages. */
const NEAR_END_PX = 80;
/** What stays free above the first line of a message that begins at the top of the view. */
const ABOVE_MESSAGE_PX = 8;

/*
 * The log follows new messages while the button to the newest one is hidden. To measure instead, at every drawing, would
 * cost a layout of the whole log.
 */
let lastScrollTop = 0;
let staysInPlace = false;
let wanted = false;

/** Whether a drawing goes to the newest message. One that brings nothing new leaves the user where they are. */
export function goesToNewest(bringsNew: boolean): boolean {
  const goes = wanted || (bringsNew && isFollowing());
  wanted = false;
  return goes;
}

/** The next drawing shows the newest message, wherever the user was reading. */
export function followNewest(): void {
  wanted = true;
  offerNewest(false);
}

function isFollowing(): boolean {
  return !staysInPlace && byId('scrollBottomBtn').hidden === true;
}

/** Goes to the end, but no further than the first line of a reply that is longer than the view. */
export function showNewest(): void {
  scrollChatToBottom();
  const reply = newestMessage();
  if (!reply?.matches('.bexaro')) return;
  const scroll = byId('homeScroll');
  const hidden = scroll.getBoundingClientRect().top + ABOVE_MESSAGE_PX - reply.getBoundingClientRect().top;
  if (hidden <= 0) return;
  scroll.scrollTop -= hidden;
  lastScrollTop = scroll.scrollTop;
  offerNewest(hidden > NEAR_END_PX);
  stayThisFrame();
}

/** Brings a message to the top of the view, or the line of it that was sought where that would lie below the view. */
export function showPassage({ message, place }: Passage): void {
  const bubble = lineOf(message);
  if (!bubble) return;
  const scroll = byId('homeScroll');
  const view = scroll.getBoundingClientRect();
  const toTop = (part: Element) => part.getBoundingClientRect().top - view.top - ABOVE_MESSAGE_PX;
  const line = bubble.querySelectorAll('.text > div')[message.text.slice(0, place).split('\n').length - 1];
  const isFar = line && line.getBoundingClientRect().bottom - toTop(bubble) > view.bottom;
  scroll.scrollTop += toTop(isFar ? line : bubble);
  lastScrollTop = scroll.scrollTop;
  stayThisFrame();
}

/** The element of a message in the log. */
export function lineOf({ id }: ChatMessage): HTMLElement | undefined {
  return linesOfLog().find(({ dataset }) => (dataset.msgId ?? dataset.sysId) === id);
}

function linesOfLog(): HTMLElement[] {
  return [...byId('chatLog').querySelectorAll<HTMLElement>(':scope > :is([data-msg-id], [data-sys-id])')];
}

function newestMessage(): Element | null {
  let line = byId('chatLog').lastElementChild;
  while (line && !line.matches('[data-msg-id]')) line = line.previousElementSibling;
  return line;
}

export function scrollChatToBottom(): void {
  const scroll = byId('homeScroll');
  scroll.scrollTop = scroll.scrollHeight;
  lastScrollTop = scroll.scrollTop;
  offerNewest(false);
}

/** Offers the way back to the newest message once the user went up to older ones. */
export function updateScrollBottomBtn(): void {
  const { scrollTop } = byId('homeScroll');
  if (distanceToEnd() <= NEAR_END_PX) {
    // The messages get its room. That is no reason to go to their end.
    if (!isFollowing()) stayThisFrame();
    offerNewest(false);
  }
  // The end also moves away by itself, when the keyboard opens or a picture has loaded.
  else if (scrollTop < lastScrollTop) offerNewest(Boolean(activeConversation()?.messages.length));
  lastScrollTop = scrollTop;
}

/**
 * Keeps the newest message in view, and what stands below it, when the keyboard opens, the composer grows, a picture has
 * loaded or a suggestion comes late.
 */
export function keepNewestInView(): void {
  const scroll = byId('homeScroll');
  const observer = new ResizeObserver(() => {
    if (currentScreen === 'home' && isFollowing() && activeConversation()?.messages.length) scrollChatToBottom();
  });
  for (const part of [scroll, ...scroll.children]) observer.observe(part);
}

/** What the user unfolds grows downwards from where they tapped. */
export function inPlace(change: () => void): void {
  stayThisFrame();
  change();
}

/** What comes above or below the drawn messages moves none of them. */
export function belowNew(change: () => void): void {
  const [line] = linesOfLog();
  const top = () => line?.getBoundingClientRect().top ?? 0;
  const before = top();
  inPlace(change);
  byId('homeScroll').scrollTop += top() - before;
}

/** The log grows now, and its end is not where the user looks. */
function stayThisFrame(): void {
  staysInPlace = true;
  afterFrame(() => {
    staysInPlace = false;
    offerNewest(distanceToEnd() > NEAR_END_PX);
  });
}

function distanceToEnd(): number {
  const { scrollHeight, scrollTop, clientHeight } = byId('homeScroll');
  return scrollHeight - scrollTop - clientHeight;
}

/** Setting `hidden` would style the page anew even where it says so already, and this runs several times in a frame. */
function offerNewest(offered: boolean): void {
  byId('scrollBottomBtn').toggleAttribute('hidden', !offered);
}
