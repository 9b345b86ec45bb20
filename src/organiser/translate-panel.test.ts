/*
 * Drives the translate panel through its text field, microphone button and translate button, and
 * checks what they show. Dictation comes from a fake `BexaroModel`, which either hands its
 * callbacks to the test or listens through a fake phone. The panel's text outlives its closing, so
 * each test starts by opening it and emptying the field.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { t } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import { activeConversation } from '../store/conversations';
import { replaceState } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { showPage } from '../testing/page';
import { fakeSpeechHost } from '../voice/fake-speech-host';
import { setDock } from './dock';
import './translate-panel';

beforeEach(() => {
  showPage();
  const state = blankState();
  state.settings.micConsent = true;
  replaceState(state);
  setDock('chat');
  setDock('translate');
  field().value = '';
});
afterEach(() => {
  // Done here so that real timers return even when a test fails midway.
  vi.useRealTimers();
  delete window.BexaroNative;
});

const field = () => byId('translateInput') as HTMLTextAreaElement;
const mic = () => byId('translateMicBtn') as HTMLButtonElement;
const settled = () => new Promise((resolve) => setTimeout(resolve));

test('each result of a dictation follows what was typed and replaces the one before', async () => {
  let hear: (text: string) => void = () => {};
  let end = () => {};
  window.BexaroModel = {
    startVoiceInput(heard) {
      // Kept so that the test decides when words arrive and when listening ends.
      hear = heard;
      return new Promise<undefined>((resolve) => {
        end = () => resolve(undefined);
      });
    },
  };
  field().value = 'قل ';
  mic().click();
  hear('hello');
  hear('hello there');
  // Each result is the whole dictation so far, not an addition: "hello there" replaces "hello"
  // behind the typed word. A blank result must not wipe it.
  hear(' ');
  expect([field().value, mic().textContent?.trim()]).toEqual(['قل hello there', t('micStop')]);
  end();
  await settled();
  expect(mic().textContent?.trim()).toBe(t('mic'));
});

test('without a way to listen or a text to translate the panel says so, and keeps what stands there', async () => {
  Object.assign(window, { BexaroModel: undefined });
  byId('translateBtn').click();
  expect(byId('translateStatus').textContent).toBe(t('translateEmpty'));
  field().value = 'قل';
  mic().click();
  await settled();
  expect([byId('translateStatus').textContent, field().value]).toEqual([t('voiceNoPath'), 'قل']);
});

test('a closed panel listens no more, and keeps what was said until it is translated', async () => {
  vi.useFakeTimers();
  const phone = fakeSpeechHost();
  window.BexaroModel = { startVoiceInput: (onPartial) => window.BexaroVoice.listenOnce({ onPartial }) };
  mic().click();
  await phone.hear('partial', { text: 'صباح الخير' });
  setDock('chat');
  // Under fake timers time stands still, so it is moved on by hand before the stop is looked for.
  await vi.advanceTimersByTimeAsync(1000);
  expect(phone.host.stopListening).toHaveBeenCalledOnce();
  setDock('translate');
  expect([field().value, mic().textContent?.trim()]).toEqual(['صباح الخير', t('mic')]);
  byId('translateBtn').click();
  expect(activeConversation()?.messages[0]?.text).toBe('ترجم صباح الخير إلى الإنجليزية');
  // The text has gone into the conversation as a message, so the reopened panel starts empty.
  setDock('translate');
  expect(field().value).toBe('');
});
