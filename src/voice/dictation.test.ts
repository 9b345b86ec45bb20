import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { sendComposed } from '../chat/composer';
import type { VoiceInputResult } from '../chat/model-component';
import { sendMessage, setModelReady } from '../chat/turn';
import { closeTopDialog } from '../shell/kit/dialog';
import { t } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import { applyLang } from '../shell/language';
import { noteAccountChange } from '../store/account';
import { state } from '../store/live-state';
import { signInAs } from '../testing/account';
import { showPage } from '../testing/page';
import { putAway } from '../testing/put-away';
import { micFormatTime, onMicTap, refreshCapabilities } from './dictation';
import { fakeSpeechHost, settle } from './fake-speech-host';

let phone: ReturnType<typeof fakeSpeechHost>;
const composer = () => byId('composerInput') as HTMLTextAreaElement;
const look = () => byId('micBtn').className.replace('tap', '').trim();
const said = () => byId('toast').textContent?.trim();
const card = () => document.querySelector('.modal p')?.textContent?.trim();

beforeEach(() => {
  vi.useFakeTimers();
  showPage();
  // The wave has a microphone of its own.
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockRejectedValue(new Error('none'));
  phone = fakeSpeechHost();
  window.BexaroModel = {
    async startVoiceInput(onText, { context }) {
      const heard = await window.BexaroVoice.listenOnce({ context, onPartial: onText });
      if (heard.available) onText(heard.text);
      return heard;
    },
  };
  state.settings.micConsent = true;
  refreshCapabilities();
});

afterEach(() => {
  noteAccountChange();
  closeTopDialog();
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  signInAs('');
  delete window.BexaroNative;
  delete window.BexaroModel;
  delete window.BexaroAvatarUI;
});

test('what is said stands in the composer sentence by sentence, until nobody says more', async () => {
  composer().value = 'ذكّرني';
  onMicTap();
  await vi.advanceTimersByTimeAsync(50_000);
  await phone.hear('partial', { text: 'بموعد' });
  await phone.hear('final', { text: 'بموعد Zoom' });
  await vi.advanceTimersByTimeAsync(9000);
  const between = [look(), byId('recTimer').textContent, said(), phone.tags().length];
  expect(between).toEqual(['listening', '00:59', '', 2]);
  // A recogniser may give up in the middle of a sentence.
  await phone.hear('partial', { text: 'وبالدواء' });
  await phone.hear('error', { error: 'ERROR_NO_MATCH' });
  await phone.hear('final', { text: 'مساءً' });
  await phone.hear('error', { error: 'ERROR_SPEECH_TIMEOUT' });
  expect([composer().value, look(), byId('recBar').hidden]).toEqual(['ذكّرني بموعد Zoom وبالدواء مساءً', '', true]);
  expect([said(), card(), document.activeElement]).toEqual([t('sttInserted'), undefined, composer()]);
});

test.each([
  ['the phone asks for the microphone', 500, 20_000, 2],
  ['somebody puts it away at once', 500, 40_000, 1],
  ['the screen goes dark later', 2000, 1000, 1],
])(
  'when %s, the microphone closes, and opens anew only behind that question',
  async (_, hiddenAfter, awayFor, opened) => {
    onMicTap();
    await vi.advanceTimersByTimeAsync(hiddenAfter);
    putAway(true);
    await settle();
    expect([look(), phone.host.stopListening.mock.calls.length]).toEqual(['', 1]);
    await vi.advanceTimersByTimeAsync(awayFor);
    putAway(false);
    expect([phone.tags().length, card()]).toEqual([opened, undefined]);
  },
);

test('its line follows the language of the app', () => {
  onMicTap();
  state.lang = 'en';
  applyLang();
  expect(byId('recStatus').textContent).toBe('Listening…');
  state.lang = 'ar';
  applyLang();
});

test('a second tap ends it without a card, and leaves what was heard', async () => {
  onMicTap();
  await phone.hear('partial', { text: 'نصف جملة' });
  onMicTap();
  onMicTap();
  await settle();
  expect([composer().value, look(), card(), phone.tags().length]).toEqual(['نصف جملة', '', undefined, 1]);
});

test('the avatar listens as long as the microphone does, and works as long as a turn does', async () => {
  const avatar = { state: '', setState: (next: string) => Object.assign(avatar, { state: next }) };
  window.BexaroAvatarUI = avatar as unknown as Window['BexaroAvatarUI'];
  const answers: ((reply: { text: string }) => void)[] = [];
  Object.assign(window.BexaroModel ?? {}, { sendChat: () => new Promise((resolve) => answers.push(resolve)) });
  setModelReady(true);
  sendMessage('كم السعر؟');
  onMicTap();
  await phone.hear('final', { text: 'وبعده' });
  onMicTap();
  await settle();
  expect(avatar.state).toBe('working');
  onMicTap();
  await settle();
  answers[0]?.({ text: 'دينار' });
  await vi.advanceTimersByTimeAsync(5000);
  expect(avatar.state).toBe('listening');
  await phone.hear('error', { error: 'ERROR_SPEECH_TIMEOUT' });
  expect(avatar.state).toBe('waiting');
});

test('a listening that ends without words has left no unfinished text', async () => {
  const answers: ((result: VoiceInputResult) => void)[] = [];
  const startVoiceInput = (write: (text: string) => void) =>
    new Promise<VoiceInputResult>((resolve) => {
      if (answers.length === 1) write('اشتر الخبز');
      answers.push(resolve);
    });
  window.BexaroModel = { startVoiceInput };
  const end = async () => {
    onMicTap();
    answers.at(-1)?.({ available: false, reason: 'NO_FINAL' });
    await settle();
    return [composer().value, said(), card()];
  };
  onMicTap();
  expect(await end()).toEqual(['', '', undefined]);
  onMicTap();
  answers.at(-1)?.({ available: true });
  await settle();
  expect(await end()).toEqual(['اشتر الخبز', t('sttInserted'), undefined]);
});

test('a sent text does not come back', async () => {
  onMicTap();
  await phone.hear('partial', { text: 'رسالة' });
  sendComposed();
  expect([composer().value, look()]).toEqual(['', '']);
  await phone.hear('final', { text: 'رسالة طويلة' });
  expect(composer().value).toBe('');
  expect(phone.host.stopListening).toHaveBeenCalledOnce();
});

test('what was typed is sent at once where nobody has spoken', async () => {
  composer().value = 'رسالة';
  onMicTap();
  await settle();
  sendComposed();
  expect([composer().value, look()]).toEqual(['', '']);
});

test('a dictation ends with the account that began it', async () => {
  onMicTap();
  noteAccountChange();
  await phone.hear('final', { text: 'سر' });
  expect([composer().value, look(), card()]).toEqual(['', '', undefined]);
});

test.each([
  ['ERROR_INSUFFICIENT_PERMISSIONS', 'إذن الميكروفون مرفوض — فعّله من إعدادات النظام.'],
  ['ERROR_NO_MATCH', 'لم يُسمع كلام'],
])('%s is told, and closing the card makes the microphone usable again', async (error, text) => {
  onMicTap();
  await phone.hear('error', { error });
  expect([look(), card()]).toEqual(['error', text]);
  closeTopDialog();
  expect(look()).toBe('');
});

test('after a recording got lost a tap listens anew, and only the card has the old words written down', async () => {
  signInAs('a@example.com');
  delete window.BexaroNative;
  for (const name of ['SpeechRecognition', 'webkitSpeechRecognition']) vi.stubGlobal(name, undefined);
  const sendAgain = async () => ({ available: true, text: 'ما قيل' });
  const recordAndTranscribe = vi.fn(async ({ onStop, onRecorded }: Record<string, (stop?: () => void) => void>) => {
    onStop?.(() => {});
    onRecorded?.();
    return { available: false, reason: 'STT_FAILED', sendAgain };
  });
  window.BexaroPlatform = { recordAndTranscribe } as unknown as Window['BexaroPlatform'];
  for (const recordings of [1, 2]) {
    closeTopDialog();
    onMicTap();
    await vi.waitFor(() => expect(card()).toBeTruthy());
    expect([recordAndTranscribe.mock.calls.length, composer().value]).toEqual([recordings, '']);
  }
  [...document.querySelectorAll<HTMLElement>('.modal button')]
    .find(({ textContent }) => textContent?.trim() === t('voiceRetry'))
    ?.click();
  await vi.waitFor(() => expect(composer().value).toBe('ما قيل'));
});

test('an answer that never comes after a stop is not waited for', async () => {
  const late: ((result: VoiceInputResult) => void)[] = [];
  window.BexaroModel = { startVoiceInput: () => new Promise((resolve) => void late.push(resolve)) };
  onMicTap();
  onMicTap();
  await vi.advanceTimersByTimeAsync(7999);
  expect(look()).toBe('processing');
  await vi.advanceTimersByTimeAsync(1);
  expect(look()).toBe('');
  late[0]?.({ available: false, reason: 'STT_ERROR' });
  await settle();
  expect(card()).toBeUndefined();
});

test('minutes do not wrap at an hour', () => {
  expect([-5, 75_999, 3_660_000].map(micFormatTime)).toEqual(['00:00', '01:15', '61:00']);
});
