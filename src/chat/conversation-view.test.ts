import { beforeEach, expect, test } from 'vitest';
import '../style.css';
import type { Conversation } from '../store/app-state';
import { appendMessage, newConversation } from '../store/conversations';
import { showPage } from '../testing/page';
import { followNewest, keepNewestInView, renderChat, updateScrollBottomBtn } from './conversation-view';

const LONG = 'جواب من عدة أسطر\n'.repeat(8);
let conversation: Conversation;

beforeEach(async () => {
  showPage();
  conversation = newConversation();
  for (let place = 0; place < 120; place++) appendMessage(conversation, 'bexaro', LONG);
  renderChat();
  await frame();
});

test('a long conversation opens at its newest message, and its last hundred follow', async () => {
  await frame();
  expect(document.querySelectorAll('[data-msg-id]')).toHaveLength(100);
  expect(newest()).toBeLessThanOrEqual(bottom('#homeScroll'));
});

test('the log follows a new message, unless the user reads older ones', async () => {
  appendMessage(conversation, 'bexaro', LONG);
  renderChat();
  await frame();
  expect(newest()).toBeLessThanOrEqual(bottom('#homeScroll'));

  const scroll = document.querySelector('#homeScroll') as HTMLElement;
  scroll.scrollTop -= 500;
  updateScrollBottomBtn();
  appendMessage(conversation, 'bexaro', LONG);
  renderChat();
  await frame();
  expect(newest()).toBeGreaterThan(bottom('#homeScroll') + 400);

  followNewest();
  renderChat();
  await frame();
  expect(newest()).toBeLessThanOrEqual(bottom('#homeScroll'));
});

test('the newest message stays in view when the keyboard leaves less room', async () => {
  keepNewestInView();
  const scroll = document.querySelector('#homeScroll') as HTMLElement;
  scroll.style.maxHeight = '200px';
  // A scroll of before is told only now, when the end has already moved away.
  updateScrollBottomBtn();
  await frame();
  expect(newest()).toBeLessThanOrEqual(bottom('#homeScroll'));
});

/** Only with a frame does the browser learn the true heights of what came into view. */
function frame(): Promise<void> {
  return new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn)));
}

function newest(): number {
  return bottom('#chatLog > :last-child');
}

function bottom(selector: string): number {
  return document.querySelector(selector)?.getBoundingClientRect().bottom ?? Number.NaN;
}
