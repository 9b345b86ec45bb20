import { expect, test } from 'vitest';
import { useLang } from '../shell/kit/language';
import { turnLanguage } from './turn-language';

const BILL = 'Dear customer, your electricity bill of 48.250 JOD is due on 12 January. Please pay it in time.';

test.each([
  [`شو يعني هذا الإيميل؟\n${BILL}`, 'ar'],
  [`شو يعني هذا الإيميل؟\n${BILL}`, 'en', 'en'],
  [`${BILL}\nشو يعني هذا؟`, 'ar'],
  [`شو يعني هذا: ${BILL} اشرحه لي`, 'ar', 'en'],
  ['شو رأيك؟ https://example.com/a-very-long-address/of-a-page', 'ar', 'en'],
  ['ابعثه إلى salma.the.baker@example.com', 'ar', 'en'],
  ['https://example.com/a-very-long-address', 'ar'],
  ['Ask سامر about the order', 'en', 'ar'],
  ['What does this mean? https://example.com', 'en', 'ar'],
  ['كيف حالك اليوم؟', 'ar', 'en'],
  ['شو رأيك ب iPhone 15؟', 'ar', 'en'],
  ['ok, thanks!', 'en', 'ar'],
  ['WhatsApp ما بفتح معي على iPhone 15', 'ar'],
  ['شكرا', 'ar', 'en'],
  ['Hello', 'en'],
] as const)('«%s» is answered in %s', (text, lang, chatLang: 'ar' | 'en' | '' = '') => {
  useLang('ar');
  expect(turnLanguage(text, chatLang)).toBe(lang);
});
