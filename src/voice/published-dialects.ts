import { applyAccessibility, reducedMotionEffective } from '../shell/accessibility';
import { t } from '../shell/kit/language';
import { state } from '../store/live-state';
import { greetingKey } from '../store/roles';
import { textOf } from '../util/text';
import { listRealVoices, refreshRealVoices } from './device-voices';
import { DIALECTS, voiceDialect } from './dialects';
import { speech } from './speech';
import { currentVoiceParams, resolveVoiceForDialect, voiceSampleText } from './voice-choice';

/** Voice, dialect and accessibility, as other modules reach them. */
export const dialects = {
  DIALECTS,
  listRealVoices,
  refreshRealVoices,
  resolveVoiceForDialect,
  currentVoiceParams,
  voiceDialect,
  applyAccessibility,
  reducedMotionEffective,
  voiceSampleText,
  /** `onDone` does not run when a newer reading or a stop came first. */
  speak(text: string, onDone?: () => void): void {
    speech.read(text, (how) => {
      if (how !== 'stopped') onDone?.();
    });
  },
  currentAccountEmail: () => textOf(state.userEmail),
  welcomeTitleText: () => t(greetingKey()),
};
window.BexaroDialects = dialects;
