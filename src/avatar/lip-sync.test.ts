/*
 * Runs the avatar engine's mouth on a fake clock and records each shape and lip-sync event with
 * the milliseconds since the start. The tests cover the plain estimate, its correction by word
 * boundaries or their absence, and two utterances that overlap.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AvatarEngine } from './avatar-engine';

let sent: unknown[];
let engine: AvatarEngine;

beforeEach(() => {
  vi.useFakeTimers();
  sent = [];
  const start = Date.now();
  const note = (...values: unknown[]) => sent.push([Date.now() - start, ...values]);
  engine = new AvatarEngine({
    avatarUI: { setViseme: (openness, viseme, source) => note(viseme, openness, source) },
    // The `viseme` events are left out, since `setViseme` already notes each shape.
    onEvent: (type) => type.startsWith('lip-sync') && note(type),
  });
});
afterEach(() => vi.useRealTimers());

// Each time is the sum of the letters before it: 140, then 200 more, 70 for the space and 140
// again, which ends the text at 550.
test('the mouth follows a text letter by letter', () => {
  engine.startLipSync({ text: 'با و', rate: 1 });
  vi.advanceTimersByTime(2000);
  expect(sent).toEqual([
    [0, 'closed', 0.12, 'estimated'],
    [140, 'open', 0.9, 'estimated'],
    [340, 'rest', 0.05, 'estimated'],
    [410, 'round', 0.45, 'estimated'],
    [550, 'rest', 0.05, 'estimated'],
    [550, 'lip-sync-ended'],
  ]);
});

const utterance = (text: string) => Object.assign(new SpeechSynthesisUtterance(text), { rate: 1 });
const boundary = (said: SpeechSynthesisUtterance, charIndex: number) =>
  said.onboundary?.(Object.assign(new Event('boundary'), { charIndex }) as SpeechSynthesisEvent);

// At 200 ms the estimate is still at the second letter; index 11 makes it jump into the last word
// at once.
test('word boundaries set it right; without them the estimate goes on', () => {
  const said = utterance('بببببببببب اااا');
  engine.startLipSync({ utterance: said });
  vi.advanceTimersByTime(200);
  boundary(said, 11);
  expect(sent.slice(-2)).toEqual([
    [200, 'lip-sync-source-changed'],
    [200, 'open', 0.9, 'boundary'],
  ]);
  // Twenty letters of 140 ms last 2800 ms, so the text is still running when the wait for
  // boundaries ends at 700.
  engine.startLipSync({ utterance: utterance('ب'.repeat(20)) });
  vi.advanceTimersByTime(700);
  expect(engine.getLipSyncStatus()).toMatchObject({ visemeProvider: 'timed', visemeSource: 'estimated' });
});

test('the late end of an old utterance leaves the new one its mouth', () => {
  const [first, second] = [utterance('أول'), utterance('ثان')];
  engine._onUtteranceStart(first);
  engine._onUtteranceStart(second);
  first.onend?.(new Event('end') as SpeechSynthesisEvent);
  expect(engine.getLipSyncStatus().visemeActive).toBe(true);
  second.onend?.(new Event('end') as SpeechSynthesisEvent);
  expect(engine.getLipSyncStatus().visemeActive).toBe(false);
});
