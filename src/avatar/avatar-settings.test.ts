/*
 * Checks how speech settings are stored, brought into range, mirrored into the app's settings and
 * kept apart by account, and how the engine turns them into voice, language and rate. Loading
 * consults both the browser's storage and the app's state, so both are reset before each test. The
 * voices are plain objects returned by a mocked getVoices, which makes the results independent of
 * the device.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { renderAll } from '../shell/redraw';
import { replaceState, state } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { signInAs } from '../testing/account';
import { AvatarEngine } from './avatar-engine';
import { AVATAR_SETTINGS_KEY, avatarSettings } from './avatar-settings';

beforeEach(() => {
  localStorage.clear();
  replaceState(blankState());
  // A filled name or a positive rate here would win over the stored record and hide what the tests
  // write.
  Object.assign(state.settings, { voiceName: '', voiceRate: undefined });
});
afterEach(() => {
  vi.restoreAllMocks();
  // The tests assign this directly, so restoring the mocks does not remove it.
  delete window.BexaroNative;
});

test.each([
  [
    { rate: 3, volume: -2 },
    { rate: 1.5, volume: 0 },
  ],
  [
    { rate: 0, volume: 'loud', dialect: '' },
    { rate: 1, volume: 1, dialect: 'jordanian' },
  ],
  ['no record', avatarSettings.defaults],
])('of the stored settings %o only what is sound counts', (stored, expected) => {
  localStorage.setItem(AVATAR_SETTINGS_KEY, JSON.stringify(stored));
  // A rate of 3 is clamped to 1.5, but 0 counts as no rate and takes the default 1, not the lower
  // limit. A stored string is no record, so all defaults apply.
  expect(avatarSettings.load()).toMatchObject(expected);
});

test('saving writes a whole record, also where reading aloud finds it', () => {
  avatarSettings.save({ dialect: 'gulf' });
  expect(JSON.parse(localStorage.getItem(AVATAR_SETTINGS_KEY) ?? '')).toEqual({
    dialect: 'gulf',
    voiceName: '',
    rate: 1,
    volume: 1,
  });
  expect(state.settings).toMatchObject({ avatarDialect: 'gulf', avatarVolume: 1, voiceRate: 1 });
  state.settings.voiceRate = 1.8;
  // The app's rate is laid over the record after clamping, so 1.8 comes back although a stored
  // rate stops at 1.5.
  expect(avatarSettings.load().rate).toBe(1.8);
});

test('nobody hears with the volume of who signed out, and everybody finds their own again', () => {
  avatarSettings.save({ volume: 0 });
  const volumes = ['a@example.com', '', 'b@example.com', 'a@example.com'].map((email) => {
    // As a sign-out leaves it.
    replaceState(blankState());
    signInAs(email);
    // The redraw hook marks the guest's record as belonging to the first account. The guest and
    // the second account then get the default 1, and the first finds its 0 again.
    renderAll();
    return avatarSettings.load().volume;
  });
  expect(volumes).toEqual([0, 1, 1, 0]);
});

const voice = (name: string, lang: string) => ({ name, lang }) as SpeechSynthesisVoice;

const rima = voice('Rima', 'ar-LB');
const salma = voice('Salma', 'ar-EG');
const sam = voice('Sam', 'en-US');

interface Case {
  voices: SpeechSynthesisVoice[];
  voiceName?: string;
  text?: string;
}

test.each<[string, Case, string | undefined, string]>([
  ['the dialect’s own', { voices: [salma, rima] }, 'Rima', 'ar-LB'],
  ['the nearest', { voices: [sam, salma] }, 'Salma', 'ar-EG'],
  ['none where the device has no Arabic one', { voices: [sam] }, undefined, 'ar-SY'],
  ['the one that was chosen by name', { voices: [rima, salma], voiceName: 'Salma' }, 'Salma', 'ar-EG'],
  ['an English one for an English text', { voices: [rima, sam], text: 'Hello, I am here' }, 'Sam', 'en-US'],
])('an utterance takes as its voice %s', (_, { voices, text = 'مرحبا', voiceName = '' }, name, lang) => {
  avatarSettings.save({ dialect: 'levantine', rate: 0.8, voiceName });
  vi.spyOn(speechSynthesis, 'getVoices').mockReturnValue(voices);
  // A plain object, because a real utterance accepts only genuine voices of the browser.
  const utterance = { text } as SpeechSynthesisUtterance;
  new AvatarEngine().applySettingsToUtterance(utterance);
  expect([utterance.voice?.name, utterance.lang, utterance.rate]).toEqual([name, lang, 0.8]);
});

test('a voice of the host gives its language, and the web view’s voice of that language speaks', () => {
  window.BexaroNative = { listVoices: () => JSON.stringify([{ name: 'Host', locale: 'ar-JO' }]) };
  vi.spyOn(speechSynthesis, 'getVoices').mockReturnValue([voice('Own', 'ar-jo')]);
  const utterance = {} as SpeechSynthesisUtterance;
  new AvatarEngine().applySettingsToUtterance(utterance);
  // 'ar-jo' matches 'ar-JO' despite the case, and the utterance keeps the host's spelling.
  expect([utterance.voice?.name, utterance.lang]).toEqual(['Own', 'ar-JO']);
});
