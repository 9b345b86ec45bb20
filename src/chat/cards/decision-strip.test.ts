import { beforeEach, expect, test, vi } from 'vitest';
import '../../style.css';
import { notePlatformBack } from '../../shell/kit/account/platform-back';
import { noteAccountChange } from '../../store/account';
import { appendMessage, newConversation } from '../../store/conversations';
import { addDecisionCards } from '../../store/decision-cards';
import { replaceState, state } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { showPage } from '../../testing/page';
import { renderChat } from '../conversation-view';
import { keepNewestInView } from '../log-scroll';
import './decision-strip';

const answerDecision = vi.fn();
const fetchOpenDecisions = vi.fn();
const strip = () => document.getElementById('decisionCardsStrip') as HTMLElement;
const tap = (selector: string) => strip().querySelector<HTMLElement>(selector)?.click();
const lost = () => Promise.reject(Object.assign(new Error(), { status: 0 }));

beforeEach(() => {
  showPage();
  replaceState(blankState());
  signInAs('a@example.com');
  noteAccountChange();
  answerDecision.mockReset();
  fetchOpenDecisions.mockReset().mockReturnValue(new Promise(() => {}));
  window.BexaroPlatform = { answerDecision, fetchOpenDecisions } as unknown as Window['BexaroPlatform'];
  newConversation();
  addDecisionCards([{ id: 'q1', question: 'متى؟', options: ['صباحًا', 'مساءً'] }]);
  renderChat();
});

test('a half-written answer survives a redraw and a new question, and two taps send it once', async () => {
  answerDecision.mockResolvedValue({});
  tap('[data-dec-option="مساءً"]');
  write('  بعد الثامنة ');
  addDecisionCards([{ id: 'q2', question: 'أين؟' }]);
  renderChat();
  expect(strip().querySelector('.dec-selected')?.textContent).toContain('مساءً');
  const save = strip().querySelector<HTMLElement>('[data-dec-save="q1"]');
  save?.click();
  save?.click();
  expect(answerDecision).toHaveBeenCalledExactlyOnceWith('q1', { choice: 'مساءً', note: 'بعد الثامنة' });
  await vi.waitFor(() => expect(strip().textContent).toContain('حُفظت الإجابة على حسابك'));
});

test('an answer that the platform did not get goes again by itself', async () => {
  answerDecision.mockImplementationOnce(lost).mockResolvedValue({});
  write('غدًا');
  tap('[data-dec-save]');
  expect(state.decisionCards).toMatchObject([{ note: 'غدًا', savedLocally: true }]);
  await vi.waitFor(() => expect(strip().querySelector('[data-dec-retry]')).not.toBeNull());
  notePlatformBack();
  notePlatformBack();
  await vi.waitFor(() => expect(state.decisionCards).toMatchObject([{ savedLocally: false }]));
  expect(answerDecision).toHaveBeenCalledTimes(2);
});

test('an answer stays with its account when another one comes in the middle', async () => {
  let refuse = () => {};
  answerDecision.mockReturnValue(
    new Promise((_, reject) => {
      refuse = () => reject(new Error());
    }),
  );
  write('سرّ');
  tap('[data-dec-save]');
  signInAs('b@example.com');
  noteAccountChange();
  refuse();
  renderChat();
  await new Promise((settled) => setTimeout(settled));
  expect(strip().hidden).toBe(true);
  expect(document.getElementById('toast')?.classList.contains('show')).toBe(false);
  expect(state.decisionCards).toMatchObject([{ ownerEmail: 'a@example.com', note: 'سرّ', savedLocally: true }]);
});

test('a list that was asked for before a reply does not take its question away', async () => {
  let answer = (_: unknown[]) => {};
  fetchOpenDecisions.mockReturnValue(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  const loading = window.BexaroDecisionCards.reload();
  addDecisionCards([{ id: 'q2', question: 'أين؟' }]);
  answer([{ id: 'q1', question: 'متى؟' }]);
  await loading;
  expect(state.decisionCards.map(({ id }) => id)).toEqual(['q1', 'q2']);
});

test('below messages ten questions are one line, until the user unfolds them', () => {
  addDecisionCards(Array.from({ length: 9 }, (_, place) => ({ id: `more${place}`, question: 'سؤال' })));
  const conversation = newConversation();
  for (const text of ['مرحبا', 'أهلًا']) appendMessage(conversation, 'user', text);
  renderChat();
  expect(strip().offsetHeight).toBeLessThan(60);
  tap('.strip-fold');
  expect(strip().querySelectorAll('[data-decision-card]')).toHaveLength(10);
  appendMessage(conversation, 'bexaro', 'رد');
  renderChat();
  expect(strip().querySelectorAll('[data-decision-card]')).toHaveLength(10);
  appendMessage(conversation, 'user', 'سؤال جديد');
  renderChat();
  expect(strip().querySelectorAll('[data-decision-card]')).toHaveLength(0);
});

test('who answers a card stays there when the keyboard opens or a reply comes', async () => {
  keepNewestInView();
  addDecisionCards(Array.from({ length: 9 }, (_, place) => ({ id: `more${place}`, question: 'سؤال' })));
  const conversation = newConversation();
  for (let place = 0; place < 20; place++) appendMessage(conversation, 'user', 'رسالة');
  renderChat();
  await frame();
  tap('.strip-fold');
  await frame();
  const top = () => strip().querySelector('[data-dec-note]')?.getBoundingClientRect().top;
  const before = top();
  (document.getElementById('homeScroll') as HTMLElement).style.maxHeight = '250px';
  await frame();
  expect(top()).toBe(before);
  const height = document.getElementById('chatLog')?.offsetHeight ?? 0;
  appendMessage(conversation, 'bexaro', 'رد');
  renderChat();
  await frame();
  expect(document.getElementById('chatLog')?.offsetHeight).toBeGreaterThan(height);
  expect(Math.abs((top() ?? 0) - (before ?? 0))).toBeLessThan(100);
});

function frame(): Promise<void> {
  return new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn, 20)));
}

function write(text: string): void {
  const note = strip().querySelector('[data-dec-note]') as HTMLTextAreaElement;
  note.value = text;
  note.dispatchEvent(new Event('input', { bubbles: true }));
}
