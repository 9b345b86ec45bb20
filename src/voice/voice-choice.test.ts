/*
 * Checks which voice is chosen from a made-up device list, by dialect, by the user's own pick and
 * by the language of the text, and how odd stored settings are repaired. Each test sets the host
 * object first and then refreshes the voices, since the choice works on the refreshed list.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { state } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { refreshRealVoices } from './device-voices';
import { normalizeA11ySettings } from './stored-settings';
import { currentVoiceParams } from './voice-choice';

beforeEach(() => {
  state.settings = blankState().settings;
});

afterEach(() => {
  delete window.BexaroNative;
  // Refreshed after the host object is gone, so no made-up voice reaches the next test.
  refreshRealVoices();
});

// A near Arabic voice is used but is not exact; a picked voice that the device lacks gives way to
// the automatic choice, while its name stays stored.
test.each([
  ['levantine', '', ['en-US', 'ar-LB', 'ar-SY'], { lang: 'ar-LB', exact: true }],
  ['egyptian', '', ['en-US', 'ar-JO'], { lang: 'ar-JO', exact: false }],
  ['egyptian', '', ['en-US'], { lang: 'en-US', exact: false }],
  ['egyptian', '', [], { lang: 'ar-EG', exact: false, voiceName: '' }],
  ['jordanian', '', ['AR-jo'], { lang: 'AR-jo', exact: true }],
  ['jordanian', 'ar-EG', ['ar-JO', 'ar-EG'], { lang: 'ar-EG', exact: false }],
  ['jordanian', 'gone', ['ar-JO'], { lang: 'ar-JO', exact: true }],
])('%s with the chosen voice “%s” on a device with %j', (voiceDialect, voiceName, locales, expected) => {
  window.BexaroNative = { listVoices: () => JSON.stringify(locales.map((locale) => ({ name: locale, locale }))) };
  refreshRealVoices();
  Object.assign(state.settings, { voiceDialect, voiceName });
  expect(currentVoiceParams()).toMatchObject(expected);
  expect(state.settings.voiceName).toBe(voiceName);
});

test.each([
  ['Your appointment with منى is on Tuesday', '', 'en-GB'],
  ['موعدك مع Dr. Adam Smith يوم الثلاثاء', '', 'ar-JO'],
  ['Your appointment is on Tuesday', 'ar-EG', 'ar-EG'],
])('“%s” with the chosen voice “%s” is read by %s', (text, voiceName, expected) => {
  const locales = ['ar-EG', 'ar-JO', 'en-GB'];
  // The list comes as an array here and as JSON text above; both forms are accepted.
  window.BexaroNative = { listVoices: () => locales.map((locale) => ({ name: locale, locale })) };
  refreshRealVoices();
  Object.assign(state.settings, { voiceName });
  expect(currentVoiceParams(text).voiceName).toBe(expected);
});

// The volume 1.7 is clamped to 1, but the font scale 120 falls back to 100, not to the nearest
// step of 125.
test('stored settings that no control could have made are put in order', () => {
  const odd = { voiceDialect: 'klingon', voiceVolume: 1.7, voiceRate: Number.NaN, fontScale: 120 };
  Object.assign(state.settings, odd);
  normalizeA11ySettings();
  expect(state.settings).toMatchObject({ voiceDialect: 'jordanian', voiceVolume: 1, voiceRate: 1, fontScale: 100 });
});
