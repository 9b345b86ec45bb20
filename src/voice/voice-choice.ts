import { saveSetting } from '../shell/kit/account/save-setting';
import { addressing } from '../store/addressing';
import type { AppSettings } from '../store/app-state';
import { state } from '../store/live-state';
import { directionOf } from '../util/mixed-text';
import { clamp, isNumber } from '../util/number';
import { quietly } from '../util/quietly';
import { type DeviceVoice, listRealVoices } from './device-voices';
import { dialectDef, speaksDialect, voiceDialect } from './dialects';

interface VoiceChoice {
  voice: DeviceVoice | null;
  /** The voice speaks the dialect itself, not only a near one. */
  exact: boolean;
  locale: string;
}

/** The first voice that speaks the dialect, else any Arabic one, else any. */
export function resolveVoiceForDialect(dialect: unknown, voices = listRealVoices()): VoiceChoice {
  const wanted = dialectDef(dialect);
  const own = voices.find(({ locale }) => speaksDialect(wanted, locale));
  const voice = own ?? voices.find(({ locale }) => locale.toLowerCase().startsWith('ar')) ?? voices[0] ?? null;
  return { voice, exact: own !== undefined, locale: voice?.locale ?? wanted.tags[0] ?? 'ar' };
}

/** How the assistant speaks a text now, by the user's settings and the device's voices. */
export function currentVoiceParams(text = '') {
  const { voiceName, voiceRate } = state.settings;
  const dialect = voiceDialect();
  const voices = listRealVoices();
  // The user's own choice stays stored while its voice is away.
  const picked = voices.find(({ name }) => name === voiceName);
  const automatic = isEnglish(text) ? englishVoice(voices) : resolveVoiceForDialect(dialect, voices);
  const { voice, exact, locale } = picked
    ? { voice: picked, exact: speaksDialect(dialectDef(dialect), picked.locale), locale: picked.locale }
    : automatic;
  return {
    dialect,
    lang: locale,
    voiceName: voice?.name ?? '',
    voice,
    exact,
    rate: isNumber(voiceRate) && voiceRate > 0 ? voiceRate : 1,
    volume: voiceVolume(),
    voices,
  };
}

/** Most of its words are; an Arabic sentence may hold names. */
export function isEnglish(text: string): boolean {
  return directionOf(text) === 'ltr';
}

function englishVoice(voices: DeviceVoice[]): VoiceChoice {
  const voice = voices.find(({ locale }) => locale.toLowerCase().startsWith('en')) ?? null;
  return { voice, exact: false, locale: voice?.locale ?? 'en-US' };
}

export function voiceVolume(): number {
  const { voiceVolume: volume } = state.settings;
  return isNumber(volume) ? clamp(volume, 0, 1) : 1;
}

/** The sentence that a voice is tried with. */
export function voiceSampleText(): string {
  const honorific = addressing.getAddressing(state.userEmail);
  const greeting = honorific ? `مرحبا ${honorific}` : 'مرحبا';
  return `${greeting}، أنا بكسارو وكيلك. جرّبت صوتي بهاللهجة، شو رأيك؟`;
}

/** The device's voices to choose from, those of the dialect first. */
export function voiceOptions(): { value: string; label: string }[] {
  const dialect = dialectDef(voiceDialect());
  const group = ({ locale }: DeviceVoice) =>
    speaksDialect(dialect, locale) ? 0 : locale.toLowerCase().startsWith('ar') ? 1 : 2;
  const sorted = [...listRealVoices()].sort((one, other) => group(one) - group(other));
  return sorted.map((voice) => ({ value: voice.name, label: voiceLabel(voice) }));
}

export function voiceLabel({ name, locale }: DeviceVoice): string {
  return `${name} (${locale})`;
}

/** Changes how the assistant speaks, wherever he does. */
export function changeVoice(settings: Partial<AppSettings>): void {
  void saveSetting(settings);
  syncAvatarVoiceSettings();
}

/** The avatar speaks as the voice room says, but an automatic choice of voice stays one. */
function syncAvatarVoiceSettings(): void {
  const { rate, volume } = currentVoiceParams();
  const { voiceName } = state.settings;
  quietly(() => window.BexaroAvatarSettings?.save({ dialect: voiceDialect(), voiceName, rate, volume }));
}
