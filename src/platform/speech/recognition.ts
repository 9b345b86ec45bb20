import { attempt } from '../../util/attempt';
import { type ReasonResult, unavailable } from '../../util/reason';
import { messageOf } from '../platform-error';

/** The web view's own speech recogniser, as far as the app uses it. */
export interface Recogniser {
  lang: string;
  interimResults: boolean;
  continuous: boolean;
  maxAlternatives: number;
  onresult: ((event: { results: ArrayLike<RecognisedPart> }) => void) | null;
  onerror: ((event: { error?: string }) => void) | null;
  onend: (() => void) | null;
  start: () => void;
  /** Ends the listening and takes what was heard. */
  stop: () => void;
  /** Ends the listening and drops what was heard. */
  abort: () => void;
}

interface RecognisedPart extends ArrayLike<{ transcript: string }> {
  isFinal: boolean;
}

export interface ListeningControl {
  /** Ends the listening at once; nothing that was heard is used. */
  signal?: AbortSignal;
  /** Receives the way to end the listening early and take what was heard. */
  onStop?: (stop: () => void) => void;
}

export type BrowserResult =
  | { available: true; text: string; via: 'browser' }
  /** `error` is the recogniser's own name for what went wrong. */
  | (ReasonResult & { error?: string });

export function recogniserType(): (new () => Recogniser) | undefined {
  const { SpeechRecognition, webkitSpeechRecognition } = window as unknown as Record<
    string,
    (new () => Recogniser) | undefined
  >;
  return SpeechRecognition ?? webkitSpeechRecognition;
}

export function hasBrowserRecognition(): boolean {
  return recogniserType() !== undefined;
}

/** Listens to one sentence. Only what the recogniser is sure of counts. */
export async function recognizeInBrowser(
  lang?: string,
  onResult?: (text: string) => void,
  { signal, onStop }: ListeningControl = {},
): Promise<BrowserResult> {
  const Recognition = recogniserType();
  if (!Recognition) {
    return unavailable('BROWSER_STT_UNAVAILABLE', 'التعرف الصوتي في المتصفح غير متاح على هذا الجهاز');
  }
  const stopped: BrowserResult = { ...unavailable('BROWSER_STT_ERROR', 'أُوقف الاستماع'), error: 'aborted' };
  const failed = (error: unknown) => unavailable('BROWSER_STT_ERROR', messageOf(error));
  return attempt<BrowserResult>({ signal, stopped, failed }, ({ end, onEnd }) => {
    const recogniser = new Recognition();
    Object.assign(recogniser, {
      lang: lang === 'en' ? 'en-US' : 'ar-JO',
      interimResults: false,
      continuous: false,
      maxAlternatives: 1,
    });
    recogniser.onresult = ({ results }) => {
      const last = results[results.length - 1];
      if (!last?.isFinal) return;
      const text = last[0]?.transcript ?? '';
      onResult?.(text);
      end({ available: true, text, via: 'browser' });
    };
    recogniser.onerror = ({ error }) => {
      const message = `تعذّر التعرف الصوتي: ${error || 'خطأ غير معروف'}`;
      end({ ...unavailable('BROWSER_STT_ERROR', message), ...(error && { error }) });
    };
    recogniser.onend = () => end(unavailable('NO_FINAL', 'انتهى الاستماع بلا نتيجة نهائية'));
    onEnd(() => recogniser.abort());
    recogniser.start();
    onStop?.(() => recogniser.stop());
  });
}
