import { composerInput } from '../chat/composer-field';
import { offerSignIn } from '../chat/offer-sign-in';
import { reducedMotionEffective } from '../shell/accessibility';
import { layers } from '../shell/back-button';
import { closeDrawer } from '../shell/drawer-panel';
import { announce } from '../shell/kit/announce';
import { cover } from '../shell/kit/cover';
import { t } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import { toast, toastUntilOk, type Withdraw } from '../shell/kit/toast';
import { onAccountChange } from '../store/account';
import { state } from '../store/live-state';
import { quietly } from '../util/quietly';
import { ENDED_UNSEEN, type VoiceCallOptions, type VoicePhase } from './call';
import { showCaption } from './call-caption';
import { engineText, isSessionOver } from './engine-text';
import { withMicConsent } from './mic-consent';
import { settleAvatar } from './settle-avatar';
import { stopSpeaking } from './speaking';
import { currentVoiceParams } from './voice-choice';
import { hasVoicePath } from './voice-path';

const phaseTexts = { listening: 'voiceListening', thinking: 'voiceThinking', speaking: 'voiceSpeaking' } as const;

/** The opening of the screen that is on view; what an older call still reports finds it gone. */
let shown: { returnFocusTo: Element | null; phase: VoicePhase } | undefined;

/** Takes back what is said of a call that ended unseen; beside the next one it would speak of that. */
let forgetUnseenEnd: Withdraw | undefined;

/** Opens the call screen, and starts a call where the device can hear and speak. */
export function openCall(): void {
  closeDrawer();
  if (shown) return;
  if (hasVoicePath('startCall')) {
    void withMicConsent(() => {
      if (shown) return;
      show();
      startCall();
    });
    return;
  }
  show();
  byId('callPreviewNote').hidden = false;
  byId('callStatus').textContent = t('callPreviewStatus');
  announce(t('callPreviewStatus'));
}

/** Ends the call and hides the screen. */
export function closeCall(): void {
  if (!shown) return;
  const { returnFocusTo } = shown;
  shown = undefined;
  byId('callScreen').classList.remove('active');
  resetControls();
  cover('call', []);
  quietly(() => window.BexaroModel?.stopCall?.());
  callVideo().pause();
  settleAvatar();
  if (returnFocusTo instanceof HTMLElement) returnFocusTo.focus();
}

// The screen may hold an answer that was meant for the account before.
onAccountChange(closeCall);

layers.call = () => {
  const open = shown !== undefined;
  closeCall();
  return open;
};

export function callToText(): void {
  closeCall();
  composerInput().focus();
}

export function toggleCallMute(): void {
  const muted = flip('callMute');
  const model = window.BexaroModel;
  if (model?.setCallMuted) model.setCallMuted(muted);
  else if (muted) stopSpeaking();
  // What was being said is cut short, and the call listens next.
  if (shown) tellPhase(shown.phase === 'speaking' ? 'listening' : shown.phase);
}

export function toggleCallSpeaker(): void {
  const on = flip('callSpeaker');
  const model = window.BexaroModel;
  if (model?.setCallSpeaker) model.setCallSpeaker(on);
  else if (!on) stopSpeaking();
}

export function toggleCaptions(): void {
  byId('callLive').hidden = !flip('callCC');
}

function show(): void {
  shown = { returnFocusTo: document.activeElement, phase: 'idle' };
  forgetUnseenEnd?.();
  resetControls();
  showCaption('');
  byId('callPreviewNote').hidden = true;
  byId('callScreen').classList.add('active');
  cover('call', byId('page').children);
  byId('callTitle').focus();
  playClip();
  window.BexaroAvatarUI?.setState('waiting');
}

function resetControls(): void {
  press('callMute', false);
  press('callSpeaker', true);
  press('callCC', true);
  byId('callLive').hidden = false;
}

function startCall(): void {
  tellPhase('listening');
  const { voice, rate, volume } = currentVoiceParams();
  // Any other voice is chosen for each reply, by its language.
  const voiceName = voice?.name === state.settings.voiceName ? voice.name : '';
  try {
    const model = window.BexaroModel;
    if (!model?.startCall) throw new Error('no model component');
    model.startCall({ voiceName, rate, volume, ...reports() });
  } catch {
    closeCall();
    toast(t('callNoVoiceWhy'));
  }
}

/** What the call reports, as long as its screen is on view. After a failure the screen stays until the user has read why. */
function reports(): Pick<VoiceCallOptions, 'onText' | 'onNoVoice' | 'onState' | 'onError' | 'onEnd'> {
  const mine = shown;
  let failure = '';
  const inView =
    <Given>(report: (given: Given) => void) =>
    (given: Given) => {
      if (shown === mine) report(given);
    };
  const tellFailure = (status: string, reason: string) => {
    failure = status;
    tellPhase('idle');
    byId('callStatus').textContent = status;
    showCaption(reason);
    announce(reason);
  };
  return {
    onText: inView((text) => {
      showCaption(text);
      // Muted it hears nobody, so this is the reply, and nobody thinks any more.
      if (isMuted()) tellPhase('listening');
    }),
    onNoVoice: inView((result) => {
      if (result.available) return;
      if (isSessionOver(result.reason)) return leadToSignIn();
      const reason = engineText(result);
      byId('callPreviewNote').hidden = false;
      tellFailure(result.reason === 'STT_FAILED' ? reason : t('callPreviewStatus'), reason);
    }),
    onState: inView((phase: VoicePhase) => {
      tellPhase(phase);
      if (failure) byId('callStatus').textContent = failure;
    }),
    onError: inView((error) => {
      if (isSessionOver(error.reason)) leadToSignIn();
      else tellFailure(t('voiceDisconnected'), engineText(error, 'voiceDisconnected'));
    }),
    onEnd: inView((reason: { reason: string } | null) => {
      if (!failure) closeCall();
      if (reason?.reason === ENDED_UNSEEN.reason) forgetUnseenEnd = toastUntilOk(t('callEndedUnseen'));
    }),
  };
}

/** No call can go on without a session, and the way to a new one lies below this screen. */
function leadToSignIn(): void {
  closeCall();
  offerSignIn('login', 'sessionExpiredWhy');
}

/** What the call does now; muted, it neither hears nor speaks. */
function tellPhase(phase: VoicePhase): void {
  if (shown) shown.phase = phase;
  if (phase === 'idle') return;
  const rests = isMuted() && phase !== 'thinking';
  byId('callStatus').textContent = t(rests ? 'callMuted' : phaseTexts[phase]);
}

function isMuted(): boolean {
  return byId('callMute').ariaPressed === 'true';
}

/** The assistant in a call; without motion, or without a clip, his still. */
function playClip(): void {
  const clip = window.BexaroAvatarUI?.getClip?.(state.theme === 'light' ? 'call-light' : 'call-dark');
  const video = callVideo();
  video.removeAttribute('src');
  video.load();
  if (clip?.poster) video.poster = clip.base + clip.poster;
  if (!clip?.video || reducedMotionEffective()) return;
  video.src = clip.base + clip.video;
  video.play().catch(() => {});
}

function callVideo(): HTMLVideoElement {
  return byId('callVideo') as HTMLVideoElement;
}

function flip(id: string): boolean {
  const pressed = byId(id).ariaPressed !== 'true';
  press(id, pressed);
  return pressed;
}

function press(id: string, pressed: boolean): void {
  byId(id).ariaPressed = String(pressed);
}
