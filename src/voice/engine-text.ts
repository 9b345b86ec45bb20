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

/** Why nothing was heard or answered. What the voice engine says in Arabic gives way to the app's own text in English. */
export function engineText({ reason, message }: EngineFailure, fallback: TextKey = 'voiceNoPath'): string {
  if (isMicRefused(reason)) return t('voiceMicDenied');
  if (isMicBusy(reason)) return t('voiceMicBusy');
  const wasSent = reason === 'STT_FAILED';
  if (currentLang() === 'ar' || !/[\u0600-\u06ff]/.test(message ?? '')) {
    return safeErrMsg(message, wasSent ? 'voiceDisconnected' : fallback);
  }
  return t(wasSent || reason === 'NO_SPEECH' ? 'micError' : fallback);
}
