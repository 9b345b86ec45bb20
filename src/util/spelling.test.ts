import { expect, test } from 'vitest';
import { anySpelling, findSpelled, oneSpelling } from './spelling';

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
  ['0791234567', 'رقمه ٠٧٩ ١٢٣-٤٥٦٧'],
  ['هاتف 079 123 4567', 'هاتف 0791234567'],
])('%s is found in %s', (sought, text) => {
  expect(anySpelling(sought).test(text)).toBe(true);
});

test.each([
  ['ماء', 'ما هذا'],
  ['1.5', '125'],
  ['حلا', 'حال'],
  ['350', 'من 3-5 أو 0'],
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

test.each([
  ['ابو علي السباك', 'رقم السبّاك أبو علي'],
  ['السباك', 'رقم سبّاك'],
  ['كلمة السر', 'كلمة سر الواي فاي'],
  ['كلمه سر', 'سجّل كلمة السرّ'],
  ['السر، كلمة؟', 'كلمة سر الواي فاي'],
  ['سباك 0791234567', '079 123 4567 السباك'],
])('the words of %s are found in %s', (sought, text) => {
  expect(found(sought, text, 'كلمة يسرني أن أقولها عن علي')).toEqual([text]);
});

test('words count one by one only where nothing holds the text as it was typed', () => {
  expect(found('أبو علي', 'علي أبو سمرة', 'ابو علي')).toEqual(['ابو علي']);
  expect(found('👩‍👧 ؟', 'أي نص')).toEqual([]);
});

function found(sought: string, ...texts: string[]): string[] {
  return findSpelled(sought, (placeIn) => texts.filter((text) => placeIn(text) >= 0));
}
