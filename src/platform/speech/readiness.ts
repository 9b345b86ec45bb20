import type { ReasonResult } from '../../util/reason';
import { isSignedOut } from '../../util/refusal';
import { messageOf } from '../platform-error';
import { api } from '../request';
import { hasBrowserRecognition } from './recognition';
import { webViewSpeech } from './web-view';

/** What the platform can hear and say; one that did not answer can neither. */
export interface SpeechCapabilities {
  server?: { speechToText?: boolean; textToSpeech?: boolean };
  engines?: unknown;
  /** It tells that to nobody without a session. */
  isSignedOut?: true;
}

export async function speechCapabilities(): Promise<(SpeechCapabilities & Partial<ReasonResult>) | null> {
  return api<SpeechCapabilities>('/api/speech/capabilities').catch((error: unknown) => ({
    available: false as const,
    reason: messageOf(error) || 'تعذّر فحص قدرات الصوت',
    ...(isSignedOut(error) && { isSignedOut: true as const }),
  }));
}

/** Whether the app can hear and speak over the platform or the web view. */
export async function voiceStatus() {
  const { server, engines = null } = (await speechCapabilities()) ?? {};
  const serverStt = server?.speechToText === true;
  const serverTts = server?.textToSpeech === true;
  const browserStt = hasBrowserRecognition();
  const androidTts = webViewSpeech.available();
  const sttReady = serverStt || browserStt;
  const ttsReady = serverTts || androidTts;
  const lacking = sttReady ? 'لا مسار نطق متاح' : 'لا مسار تحويل صوتي متاح (لا خادم ولا متصفح)';
  const callReady = sttReady && ttsReady;
  return {
    serverStt,
    serverTts,
    browserStt,
    androidTts,
    sttReady,
    ttsReady,
    callReady,
    engines,
    reason: callReady ? null : lacking,
  };
}
