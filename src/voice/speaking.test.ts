/*
 * Checks speaking through the host app, the web view and the platform in turn, and then
 * `speech.read`, which reports how each reading ended. The fake phone records what it was asked to
 * say and answers only when a test calls `haveSpoken`, so a test can stop or replace a text at an
 * exact point between two sentences.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fakeHost, lateAnswer } from '../platform/fake-host';
import { encodeWav } from '../platform/speech/wav';
import { webViewSpeech } from '../platform/speech/web-view';
import { noteAccountChange } from '../store/account';
import { fileToBase64 } from '../util/base64';
import { fakeSpeechHost, settle } from './fake-speech-host';
import { speech } from './speech';

const THREE = 'الأولى. الثانية. الثالثة.';
const INTERRUPTED = { available: false, reason: 'INTERRUPTED' };

let phone: ReturnType<typeof fakeSpeechHost>;

beforeEach(() => {
  phone = fakeSpeechHost();
});

afterEach(() => {
  vi.restoreAllMocks();
  delete window.BexaroNative;
});

test('a text is spoken sentence by sentence, and a stop ends all of it', async () => {
  const speaking = window.BexaroVoice.speak(THREE);
  await phone.haveSpoken();
  // The second sentence is handed over only once the first is answered, so one answer leads to two
  // requests and the third is still unsent.
  expect(phone.said()).toEqual(['الأولى.', 'الثانية.']);
  window.BexaroVoice.stopSpeaking();
  expect(await speaking).toMatchObject(INTERRUPTED);
  // Answers the sentence that was cut off; the third must not follow from it.
  await phone.haveSpoken();
  expect(phone.said()).toHaveLength(2);
});

test('a newer text ends the older one, whose late answers change nothing', async () => {
  const older = window.BexaroVoice.speak(THREE);
  const newer = window.BexaroVoice.speak('جديد');
  expect(await older).toMatchObject(INTERRUPTED);
  // This answers the older text's utterance, whose id is no longer the pending one, so the newer
  // text goes on waiting.
  await phone.haveSpoken({ ok: true }, 0);
  // An answer without a readable `ok: false` counts as spoken, even if it is no JSON.
  await phone.haveSpoken('no JSON', 1);
  expect(await newer).toEqual({ available: true, via: 'native' });
  expect(phone.said()).toEqual(['الأولى.', 'جديد']);
});

test('what the host app can’t say, the web view says', async () => {
  // An empty string is how the web view reports that there was no error.
  const speak = vi.spyOn(webViewSpeech, 'speak').mockResolvedValue('');
  const speaking = window.BexaroVoice.speak('مرحبا');
  await phone.haveSpoken({ ok: false, error: 'no engine' });
  expect(await speaking).toEqual({ available: true, via: 'webview-tts' });
  expect(speak.mock.lastCall?.[0].text).toBe('مرحبا');
});

test('the platform’s sound stops too, and one that comes late is not played', async () => {
  vi.spyOn(webViewSpeech, 'available').mockReturnValue(false);
  const late = lateAnswer();
  const sound = { bytes: await fileToBase64(encodeWav(new Float32Array(1000), 16000)) };
  fakeHost({
    'GET /api/speech/capabilities': [{ body: { server: { textToSpeech: true } } }],
    'POST /api/speech/synthesize': [late.promise, sound],
  });
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue();
  const pause = vi.spyOn(HTMLMediaElement.prototype, 'pause');

  const stopped = window.BexaroVoice.speak('مرحبا');
  // The capabilities must have arrived before the stop, or it would fall into an earlier step than
  // the one meant here, the wait for the sound.
  await vi.waitFor(() => expect(window.BexaroVoice.getProviders().serverTts).toBe(true));
  await settle();
  window.BexaroVoice.stopSpeaking();
  late.resolve(sound);
  expect(await stopped).toMatchObject(INTERRUPTED);
  expect(play).not.toHaveBeenCalled();

  const playing = window.BexaroVoice.speak(THREE);
  await vi.waitFor(() => expect(play).toHaveBeenCalledOnce());
  window.BexaroVoice.stopSpeaking();
  expect(await playing).toMatchObject(INTERRUPTED);
  // The counts cover both halves of the test: the late sound adds neither a play nor a pause, and
  // the second text gets no further than its first sentence.
  expect([play.mock.calls.length, pause.mock.calls.length]).toEqual([1, 1]);
});

test('a reading calls back once, however it ends', async () => {
  const ends: string[] = [];
  const read = (text: string) => speech.read(text, (how) => ends.push(`${text} ${how}`), text);
  read('أ');
  await phone.haveSpoken();
  read('ب');
  read('ج');
  await settle();
  expect(speech.reading).toBe('ج');
  // Nobody else should hear what was written for the account before.
  noteAccountChange();
  await settle();
  // The first reading was answered, the second gave way to the third, and the change of account
  // stopped the third.
  expect(ends).toEqual(['أ spoken', 'ب stopped', 'ج stopped']);
  expect(speech.reading).toBeUndefined();
});
