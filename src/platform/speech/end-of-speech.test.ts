/*
 * Checks when the silence watch reports an end, with invented loudness in place of a microphone.
 * Fake timers drive both the interval and the `Date.now()` that the watch compares, so seconds of
 * speech pass at once.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { watchForSilence } from './end-of-speech';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** Syllables of somebody who speaks so loud, with the air between them. */
const speech = (loudness: number) => (ms: number) => loudness * Math.abs(Math.sin(ms / 130));
const SILENCE = () => 0.002;

test.each([
  ['silence', 0.5, SILENCE, 1500],
  ['the radio goes on', 0.5, speech(0.12), 1500],
  ['the radio goes on, for who needs longer for a word', 0.5, speech(0.12), 3000],
  ['a soft speaker is followed by silence', 0.06, SILENCE, 1500],
])('after the speaker has finished and %s, the end comes after the pause', (_, loudness, after, pauseMs) => {
  // The watch goes on reporting at every look once the pause is over, so the callback ends it;
  // otherwise the count below would pass one.
  const end = vi.fn(() => watch.end());
  let ms = 0;
  const watch = watchForSilence(
    () => {
      // The level is asked for every 50 ms, so counting the calls gives the time.
      ms += 50;
      if (ms < 1000) return SILENCE();
      return ms < 4000 ? speech(loudness)(ms) : after(ms);
    },
    pauseMs,
    end,
  );
  vi.advanceTimersByTime(4000 + pauseMs - 300);
  expect(end).not.toHaveBeenCalled();
  vi.advanceTimersByTime(500);
  expect(end).toHaveBeenCalledOnce();
});

test('who goes on in half the loudness is heard to the end', () => {
  const end = vi.fn();
  let ms = 0;
  const level = () => {
    ms += 50;
    return speech(ms < 2000 ? 0.6 : 0.3)(ms);
  };
  const watch = watchForSilence(level, 1500, end);
  vi.advanceTimersByTime(10_000);
  expect(end).not.toHaveBeenCalled();
  watch.end();
});
