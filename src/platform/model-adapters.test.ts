/*
 * Checks both chat functions for the model component, first with the platform's own chat behind a
 * fake host, then with another chat put in its place. The replacement is made on `published`, the
 * object that `chatFull` consults through the window.
 */
import { afterEach, expect, test } from 'vitest';
import { fakeHost } from './fake-host';
import { published } from './index';
import { chat, chatFull } from './model-adapters';

const said = [
  { role: 'user', content: 'first' },
  { role: 'user', content: 'second' },
  { role: 'assistant', content: 'reply' },
] as const;
const messages = [...said];

const own = published.chat;
// Without putting the own chat back, `chatFull` would go on using the replacement in later tests.
afterEach(() => {
  published.chat = own;
  delete window.BexaroNative;
});

test('the last thing that the user wrote is answered', async () => {
  const sent = fakeHost({ 'POST /api/vorla/guest-chat': [{ body: { reply: 'أهلاً', model: 'm' } }] });
  expect(await chat(messages)).toBe('أهلاً');
  expect(await chatFull(messages)).toEqual({ available: true, reply: 'أهلاً', model: 'm' });
  // The command is "second", the last entry by the user, although the assistant's reply stands
  // after it; the history holds all three.
  expect(JSON.parse(sent[0]?.body ?? '')).toMatchObject({ command: 'second', history: said });
  delete window.BexaroNative;
  await expect(chat(messages)).rejects.toThrow('الشات داخل التطبيق يتطلب نقطة شات — بانتظارها');
});

test("a chat put in the place of the platform's gives a text and no actions", async () => {
  published.chat = async () => 'محلي';
  expect(await chatFull(messages)).toMatchObject({ reply: 'محلي', source: 'local', model: 'بكسارو', actions: [] });
  published.chat = async () => '';
  await expect(chatFull(messages)).rejects.toThrow('لم يصل رد مكتمل');
});
