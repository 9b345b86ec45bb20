import { expect, test } from 'vitest';
import { tellsOfDeeds, withoutDeeds } from './claims';

test.each([
  ['I’ve added milk to your list. Anything else?', 'Anything else?'],
  ["Sure! I'll remind you tomorrow at 8.30 am.", ''],
  ['Okay, I have noted the 3.5 JD.\n\nFor a cake you also need eggs.', 'For a cake you also need eggs.'],
  ['Milk has been added to your shopping list.', ''],
  ['Done!', ''],
  ['تم! أضفت الحليب إلى قائمتك. للكيك تحتاج بيضاً.', 'للكيك تحتاج بيضاً.'],
  ['بالتأكيد، سأذكّرك غداً. وماذا عن الخبز؟', 'وماذا عن الخبز؟'],
  ['تمت إضافة الحليب.', ''],
])('«%s» tells of a deed', (text, rest) => {
  expect([tellsOfDeeds(text), withoutDeeds(text)]).toEqual([true, rest]);
});

test.each([
  'Sure! Whisk the eggs; once you have added the sugar, put it into the oven.',
  'The Dead Sea has been shrinking for years.',
  'إذا أضفت البيض، حرّك جيداً.',
  'تم إنشاء الجامعة الأردنية عام 1962.',
  'متى أذكّرك؟',
  'Shall I add it to your list?',
])('«%s» tells of none', (text) => {
  expect(tellsOfDeeds(text)).toBe(false);
});
