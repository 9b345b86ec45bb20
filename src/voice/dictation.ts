import { composerInput } from '../chat/composer-field';
import { showBlockedCard } from '../shell/kit/dialogs';
import { t } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import { toast } from '../shell/kit/toast';
import { onRedraw } from '../shell/redraw';
import { typeInstead } from './dictation-failure';
import { type DictationPhase, dictationPlace } from './dictation-place';
import { startWave } from './level-wave';
import { withMicConsent } from './mic-consent';
import { hasVoicePath } from './voice-path';

/*
 * The composer's microphone. What it hears is written into the composer for the user to review, and never sent by
 * itself.
 */

const looks = {
  idle: { label: 'mic', status: '', look: '' },
  recording: { label: 'micStop', status: 'micRecording', look: 'listening' },
  processing: { label: 'micProcessing', status: 'micProcessing', look: 'processing' },
  error: { label: 'micError', status: 'micError', look: 'error' },
} as const;

let endRecording: (() => void) | undefined;

const dictation = dictationPlace({
  field: composerInput,
  show: showPhase,
  onText(isWaiting) {
    if (isWaiting) composerInput().focus();
    toast(t('sttInserted'));
  },
});

/** Ends a dictation without a word about it: what was heard so far stays, and nothing more comes. */
export const endDictation = dictation.end;

export function onMicTap(): void {
  if (byId('micBtn').ariaDisabled === 'true') explainMissingVoice();
  else if (dictation.phase() === 'recording') dictation.stop();
  else if (dictation.phase() === 'idle') void withMicConsent(dictation.begin);
}

/** Whether words that were said are still to come into the composer, so that nothing can be sent yet. */
export function awaitsDictation(): boolean {
  const isComing = dictation.phase() === 'processing';
  const isAwaited = dictation.awaitsText();
  if (isAwaited && isComing) toast(t('micProcessing'));
  return isAwaited;
}

/** Marks the microphone as usable or not; a tap explains it either way. */
export function refreshCapabilities(): void {
  const usable = hasVoicePath('startVoiceInput');
  const button = byId('micBtn');
  button.classList.toggle('is-disabled', !usable);
  button.ariaDisabled = usable ? null : 'true';
  writeTexts();
}

onRedraw(refreshCapabilities);

function explainMissingVoice(): void {
  const tryAgain = () => {
    refreshCapabilities();
    if (byId('micBtn').ariaDisabled === 'true') toast(t('voiceNoPath'));
    else onMicTap();
  };
  showBlockedCard({
    why: t('blockedMicWhy'),
    when: t('blockedMicWhen'),
    alternatives: [{ label: t('voiceActivateMic'), run: tryAgain }, typeInstead()],
  });
}

function showPhase(next: DictationPhase): void {
  endRecording?.();
  endRecording = undefined;
  const { look } = looks[next];
  const button = byId('micBtn');
  button.classList.remove('listening', 'processing', 'error');
  if (look) button.classList.add(look);
  byId('recBar').hidden = next === 'idle';
  writeTexts();
  if (next === 'recording') endRecording = startRecording();
  if (next === 'idle') byId('recTimer').textContent = micFormatTime(0);
}

function writeTexts(): void {
  const { label, status } = looks[dictation.phase()];
  byId('micBtn').setAttribute('aria-label', t(label));
  const line = byId('recStatus');
  const text = status && t(status);
  // A screen reader would say it into the open microphone.
  line.ariaLive = dictation.phase() === 'recording' ? 'off' : null;
  if (line.textContent !== text) line.textContent = text;
}

/** Shows time and level while the microphone listens. */
function startRecording(): () => void {
  const startedAt = Date.now();
  const showTime = () => {
    byId('recTimer').textContent = micFormatTime(Date.now() - startedAt);
  };
  showTime();
  const timer = setInterval(showTime, 1000);
  const endWave = startWave();
  return () => {
    clearInterval(timer);
    endWave();
  };
}

export function micFormatTime(ms: number): string {
  const seconds = Math.max(0, Math.floor(ms / 1000));
  return [Math.floor(seconds / 60), seconds % 60].map((part) => String(part).padStart(2, '0')).join(':');
}
