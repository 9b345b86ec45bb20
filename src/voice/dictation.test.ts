import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { sendComposed } from '../chat/composer';
import type { VoiceInputResult } from '../chat/model-component';
import { sendMessage, setModelReady } from '../chat/turn';
import { closeTopDialog } from '../shell/kit/dialog';
import { byId } from '../shell/kit/page';
import { applyLang } from '../shell/language';
import { noteAccountChange } from '../store/account';
import { state } from '../store/live-state';
import { showPage } from '../testing/page';
import { micFormatTime, onMicTap, refreshCapabilities } from './dictation';
import { fakeSpeechHost, settle } from './fake-speech-host';

let phone: ReturnType<typeof fakeSpeechHost>;
const composer = () => byId('composerInput') as HTMLTextAreaElement;
const look = () => byId('micBtn').className.replace('tap', '').trim();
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
  delete window.BexaroNative;
  delete window.BexaroModel;
  delete window.BexaroAvatarUI;
});

test('what is said stands in the composer, to be reviewed', async () => {
  composer().value = 'ذكّرني';
  onMicTap();
  await vi.advanceTimersByTimeAsync(59_000);
  expect([look(), byId('recTimer').textContent]).toEqual(['listening', '00:59']);
  await phone.hear('partial', { text: 'بموعد' });
  await phone.hear('final', { text: 'بموعد Zoom' });
  expect([composer().value, look(), byId('recBar').hidden]).toEqual(['ذكّرني بموعد Zoom', '', true]);
});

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
  expect(avatar.state).toBe('working');
  onMicTap();
  await settle();
  answers[0]?.({ text: 'دينار' });
  await vi.advanceTimersByTimeAsync(5000);
  expect(avatar.state).toBe('listening');
  await phone.hear('final', { text: 'شكرًا' });
  expect(avatar.state).toBe('waiting');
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
