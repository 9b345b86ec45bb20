import { composerInput } from '../chat/composer-field';
import type { VoiceInputResult } from '../chat/model-component';
import { openAppSettings } from '../shell/app-settings';
import { showBlockedCard } from '../shell/kit/dialogs';
import { t } from '../shell/kit/language';
import { showScreen } from '../shell/screens';
import { engineText, isMicBusy, isMicRefused, isSessionOver } from './engine-text';

interface WayOn {
  /** The recording is still here. */
  isKept: boolean;
  tryAgain: () => void;
  onClose: () => void;
}

/** Says why nothing came of what was said, and what helps. */
export function explainFailure({ reason, message }: VoiceInputResult, { isKept, tryAgain, onClose }: WayOn): void {
  const isRefused = isMicRefused(reason);
  showBlockedCard({
    title: t('micError'),
    why: engineText({ reason, message }),
    ...(!isMicBusy(reason) && { when: t(isKept ? 'voiceRecordingKept' : 'voiceRuntimeWhen') }),
    alternatives: [
      ...(isSessionOver(reason) ? [{ label: t('login'), run: () => showScreen('login') }] : []),
      { label: t(isRefused ? 'voiceActivateMic' : 'voiceRetry'), run: tryAgain },
      ...(isRefused ? [{ label: t('openAppSettings'), run: openAppSettings }] : []),
      typeInstead(),
    ],
    onClose,
  });
}

export function typeInstead() {
  return { label: t('blockedMicAlt'), run: () => composerInput().focus() };
}
