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

/** Why nothing could be heard. The voice engine speaks Arabic only; in English, a text of the app's own takes its place. */
export function engineText({ reason, message }: EngineFailure, fallback: TextKey = 'voiceNoPath'): string {
  if (isMicRefused(reason)) return t('voiceMicDenied');
  return currentLang() === 'ar' ? safeErrMsg(message, fallback) : t(reason === 'NO_SPEECH' ? 'micError' : fallback);
}
