import { composerInput } from '../chat/composer-field';
import type { VoiceInputResult } from '../chat/model-component';
import { showBlockedCard } from '../shell/kit/dialogs';
import { t } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import { toast } from '../shell/kit/toast';
import { onRedraw } from '../shell/redraw';
import { screenMark, showScreen } from '../shell/screens';
import { onAccountChange } from '../store/account';
import { interrupt } from './call';
import { dictateInto } from './dictated-text';
import { engineText, isMicBusy, isMicRefused, isSessionOver } from './engine-text';
import { startWave } from './level-wave';
import { dropWords, hasUnsentRecording, isConverting, sendRecordingAgain } from './listening';
import { withMicConsent } from './mic-consent';
import { settleAvatar } from './settle-avatar';
import { hasVoicePath } from './voice-path';

/*
 * The composer's microphone. What it hears is written into the composer for the user to review, and never sent by
 * itself.
 */

type MicState = 'idle' | 'recording' | 'processing' | 'error';

const WATCHDOG_MS = 8000;

const looks = {
  idle: { label: 'mic', status: '', look: '' },
  recording: { label: 'micStop', status: 'micRecording', look: 'listening' },
  processing: { label: 'micProcessing', status: 'micProcessing', look: 'processing' },
  error: { label: 'micError', status: 'micError', look: 'error' },
} as const;

interface Dictation {
  /** The user has ended it. */
  stopped: boolean;
  /** Some of it stands in the composer. */
  hasText: boolean;
  /** Holds while the composer is on view. */
  inView: () => boolean;
  startedAt: number;
}

let micState: MicState = 'idle';
/** What comes late for an older one finds it gone. */
let dictation: Dictation | undefined;
let endRecording: (() => void) | undefined;
let watchdog: ReturnType<typeof setTimeout> | undefined;

// Nobody else goes on with the words of the account before.
onAccountChange(endDictation);

export function onMicTap(): void {
  if (byId('micBtn').ariaDisabled === 'true') explainMissingVoice();
  else if (micState === 'recording') finishDictation();
  else if (micState === 'error') setMicState('idle');
  else if (micState === 'idle') void withMicConsent(dictate);
}

/** Ends a dictation without a word about it: what was heard so far stays, and nothing more comes. */
export function endDictation(): void {
  if (!dictation) return;
  dictation = undefined;
  dropWords();
  settleAvatar();
  setMicState('idle');
}

/** The user goes on to something else: what was said so far still comes into the composer. */
export function finishDictation(): void {
  if (!dictation || micState !== 'recording') return;
  dictation.stopped = true;
  setMicState('processing');
  interrupt();
}

/** Whether words that were said are still to come into the composer, so that nothing can be sent yet. */
export function awaitsDictation(): boolean {
  if (!dictation || dictation.hasText) return false;
  if (micState === 'processing') toast(t('micProcessing'));
  finishDictation();
  return true;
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

function dictate(): void {
  const model = window.BexaroModel;
  if (!model?.startVoiceInput) return;
  window.BexaroAvatarUI?.setState('listening');
  void takeDown('recording', async (onText) => model.startVoiceInput?.(onText, { context: 'composer' }));
}

function sendAgain(): void {
  void takeDown('processing', async (onText) => {
    const result = await sendRecordingAgain();
    if (result.available) onText(result.text);
    return result;
  });
}

/** Writes into the composer what is heard, and tells how it ended. */
async function takeDown(
  from: MicState,
  listen: (onText: (text: string) => void) => Promise<VoiceInputResult | undefined>,
): Promise<void> {
  const mine: Dictation = { stopped: false, hasText: false, inView: screenMark(), startedAt: Date.now() };
  dictation = mine;
  setMicState(from);
  const write = dictateInto(composerInput());
  const onText = (text: string) => {
    if (dictation !== mine) return;
    write(text);
    mine.hasText ||= text.trim() !== '';
  };
  let result: VoiceInputResult | undefined;
  try {
    result = await listen(onText);
  } catch (error) {
    console.error(error);
  }
  if (dictation !== mine) return;
  dictation = undefined;
  settleAvatar();
  setMicState('idle');
  if (result) tellOutcome(result, mine);
}

function tellOutcome({ available, reason, message }: VoiceInputResult, { stopped }: Dictation): void {
  if (available) {
    if (!composerInput().value.trim()) return;
    composerInput().focus();
    toast(t('sttInserted'));
  } else if (reason === 'NO_FINAL') {
    toast(t('sttPartialOnly'));
  } else if (!stopped || reason !== 'INTERRUPTED') {
    const isKept = hasUnsentRecording();
    setMicState('error');
    showBlockedCard({
      title: t('micError'),
      why: engineText({ reason, message }),
      ...(!isMicBusy(reason) && { when: t(isKept ? 'voiceRecordingKept' : 'voiceRuntimeWhen') }),
      alternatives: [
        ...(isSessionOver(reason) ? [{ label: t('login'), run: () => showScreen('login') }] : []),
        { label: t(isMicRefused(reason) ? 'voiceActivateMic' : 'voiceRetry'), run: isKept ? sendAgain : onMicTap },
        typeInstead(),
      ],
      onClose: () => micState === 'error' && setMicState('idle'),
    });
  }
}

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

function typeInstead() {
  return { label: t('blockedMicAlt'), run: () => composerInput().focus() };
}

function setMicState(next: MicState): void {
  micState = next;
  clearTimeout(watchdog);
  endRecording?.();
  endRecording = undefined;
  const { look } = looks[next];
  const button = byId('micBtn');
  button.classList.remove('listening', 'processing', 'error');
  if (look) button.classList.add(look);
  byId('recBar').hidden = next === 'idle';
  writeTexts();
  if (next === 'recording') endRecording = startRecording();
  if (next === 'processing') watchdog = setTimeout(giveUpWaiting, WATCHDOG_MS);
  if (next === 'idle') byId('recTimer').textContent = micFormatTime(0);
}

function writeTexts(): void {
  const { label, status } = looks[micState];
  byId('micBtn').setAttribute('aria-label', t(label));
  const line = byId('recStatus');
  const text = status && t(status);
  // A screen reader would say it into the open microphone.
  line.ariaLive = micState === 'recording' ? 'off' : null;
  if (line.textContent !== text) line.textContent = text;
}

/** An answer may never come; but a long recording takes its time. */
function giveUpWaiting(): void {
  if (isConverting()) watchdog = setTimeout(giveUpWaiting, WATCHDOG_MS);
  else endDictation();
}

/** Shows time and level while the microphone listens. */
function startRecording(): () => void {
  const tick = () => {
    if (!dictation) return;
    byId('recTimer').textContent = micFormatTime(Date.now() - dictation.startedAt);
    // Nobody speaks into a composer that is out of sight.
    if (!dictation.inView() || document.hidden) finishDictation();
    // A recording has its limit.
    else if (isConverting()) setMicState('processing');
  };
  tick();
  const timer = setInterval(tick, 1000);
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
