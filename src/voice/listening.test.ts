/*
 * Drives `window.BexaroVoice` against a fake phone and a fake web view recogniser, and checks
 * which of them gives the text and which reason a failure gets. Most cases first let the phone
 * refuse the Arabic tags, so that listening moves on to the web view. Each test gets a new phone,
 * and the language and the globals are put back afterwards.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import '../platform';
import { useLang } from '../shell/kit/language';
import { fakeSpeechHost, settle } from './fake-speech-host';

/** The web view's recogniser, which hears what the test says. */
class FakeRecogniser {
  static newest: FakeRecogniser | undefined;
  lang = '';
  onresult?: (event: object) => void;
  onerror?: (event: object) => void;
  abort = vi.fn();
  start(): void {
    // The code under test creates the recogniser itself, so this is how a test gets hold of it.
    FakeRecogniser.newest = this;
  }
  /** Gives what was heard so far. */
  stop(): void {
    // A result is a list of alternatives that also carries `isFinal`, hence the array with a
    // property added.
    this.onresult?.({ results: [Object.assign([{ transcript: 'حتى هنا' }], { isFinal: true })] });
  }
}

let phone: ReturnType<typeof fakeSpeechHost>;
const { SpeechRecognition } = window as unknown as { SpeechRecognition?: unknown };

beforeEach(() => {
  phone = fakeSpeechHost();
  Object.assign(window, { SpeechRecognition: FakeRecogniser });
});

afterEach(() => {
  useLang('ar');
  Object.assign(window, { SpeechRecognition });
  delete window.BexaroNative;
});

/** Listens on a phone that knows none of the languages. */
async function listenInWebView() {
  const listening = window.BexaroVoice.listenOnce({ context: 'composer' });
  // One refusal for each of the three Arabic tags; after the last one the host app is given up.
  for (let tag = 0; tag < 3; tag++) await phone.hear('error', { error: 'ERROR_LANGUAGE_UNAVAILABLE' });
  // The promise is wrapped in an object, because an async function that returned it bare would
  // make its caller wait until the listening is over.
  return { listening, recogniser: FakeRecogniser.newest };
}

test('a phone without the language leaves it to the web view, whose text a second tap takes', async () => {
  const { listening, recogniser } = await listenInWebView();
  expect([phone.tags(), recogniser?.lang]).toEqual([['ar-JO', 'ar', 'ar-SA'], 'ar-JO']);
  window.BexaroVoice.interrupt();
  expect(await listening).toEqual({ available: true, text: 'حتى هنا', via: 'browser' });
});

test.each([
  ['no-speech', 'NO_SPEECH'],
  ['aborted', 'INTERRUPTED'],
  ['not-allowed', 'PERMISSION_DENIED'],
  ['network', 'STT_FAILED'],
  ['audio-capture', 'MIC_BUSY'],
])('the web view’s “%s” is %s', async (error, reason) => {
  const { listening, recogniser } = await listenInWebView();
  recogniser?.onerror?.({ error });
  expect(await listening).toMatchObject({ available: false, reason });
});

test('a newer listening ends the one before, and what that one hears is dropped', async () => {
  const { listening: older, recogniser } = await listenInWebView();
  const newer = window.BexaroVoice.listenOnce();
  expect(await older).toMatchObject({ reason: 'INTERRUPTED' });
  expect(recogniser?.abort).toHaveBeenCalledOnce();
  // The aborted recogniser still delivers a text here, which must not turn up in the newer result.
  recogniser?.stop();
  await phone.hear('final', { text: ' جديد ' });
  expect(await newer).toEqual({ available: true, text: 'جديد', via: 'native' });
});

test('who uses the app in English is heard in English', async () => {
  useLang('en');
  const listening = window.BexaroVoice.listenOnce();
  await settle();
  // English has a single tag to try, so there is no second attempt as with Arabic.
  expect(phone.tags()).toEqual(['en-US']);
  await phone.hear('end-of-speech');
  await phone.hear('error', { error: 'ERROR_NO_MATCH' });
  await listening;
});
