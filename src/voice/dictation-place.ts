import type { VoiceInputResult } from '../chat/model-component';
import { t } from '../shell/kit/language';
import { isOnView } from '../shell/kit/page';
import { toast } from '../shell/kit/toast';
import { touchMark } from '../shell/kit/touch-mark';
import { accountMark, onAccountChange } from '../store/account';
import { interrupt, isCalling } from './call';
import { dictateInto } from './dictated-text';
import { explainFailure } from './dictation-failure';
import { onFilm } from './films';
import { endListening, isConverting, isListening, isMicClosing, takeUnsent } from './listening';
import { settleAvatar } from './settle-avatar';

/*
 * A field into which people dictate. What they say is written there sentence by sentence, since a phone's recogniser is
 * done after each, until they end it or say no more. Out of sight the microphone closes, and what was said until then
 * stays.
 */

export type DictationPhase = 'idle' | 'recording' | 'processing' | 'error';

interface Place {
  field: () => HTMLTextAreaElement;
  /** Shows what becomes of what is said. */
  show: (phase: DictationPhase) => void;
  /** The text has come. Nobody `isWaiting` who has done something else meanwhile. */
  onText?: (isWaiting: boolean) => void;
}

/** Listens once; each text that the callback receives is the whole text so far. */
type Hear = (onText: (text: string) => void) => Promise<VoiceInputResult | undefined>;

interface Dictation {
  /** Some of it stands in the field. */
  hasText: boolean;
  /** Of some of it only a preview has come. */
  isPreview: boolean;
  isWaiting: () => boolean;
}

const LOOK_MS = 1000;
const WATCHDOG_MS = 8000;
/** A page that is hidden so soon lies behind the phone's own question about the microphone. */
const QUESTION_MS = 1000;
const ANSWER_MS = 30_000;
/** How a listening ends that was stopped before anybody spoke. */
const STOPPED = ['INTERRUPTED', 'NO_FINAL'];

/** There is one microphone: lets the dictation for which it is open finish. */
let finishOpen: (() => void) | undefined;

/** Whether somebody is dictating, also while they take a breath. */
export function isDictating(): boolean {
  return finishOpen !== undefined;
}

/** The user goes on to something else: what was said so far still comes into its field. */
export function finishDictation(): void {
  finishOpen?.();
}

onFilm(finishDictation);

export function dictationPlace({ field, show, onText }: Place) {
  let phase: DictationPhase = 'idle';
  let leavePhase = () => {};
  /** What comes late for an older one finds it gone. */
  let current: Dictation | undefined;
  /** The phone may still ask whether the app may listen. */
  let mayBeAsked = true;

  // Nobody else goes on with the words of the account before.
  onAccountChange(end);

  function begin(): void {
    mayBeAsked = true;
    listen();
  }

  function listen(): void {
    const model = window.BexaroModel;
    if (!model?.startVoiceInput) return;
    window.BexaroAvatarUI?.setState('listening');
    void takeDown('recording', async (write) => model.startVoiceInput?.(write, { context: 'composer' }));
  }

  async function takeDown(from: DictationPhase, hear: Hear): Promise<void> {
    const mine: Dictation = { hasText: false, isPreview: false, isWaiting: touchMark() };
    current = mine;
    enter(from);
    let result: VoiceInputResult | undefined;
    let hasWords: boolean;
    // Also when the recogniser gives up in the middle of a sentence. Who is interrupted has lost the microphone.
    do {
      hasWords = false;
      const write = dictateInto(field());
      const onWords = (text: string) => {
        if (current !== mine || !text.trim()) return;
        write(text);
        hasWords = true;
        mine.hasText = true;
      };
      result = await hear(onWords).catch((error: unknown) => void console.error(error));
      if (current !== mine) return;
      mine.isPreview ||= hasWords && result?.reason === 'NO_FINAL';
    } while (phase === 'recording' && hasWords && result && result.reason !== 'INTERRUPTED');
    const wasStopped = phase === 'processing';
    const again = takeUnsent();
    end();
    if (!result) return;
    const isLost = again !== undefined || result.reason === 'STT_FAILED';
    if (mine.isPreview && !isLost) toast(t('sttPartialOnly'));
    else if (mine.hasText && !isLost) onText?.(mine.isWaiting());
    else if (!result.available && !(wasStopped && STOPPED.includes(result.reason ?? ''))) fail(result, again);
  }

  /** Where its answer got lost, the recording can be written down `again`. */
  function fail(result: VoiceInputResult, again: ReturnType<typeof takeUnsent>): void {
    enter('error');
    const sameAccount = accountMark();
    const writeDown: Hear = async (write) => {
      const heard = await again?.();
      if (heard?.available) write(heard.text);
      return heard;
    };
    explainFailure(result, {
      isKept: again !== undefined,
      tryAgain: () => (again && sameAccount() ? void takeDown('processing', writeDown) : begin()),
      onClose: () => phase === 'error' && enter('idle'),
    });
  }

  /** Ends it without a word about it: what was heard so far stays, and nothing more comes. */
  function end(): void {
    if (!current) return;
    current = undefined;
    if (phase === 'recording') endListening();
    settleAvatar();
    enter('idle');
  }

  function finish(): void {
    if (phase !== 'recording') return;
    enter('processing');
    interrupt();
  }

  /** The user is done, and waits for the rest. */
  function stop(): void {
    if (current) current.isWaiting = touchMark();
    finish();
  }

  /** Whether words that were said are still to come, so that the text can't be sent yet. */
  function awaitsText(): boolean {
    if (!current || current.hasText) return false;
    stop();
    // A phone's recogniser gives nothing once it was stopped.
    return isConverting() || isMicClosing();
  }

  function enter(next: DictationPhase): void {
    leavePhase();
    phase = next;
    if (next === 'recording') leavePhase = watch();
    else if (next === 'processing') leavePhase = waitForText();
    else leavePhase = () => {};
    show(next);
  }

  /** Nobody speaks into a field that is out of sight, and a recording has its limit. */
  function watch(): () => void {
    finishOpen = finish;
    const startedAt = Date.now();
    const onHidden = () => {
      if (mayBeAsked && Date.now() - startedAt < QUESTION_MS) listenOnceAnswered();
      else finish();
    };
    const timer = setInterval(() => {
      if (!isOnView(field())) finish();
      else if (isConverting() && !isListening()) enter('processing');
    }, LOOK_MS);
    document.addEventListener('visibilitychange', onHidden);
    return () => {
      if (finishOpen === finish) finishOpen = undefined;
      clearInterval(timer);
      document.removeEventListener('visibilitychange', onHidden);
    };
  }

  /** Nobody has spoken behind the phone's question. It asks once for each tap. */
  function listenOnceAnswered(): void {
    mayBeAsked = false;
    end();
    const askedAt = Date.now();
    const sameAccount = accountMark();
    const onReturn = () => {
      const isFree = phase === 'idle' && !isListening() && !isCalling();
      if (sameAccount() && isFree && Date.now() - askedAt < ANSWER_MS && isOnView(field())) listen();
    };
    document.addEventListener('visibilitychange', onReturn, { once: true });
  }

  /** An answer may never come; but a long recording takes its time. */
  function waitForText(): () => void {
    const timer = setInterval(() => !isConverting() && end(), WATCHDOG_MS);
    return () => clearInterval(timer);
  }

  return { begin, end, stop, awaitsText, phase: () => phase };
}
