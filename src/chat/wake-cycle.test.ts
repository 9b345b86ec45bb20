/*
 * Runs wakeCycle on fake timers against a platform whose answer is the flag `reachable`. Each
 * attempt notes its second since `start`, so a test compares plain lists of times, while
 * `onDeadline` counts the cycles that gave up.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { wakeCycle } from './wake-cycle';

let attempts: number[];
let reachable: boolean;
const start = Date.parse('2027-01-01');
const onDeadline = vi.fn();

beforeEach(() => {
  vi.useFakeTimers({ now: start });
  attempts = [];
  reachable = false;
  onDeadline.mockClear();
});

afterEach(() => vi.useRealTimers());

function cycle() {
  return wakeCycle({
    hasWaiting: (conversation) => conversation !== 'empty',
    isReachable: async () => {
      attempts.push((Date.now() - start) / 1000);
      return reachable;
    },
    onStart: () => {},
    onReachable: () => true,
    onDeadline,
  });
}

const seconds = (count: number) => vi.advanceTimersByTimeAsync(count * 1000);

test('asks every 8 seconds until the deadline, once more after 30 seconds, and then no more', async () => {
  cycle().start('c1');
  await seconds(151);
  // Nineteen attempts run from 0 to 18 × 8 = 144. The one at 152 is the first to fail past the
  // 150-second deadline.
  expect(attempts).toEqual(Array.from({ length: 19 }, (_, index) => index * 8));
  expect(onDeadline).not.toHaveBeenCalled();
  await seconds(30);
  expect(attempts.at(-1)).toBe(152);
  expect(onDeadline).toHaveBeenCalledOnce();
  await seconds(1);
  expect(attempts.at(-1)).toBe(182);
  await seconds(3600);
  // The further cycle began at 182, so its deadline is 332 and its last attempt comes at 334.
  expect(attempts.at(-1)).toBe(182 + 152);
  expect(onDeadline).toHaveBeenCalledTimes(2);
});

test('a further request makes haste, and any number of them during an attempt brings one more', async () => {
  const wake = cycle();
  wake.start('empty');
  expect(attempts).toEqual([]);
  wake.start('c1');
  wake.start('c2');
  wake.start('c1');
  await seconds(3);
  // Both requests that arrive during the attempt at 0 set the same flag, hence a single extra 0.
  expect(attempts).toEqual([0, 0]);
  wake.start('c1');
  await seconds(8);
  // The request at 3 cancels the pause that would have ended at 8.
  expect(attempts).toEqual([0, 0, 3, 11]);
});

test('a turn that fails while the platform answers goes on under the first deadline', async () => {
  reachable = true;
  const wake = cycle();
  wake.start('c1');
  for (let waited = 0; waited < 200; waited += 8) {
    await seconds(0);
    if (onDeadline.mock.calls.length === 0) wake.resume('c1');
    await seconds(8);
  }
  // Leaves out the further cycle, which begins at 182.
  expect(attempts.filter((time) => time <= 152)).toEqual(Array.from({ length: 20 }, (_, index) => index * 8));
  expect(onDeadline).toHaveBeenCalled();
});
