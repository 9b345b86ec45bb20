/*
 * Runs the dialog against a fake phone host and follows the choices through to the arguments of
 * speakText and the saved settings.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { closeDialogs } from '../shell/kit/dialog';
import { byId } from '../shell/kit/page';
import { replaceState, state } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { showPage } from '../testing/page';
import { fakeSpeechHost } from '../voice/fake-speech-host';
import { openAvatarSettings } from './settings-dialog';

afterEach(() => {
  closeDialogs();
  delete window.BexaroNative;
});

test('on a phone, what is chosen here is how every text is read', () => {
  showPage();
  replaceState(blankState());
  const { host } = fakeSpeechHost();
  const speakText = vi.spyOn(host, 'speakText');
  const voices = [
    { name: 'Salma', locale: 'ar-EG' },
    { name: 'Rima', locale: 'ar-JO' },
  ];
  // The host hands its voices over as JSON text, Salma first; the list below must still put Rima,
  // the ar-JO voice, ahead of her.
  Object.assign(host, { listVoices: () => JSON.stringify(voices) });
  openAvatarSettings();
  const choose = (id: string, value: string) => {
    const control = byId(id) as HTMLInputElement;
    control.value = value;
    // Both events are sent, so a control hears its change whichever of the two it listens to.
    for (const event of ['input', 'change']) control.dispatchEvent(new Event(event, { bubbles: true }));
  };
  expect([...(byId('avatarVoiceSelect') as HTMLSelectElement).options].map(({ value }) => value)).toEqual([
    '',
    'Rima',
    'Salma',
  ]);
  choose('avatarDialectSelect', 'egyptian');
  choose('avatarRate', '0.8');
  choose('avatarVolume', '0.2');
  document.querySelector<HTMLElement>('#avatarSettingsOverlay .main')?.click();
  // No voice was picked by name: the Egyptian dialect led to Salma, whose locale is ar-EG.
  expect(speakText.mock.lastCall).toEqual([expect.any(String), 'Salma', 0.8, 1, expect.any(String), 0.2]);
  expect(state.settings).toMatchObject({ voiceDialect: 'egyptian', voiceRate: 0.8, voiceVolume: 0.2 });
});
