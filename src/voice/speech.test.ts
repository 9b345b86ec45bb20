/*
 * Checks that a change of account ends a running reading exactly once.
 */
import { expect, test, vi } from 'vitest';
import { noteAccountChange } from '../store/account';
import { speech } from './speech';

test('a reading ends with the account that it was for', () => {
  // Without voices, the test's browser ends each utterance at once.
  vi.spyOn(speechSynthesis, 'speak').mockImplementation(() => {});
  const cancel = vi.spyOn(speechSynthesis, 'cancel');
  const onEnd = vi.fn();
  speech.read('موعدك عند الطبيب غدًا', onEnd, 'm1');
  // Drops any cancel from the start of the reading, so the one counted below belongs to the
  // account change.
  cancel.mockClear();
  noteAccountChange();
  expect([speech.reading, onEnd.mock.calls.length, cancel.mock.calls.length]).toEqual([undefined, 1, 1]);
});
