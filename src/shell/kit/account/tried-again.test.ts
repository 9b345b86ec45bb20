import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { signInAs } from '../../../testing/account';
import { once } from './once';
import { opening } from './opening-reads';
import { remoteSource } from './remote-source';

let isHidden = false;

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(document, 'hidden', 'get').mockImplementation(() => isHidden);
  signInAs('a@example.com');
});

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

function look(isLooking: boolean): void {
  isHidden = !isLooking;
  document.dispatchEvent(new Event('visibilitychange'));
}

test('a pull without an answer is made again at growing distances, while somebody looks, and until it has worked', async () => {
  const pull = vi.fn(async () => false);
  once(pull)();
  for (const [seconds, times] of [
    [4, 1],
    [2, 2],
    [10, 2],
    [6, 3],
  ] as const) {
    await vi.advanceTimersByTimeAsync(seconds * 1000);
    expect(pull).toHaveBeenCalledTimes(times);
  }
  look(false);
  await vi.advanceTimersByTimeAsync(3_600_000);
  expect(pull).toHaveBeenCalledTimes(3);
  pull.mockResolvedValue(true);
  look(true);
  await vi.advanceTimersByTimeAsync(3_600_000);
  expect(pull).toHaveBeenCalledTimes(4);
});

test.each([
  { status: 0, times: 2 },
  { status: 503, times: 2 },
  { status: 403, times: 1 },
  { status: 401, times: 1 },
])('after status $status an open place has asked $times times', async ({ status, times }) => {
  const read = vi.fn(async () => Promise.reject({ status }));
  const source = remoteSource(read, () => {});
  opening(source.load);
  await vi.advanceTimersByTimeAsync(6000);
  expect(read).toHaveBeenCalledTimes(times);
  // Nobody waits for what a closed place has read.
  opening(() => {});
  await vi.advanceTimersByTimeAsync(3_600_000);
  expect(read).toHaveBeenCalledTimes(times);
});
