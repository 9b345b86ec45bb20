/*
 * Splits a text into sentences and speaks them one after another, choosing the provider anew for
 * each. A new text first stops whatever is being spoken and then takes the `speaking` slot, whose
 * signal runs through every step and ends the loop when it aborts. The host app answers through a
 * callback, so `pending` holds the one utterance it still owes an answer for, matched by id.
 * Failures come back as results with a reason instead of exceptions.
 */
import { messageOf } from '../platform/platform-error';
import type { SpokenResult } from '../platform/speech/synthesis';
import { webViewSpeech } from '../platform/speech/web-view';
import { attempt, slot } from '../util/attempt';
import { clamp, isNumber } from '../util/number';
import { quietly } from '../util/quietly';
import { type ReasonResult, unavailable } from '../util/reason';
import { isRecord, parseJson } from '../util/record';
import { isText, textOf } from '../util/text';
import { pauseFilms } from './films';
import { getServerCaps } from './platform-capabilities';
import { langCode, session } from './session';
import { getSpeechEngine } from './speech-engine';
import { splitSpeechSentences } from './speech-text';

/**
 * Counts for a single utterance given to the host app, not for the whole text.
 */
const SPEAK_TIMEOUT_MS = 120_000;

export interface VoiceOptions {
  lang?: string;
  voiceName?: string;
  rate?: number;
  pitch?: number;
  volume?: number;
  /** Told of each sentence before it is spoken. */
  onSentence?: (sentence: string) => void;
}

export type SpeakResult = { available: true; via: 'native' | 'webview-tts' } | SpokenResult;

const INTERRUPTED = unavailable('INTERRUPTED', 'أُوقف النطق');
const TIMED_OUT = unavailable('TTS_TIMEOUT', 'انتهت مهلة النطق');
const UNAVAILABLE = unavailable('TTS_UNAVAILABLE', 'النطق غير متاح على هذا الجهاز');

/** One text at a time: a newer one ends the one before. */
const speaking = slot();

/** Speaks a text sentence by sentence: through the host app, else through the web view, else through the platform. */
export async function speak(text: unknown, options: VoiceOptions = {}): Promise<SpeakResult> {
  const pieces = splitSpeechSentences(text);
  if (pieces.length === 0) return unavailable('EMPTY_TEXT', 'لا نص للنطق');
  const engine = getSpeechEngine();
  const rate = isNumber(options.rate) ? options.rate : engine.getRate();
  const pitch = isNumber(options.pitch) ? options.pitch : engine.getPitch();
  // Has to come before `take`: it frees the slot, so in the other order the new text would end
  // itself.
  stopSpeaking();
  pauseFilms();
  const signal = speaking.take();
  const ends = { signal, stopped: INTERRUPTED, failed: speechError };
  return attempt<SpeakResult>(ends, async ({ end }) => {
    let result: SpeakResult = INTERRUPTED;
    for (const piece of pieces) {
      quietly(() => options.onSentence?.(piece));
      result = await speakOne(piece, { ...options, rate, pitch }, signal);
      // Only an interruption leaves the loop early. After another failure the next sentence is
      // still tried, and the caller gets the result of the last one tried.
      if (signal.aborted || isInterrupted(result)) break;
    }
    end(result);
  });
}

/** Ends all speech at once, whoever speaks. */
export function stopSpeaking(): void {
  speaking.free();
  quietly(() => window.BexaroNative?.stopSpeaking?.());
  webViewSpeech.stop();
  getSpeechEngine().stop();
}

async function speakOne(text: string, options: VoiceOptions, signal: AbortSignal): Promise<SpeakResult> {
  // Asked again for each sentence, so muting in the middle of a text takes effect from the next
  // sentence on.
  if (session.muted || !session.speaker) return unavailable('SPEAKER_OFF', 'الصوت مطفأ');
  if (window.BexaroNative?.speakText) {
    const result = await speakNative(text, options, signal);
    // A failure is passed over only when the web view can say the sentence instead. An
    // interruption is always returned, or stopped speech would start again by another way.
    if (result.available || isInterrupted(result) || !webViewSpeech.available()) return result;
  }
  if (webViewSpeech.available()) return speakInWebView(text, options);
  const capabilities = await getServerCaps();
  // The stop may have come while the capabilities were being fetched.
  if (signal.aborted) return INTERRUPTED;
  const platform = capabilities?.server?.textToSpeech === true ? window.BexaroPlatform : undefined;
  return platform ? platform.speak(text, { ...options, signal }) : UNAVAILABLE;
}

/** The utterance that waits for the host app's answer. */
let pending: { id: string; answer: (result: SpeakResult) => void } | undefined;
let spoken = 0;

function speakNative(
  text: string,
  { voiceName = '', rate = 1, pitch = 1, volume }: VoiceOptions,
  signal: AbortSignal,
): Promise<SpeakResult> {
  return attempt<SpeakResult>({ signal, stopped: INTERRUPTED, failed: speechError }, ({ end, onEnd }) => {
    // The counter keeps ids apart even when two utterances start within the same millisecond.
    const id = `tts-${++spoken}-${Date.now().toString(36)}`;
    const timer = setTimeout(() => {
      // Ends first and stops afterwards, so that an answer the host app gives to the stop can't
      // replace the timeout.
      end(TIMED_OUT);
      quietly(() => window.BexaroNative?.stopSpeaking?.());
    }, SPEAK_TIMEOUT_MS);
    const utterance = { id, answer: end };
    pending = utterance;
    onEnd(() => {
      clearTimeout(timer);
      // A newer utterance may already have taken the place, and clearing that one would lose its
      // answer.
      if (pending === utterance) pending = undefined;
    });
    // A volume of 1.4 is sent as 1 and one of -0.2 as 0; without a number it is 1.
    window.BexaroNative?.speakText?.(text, voiceName, rate, pitch, id, isNumber(volume) ? clamp(volume, 0, 1) : 1);
  });
}

/** Called by the host app when a text has been spoken or has failed. */
export function __onTtsDone(id: string, given: unknown): void {
  // Answers for an utterance that was stopped, timed out or replaced end here.
  if (pending?.id !== id) return;
  const payload = isText(given) ? parseJson(given) : given;
  const { ok, error } = isRecord(payload) ? payload : {};
  // Only an explicit `ok: false` is a failure. `{"ok":false,"error":"no engine"}` gives TTS_ERROR
  // with "no engine", while an empty object counts as spoken.
  const failure = ok === false && unavailable('TTS_ERROR', textOf(error) || 'تعذّر النطق');
  pending.answer(failure || { available: true, via: 'native' });
}

async function speakInWebView(
  text: string,
  { lang, voiceName, rate, pitch, volume }: VoiceOptions,
): Promise<SpeakResult> {
  const utterance = new SpeechSynthesisUtterance(text);
  const voice = speechSynthesis.getVoices().find(({ name }) => name === voiceName);
  Object.assign(
    utterance,
    { lang: langCode(lang), rate, pitch },
    isNumber(volume) && { volume: clamp(volume, 0, 1) },
    voice && { voice },
  );
  // No signal is passed on here; `stopSpeaking` reaches this utterance through
  // `webViewSpeech.stop`, and the cancellation comes back as one of the two errors below.
  const error = await webViewSpeech.speak(utterance);
  if (error === 'canceled' || error === 'interrupted') return INTERRUPTED;
  if (error === 'timeout') return TIMED_OUT;
  return error ? unavailable('TTS_ERROR', `تعذّر النطق: ${error}`) : { available: true, via: 'webview-tts' };
}

function speechError(error: unknown): ReasonResult {
  return unavailable('TTS_ERROR', messageOf(error));
}

function isInterrupted(result: SpeakResult): result is ReasonResult {
  return !result.available && result.reason === 'INTERRUPTED';
}
