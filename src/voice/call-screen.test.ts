import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import '../avatar/avatar-circle';
import { SIGNED_OUT } from '../platform/speech/transcription';
import { backButton } from '../shell/back-button';
import { closeTopDialog } from '../shell/kit/dialog';
import { t } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import { state } from '../store/live-state';
import { showPage } from '../testing/page';
import { ENDED_UNSEEN, type VoiceCallOptions } from './call';
import { closeCall, openCall, toggleCallMute } from './call-screen';

const calls: VoiceCallOptions[] = [];
const stopCall = vi.fn();
const isOpen = () => byId('callScreen').classList.contains('active');
const texts = () => [byId('callStatus').textContent, byId('callLive').textContent];

beforeEach(() => {
  showPage();
  calls.length = 0;
  state.settings.micConsent = true;
  window.BexaroModel = { startCall: (options) => void calls.push(options), stopCall };
});

afterEach(() => {
  closeCall();
  closeTopDialog();
  delete window.BexaroModel;
});

test('the microphone opens only after a yes, and the focus comes back', async () => {
  state.settings.micConsent = false;
  byId('menuBtn').focus();
  openCall();
  expect([isOpen(), calls.length]).toEqual([false, 0]);
  document.querySelector<HTMLElement>('.modal .main')?.click();
  await vi.waitFor(() => expect([isOpen(), calls.length]).toEqual([true, 1]));
  expect(document.activeElement?.id).toBe('callTitle');
  expect(backButton.handle()).toBe(true);
  expect([isOpen(), document.activeElement?.id, state.settings.micConsent]).toEqual([false, 'menuBtn', true]);
});

test.each<[string, (call: VoiceCallOptions) => void, string[]]>([
  [
    'a refused microphone',
    (call) => call.onNoVoice?.({ available: false, reason: 'PERMISSION_DENIED', message: 'رُفض إذن المايك' }),
    ['الصوت غير متاح على هذا الجهاز الآن', 'إذن الميكروفون مرفوض — فعّله من إعدادات النظام.'],
  ],
  [
    'a lost platform',
    (call) => call.onError?.({ reason: 'PLATFORM_DOWN', message: 'TypeError: Failed to fetch' }),
    ['انقطع الاتصال بالمنصة — تحقق من اتصالك وأعد المحاولة.', 'انقطع الاتصال بالمنصة — تحقق من اتصالك وأعد المحاولة.'],
  ],
])('after %s the reason stays until the user closes it', (_, fail, expected) => {
  openCall();
  const [call] = calls;
  if (!call) throw new Error('No call');
  fail(call);
  byId('callStatus').textContent = 'بكسارو جاهز';
  call.onState?.('idle');
  call.onEnd?.({ reason: 'over' });
  expect([isOpen(), ...texts()]).toEqual([true, ...expected]);
});

test('a call without a session leads to the sign-in', () => {
  openCall();
  calls[0]?.onError?.(SIGNED_OUT);
  expect([isOpen(), document.querySelector('.modal')?.textContent]).toEqual([
    false,
    expect.stringContaining(t('sessionExpiredWhy')),
  ]);
});

test('a muted call says so, and not that it listens or speaks', () => {
  openCall();
  const [call] = calls;
  const seen = (['speaking', 'listening', 'thinking'] as const).map((phase) => {
    call?.onState?.(phase);
    toggleCallMute();
    const muted = texts()[0];
    toggleCallMute();
    return [muted, texts()[0]];
  });
  expect(seen).toEqual([
    ['المكالمة مكتومة', 'يستمع إليك…'],
    ['المكالمة مكتومة', 'يستمع إليك…'],
    ['يفكّر…', 'يفكّر…'],
  ]);
  toggleCallMute();
  call?.onText?.('جواب يُقرأ فقط');
  expect(texts()).toEqual(['المكالمة مكتومة', 'جواب يُقرأ فقط']);
});

test('what an older call still reports changes nothing in the next one', () => {
  openCall();
  toggleCallMute();
  closeCall();
  openCall();
  expect(byId('callMute').ariaPressed).toBe('false');
  calls[0]?.onText?.('متأخر');
  calls[0]?.onEnd?.(null);
  expect([isOpen(), byId('callLive').textContent]).toEqual([true, '']);
  calls[1]?.onEnd?.(ENDED_UNSEEN);
  expect([isOpen(), byId('toast').textContent]).toEqual([false, expect.stringContaining(t('callEndedUnseen'))]);
  openCall();
  expect(byId('toast').textContent).toBe('');
});
