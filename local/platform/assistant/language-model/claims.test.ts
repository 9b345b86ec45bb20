import { expect, test } from 'vitest';
import { tellsOfDeeds, withoutDeeds } from './claims';

test.each([
  ['I’ve added milk to your list. Anything else?', 'Anything else?'],
  ["Sure! I'll remind you tomorrow at 8.30 am.", ''],
  ['Okay, I have noted the 3.5 JD.\n\nFor a cake you also need eggs.', 'For a cake you also need eggs.'],
  ['Milk has been added to your shopping list.', ''],
  ['Got it, your reminder is set for 4 pm.', ''],
  ['Milk is now on your shopping list! Anything else?', 'Anything else?'],
  ['Done!', ''],
  ['تم! أضفت الحليب إلى قائمتك. للكيك تحتاج بيضاً.', 'للكيك تحتاج بيضاً.'],
  ['بالتأكيد، سأذكّرك غداً. وماذا عن الخبز؟', 'وماذا عن الخبز؟'],
  ['تمت إضافة الحليب.', ''],
  ['ولا يهمك، بذكرك بكرا الساعة 4 العصر.', ''],
  ['ضفتلك ياه. صار الحليب بالقائمة.', ''],
])('«%s» tells of a deed', (text, rest) => {
  expect([tellsOfDeeds(text), withoutDeeds(text)]).toEqual([true, rest]);
});

test.each([
  'Sure! Whisk the eggs; once you have added the sugar, put it into the oven.',
  'The Dead Sea has been shrinking for years.',
  'إذا أضفت البيض، حرّك جيداً.',
  'تم إنشاء الجامعة الأردنية عام 1962.',
  'متى أذكّرك؟',
  'بذكّرك هذا المطعم ببيت جدتك؟',
  'تم إلغاء الرحلة بسبب الثلج.',
  'Shall I add it to your list?',
])('«%s» tells of none', (text) => {
  expect(tellsOfDeeds(text)).toBe(false);
});
