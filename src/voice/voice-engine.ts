/*
 * Gathers calls, fixed clips, listening, speaking and provider checks into one object and puts it
 * on window when the module loads. It keeps no state of its own: muting and speaker are read from
 * the shared session, rate and pitch from the shared speech player.
 */
import { callPhase, interrupt, isCalling, setMuted, setSpeaker, start, stop } from './call';
import { getFixedClips, playFixedClip } from './fixed-clips';
import { __onSttResult } from './host-recognition';
import { listenOnce } from './listening';
import { getServerCaps } from './platform-capabilities';
import { session, voiceLang } from './session';
import { __onTtsDone, speak, stopSpeaking } from './speaking';
import { getSpeechEngine, VOICE_LABEL } from './speech-engine';
import { getProviders, isReady } from './voice-providers';

/** The voice engine as the host app and the model component reach it; the page's own code imports its modules. */
export const voiceEngine = {
  start,
  stop,
  interrupt,
  setMuted,
  isMuted: () => session.muted,
  setSpeaker,
  isSpeaker: () => session.speaker,
  // A fresh object at each call. The language and providers stand after the session's fields, so
  // they would win over fields of the same name.
  getState: () => ({
    active: isCalling(),
    phase: callPhase(),
    ...session,
    lang: voiceLang(),
    providers: getProviders(),
  }),
  getVoiceTag: () => VOICE_LABEL,
  getVoiceProvenance: () => ({
    voice: 'temporary-browser',
    tag: VOICE_LABEL,
    isBexaroVoice: false,
    providers: getProviders(),
  }),
  getFixedClips,
  playFixedClip,
  // The player is fetched at the call, not when this object is built.
  setSpeechRate: (rate: unknown) => getSpeechEngine().setRate(rate),
  setSpeechPitch: (pitch: unknown) => getSpeechEngine().setPitch(pitch),
  getSpeechRate: () => getSpeechEngine().getRate(),
  getSpeechPitch: () => getSpeechEngine().getPitch(),
  isReady,
  getProviders,
  getServerCaps,
  listenOnce,
  speak,
  stopSpeaking,
  __onSttResult,
  __onTtsDone,
};
window.BexaroVoice = voiceEngine;
