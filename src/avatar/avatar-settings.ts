import { onRedraw } from '../shell/redraw';
import type { Owned } from '../store/app-state';
import { state } from '../store/live-state';
import { storedText, storeText } from '../store/own-texts';
import { isOwn, owned } from '../store/owner';
import { save as saveState } from '../store/persistence';
import { isGuest } from '../store/roles';
import { clamp, isNumber } from '../util/number';
import { isRecord, parseJson } from '../util/record';
import { isFilled } from '../util/text';
import { DIALECTS } from '../voice/dialects';

/** How the avatar speaks through the web view's voices. */
export interface AvatarSettings {
  dialect: string;
  /** The name of a device voice; the device's own choice when empty. */
  voiceName: string;
  rate: number;
  volume: number;
}

export const AVATAR_SETTINGS_KEY = 'bexaro.avatar.settings.v1';
export const DEFAULT_AVATAR_SETTINGS: AvatarSettings = { dialect: 'jordanian', voiceName: '', rate: 1, volume: 1 };

/** The dialects as a list of settings names them, without the article. */
export const AVATAR_DIALECTS = DIALECTS.map(({ id, ar, en, tags }) => ({
  id,
  ar: ar.replace(/^ال/, ''),
  en,
  tag: tags[0] ?? 'ar',
}));

export const SPEEDS = { min: 0.5, max: 1.5 };

export const avatarSettings = {
  key: AVATAR_SETTINGS_KEY,
  DIALECTS: AVATAR_DIALECTS,
  defaults: DEFAULT_AVATAR_SETTINGS,
  langTagFor: (dialect: string) => AVATAR_DIALECTS.find(({ id }) => id === dialect)?.tag ?? 'ar-JO',
  load,
  save,
};
window.BexaroAvatarSettings = avatarSettings;

/** The stored record, unless it is somebody else's; what the app's settings say about the voice wins over it. */
function load(): AvatarSettings {
  const { voiceName, voiceRate, avatarDialect, avatarVolume } = state.settings;
  const stored = storedRecord();
  return {
    ...soundSettings(isOwn(stored) ? stored : {}),
    ...(isFilled(voiceName) && { voiceName }),
    ...(isNumber(voiceRate) && voiceRate > 0 && { rate: voiceRate }),
    ...(isFilled(avatarDialect) && { dialect: avatarDialect }),
    ...(isNumber(avatarVolume) && { volume: avatarVolume }),
  };
}

/** Always writes a whole record: what is missing takes its default. */
function save(wanted: unknown): AvatarSettings {
  const settings = soundSettings(wanted);
  // Where this finds no room, the app's settings keep it.
  storeRecord(settings);
  const engine = window.BexaroAvatarEngineInstance;
  if (engine) engine.applyAvatarSettings(settings);
  else mirrorSettings(settings);
  return settings;
}

/** Copies the record into the app's settings, where reading aloud and calls find it. */
export function mirrorSettings({ dialect, voiceName, rate, volume }: Partial<AvatarSettings>): void {
  Object.assign(
    state.settings,
    voiceName !== undefined && { voiceName },
    rate !== undefined && { voiceRate: rate },
    dialect !== undefined && { avatarDialect: dialect },
    volume !== undefined && { avatarVolume: volume },
  );
  saveState();
}

/** The record outlives a sign-out, and then waits for its account. A guest's has no mark. */
function storeRecord(settings: object): void {
  storeText(AVATAR_SETTINGS_KEY, JSON.stringify(isGuest() ? settings : owned({ ...settings })));
}

function storedRecord(): Owned {
  const stored = parseJson(storedText(AVATAR_SETTINGS_KEY));
  return isRecord(stored) ? stored : {};
}

// What a guest has chosen goes along to the account that signs in.
onRedraw(() => {
  if (isGuest() || !storedText(AVATAR_SETTINGS_KEY)) return;
  const stored = storedRecord();
  if (!stored.ownerEmail) storeRecord(stored);
});

function soundSettings(stored: unknown): AvatarSettings {
  const { dialect, voiceName, rate, volume } = isRecord(stored) ? stored : {};
  return {
    dialect: isFilled(dialect) ? dialect : DEFAULT_AVATAR_SETTINGS.dialect,
    voiceName: typeof voiceName === 'string' ? voiceName : DEFAULT_AVATAR_SETTINGS.voiceName,
    rate: isNumber(rate) && rate > 0 ? clamp(rate, SPEEDS.min, SPEEDS.max) : DEFAULT_AVATAR_SETTINGS.rate,
    volume: isNumber(volume) ? clamp(volume, 0, 1) : DEFAULT_AVATAR_SETTINGS.volume,
  };
}
