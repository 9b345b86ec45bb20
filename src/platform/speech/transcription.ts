/*
 * Records the speaker and turns the recording into text on the platform. `record` holds the
 * microphone until a pause, the time limit, the caller or an abort ends it; `send` then encodes
 * the sound as WAV in Base64, asks once more for an obstacle, and hands it to `transcribe`.
 * Failures come back as results with a reason. Where another try could help, the result carries
 * `sendAgain`, which keeps the recording so that nobody has to speak twice.
 */
import { attempt } from '../../util/attempt';
import { fileToBase64 } from '../../util/base64';
import { type ReasonResult, unavailable } from '../../util/reason';
import { isRecord, parseJson } from '../../util/record';
import { isRefusal } from '../../util/refusal';
import { isFilled, textOf } from '../../util/text';
import { hasNativeTransport } from '../host-app';
import { path } from '../path';
import { errorTextOf, messageOf, SESSION_ENDED } from '../platform-error';
import { bridgeHttp, PLATFORM_BASE_URL } from '../transport';
import { withUploadTime } from '../upload-time';
import { watchForSilence } from './end-of-speech';
import { hasMicrophone, openMic } from './microphone';
import type { ListeningControl } from './recognition';
import { blobToWav } from './wav';

const SHORTEST_LIMIT_MS = 120_000;
const LONGEST_RECORDING_MS = 120_000;
/**
 * Two minutes at 16000 samples of two bytes make about 3.8 MB, so this is reached only with a
 * longer `maxMs`, after some 393 seconds.
 */
const LARGEST_WAV = 12 * 1024 * 1024;

interface RecordingOptions extends ListeningControl {
  lang?: string;
  maxMs?: number;
  /** Ends the recording when the speaker has paused for so long, and sends none without speech. */
  pauseMs?: number | undefined;
  /**
   * What speaks against sending it: `NO_VOICE_PATH`, or something that may pass. The recording starts without waiting for
   * the answer, or the first words would be lost.
   */
  obstacle?: () => Promise<ReasonResult | undefined>;
  /** Told again and again while somebody speaks, where `pauseMs` is given. */
  onVoice?: (() => void) | undefined;
  /** Told when the recording is over and its text on the way. */
  onRecorded?: () => void;
}

export type ServerResult =
  | { available: true; text: string; language: string; via: 'server' }
  /** `sendAgain` is there when nobody knows what became of the recording. */
  | (ReasonResult & { sendAgain?: (signal: AbortSignal) => Promise<ServerResult> });

const INTERRUPTED = unavailable('INTERRUPTED', 'أُوقف الاستماع');
export const MIC_BUSY = unavailable('MIC_BUSY', 'المايك مشغول بتطبيق آخر');
export const SIGNED_OUT = unavailable('NOT_SIGNED_IN', SESSION_ENDED);
export const NO_VOICE_PATH = unavailable('NO_VOICE_PATH', 'لا يوجد مسار صوتي متاح على هذا الجهاز الآن');

/** Records the speaker and has the platform write down what was said. */
export async function recordAndTranscribe(options: RecordingOptions = {}): Promise<ServerResult> {
  if (!hasMicrophone()) return unavailable('MIC_UNAVAILABLE', 'المايك غير متاح على هذا الجهاز أو المتصفح');
  // Asked before the microphone is opened, so nobody speaks for a recording that could not be
  // sent.
  if (!hasNativeTransport()) {
    return unavailable(
      'STT_NEEDS_NATIVE_TRANSPORT',
      'التحويل الصوتي من الخادم غير متاح في هذه الطبقة — يحتاج النقل الأصلي (كوكي الجلسة). جرّب التعرف الصوتي في المتصفح إن وُجد.',
    );
  }
  const recorded = await record(options);
  if (!(recorded instanceof Blob)) return recorded;
  options.onRecorded?.();
  return send(recorded, options);
}

function send(recording: Blob, options: RecordingOptions): Promise<ServerResult> {
  const { signal, lang, obstacle } = options;
  // Sends the same recording under a new signal, as the old one may be aborted by then. The other
  // options stay, so the obstacle is looked for afresh.
  const sendAgain = (next: AbortSignal) => send(recording, { ...options, signal: next });
  const failed = (error: unknown) => ({ ...unavailable('STT_FAILED', messageOf(error)), sendAgain });
  return attempt<ServerResult>({ signal, stopped: INTERRUPTED, failed }, async ({ end }) => {
    const sound = await encode(recording);
    // Asked a second time for each recording: `record` ends only for `NO_VOICE_PATH`, and any
    // other obstacle may have passed while the speaker was talking.
    const found = await obstacle?.();
    // Who hung up meanwhile has sent nothing.
    if (signal?.aborted) return;
    // A recording that can't be encoded comes back without `sendAgain`, as the same sound would be
    // encoded again.
    if (typeof sound !== 'string') end(sound);
    else if (found) end(found === NO_VOICE_PATH ? found : { ...found, sendAgain });
    else {
      const { status, result } = await transcribe(sound, lang === 'en' ? 'en' : 'ar');
      // A refusal is the platform's decision and is final; other failures may be tried again.
      end(result.available || isRefusal({ status }) ? result : { ...result, sendAgain });
    }
  });
}

/** Holds the microphone until the recording ends, whatever ends it. */
function record({ maxMs, signal, onStop, pauseMs, onVoice, obstacle }: RecordingOptions): Promise<Blob | ReasonResult> {
  return attempt<Blob | ReasonResult>({ signal, stopped: INTERRUPTED, failed: micDenied }, async ({ end, onEnd }) => {
    const microphone = await openMic();
    // Registered before the recorder is made, so that the microphone is released even if that
    // fails.
    onEnd(microphone.close);
    const recorder = new MediaRecorder(microphone.stream);
    const chunks: Blob[] = [];
    const finish = () => {
      // The pause, the time limit and the caller can all get here, so a recorder that has already
      // stopped is left alone.
      if (recorder.state !== 'inactive') recorder.stop();
    };
    // Needs both a pause and a level. Without one of them the recording runs until the caller or
    // the time limit ends it.
    const silence =
      pauseMs && microphone.level ? watchForSilence(microphone.level, pauseMs, finish, onVoice) : undefined;
    const timer = setTimeout(finish, maxMs ?? LONGEST_RECORDING_MS);
    onEnd(() => clearTimeout(timer));
    onEnd(() => silence?.end());
    recorder.ondataavailable = ({ data }) => {
      if (data.size) chunks.push(data);
    };
    recorder.onerror = () => end(unavailable('MIC_ERROR', 'تعذّر التسجيل من المايك'));
    // The recorder hands over its last data before it reports the stop, so `chunks` is complete
    // here.
    recorder.onstop = () => {
      // Compared with `false` because without a watch the answer is `undefined`, and then the
      // recording is sent unjudged.
      if (silence?.hasSpoken() === false) end(unavailable('NO_SPEECH', 'لم يُسمع كلام'));
      else end(new Blob(chunks, { type: recorder.mimeType || 'audio/webm' }));
    };
    recorder.start();
    onStop?.(finish);
    if ((await obstacle?.()) === NO_VOICE_PATH) end(NO_VOICE_PATH);
  });
}

/**
 * Only a busy microphone has a reason of its own. All else is `MIC_DENIED`, where the message
 * tells a refused permission from another failure.
 */
function micDenied(error: unknown): ReasonResult {
  const name = error instanceof DOMException ? error.name : '';
  if (name === 'NotReadableError') return MIC_BUSY;
  const refused = name === 'NotAllowedError';
  return unavailable('MIC_DENIED', refused ? 'رُفض الإذن بالمايك' : messageOf(error) || 'تعذّر الوصول للمايك');
}

/** The recording as the platform takes it, in Base64. */
async function encode(recording: Blob): Promise<string | ReasonResult> {
  // Errors become a result here; thrown on, they would reach `failed` in `send` and be offered for
  // sending again.
  try {
    const wav = await blobToWav(recording);
    if (wav.size > LARGEST_WAV) return unavailable('STT_TOO_LONG', 'التسجيل أطول من الحد (12MB WAV)');
    return await fileToBase64(wav);
  } catch (error) {
    return unavailable('STT_ENCODE_FAILED', messageOf(error) || 'تعذّر ترميز التسجيل');
  }
}

/** What a refusal means, where the platform gives no reason of its own. */
const refusals = new Map([
  [403, unavailable('STT_CONSENT_REQUIRED', 'يلزم تأكيد معالجة التسجيل')],
  [503, unavailable('STT_ENGINE_DOWN', 'لا محرك تحويل صوتي مجهز على الخادم')],
]);

async function transcribe(bodyBase64: string, lang: string): Promise<{ status: number; result: ServerResult }> {
  const address = PLATFORM_BASE_URL + path`/api/speech/transcribe${{ consent: true, lang }}`;
  const request = { method: 'POST', headers: { 'Content-Type': 'audio/wav' }, bodyBase64 } as const;
  const { status, bodyText } = await withUploadTime(bodyBase64, SHORTEST_LIMIT_MS, (limit) =>
    bridgeHttp(address, request, limit),
  );
  // An empty body is read as an empty record, so status 200 without a body gives an empty text. A
  // body with status 200 that is no record ends below as `STT_FAILED`.
  const reply = bodyText ? parseJson(bodyText) : {};
  if (status === 200 && isRecord(reply)) {
    const language = isFilled(reply.language) ? reply.language : lang;
    return { status, result: { available: true, text: textOf(reply.text), language, via: 'server' } };
  }
  if (status === 401) return { status, result: SIGNED_OUT };
  const { reason, message } = refusals.get(status) ?? unavailable('STT_FAILED', `HTTP ${status}`);
  // The platform's own words win over the message, but never over the reason. A 500 without text
  // gives `STT_FAILED` with "HTTP 500".
  return { status, result: unavailable(reason, errorTextOf(reply) || message) };
}
