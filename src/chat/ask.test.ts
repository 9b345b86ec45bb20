/*
 * Checks, with a stubbed model, that a question asked by a button on another screen goes out once,
 * and that the button rests until the answer comes and the toast leads to the conversation.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import '../boot/bridge';
import { byId } from '../shell/kit/page';
import { currentScreen, screens, showScreen } from '../shell/screens';
import { replaceState, state } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { showPage } from '../testing/page';
import { askButton } from './ask';
import type { ModelChatResult } from './model-component';
import { noteModelComponent } from './turn';

const QUESTION = 'أي وثائقي تنتهي قريباً؟';

beforeEach(() => {
  showPage();
  replaceState(blankState());
});

test('a question from another screen goes out once, tells where it is, and can be asked again after the answer', async () => {
  // The promise stays open until the test calls this, which leaves time to see the button at rest.
  let answer = (_: ModelChatResult) => {};
  const sendChat = vi.fn(() => new Promise<ModelChatResult>((resolve) => (answer = resolve)));
  window.BexaroModel = { sendChat };
  noteModelComponent();
  screens.tasks.content = () => askButton('اسأل', QUESTION, 'ask');
  showScreen('tasks');
  const button = () => byId('ask');
  // The clicks run with no await between them; one message and one sendChat call must still come
  // out of all four.
  for (let taps = 0; taps < 4; taps++) button().click();
  await vi.waitFor(() => expect(button().ariaDisabled).toBe('true'));
  expect(state.conversations[0]?.messages).toHaveLength(1);
  expect(byId('toast').textContent).toContain('سؤالك الآن في المحادثة');
  answer({ text: 'جواز السفر' });
  await vi.waitFor(() => expect(button().ariaDisabled).toBe('false'));
  document.querySelector<HTMLElement>('.toast-action')?.click();
  expect(currentScreen).toBe('home');
  expect(byId('chatLog').textContent).toContain('جواز السفر');
  expect(sendChat).toHaveBeenCalledOnce();
});
