import { afterEach, expect, test } from 'vitest';
import { useLang } from '../shell/kit/language';
import { engineText } from './engine-text';

afterEach(() => useLang('ar'));

test.each([
  ['ar', 'STT_ERROR', 'الخدمة مشغولة', 'الخدمة مشغولة'],
  ['ar', 'STT_FAILED', 'BRIDGE_TIMEOUT', 'انقطع الاتصال بالمنصة — تحقق من اتصالك وأعد المحاولة.'],
  [
    'en',
    'MIC_BUSY',
    'المايك مشغول بتطبيق آخر',
    'The microphone is busy — close the app that is using it, then try again.',
  ],
  ['en', 'STT_ERROR', 'الخدمة مشغولة', 'No voice path is available on this device right now.'],
  ['en', 'NO_SPEECH', 'لم يُسمع كلام', 'No speech was heard'],
  ['en', 'STT_FAILED', 'رصيد التحويل انتهى', 'رصيد التحويل انتهى'],
  ['en', 'QUOTA', 'Your quota is used up', 'Your quota is used up'],
  ['en', 'MIC_DENIED', 'رُفض الإذن بالمايك', 'Microphone permission was denied — enable it in system settings.'],
] as const)('in %s, %s with “%s” reads “%s”', (lang, reason, message, text) => {
  useLang(lang);
  expect(engineText({ reason, message })).toBe(text);
});
