/*
 * Speaks text and listens to speech through the browser's own speech interfaces. A text given to
 * speak is cleaned and split into sentences that wait in a queue; next hands over one at a time,
 * and the end of each utterance starts the following one. A generation number ties those late
 * callbacks to the run that made them, so stop can drop a run at once. Listening holds one
 * recogniser at a time and falls back to another language when one is not supported. Rate and
 * pitch are read from storage when a player is made.
 */
import { type Recogniser, recogniserType } from '../platform/speech/recognition';
import { webViewSpeech } from '../platform/speech/web-view';
import { storedText, storeText } from '../store/own-texts';
import { clamp } from '../util/number';
import { quietly } from '../util/quietly';
import { cleanSpeechText, splitSpeechSentences } from './speech-text';

/** Every voice that speaks is the device's own, and says so. */
export const VOICE_LABEL = 'صوت متصفح مؤقت — ليس صوت بكسارو';

/** Recognition languages in the order of fallback. */
const SPEECH_LANGS = ['ar-JO', 'ar', 'ar-SA'];

const scales = {
  rate: { key: 'vorla.speech.rate', least: 0.5, most: 2 },
  pitch: { key: 'vorla.speech.pitch', least: 0.5, most: 1.5 },
};

interface Voice {
  lang: string;
  name: string;
  localService: boolean;
}

/**
 * An empty text becomes null, so stored falls back to 1; Number would turn it into 0, which ends
 * at the least value of the scale.
 */
const ownTexts = { getItem: (key: string) => storedText(key) || null, setItem: storeText };

interface EngineOptions {
  synth?: Pick<SpeechSynthesis, 'speak' | 'cancel' | 'getVoices' | 'addEventListener'>;
  UtteranceCtor?: new (text: string) => SpeechSynthesisUtterance;
  RecognitionCtor?: new () => Recogniser;
  storage?: { getItem(key: string): string | null; setItem(key: string, text: string): unknown };
  onEvent?: (type: string, detail?: unknown) => void;
}

interface ListenCallbacks {
  onInterim?: (text: string) => void;
  onFinal?: (text: string) => void;
  onError?: (error: { code: string }) => void;
  onEnd?: () => void;
}

export type SpeechEngine = ReturnType<typeof createSpeechEngine>;

/** The best Arabic voice of a list: Jordanian first, then one that needs no network, then one that sounds natural. */
export function pickArabicVoice<Candidate extends Voice>(voices: readonly Candidate[]): Candidate | null {
  // The region outweighs the rest: a Jordanian voice that needs the network scores 40, a local,
  // natural ar-EG one 20 + 10 + 5 = 35. A bare ar tag earns no region points, and on a tie the
  // earlier voice stays.
  const score = ({ lang, name, localService }: Candidate) => {
    const tag = lang.toLowerCase();
    const region = tag === 'ar-jo' ? 40 : tag.startsWith('ar-') ? 20 : 0;
    return region + (localService ? 10 : 0) + (/natural|neural|premium|enhanced/i.test(name) ? 5 : 0);
  };
  const arabic = voices.filter(({ lang }) => lang.toLowerCase().startsWith('ar'));
  return arabic.reduce<Candidate | null>((best, next) => (best && score(best) >= score(next) ? best : next), null);
}

/** A player that speaks a queue of sentences, and a listener, both over the web view. */
export function createSpeechEngine(options: EngineOptions = {}) {
  const synth = options.synth ?? (webViewSpeech.available() ? speechSynthesis : undefined);
  const Utterance = options.UtteranceCtor ?? window.SpeechSynthesisUtterance;
  const Recognition = options.RecognitionCtor ?? recogniserType();
  const levels = { rate: stored('rate'), pitch: stored('pitch') };
  let queue: string[] = [];
  let generation = 0;
  let speaking = false;
  let recogniser: Recogniser | undefined;

  // Some web views load their voices at the first question only.
  quietly(() => synth?.getVoices());
  quietly(() => synth?.addEventListener('voiceschanged', () => synth.getVoices()));

  function speak(text: unknown, { interrupt = true } = {}): boolean {
    const pieces = splitSpeechSentences(text);
    // Text with nothing to say returns before stop, so it neither cuts off a running speech nor
    // counts as unavailable.
    if (pieces.length === 0) return false;
    if (!canSpeak()) {
      emit('unavailable', { kind: 'tts' });
      return false;
    }
    if (interrupt) stop();
    queue.push(...pieces);
    // The onend of the current utterance will reach the added pieces; calling next here too would
    // run two chains over one queue.
    if (speaking) return true;
    speaking = true;
    emit('speaking');
    next(generation);
    return true;
  }

  // A callback from before the last stop carries an older number and must not touch the new queue.
  // A piece that throws is skipped, and an empty queue ends the run with idle.
  function next(mine: number): void {
    if (mine !== generation || !synth) return;
    const piece = queue.shift();
    if (piece === undefined) {
      speaking = false;
      emit('idle');
      return;
    }
    try {
      const utterance = new Utterance(piece);
      const voice = pickVoice();
      // The levels are read for each piece, so a new rate is heard from the next sentence on.
      // Without an Arabic voice the voice property stays unset and only lang guides the browser.
      Object.assign(utterance, { lang: 'ar-JO', ...levels }, voice && { voice });
      utterance.onend = () => next(mine);
      utterance.onerror = ({ error }) => {
        if (error !== 'canceled' && error !== 'interrupted') next(mine);
      };
      if (synth === window.speechSynthesis) webViewSpeech.beforeEach?.(utterance);
      synth.speak(utterance);
    } catch {
      next(mine);
    }
  }

  function pickVoice(): SpeechSynthesisVoice | null {
    try {
      return pickArabicVoice(synth?.getVoices() ?? []);
    } catch {
      return null;
    }
  }

  function stop(): boolean {
    const was = speaking;
    // Raised before cancel, because cancel can make the utterance report its end or an error, and
    // next must already see that run as outdated.
    generation++;
    queue = [];
    speaking = false;
    quietly(() => synth?.cancel());
    if (was) emit('idle');
    return was;
  }

  function listen(callbacks: ListenCallbacks, langIndex = 0): boolean {
    const { onInterim, onFinal, onError, onEnd } = callbacks;
    if (!Recognition) {
      onError?.({ code: 'unsupported' });
      return false;
    }
    if (recogniser) stopListening();
    const mine = new Recognition();
    const lang = SPEECH_LANGS[langIndex] ?? SPEECH_LANGS.at(-1);
    Object.assign(mine, { lang, interimResults: true, continuous: false, maxAlternatives: 3 });
    mine.onresult = ({ results }) => {
      const parts = Array.from(results);
      const text = parts
        .map((part) => part[0]?.transcript ?? '')
        .join('')
        .trim();
      if (text) (parts.some(({ isFinal }) => isFinal) ? onFinal : onInterim)?.(text);
    };
    mine.onend = () => {
      // After an error or stopListening this recogniser is no longer the current one, so its onend
      // must not report the end a second time.
      if (recogniser !== mine) return;
      recogniser = undefined;
      emit('listening-end');
      onEnd?.();
    };
    mine.onerror = ({ error: code = '' }) => {
      if (recogniser === mine) recogniser = undefined;
      // From ar-JO it goes on to ar and then to ar-SA; when that last one, index 2, is refused
      // too, the code goes to onError.
      if (code === 'language-not-supported' && langIndex < SPEECH_LANGS.length - 1) {
        listen(callbacks, langIndex + 1);
        return;
      }
      if (code !== 'aborted') onError?.({ code });
      emit('listening-end');
      onEnd?.();
    };
    try {
      mine.start();
    } catch {
      onError?.({ code: 'start-failed' });
      return false;
    }
    // Set only after start has succeeded, so a start that throws leaves isListening false.
    recogniser = mine;
    emit('listening');
    return true;
  }

  function stopListening(): boolean {
    const stopped = recogniser;
    recogniser = undefined;
    if (!stopped) return false;
    quietly(() => stopped.stop());
    emit('listening-end');
    return true;
  }

  function canSpeak(): boolean {
    return Boolean(synth && Utterance);
  }

  function emit(type: string, detail?: unknown): void {
    quietly(() => options.onEvent?.(type, detail));
  }

  function stored(name: keyof typeof scales): number {
    let text: string | null = null;
    quietly(() => {
      text = storage().getItem(scales[name].key);
    });
    return inScale(name, text ?? 1);
  }

  function set(name: keyof typeof scales, value: unknown): number {
    // The clamped level is both used and stored: setRate(5) gives 2 and stores the text 2.
    levels[name] = inScale(name, value);
    quietly(() => storage().setItem(scales[name].key, String(levels[name])));
    return levels[name];
  }

  function storage() {
    return options.storage ?? ownTexts;
  }

  return {
    speak,
    stop,
    listen,
    stopListening,
    setRate: (value: unknown) => set('rate', value),
    setPitch: (value: unknown) => set('pitch', value),
    getRate: () => levels.rate,
    getPitch: () => levels.pitch,
    isSpeaking: () => speaking,
    isListening: () => recogniser !== undefined,
    queueLength: () => queue.length,
    canSpeak,
    canListen: () => Recognition !== undefined,
    voiceLabel: VOICE_LABEL,
  };
}

let shared: SpeechEngine | undefined;

/** The one player of the page, made by the first call with that call's options. */
export function getSpeechEngine(options?: EngineOptions): SpeechEngine {
  shared ??= createSpeechEngine(options);
  return shared;
}

/**
 * What is no finite number becomes 1, infinity included; null counts as 0 and so gives the least
 * value.
 */
function inScale(name: keyof typeof scales, value: unknown): number {
  const { least, most } = scales[name];
  const number = Number(value);
  return Number.isFinite(number) ? clamp(number, least, most) : 1;
}

export const speechEngine = {
  VOICE_LABEL,
  SPEECH_LANGS,
  cleanSpeechText,
  splitSpeechSentences,
  pickArabicVoice,
  createSpeechEngine,
  getSpeechEngine,
};
window.BexaroSpeechEngine = speechEngine;
