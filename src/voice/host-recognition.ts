import { messageOf } from '../platform/platform-error';
import { attempt } from '../util/attempt';
import { quietly } from '../util/quietly';
import { type ReasonResult, unavailable } from '../util/reason';
import { isRecord, parseJson } from '../util/record';
import { isText, textOf } from '../util/text';
import { langCode } from './session';

const LISTEN_TIMEOUT_MS = 60_000;
/** A final text may follow the end of speech so much later. */
const FINAL_GRACE_MS = 1500;

export const INTERRUPTED = unavailable('INTERRUPTED', 'أُوقف الاستماع');
export const NO_SPEECH = unavailable('NO_SPEECH', 'لم يُسمع كلام');
export const PERMISSION_DENIED = unavailable('PERMISSION_DENIED', 'رُفض إذن المايك');
const LANGUAGE_UNAVAILABLE = unavailable('LANGUAGE_UNAVAILABLE', 'لغة التعرّف غير متاحة على هذا الجهاز');

/** What the host app's names for a failure mean. */
const failures = new Map([
  ['PERMISSION_DENIED', PERMISSION_DENIED],
  ['ERROR_INSUFFICIENT_PERMISSIONS', PERMISSION_DENIED],
  ['ERROR_LANGUAGE_UNAVAILABLE', LANGUAGE_UNAVAILABLE],
  ['ERROR_LANGUAGE_NOT_SUPPORTED', LANGUAGE_UNAVAILABLE],
  ['ERROR_NO_MATCH', NO_SPEECH],
  ['ERROR_SPEECH_TIMEOUT', NO_SPEECH],
]);

export type HostListenResult = { available: true; text: string; via: 'native' } | ReasonResult;

/** The recognition that waits for the host app's answers. */
let pending: { id: string; answer: (type: string, payload: Record<string, unknown>) => void } | undefined;
let started = 0;

/** Listens once through the host app's recogniser. */
export function listenNative(
  tag: string,
  signal: AbortSignal,
  onPartial?: (text: string) => void,
): Promise<HostListenResult> {
  const failed = (error: unknown) => unavailable('STT_ERROR', messageOf(error));
  return attempt<HostListenResult>({ signal, stopped: INTERRUPTED, failed }, ({ end, onEnd }) => {
    const id = `stt-${++started}-${Date.now().toString(36)}`;
    let settled = false;
    let grace: ReturnType<typeof setTimeout> | undefined;
    const answer = (result: HostListenResult) => {
      settled = true;
      end(result);
    };
    const timer = setTimeout(() => end(unavailable('TIMEOUT', 'انتهت مهلة الاستماع بلا كلام')), LISTEN_TIMEOUT_MS);
    const recognition = {
      id,
      answer(type: string, { text, error, message }: Record<string, unknown>) {
        if (type === 'partial') quietly(() => onPartial?.(textOf(text)));
        if (type === 'final') answer({ available: true, text: textOf(text).trim(), via: 'native' });
        if (type === 'end-of-speech') grace ??= setTimeout(() => end(NO_FINAL), FINAL_GRACE_MS);
        if (type === 'error') {
          const unknown = unavailable('STT_ERROR', textOf(message) || 'تعذّر التعرف الصوتي');
          answer(failures.get(textOf(error)) ?? unknown);
        }
      },
    };
    pending = recognition;
    onEnd(() => {
      clearTimeout(timer);
      clearTimeout(grace);
      if (pending === recognition) pending = undefined;
      if (!settled) window.BexaroNative?.stopListening?.();
    });
    window.BexaroNative?.startListening?.(langCode(tag), id);
  });
}

const NO_FINAL = unavailable('NO_FINAL', 'وصلت معاينة صوتية فقط بلا نتيجة نهائية — راجع النص قبل الإرسال');

/** Called by the host app. An answer to anything but the recognition under way comes too late. */
export function __onSttResult(id: string, given: unknown): void {
  const payload = isText(given) ? parseJson(given) : given;
  if (pending?.id === id && isRecord(payload) && isText(payload.type)) pending.answer(payload.type, payload);
}
