/*
 * Measures the chat log in a real layout: what is drawn, where the view stands, and what moves
 * when messages, strips or the keyboard change the room. Each test starts with 120 long messages,
 * more than the hundred that the log usually holds. The log settles over several frames, so a test
 * changes something, waits for `frame()` and only then compares positions. The style sheet is
 * imported because those positions depend on it.
 */
import { beforeEach, expect, test } from 'vitest';
import '../style.css';
import { renderAll } from '../shell/redraw';
import { showScreen } from '../shell/screens';
import type { ChatMessage, Conversation } from '../store/app-state';
import { appendMessage, newConversation } from '../store/conversations';
import { signInAs } from '../testing/account';
import { showPage } from '../testing/page';
import { openChatAt, renderChat } from './conversation-view';
import { followNewest, keepNewestInView, scrollChatToBottom, updateScrollBottomBtn } from './log-scroll';
import { onLogTap } from './log-taps';
import { hideChatNote, showChatDone } from './stage';

/**
 * Eight lines, so that a few messages overflow the view, and six of these texts in one message are
 * longer than the view.
 */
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
  // The log opens with twelve messages and draws the rest after a frame, so the count of a hundred
  // is true only once that has happened.
  await frame();
  expect(document.querySelectorAll('[data-msg-id]')).toHaveLength(100);
  expect(newest()).toBeLessThanOrEqual(bottom('#homeScroll'));
});

test('older messages come a hundred at a time, and move nothing on view, until the user is back at the newest', async () => {
  for (let place = 0; place < 100; place++) appendMessage(conversation, 'bexaro', LONG);
  renderChat();
  const scroll = document.querySelector('#homeScroll') as HTMLElement;
  scroll.scrollTop = 0;
  // Called directly, so that the log knows at once that the user has left the newest message.
  updateScrollBottomBtn();
  await frame();
  // Of 220 messages this is number 120, counted from zero: the topmost one drawn, right below the
  // line for older ones.
  const first = `[data-msg-id="${conversation.messages.at(-100)?.id}"]`;
  const before = topOf(first);
  const line = () => document.querySelector<HTMLElement>('[data-show-older]');
  // The page's static bindings are not set up in this test, so the tap handler is attached by
  // hand, for one click.
  line()?.addEventListener('click', onLogTap, { once: true });
  line()?.click();
  await frame();
  await frame();
  expect(topOf(first)).toBeCloseTo(before, 0);
  // The log now begins at message 20, which leaves 200 of the 220 in it.
  expect(line()?.textContent).toContain('200');
  expect(document.querySelectorAll('[data-msg-id]')).toHaveLength(200);
  appendMessage(conversation, 'bexaro', 'رد');
  renderChat();
  // The start of the log stays pinned to the same message, so a new reply makes it longer instead
  // of pushing an old one out.
  expect(document.querySelectorAll('[data-msg-id]')).toHaveLength(201);
  followNewest();
  renderChat();
  // Going back to the newest releases that pin, and the usual hundred are left.
  expect(document.querySelectorAll('[data-msg-id]')).toHaveLength(100);
});

// The three places differ in what must be drawn. From 0 all 220 are needed, from 20 the last 200.
// Message 215 is already among the last hundred, so the count stays at 100.
test.each([0, 20, 215])(
  'message %i of 220 opens at the top of the view, and the log grows to the newest around it',
  async (place) => {
    for (let count = 0; count < 100; count++) appendMessage(conversation, 'bexaro', LONG);
    keepNewestInView();
    const message = conversation.messages[place] as ChatMessage;
    openChatAt(conversation.id, { message, place: 0 });
    const top = () => topOf(`[data-msg-id="${message.id}"]`) - topOf('#homeScroll');
    expect(top()).toBeCloseTo(8, 0);
    // Message 0 opens with twelve messages, and each frame adds a hundred: up to 112, up to 212,
    // then the rest. Five frames are therefore enough, and the sought message must not move
    // meanwhile.
    for (let count = 0; count < 5; count++) await frame();
    expect(top()).toBeCloseTo(8, 0);
    expect(document.querySelectorAll('[data-msg-id]')).toHaveLength(Math.max(100, 220 - place));
    followNewest();
    renderChat();
    expect(document.querySelectorAll('[data-msg-id]')).toHaveLength(100);
    expect(newest()).toBeLessThanOrEqual(bottom('#homeScroll'));
  },
);

test('of a message longer than the view, the line that was sought is in view', () => {
  const message = appendMessage(conversation, 'bexaro', `${LONG.repeat(6)}السبّاك أبو علي\n${LONG.repeat(6)}`);
  // The place points into the middle of the line, after 48 others; what must come to the top is
  // the whole line, with the same gap of 8 pixels.
  openChatAt(conversation.id, { message, place: message.text.indexOf('أبو') });
  const line = [...document.querySelectorAll('.text > div')].find(({ textContent }) => textContent?.includes('السبّاك'));
  expect((line?.getBoundingClientRect().top ?? 0) - topOf('#homeScroll')).toBeCloseTo(8, 0);
});

test('a message shows when it was said by the clock of all phones, and none where only the day is known', () => {
  // Month 2 is March, as months count from zero. The date is built in local time, so the clock
  // reads 09:05 in every time zone.
  const createdAt = new Date(2026, 2, 1, 9, 5).toISOString();
  // Both messages have the same `createdAt`. Only the one with `at` may show a time, and it must
  // be that of `createdAt`, not of `at`.
  const times = [{ at: Date.now() }, { at: undefined }].map((own) => {
    Object.assign(appendMessage(conversation, 'user', 'مرحبا'), { ...own, createdAt });
    renderChat();
    return document.querySelector('#chatLog > :last-child time')?.textContent;
  });
  expect(times).toEqual(['09:05', undefined]);
});

test('the log follows a new message, unless the user reads older ones', async () => {
  appendMessage(conversation, 'bexaro', LONG);
  renderChat();
  await frame();
  expect(newest()).toBeLessThanOrEqual(bottom('#homeScroll'));

  const scroll = document.querySelector('#homeScroll') as HTMLElement;
  // Far enough up to count as reading older messages; the view must then stay there when a new one
  // arrives.
  scroll.scrollTop -= 500;
  updateScrollBottomBtn();
  appendMessage(conversation, 'bexaro', LONG);
  renderChat();
  await frame();
  // The view was 500 pixels above the end and the new message came below that, so its end must
  // still be far out of view.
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

test('a suggestion that comes late pushes no button off the view', async () => {
  // Both strips get content, but only the buttons are shown at first. The suggestions stay hidden
  // until the view has settled at the end.
  const [late, buttons] = ['proactiveIdeas', 'customButtonsStrip'].map((id) => document.getElementById(id));
  for (const strip of [late, buttons]) strip?.append('زر');
  buttons?.removeAttribute('hidden');
  renderChat();
  keepNewestInView();
  await frame();
  // Takes up room only now, without any redraw of the chat, so the view has to follow the change
  // of size by itself.
  late?.removeAttribute('hidden');
  await frame();
  expect(bottom('#customButtonsStrip')).toBeLessThanOrEqual(bottom('#homeScroll'));
});

test('a reply longer than the view shows its first line, and stays there when the keyboard opens', async () => {
  keepNewestInView();
  appendMessage(conversation, 'bexaro', LONG.repeat(6));
  renderChat();
  await frame();
  const top = () =>
    (document.querySelector('#chatLog > :last-child')?.getBoundingClientRect().top ?? 0) - topOf('#homeScroll');
  expect(top()).toBeGreaterThanOrEqual(0);
  expect(top()).toBeLessThan(20);
  // The view stands at the reply's first line, so its end lies further down and the button that
  // leads there must be offered.
  expect(document.getElementById('scrollBottomBtn')?.hidden).toBe(false);
  // Less height stands for the open keyboard. Keeping the end in view, as for a short message,
  // would push the first line out here.
  (document.querySelector('#homeScroll') as HTMLElement).style.maxHeight = '200px';
  await frame();
  expect(top()).toBeLessThan(20);
});

test('a long reply that came while another screen was shown has its first line in view', async () => {
  keepNewestInView();
  showScreen('settings');
  await frame();
  appendMessage(conversation, 'bexaro', LONG.repeat(6));
  // Drawn while the home screen is hidden and nothing can be measured, so the move to the reply
  // has to wait until that screen shows again.
  renderChat();
  await frame();
  showScreen('home');
  await frame();
  await frame();
  expect(topOf('#chatLog > :last-child')).toBeGreaterThanOrEqual(topOf('#homeScroll'));
});

test('behind another screen the log keeps nothing of the account before', () => {
  showScreen('settings');
  signInAs('rana@example.com');
  renderAll();
  // The redraw happened behind the settings, and the messages of the account before must be gone
  // without the home screen being opened.
  expect(document.querySelectorAll('[data-msg-id]')).toHaveLength(0);
  // Puts the account and the screen back for the tests that follow.
  signInAs('');
  showScreen('home');
});

test('the first line shows also where little more than the view is needed', async () => {
  keepNewestInView();
  const scroll = document.querySelector('#homeScroll') as HTMLElement;
  appendMessage(conversation, 'bexaro', LONG);
  const height = () => document.querySelector('#chatLog > :last-child')?.getBoundingClientRect().height ?? 0;
  renderChat();
  // Makes the view 20 pixels lower than one message. The next one has the same text, so showing
  // its end would cut off its first line.
  scroll.style.maxHeight = `${height() - 20}px`;
  await frame();
  appendMessage(conversation, 'bexaro', LONG);
  renderChat();
  await frame();
  await frame();
  expect(topOf('#chatLog > :last-child')).toBeGreaterThanOrEqual(topOf('#homeScroll'));
});

test('who has read a long reply to its end stays there when the log is drawn again', async () => {
  appendMessage(conversation, 'bexaro', LONG.repeat(6));
  renderChat();
  scrollChatToBottom();
  // Nothing new has come since the user scrolled to the end, so this drawing must not lead back to
  // the reply's first line.
  renderChat();
  await frame();
  expect(newest()).toBeLessThanOrEqual(bottom('#homeScroll'));
});

test('what is unfolded grows downwards, and the end of a reply moves nothing', async () => {
  keepNewestInView();
  const steps = Array.from({ length: 20 }, (_, place) => ({ label: `خطوة ${place}`, status: 'done' as const }));
  const { id } = appendMessage(conversation, 'bexaro', 'رد', { thinking: { activityId: null, steps } });
  renderChat();
  await frame();
  const before = topOf(`[data-think-toggle="${id}"]`);
  document.querySelector(`[data-think-toggle="${id}"]`)?.addEventListener('click', onLogTap, { once: true });
  document.querySelector<HTMLElement>(`[data-think-toggle="${id}"]`)?.click();
  await frame();
  await frame();
  expect(document.querySelector('.think-steps')?.checkVisibility()).toBe(true);
  // Compared exactly: the toggle may not shift at all when twenty steps unfold beneath it.
  expect(topOf(`[data-think-toggle="${id}"]`)).toBe(before);
  showChatDone();
  // The note is shown and hidden once before measuring, so that the composer's place is compared
  // between a hidden and a visible note.
  hideChatNote();
  const composer = topOf('.composer');
  showChatDone();
  expect(topOf('.composer')).toBe(composer);
});

/** Only with a frame does the browser learn the true heights of what came into view. */
function frame(): Promise<void> {
  // A frame's callbacks run before the browser lays it out and paints it. The timeout set inside
  // lets the promise resolve only after that work.
  return new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn)));
}

function topOf(selector: string): number {
  // A missing element gives NaN, which fails every comparison by size, so a wrong selector can't
  // pass for a position there.
  return document.querySelector(selector)?.getBoundingClientRect().top ?? Number.NaN;
}

function newest(): number {
  // The last child is whatever stands at the end of the log; where a reply is awaited, that is the
  // typing bubble and not a message.
  return bottom('#chatLog > :last-child');
}

function bottom(selector: string): number {
  return document.querySelector(selector)?.getBoundingClientRect().bottom ?? Number.NaN;
}
