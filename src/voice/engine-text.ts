import { SIGNED_OUT } from '../platform/speech/transcription';
import { safeErrMsg } from '../shell/kit/failure-text';
import { currentLang, t } from '../shell/kit/language';
import type { TextKey } from '../shell/strings';

interface EngineFailure {
  reason?: string | undefined;
  message?: string | undefined;
}

export function isMicRefused(reason?: string): boolean {
  return reason === 'PERMISSION_DENIED' || reason === 'MIC_DENIED';
}

export function isMicBusy(reason?: string): boolean {
  return reason === 'MIC_BUSY';
}

/** Only a sign-in helps. */
export function isSessionOver(reason?: string): boolean {
  return reason === SIGNED_OUT.reason;
}

/**
 * Why nothing was heard or answered. What the voice engine says in Arabic alone gives way to the app's own text in
 * English; the platform's word on a recording stays.
 */
export function engineText({ reason, message }: EngineFailure, fallback: TextKey = 'voiceNoPath'): string {
  if (isMicRefused(reason)) return t('voiceMicDenied');
  if (isMicBusy(reason)) return t('voiceMicBusy');
  if (reason === 'STT_FAILED') return safeErrMsg(message, 'voiceDisconnected');
  const text = safeErrMsg(message, fallback);
  return currentLang() === 'en' && /[\u0600-\u06ff]/.test(text) ? t(fallback) : text;
}
