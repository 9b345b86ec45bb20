/*
 * Speaks a text aloud and reports which voice did it, or why none did. The text is trimmed and
 * shortened, then sent to the platform over the native transport; the sound that comes back is
 * played as an audio element. Without that transport or without a sound, the web view's own voice
 * takes over. A failure while playing is reported and not passed on to the device.
 */
import { attempt } from '../../util/attempt';
import { fromBase64 } from '../../util/base64';
import { type ReasonResult, unavailable } from '../../util/reason';
import { cut, textOf } from '../../util/text';
import { hasNativeTransport } from '../host-app';
import { JSON_HEADERS } from '../request';
import { bridgeHttp, PLATFORM_BASE_URL } from '../transport';
import { webViewSpeech } from './web-view';

const TTS_TIMEOUT_MS = 60_000;
const LONGEST_TEXT = 8000;

interface SpeechOptions {
  lang?: string;
  /** Ends the speech at once. */
  signal?: AbortSignal;
}

export type SpokenResult = { available: true; via: 'server' | 'android-tts' } | ReasonResult;

const INTERRUPTED = unavailable('INTERRUPTED', 'أُوقف النطق');

/** Has the platform speak a text; where it can't, the device does. */
export async function speak(text: unknown, { lang, signal }: SpeechOptions = {}): Promise<SpokenResult> {
  const spoken = cut(textOf(text).trim(), LONGEST_TEXT);
  if (!spoken) return unavailable('EMPTY_TEXT', 'لا نص للنطق');
  const sound = hasNativeTransport() ? await synthesize(spoken) : undefined;
  // The request takes no signal, so an abort during it is noticed only here, before anything is
  // heard.
  if (signal?.aborted) return INTERRUPTED;
  return sound ? play(sound, signal) : speakOnDevice(spoken, lang, signal);
}

/** The sound of a text; nothing when the platform gives none. */
async function synthesize(text: string): Promise<Blob | undefined> {
  try {
    const { status, bodyText, bodyBase64 } = await bridgeHttp(
      `${PLATFORM_BASE_URL}/api/speech/synthesize`,
      { method: 'POST', headers: JSON_HEADERS, body: JSON.stringify({ text }) },
      TTS_TIMEOUT_MS,
    );
    // The sound may come as Base64 or as plain text. An empty one counts as none even with status
    // 200, and the device speaks instead.
    const sound = bodyBase64 ? fromBase64(bodyBase64) : bodyText;
    return status === 200 && sound.length ? new Blob([sound], { type: 'audio/wav' }) : undefined;
  } catch {
    return undefined;
  }
}

function play(sound: Blob, signal?: AbortSignal): Promise<SpokenResult> {
  const broken = unavailable('TTS_PLAY_FAILED', 'تعذّر تشغيل الصوت');
  return attempt<SpokenResult>({ signal, stopped: INTERRUPTED, failed: () => broken }, ({ end, onEnd }) => {
    const address = URL.createObjectURL(sound);
    onEnd(() => URL.revokeObjectURL(address));
    const player = new Audio(address);
    onEnd(() => player.pause());
    player.onended = () => end({ available: true, via: 'server' });
    player.onerror = () => end(broken);
    return player.play();
  });
}

async function speakOnDevice(text: string, lang?: string, signal?: AbortSignal): Promise<SpokenResult> {
  if (!webViewSpeech.available()) return unavailable('TTS_UNAVAILABLE', 'النطق غير متاح على هذا الجهاز');
  const utterance = Object.assign(new SpeechSynthesisUtterance(text), { lang: lang === 'en' ? 'en-US' : 'ar-JO' });
  signal?.addEventListener('abort', webViewSpeech.stop);
  const error = await webViewSpeech.speak(utterance);
  // `stop` ends whatever the web view is saying, so a listener left behind would let a later abort
  // of this signal cut off somebody else's utterance.
  signal?.removeEventListener('abort', webViewSpeech.stop);
  // Asked before the error, since a stopped utterance ends with one too and would pass for
  // `TTS_ERROR`.
  if (signal?.aborted) return INTERRUPTED;
  return error ? unavailable('TTS_ERROR', `تعذّر النطق: ${error}`) : { available: true, via: 'android-tts' };
}
