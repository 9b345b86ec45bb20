import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { noteAccountChange } from '../../../store/account';
import { notePlatformBack } from './platform-back';
import { cameOf } from './tried-again';
import { sendUnsent, sentAgain } from './unsent';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each([
  { status: 0, byItself: 1 },
  { status: 403, byItself: 0 },
])(
  'what failed with status $status goes $byItself times by itself, and in any case when the platform is back and before a sign-out',
  async ({ status, byItself }) => {
    let isDue = true;
    const send = vi.fn(async () => told(cameOf({ status })));
    const told = sentAgain({ isDue: () => isDue, send });
    await send();
    await vi.advanceTimersByTimeAsync(6000);
    expect(send).toHaveBeenCalledTimes(1 + byItself);
    notePlatformBack();
    await sendUnsent();
    expect(send).toHaveBeenCalledTimes(3 + byItself);
    isDue = false;
    notePlatformBack();
    await sendUnsent();
    expect(send).toHaveBeenCalledTimes(3 + byItself);
  },
);

test('who has signed in during a sign-out sends nothing with it', async () => {
  const due = new Set(['goal', 'deposit']);
  const [goal, deposit] = [vi.fn(async () => due.delete('goal')), vi.fn(async () => noteAccountChange())];
  sentAgain({ isDue: () => due.has('goal'), send: goal });
  sentAgain({ isDue: () => due.has('deposit'), send: deposit });
  await sendUnsent();
  expect(deposit).toHaveBeenCalledOnce();
  due.clear();
});
