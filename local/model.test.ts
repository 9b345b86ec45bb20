import { afterEach, expect, test, vi } from 'vitest';
import { model } from './model';

const question = [{ role: 'user' as const, content: 'Hello' }];

afterEach(() => {
  vi.useRealTimers();
  Reflect.deleteProperty(window, 'BexaroPlatform');
});

test('a turn gives the whole reply, or the platform’s own failure', async () => {
  const failure = Object.assign(new Error('Signed out'), { status: 401 });
  const chatFull = vi.fn().mockResolvedValueOnce({ reply: 'Hi', model: 'm' }).mockRejectedValueOnce(failure);
  Object.assign(window, { BexaroPlatform: { chatFull } });
  expect(await model.sendChat(question, {})).toEqual({ text: 'Hi', full: { reply: 'Hi', model: 'm' } });
  await expect(model.sendChat(question, {})).rejects.toBe(failure);
});

test('a turn that the platform never ends fails as a time-out', async () => {
  vi.useFakeTimers();
  Object.assign(window, { BexaroPlatform: { chatFull: () => new Promise(() => {}) } });
  const turn = expect(model.sendChat(question, {})).rejects.toThrow('timeout');
  await vi.advanceTimersByTimeAsync(5 * 60_000);
  await turn;
});
