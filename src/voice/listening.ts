import { messageOf } from '../platform/platform-error';
import { type BrowserResult, hasBrowserRecognition } from '../platform/speech/recognition';
import type { ServerResult } from '../platform/speech/transcription';
import { onAccountChange } from '../store/account';
import { attempt, slot } from '../util/attempt';
import { unavailable } from '../util/reason';
import { type HostListenResult, INTERRUPTED, listenNative, NO_SPEECH, PERMISSION_DENIED } from './host-recognition';
import { getServerCaps } from './platform-capabilities';
import { session, voiceLang } from './session';
import { stopSpeaking } from './speaking';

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

interface Listening {
  /** Ends it and takes what was heard, where that is possible. */
  finish?: () => void;
  /** A recording is over, and its text on the way. */
  converting?: boolean;
}

/** One listening at a time: a newer one ends the one before, and nothing that it heard is used. */
const listening = slot();
let current: Listening | undefined;
// What was said for one account must not reach another.
onAccountChange(endListening);

/** Listens to one sentence through the host app, else through the web view, else through the platform. */
export async function listenOnce(options: ListenOptions = {}): Promise<ListenResult> {
  if (session.muted && options.context === 'call') return unavailable('MUTED', 'المكالمة مكتومة');
  // The microphone would hear what is being read.
  stopSpeaking();
  const signal = listening.take();
  const mine: Listening = {};
  current = mine;
  const lang = options.lang || voiceLang();
  const failed = (error: unknown) => unavailable('STT_ERROR', messageOf(error));
  return attempt<ListenResult>({ signal, stopped: INTERRUPTED, failed }, async ({ end, onEnd }) => {
    onEnd(() => {
      if (current === mine) current = undefined;
    });
    const heard = window.BexaroNative?.startListening && (await listenThroughHost(lang, signal, options));
    if (!signal.aborted) end(heard ?? (await listenElsewhere(lang, signal, options, mine)));
  });
}

/** Ends every kind of listening at once; nothing is sent. */
export function endListening(): void {
  listening.free();
}

/** The speaker is done: a recording and the web view's recogniser still give their text. */
export function finishListening(): void {
  if (current?.finish) current.finish();
  else endListening();
}

export function isListening(): boolean {
  return current !== undefined;
}

export function isConverting(): boolean {
  return current?.converting === true;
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
  mine: Listening,
): Promise<ListenResult> {
  const platform = window.BexaroPlatform;
  const lang = spoken === 'en' ? 'en' : 'ar';
  const onStop = (stop: () => void) => {
    mine.finish = stop;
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
    mine.converting = true;
  };
  return platform.recordAndTranscribe({ lang, signal, onStop, onRecorded, untilSilence });
}
