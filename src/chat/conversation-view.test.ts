import { expect, test } from 'vitest';
import '../style.css';
import { appendMessage, newConversation } from '../store/conversations';
import { showPage } from '../testing/page';
import { renderChat } from './conversation-view';

test('a long conversation opens at its newest message', async () => {
  showPage();
  const conversation = newConversation();
  for (let place = 0; place < 100; place++) appendMessage(conversation, 'bexaro', 'جواب من عدة أسطر\n'.repeat(8));
  renderChat();
  // Only with the first frame does the browser learn the true heights of what came into view.
  await new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn)));
  const bottom = (selector: string) => document.querySelector(selector)?.getBoundingClientRect().bottom ?? Number.NaN;
  expect(bottom('#chatLog .msg:last-of-type')).toBeLessThanOrEqual(bottom('#homeScroll'));
});
