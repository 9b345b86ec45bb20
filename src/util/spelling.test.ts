import { expect, test } from 'vitest';
import { anySpelling, oneSpelling } from './spelling';

test.each([
  ['احمد', 'قال أحمد'],
  ['أحمد', 'قال احمد'],
  ['المدرسه', 'إلى المدرسة'],
  ['ذكرني', 'ذكّرني غداً'],
  ['ذكّرني', 'ذكرنى غدا'],
  ['350', 'دفعت ٣٥٠ ديناراً'],
  ['۳٥0', 'دفعت 350 ديناراً'],
  [' سلام ', 'ســـلام'],
  ['\u200f079', '\u202a0\u2066٧9'],
  ['CAFE', 'un café'],
  ['cafe\u0301', 'Cafe'],
  ['1.5 (a+b)', 'it was 1.5 (A+B)'],
  ['👩‍👧', 'نحن 👩‍👧'],
  ['\u200f', 'أي نص'],
])('%s is found in %s', (sought, text) => {
  expect(anySpelling(sought).test(text)).toBe(true);
});

test.each([
  ['ماء', 'ما هذا'],
  ['1.5', '125'],
  ['حلا', 'حال'],
])('%s is not found in %s', (sought, text) => {
  expect(anySpelling(sought).test(text)).toBe(false);
});

test('a pasted page is found too', () => {
  const page = 'قال أحمد إن المدرسة بعيدة. '.repeat(999);
  expect(anySpelling(page).test(page)).toBe(true);
});

test('spellings that count as the same are one', () => {
  expect(['أكل', ' اكل', 'أَكْل'].map(oneSpelling)).toEqual(['اكل', 'اكل', 'اكل']);
  expect(oneSpelling('Café ٢')).toBe(oneSpelling('cafe 2'));
  expect(oneSpelling('علاء')).not.toBe(oneSpelling('علا'));
});
