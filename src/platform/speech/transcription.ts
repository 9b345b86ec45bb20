import { attempt } from '../../util/attempt';
import { fileToBase64 } from '../../util/base64';
import { type ReasonResult, unavailable } from '../../util/reason';
import { isRecord, parseJson } from '../../util/record';
import { isFilled, textOf } from '../../util/text';
import { hasNativeTransport } from '../host-app';
import { path } from '../path';
import { errorTextOf, messageOf } from '../platform-error';
import { bridgeHttp, PLATFORM_BASE_URL } from '../transport';
import { watchForSilence } from './end-of-speech';
import { hasMicrophone, openMic } from './microphone';
import type { ListeningControl } from './recognition';
import { blobToWav } from './wav';

const STT_TIMEOUT_MS = 120_000;
const LONGEST_RECORDING_MS = 60_000;
const LARGEST_WAV = 12 * 1024 * 1024;

interface RecordingOptions extends ListeningControl {
  lang?: string;
  maxMs?: number;
  /** Ends the recording when the speaker has fallen silent, and sends none without speech. */
  untilSilence?: boolean;
  /** Told when the recording is over and its text on the way. */
  onRecorded?: () => void;
}

export type ServerResult = { available: true; text: string; language: string; via: 'server' } | ReasonResult;

const INTERRUPTED = unavailable('INTERRUPTED', 'أُوقف الاستماع');

/** Records the speaker and has the platform write down what was said. */
export async function recordAndTranscribe(options: RecordingOptions = {}): Promise<ServerResult> {
  const { signal, onRecorded } = options;
  if (!hasMicrophone()) return unavailable('MIC_UNAVAILABLE', 'المايك غير متاح على هذا الجهاز أو المتصفح');
  if (!hasNativeTransport()) {
    return unavailable(
      'STT_NEEDS_NATIVE_TRANSPORT',
      'التحويل الصوتي من الخادم غير متاح في هذه الطبقة — يحتاج النقل الأصلي (كوكي الجلسة). جرّب التعرف الصوتي في المتصفح إن وُجد.',
    );
  }
  const recorded = await record(options);
  if (!(recorded instanceof Blob)) return recorded;
  onRecorded?.();
  const failed = (error: unknown) => unavailable('STT_FAILED', messageOf(error));
  return attempt<ServerResult>({ signal, stopped: INTERRUPTED, failed }, async ({ end }) => {
    const sound = await encode(recorded);
    // Who hung up meanwhile has sent nothing.
    if (signal?.aborted) return;
    end(typeof sound === 'string' ? await transcribe(sound, options.lang === 'en' ? 'en' : 'ar') : sound);
  });
}

/** Holds the microphone until the recording ends, whatever ends it. */
function record({ maxMs, signal, onStop, untilSilence }: RecordingOptions): Promise<Blob | ReasonResult> {
  return attempt<Blob | ReasonResult>({ signal, stopped: INTERRUPTED, failed: micDenied }, async ({ end, onEnd }) => {
    const microphone = await openMic();
    onEnd(microphone.close);
    const recorder = new MediaRecorder(microphone.stream);
    const chunks: Blob[] = [];
    const finish = () => {
      if (recorder.state !== 'inactive') recorder.stop();
    };
    const silence = untilSilence && microphone.level ? watchForSilence(microphone.level, finish) : undefined;
    const timer = setTimeout(finish, maxMs ?? LONGEST_RECORDING_MS);
    onEnd(() => clearTimeout(timer));
    onEnd(() => silence?.end());
    recorder.ondataavailable = ({ data }) => {
      if (data.size) chunks.push(data);
    };
    recorder.onerror = () => end(unavailable('MIC_ERROR', 'تعذّر التسجيل من المايك'));
    recorder.onstop = () => {
      if (silence?.hasSpoken() === false) end(unavailable('NO_SPEECH', 'لم يُسمع كلام'));
      else end(new Blob(chunks, { type: recorder.mimeType || 'audio/webm' }));
    };
    recorder.start();
    onStop?.(finish);
  });
}

function micDenied(error: unknown): ReasonResult {
  const refused = error instanceof DOMException && error.name === 'NotAllowedError';
  return unavailable('MIC_DENIED', refused ? 'رُفض الإذن بالمايك' : messageOf(error) || 'تعذّر الوصول للمايك');
}

/** The recording as the platform takes it, in Base64. */
async function encode(recording: Blob): Promise<string | ReasonResult> {
  try {
    const wav = await blobToWav(recording);
    if (wav.size > LARGEST_WAV) return unavailable('STT_TOO_LONG', 'التسجيل أطول من الحد (12MB WAV)');
    return await fileToBase64(wav);
  } catch (error) {
    return unavailable('STT_ENCODE_FAILED', messageOf(error) || 'تعذّر ترميز التسجيل');
  }
}

async function transcribe(bodyBase64: string, lang: string): Promise<ServerResult> {
  const { status, bodyText } = await bridgeHttp(
    PLATFORM_BASE_URL + path`/api/speech/transcribe${{ consent: true, lang }}`,
    { method: 'POST', headers: { 'Content-Type': 'audio/wav' }, bodyBase64 },
    STT_TIMEOUT_MS,
  );
  const reply = bodyText ? parseJson(bodyText) : {};
  const error = errorTextOf(reply);
  if (status === 403) return unavailable('STT_CONSENT_REQUIRED', error || 'يلزم تأكيد معالجة التسجيل');
  if (status === 503) return unavailable('STT_ENGINE_DOWN', error || 'لا محرك تحويل صوتي مجهز على الخادم');
  if (status !== 200 || !isRecord(reply)) return unavailable('STT_FAILED', error || `HTTP ${status}`);
  const language = isFilled(reply.language) ? reply.language : lang;
  return { available: true, text: textOf(reply.text), language, via: 'server' };
}
