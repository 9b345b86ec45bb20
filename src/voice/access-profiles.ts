import { applyAccessibility } from '../shell/accessibility';
import { t } from '../shell/kit/language';
import { toast } from '../shell/kit/toast';
import type { TextKey } from '../shell/strings';
import type { AppSettings } from '../store/app-state';
import { state } from '../store/live-state';
import { save } from '../store/persistence';
import { quietly } from '../util/quietly';
import { setReadAloud } from './read-aloud';

interface AccessProfile
  extends Pick<AppSettings, 'fontScale' | 'highContrast' | 'readAloud' | 'voiceRate' | 'accessConfirmSend'> {
  id: string;
  label: TextKey;
  sub: TextKey;
}

const common = { fontScale: 150, highContrast: true, readAloud: true, voiceRate: 0.8, accessConfirmSend: true };

/** Settings that serve a group of people, set together by one tap. */
export const PROFILES: AccessProfile[] = [
  { ...common, id: 'deaf', label: 'accessDeaf', sub: 'accessDeafSub', readAloud: false, voiceRate: 1 },
  { ...common, id: 'speech', label: 'accessSpeech', sub: 'accessSpeechSub', fontScale: 125, voiceRate: 0.9 },
  { ...common, id: 'blind', label: 'accessBlind', sub: 'accessBlindSub' },
  { ...common, id: 'elderly', label: 'accessElderly', sub: 'accessElderlySub' },
];

/** Turned off, it leaves what a profile has set: the user may want to keep the larger text. */
export function setAccessMode(on: boolean): boolean {
  state.settings.accessMode = on;
  if (!on) state.settings.accessProfile = '';
  save();
  applyAccessibility();
  buzz();
  return on;
}

/** False for a profile that does not exist. */
export function applyProfile(id: string): boolean {
  const profile = PROFILES.find((known) => known.id === id);
  if (!profile) return false;
  const { label, sub: _, readAloud, id: accessProfile, ...settings } = profile;
  Object.assign(state.settings, settings, { accessMode: true, accessProfile });
  setReadAloud(readAloud);
  save();
  applyAccessibility();
  toast(`${t('accessApplied')}: ${t(label)}`);
  return true;
}

/** Tells by touch that something has happened. */
export function buzz(): void {
  if (state.settings.accessMode) quietly(() => navigator.vibrate?.(60));
}

export function shouldConfirmSend(): boolean {
  const { accessMode, accessConfirmSend } = state.settings;
  return accessMode && accessConfirmSend;
}
