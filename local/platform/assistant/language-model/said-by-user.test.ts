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
  ['أختي دفعت 300 دينار على البرادي', 'expense_add', { amount: 300, what: 'البرادي' }, false],
  ['My sister spent 300 dinars on curtains', 'expense_add', { amount: 300, what: 'curtains' }, false],
  ['If I paid 300 dinars for curtains, I would cry', 'expense_add', { amount: 300, what: 'curtains' }, false],
  ['ما بدنا حليب هالأسبوع', 'shopping_add', { items: [{ name: 'حليب' }] }, false],
  ['Should I get milk or is there some?', 'shopping_add', { items: [{ name: 'milk' }] }, false],
  ['My sister drinks oat milk, put that on the list', 'shopping_add', { items: [{ name: 'oat milk' }] }, true],
  ['My sister can’t have nuts, keep that in mind', 'remember', { text: 'Your sister can’t have nuts' }, true],
])('«%s» and %s %o: %s', (command, name, given, isSaid) => {
  const wish = wishOf(name, given);
  if (typeof wish === 'string') throw new Error(wish);
  expect(isSaidByUser(wish, { command, lang: 'ar', instructions: '', history: [] })).toBe(isSaid);
});
