/*
 * Runs the speech engine on a fake synthesiser, recogniser and storage, and checks its limits, its
 * queue, its change of language and the choice of an Arabic voice. `engineWith` returns the lists
 * that the fakes fill, so a test can fire the events of an utterance or a recogniser itself and
 * then look at what the engine did next.
 */
import { expect, test } from 'vitest';
import type { Recogniser } from '../platform/speech/recognition';
import { createSpeechEngine, pickArabicVoice } from './speech-engine';

function engineWith(stored: Record<string, string> = {}) {
  const spoken: SpeechSynthesisUtterance[] = [];
  const recognisers: Recogniser[] = [];
  const events: string[] = [];
  const engine = createSpeechEngine({
    synth: {
      // Nothing is really spoken: an utterance ends only when a test dispatches its `end` event.
      speak: (utterance) => void spoken.push(utterance),
      cancel() {},
      getVoices: () => [],
      addEventListener() {},
    },
    RecognitionCtor: class {
      constructor() {
        recognisers.push(this as unknown as Recogniser);
      }
      start() {}
      stop() {}
    } as unknown as new () => Recogniser,
    storage: {
      // Gives null for a missing key, as the browser's storage does.
      getItem: (key) => stored[key] ?? null,
      setItem(key, text) {
        stored[key] = text;
      },
    },
    onEvent: (type) => events.push(type),
  });
  return { engine, spoken, recognisers, events, stored };
}

test('speed and pitch stay within what can be understood, and on the device', () => {
  const { engine, stored } = engineWith({ 'vorla.speech.rate': '3', 'vorla.speech.pitch': 'high' });
  // The stored speed 3 is cut to 2, and "high", which is no number, gives the pitch 1.
  expect([engine.getRate(), engine.getPitch()]).toEqual([2, 1]);
  expect([engine.setRate(0.2), engine.setPitch(1.5)]).toEqual([0.5, 1.5]);
  expect(stored).toEqual({ 'vorla.speech.rate': '0.5', 'vorla.speech.pitch': '1.5' });
});

test('texts queue up, and a stop ends them all', () => {
  const { engine, spoken, events } = engineWith();
  engine.speak('الأولى. الثانية.');
  engine.speak('الثالثة.', { interrupt: false });
  spoken[0]?.dispatchEvent(new Event('end'));
  // The end of the first sentence sends the second to the synthesiser, which leaves one waiting.
  expect([spoken.map(({ text }) => text), engine.queueLength()]).toEqual([['الأولى.', 'الثانية.'], 1]);
  // The second stop finds nothing left to end and says so.
  expect([engine.stop(), engine.stop()]).toEqual([true, false]);
  // A late `end` of the stopped sentence must neither start the third nor raise another event.
  spoken[1]?.dispatchEvent(new Event('end'));
  expect([spoken.length, events]).toEqual([2, ['speaking', 'idle']]);
});

test('a refused language leads to the next one, and the last refusal is told', () => {
  const { engine, recognisers } = engineWith();
  const errors: string[] = [];
  engine.listen({ onError: ({ code }) => errors.push(code) });
  // Each refusal makes the engine create the next recogniser, so the entry for the following round
  // exists only once this one has been refused.
  for (let tried = 0; tried < 3; tried++) recognisers[tried]?.onerror?.({ error: 'language-not-supported' });
  expect([recognisers.map(({ lang }) => lang), errors]).toEqual([['ar-JO', 'ar', 'ar-SA'], ['language-not-supported']]);
});

test('of the Arabic voices a Jordanian one is best, then one on the device', () => {
  const voices = ['en-US', 'ar', 'ar-SA', 'ar-JO'].map((lang) => ({ lang, name: lang, localService: lang === 'ar' }));
  expect(pickArabicVoice(voices)?.lang).toBe('ar-JO');
  expect(pickArabicVoice(voices.slice(0, 3))?.lang).toBe('ar-SA');
  // With only an English voice left there is no choice, rather than a voice of another language.
  expect(pickArabicVoice(voices.slice(0, 1))).toBeNull();
});
