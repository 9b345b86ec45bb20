import { messageOf } from '../platform/platform-error';
import { type BrowserResult, hasBrowserRecognition } from '../platform/speech/recognition';
import { MIC_BUSY, NO_VOICE_PATH, type ServerResult } from '../platform/speech/transcription';
import { onAccountChange } from '../store/account';
import { state } from '../store/live-state';
import { isGuest } from '../store/roles';
import { attempt } from '../util/attempt';
import { unavailable } from '../util/reason';
import { pauseFilms } from './films';
import { type HostListenResult, INTERRUPTED, listenNative, NO_SPEECH, PERMISSION_DENIED } from './host-recognition';
import { hearingObstacle } from './platform-capabilities';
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
  /** Somebody speaks, where no preview tells it. */
  onVoice?: () => void;
  /** The microphone is closed, and a recording is being turned into text. */
  onRecorded?: () => void;
}

const ARABIC_TAGS = ['ar-JO', 'ar', 'ar-SA'];

/** After these the next provider would hear no more. */
const LASTING = ['PERMISSION_DENIED', 'NO_SPEECH', 'TIMEOUT', 'INTERRUPTED', 'NO_FINAL'];

/** What the web view's own names for a failure mean. */
const browserFailures = new Map([
  ['no-speech', NO_SPEECH],
  ['aborted', INTERRUPTED],
  ['not-allowed', PERMISSION_DENIED],
  ['audio-capture', MIC_BUSY],
  ['network', unavailable('STT_FAILED', 'network error')],
]);

/** How long a speaker may pause; who uses the accessibility settings may need longer for the next word. */
const PAUSE_MS = 1500;
const LONG_PAUSE_MS = 3000;

interface Listening {
  stop: AbortController;
  /** Ends it and takes what was heard, where that is possible. */
  finish?: () => void;
  /** A recording is over, and its text on the way. */
  isConverted?: boolean;
}

/** One listening at a time: a newer one ends the one before, and nothing that it heard is used. */
let hearing: Listening | undefined;
/** Dictations whose text is still to come; whoever speaks next leaves them alone. */
const finished = new Set<Listening>();
/** Sends the recording of the last dictation again, where its answer got lost. */
let unsent: ((signal: AbortSignal) => Promise<ServerResult>) | undefined;
// What was said for one account must not reach another.
onAccountChange(dropWords);

/** Listens to one sentence through the host app, else through the web view, else through the platform. */
export async function listenOnce(options: ListenOptions = {}): Promise<ListenResult> {
  if (session.muted && options.context === 'call') return unavailable('MUTED', 'المكالمة مكتومة');
  // The microphone would hear them.
  stopSpeaking();
  pauseFilms();
  const lang = options.lang || voiceLang();
  endListening();
  const mine: Listening = { stop: new AbortController() };
  hearing = mine;
  return run(mine, async (signal) => {
    const heard = window.BexaroNative?.startListening && (await listenThroughHost(lang, signal, options));
    if (heard || signal.aborted) return heard ?? INTERRUPTED;
    return listenElsewhere(lang, signal, options, mine);
  });
}

/**
 * For whoever has just been told that their dictation failed: has the platform write down the recording that it gave no
 * answer to. Nothing where there is none.
 */
export function takeUnsent(): (() => Promise<ListenResult>) | undefined {
  const send = unsent;
  unsent = undefined;
  return (
    send &&
    (() => {
      const mine = { stop: new AbortController(), isConverted: true };
      finished.add(mine);
      return run(mine, send);
    })
  );
}

function run(mine: Listening, listen: (signal: AbortSignal) => Promise<ListenResult>): Promise<ListenResult> {
  const { signal } = mine.stop;
  const failed = (error: unknown) => unavailable('STT_ERROR', messageOf(error));
  return attempt<ListenResult>({ signal, stopped: INTERRUPTED, failed }, async ({ end, onEnd }) => {
    onEnd(() => {
      if (hearing === mine) hearing = undefined;
      finished.delete(mine);
    });
    const result = await listen(signal);
    unsent = finished.has(mine) && 'sendAgain' in result ? result.sendAgain : undefined;
    end(result);
  });
}

/** Closes the microphone at once; nothing that it heard is sent. */
export function endListening(): void {
  hearing?.stop.abort();
}

/** Ends every kind of listening, and nothing more comes of what was said before. */
function dropWords(): void {
  endListening();
  for (const { stop } of finished) stop.abort();
  unsent = undefined;
}

/** The speaker is done: a recording and the web view's recogniser still give their text. */
export function finishListening(): void {
  if (!hearing?.finish) {
    endListening();
    return;
  }
  const { finish } = hearing;
  finished.add(hearing);
  hearing = undefined;
  finish();
}

/** Whether the microphone hears what is said now. */
export function isListening(): boolean {
  return hearing !== undefined;
}

/** Whether a recording is over and its text on the way. */
export function isConverting(): boolean {
  return [...finished].some(({ isConverted }) => isConverted);
}

/** Whether a microphone is still to be closed, though its speaker is done. */
export function isMicClosing(): boolean {
  return [...finished].some(({ isConverted }) => !isConverted);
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
  { onPartial, onVoice, onRecorded, untilSilence = false }: ListenOptions,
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
  // It writes nothing down for guests, and nobody is asked for the microphone in vain.
  if (!platform || isGuest()) return NO_VOICE_PATH;
  const pauseMs = state.settings.accessMode ? LONG_PAUSE_MS : PAUSE_MS;
  return platform.recordAndTranscribe({
    lang,
    signal,
    onStop,
    onRecorded() {
      mine.isConverted = true;
      // A call takes its last words with it when it ends.
      if (hearing === mine && !untilSilence) finishListening();
      onRecorded?.();
    },
    obstacle: hearingObstacle,
    ...(untilSilence && { pauseMs, onVoice }),
  });
}
