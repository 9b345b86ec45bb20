import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { isSaidByUser } from './said-by-user';
import { wishOf } from './tools';

beforeAll(() => {
  vi.useFakeTimers({ now: Date.parse('2027-01-03T10:00+03:00'), toFake: ['Date'] });
});
afterAll(() => {
  vi.useRealTimers();
});

const call = { what: 'أتصل بعمر', day: '2027-01-04', time: '09:00' };

test.each<[string, string, object, boolean]>([
  ['بكرا الساعة 9 الصبح لازم أتصل بعمر، ذكّرني', 'remind_once', call, true],
  ['بكرا الصبح لازم أتصل بعمر، ذكّرني', 'remind_once', call, false],
  ['بكرا الساعة 9 لازم أتصل بعمر، ذكّرني', 'remind_once', call, false],
  ['كل خميس الساعة 9 الصبح لازم أتصل بعمر', 'remind_daily', call, false],
  ['كل يوم الساعة 9 الصبح لازم أتصل بعمر', 'remind_daily', call, true],
  ['خلصت البندورة والبيض عنا', 'shopping_add', { items: [{ name: 'بندورة' }, { name: 'بيض' }] }, true],
  ['خلصت البندورة والبيض عنا', 'shopping_add', { items: [{ name: 'بندورة', qty: 2 }] }, false],
  ['خلصت البندورة والبيض عنا', 'shopping_add', { items: [{ name: 'حليب' }] }, false],
  ['كلّفتني الخضرة خمس ليرات ونص', 'expense_add', { amount: 5.5, what: 'خضرة' }, true],
  ['كلّفتني الخضرة خمس ليرات ونص', 'expense_add', { amount: 5, what: 'خضرة' }, false],
  ['كلّفتني الخضرة 50 قرش', 'expense_add', { amount: 50, what: 'خضرة' }, false],
  ['دفعت للخضرة 5 مرات', 'expense_add', { amount: 5, what: 'خضرة' }, false],
  ['Vegetables were 3 JD yesterday', 'expense_add', { amount: 3, what: 'vegetables' }, false],
  ['Vegetables were 3 JD yesterday', 'expense_add', { amount: 3, what: 'vegetables', day: '2027-01-02' }, true],
  [
    'We got an electricity bill of 24.3 JD',
    'bill_add',
    { name: 'electricity', amount: 24.3, due: '2027-01-20' },
    false,
  ],
  ['My sister can’t have nuts, keep that in mind', 'remember', { text: 'Your sister can’t have nuts' }, true],
])('«%s» and %s %o: %s', (command, name, given, isSaid) => {
  const wish = wishOf(name, given);
  if (typeof wish === 'string') throw new Error(wish);
  expect(isSaidByUser(wish, { command, lang: 'ar', instructions: '', history: [] })).toBe(isSaid);
});
