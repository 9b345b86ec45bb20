/*
 * Checks what a click does with tones that a suspended audio context holds back.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { playUrgentAlert } from './urgent-tones';

afterEach(() => void vi.unstubAllGlobals());

test.each([
  ['come after the first tap', true, [2, 0]],
  ['stay away when that tap hid the alert', false, [1, 1]],
])('tones that the browser held back %s', (_, isWanted, calls) => {
  const context = new AudioContext();
  const resume = vi.spyOn(context, 'resume').mockResolvedValue();
  const close = vi.spyOn(context, 'close').mockResolvedValue();
  vi.spyOn(context, 'state', 'get').mockReturnValue('suspended');
  vi.stubGlobal('AudioContext', function AudioContext() {
    return context;
  });
  expect(playUrgentAlert(() => isWanted)).toBe(true);
  // The state stays suspended, so a second click would count too if the listener were still there:
  // one resume at the start and one at the tap make 2.
  for (let taps = 0; taps < 2; taps++) document.body.click();
  expect([resume, close].map(({ mock }) => mock.calls.length)).toEqual(calls);
});
