import { type AnyRecord, isRecord } from '../../util/record';
import { oneOf } from '../../util/text';
import { type AppState, TEXT_DIALECT_IDS } from '../app-state';
import { state } from '../live-state';
import { blankState } from '../state-fields';

/*
 * The language and the theme follow the account. `settingsSynced` holds the values that its devices last agreed on: what
 * differs from them was switched here since. What another account has `left` on the phone is nobody's choice, and goes to
 * no account.
 */

export function settingsToPush(): AnyRecord | undefined {
  const { lang, theme, sync } = state;
  const { settingsSynced: agreed } = sync;
  const left = leftHere();
  const chosen = {
    lang: lang === left.lang ? agreed?.lang : lang,
    theme: theme === left.theme ? agreed?.theme : theme,
  };
  const isAgreed = agreed?.lang === chosen.lang && agreed?.theme === chosen.theme && !agreed?.sent;
  return agreed && isAgreed ? undefined : chosen;
}

/** They are on their way: without an answer they go out once more, unless a pull tells before what the account has. */
export function noteSettingsSent(sent: AnyRecord = {}): void {
  state.sync.settingsSynced = { ...state.sync.settingsSynced, sent };
}

/** The platform took these values; the user may have switched again since. */
export function noteSettingsPushed(pushed: AnyRecord = {}): void {
  const { lang, theme } = { ...state, ...pushed };
  state.sync.settingsSynced = { lang, theme, dialect: state.settings.dialect, left: leftHere() };
}

/** Takes over what was switched on another device. A value that the devices agreed on before says nothing new. */
export function mergeSettings(data: AnyRecord): void {
  const { settingsSynced } = state.sync;
  const pulled = {
    lang: oneOf(data.lang, ['ar', 'en'], undefined),
    theme: oneOf(data.theme, ['dark', 'light'], undefined),
    dialect: oneOf(data.dialect, TEXT_DIALECT_IDS, undefined),
  };
  const before = { ...leftBefore(), ...settingsSynced };
  // What this device has sent without an answer: the user may have switched again since.
  const sent = isRecord(settingsSynced?.sent) ? settingsSynced.sent : {};
  const isNews = (name: keyof typeof pulled) => pulled[name] !== before[name] && pulled[name] !== sent[name];
  if (pulled.lang && isNews('lang')) state.lang = pulled.lang;
  if (pulled.theme && isNews('theme')) state.theme = pulled.theme;
  if (pulled.dialect && isNews('dialect')) state.settings.dialect = pulled.dialect;
  const agreed = settingsSynced ?? sharedSettings(state);
  state.sync.settingsSynced = {
    lang: pulled.lang ?? agreed.lang,
    theme: pulled.theme ?? agreed.theme,
    dialect: pulled.dialect ?? agreed.dialect,
    left: leftHere(),
  };
}

/** An account that has no settings yet gets only what was switched here, not what every new device starts with. */
export function noteSettingsPulled(): void {
  state.sync.settingsSynced = { ...sharedSettings(blankState()), ...state.sync.settingsSynced };
}

/** What another account has left, unless somebody has switched it since. */
function leftHere(): AnyRecord {
  const shown = sharedSettings(state);
  return Object.fromEntries(Object.entries(leftBefore()).filter(([name, value]) => value === shown[name]));
}

function leftBefore(): AnyRecord {
  const left = state.sync.settingsSynced?.left;
  return isRecord(left) ? left : {};
}

function sharedSettings({ lang, theme, settings }: AppState): AnyRecord {
  return { lang, theme, dialect: settings.dialect };
}
