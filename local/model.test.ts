/*
 * Runs chat turns through `sendChat` against stubs on `window`, which the model looks up at each
 * turn, so a stub alone decides whether the turn ends in a reply, an error or not at all.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { model } from './model';

const question = [{ role: 'user' as const, content: 'Hello' }];

afterEach(() => {
  vi.useRealTimers();
  for (const name of ['BexaroPlatform', 'BexaroStore']) Reflect.deleteProperty(window, name);
});

test('a turn gives the whole reply, or the platform’s own failure', async () => {
  const failure = Object.assign(new Error('Signed out'), { status: 401 });
  const chatFull = vi.fn().mockResolvedValueOnce({ reply: 'Hi', model: 'm' }).mockRejectedValueOnce(failure);
  Object.assign(window, { BexaroPlatform: { chatFull } });
  expect(await model.sendChat(question, {})).toEqual({ text: 'Hi', full: { reply: 'Hi', model: 'm' } });
  await expect(model.sendChat(question, {})).rejects.toBe(failure);
});

test('a question that waited for its photo does not go out for who has signed in since', async () => {
  const chatFull = vi.fn();
  // The owner is read once before the wait for the photo and once after it; two different answers
  // make the turn fail before `chatFull`.
  const currentOwnerEmail = vi.fn().mockReturnValueOnce('salma@example.com').mockReturnValue('omar@example.com');
  Object.assign(window, { BexaroPlatform: { chatFull }, BexaroStore: { currentOwnerEmail } });
  const attachments = [{ id: 'f1', name: 'cat.png', mime: 'image/png', url: 'data:,none' }];
  await expect(model.sendChat(question, { conversationId: 'c1', attachments })).rejects.toMatchObject({ status: 401 });
  expect(chatFull).not.toHaveBeenCalled();
});

test('a turn that the platform never ends fails as a time-out', async () => {
  vi.useFakeTimers();
  Object.assign(window, { BexaroPlatform: { chatFull: () => new Promise(() => {}) } });
  // Attached before the clock moves, so that the rejection finds a handler; the 300,000 ms below
  // then run past the model's limit of 200,000.
  const turn = expect(model.sendChat(question, {})).rejects.toThrow('timeout');
  await vi.advanceTimersByTimeAsync(5 * 60_000);
  await turn;
});
