import { messageOf } from '../platform/platform-error';
import { type BrowserResult, hasBrowserRecognition } from '../platform/speech/recognition';
import type { ServerResult } from '../platform/speech/transcription';
import { onAccountChange } from '../store/account';
import { attempt, slot } from '../util/attempt';
import { unavailable } from '../util/reason';
import { type HostListenResult, INTERRUPTED, listenNative, NO_SPEECH, PERMISSION_DENIED } from './host-recognition';
import { getServerCaps } from './platform-capabilities';
import { session, voiceLang } from './session';

export type ListenResult = HostListenResult | BrowserResult | ServerResult;

interface ListenOptions {
  lang?: string;
  /** Only a call's own listening minds that the call is muted. */
  context?: string;
  /** Ends by itself once the speaker has fallen silent, also where only the platform understands speech. */
  untilSilence?: boolean;
  /** A preview; only the result counts. */
  onPartial?: (text: string) => void;
}

const ARABIC_TAGS = ['ar-JO', 'ar', 'ar-SA'];

/** After these the next provider would hear no more. */
const LASTING = ['PERMISSION_DENIED', 'NO_SPEECH', 'TIMEOUT', 'INTERRUPTED', 'NO_FINAL'];

/** What the web view's own names for a failure mean. */
const browserFailures = new Map([
  ['no-speech', NO_SPEECH],
  ['aborted', INTERRUPTED],
  ['not-allowed', PERMISSION_DENIED],
]);

/** One listening at a time: a newer one ends the one before, and nothing that it heard is used. */
const listening = slot();
/** Ends the listening under way and takes what was heard, where that is possible. */
let takeHeard: (() => void) | undefined;
let converting = false;
// What was said for one account must not reach another.
onAccountChange(endListening);

/** Listens to one sentence through the host app, else through the web view, else through the platform. */
export async function listenOnce(options: ListenOptions = {}): Promise<ListenResult> {
  if (session.muted && options.context === 'call') return unavailable('MUTED', 'المكالمة مكتومة');
  endListening();
  const signal = listening.take();
  const lang = options.lang || voiceLang();
  const failed = (error: unknown) => unavailable('STT_ERROR', messageOf(error));
  return attempt<ListenResult>({ signal, stopped: INTERRUPTED, failed }, async ({ end }) => {
    const heard = window.BexaroNative?.startListening && (await listenThroughHost(lang, signal, options));
    if (!signal.aborted) end(heard ?? (await listenElsewhere(lang, signal, options)));
  });
}

/** Ends every kind of listening at once; nothing is sent. */
export function endListening(): void {
  takeHeard = undefined;
  converting = false;
  listening.free();
}

/** The speaker is done: a recording and the web view's recogniser still give their text. */
export function finishListening(): void {
  if (takeHeard) takeHeard();
  else endListening();
}

/** A recording is over, and its text on the way. */
export function isConverting(): boolean {
  return converting;
}

/** Nothing when the host app can't, so that the next provider tries. */
async function listenThroughHost(lang: string, signal: AbortSignal, { onPartial }: ListenOptions) {
  for (const tag of lang === 'en' ? ['en'] : ARABIC_TAGS) {
    const result = await listenNative(tag, signal, onPartial);
    if (result.available || LASTING.includes(result.reason)) return result;
    if (result.reason !== 'LANGUAGE_UNAVAILABLE') return undefined;
  }
  return undefined;
}

async function listenElsewhere(
  spoken: string,
  signal: AbortSignal,
  { onPartial, untilSilence = false }: ListenOptions,
): Promise<ListenResult> {
  const platform = window.BexaroPlatform;
  const lang = spoken === 'en' ? 'en' : 'ar';
  const onStop = (stop: () => void) => {
    takeHeard = stop;
  };
  if (platform && hasBrowserRecognition()) {
    const result = await platform.recognizeInBrowser(lang, onPartial, { signal, onStop });
    return (!result.available && browserFailures.get(result.error ?? '')) || result;
  }
  const capabilities = await getServerCaps();
  if (signal.aborted) return INTERRUPTED;
  if (!platform || capabilities?.server?.speechToText !== true) {
    return unavailable('NO_VOICE_PATH', 'لا يوجد مسار صوتي متاح على هذا الجهاز الآن');
  }
  const onRecorded = () => {
    converting = true;
  };
  const result = await platform.recordAndTranscribe({ lang, signal, onStop, onRecorded, untilSilence });
  if (!signal.aborted) converting = false;
  return result;
}
