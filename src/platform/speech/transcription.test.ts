/*
 * Checks how a recording ends before anything is sent: with a microphone that can't be opened, and
 * with a platform that has no speech recognition. `window.BexaroNative` is set because recording
 * is refused without a native transport.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { NO_VOICE_PATH, recordAndTranscribe } from './transcription';

const http = vi.fn();

afterEach(() => {
  vi.restoreAllMocks();
  http.mockReset();
  delete window.BexaroNative;
});

test.each([
  ['NotAllowedError', 'MIC_DENIED'],
  ['NotReadableError', 'MIC_BUSY'],
])('a microphone that fails with %s is %s', async (name, reason) => {
  window.BexaroNative = { http };
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockRejectedValue(new DOMException('', name));
  expect(await recordAndTranscribe()).toMatchObject({ available: false, reason });
});

test('for a platform that understands no speech the recording ends at once, and nothing is sent', async () => {
  window.BexaroNative = { http };
  // An audio graph gives a real stream with one track, so the test can see that the track was
  // stopped.
  const { stream } = new MediaStreamAudioDestinationNode(new AudioContext());
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockResolvedValue(stream);
  expect(await recordAndTranscribe({ obstacle: async () => NO_VOICE_PATH })).toBe(NO_VOICE_PATH);
  expect(stream.getTracks().map(({ readyState }) => readyState)).toEqual(['ended']);
  expect(http).not.toHaveBeenCalled();
});
