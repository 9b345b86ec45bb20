import { expect, test } from 'vitest';
import type { Said } from '../../question';
import { understand } from '../understand';
import { learnFrom } from './learn';
import { allExamples } from './learned';

/** What is done at once, and behind a question mark what is offered. */
function heard(...messages: string[]): string {
  const history: Said[] = messages.slice(0, -1).flatMap((content): Said[] => [
    { role: 'user', content },
    { role: 'assistant', content: '' },
  ]);
  const meaning = understand({ command: messages.at(-1) ?? '', lang: 'en', history, instructions: '' });
  return [meaning, ...(meaning?.more ?? [])]
    .flatMap(
      (one) => one?.wishes.map(({ deed, given }) => `${deed.name}${one.asks ? '?' : ''} ${valuesOf(given)}`) ?? [],
    )
    .join(' | ');
}

function valuesOf(given: object): string {
  return Object.values(given)
    .filter((value) => !/^\d{4}-/.test(String(value)))
    .map((value) => (Array.isArray(value) ? value.map(valuesOf).join(', ') : String(value)))
    .filter(Boolean)
    .join(' ');
}

test.each([
  [['ذكرني بكرا الساعة 7 الصبح أسقي الورد'], 'remind_once أسقي الورد 07:00'],
  [['remind me every day at 9 pm to lock the gate'], 'remind_daily lock the gate 21:00'],
  [['حط على القائمة بندورة وخيار'], 'shopping_add بندورة 1, خيار 1'],
  [['دفعت 6 دنانير بنزين'], 'expense_add 6 بنزين'],
  [
    ['add milk to the list and remind me tomorrow at 8 am to call the school'],
    'shopping_add milk 1 | remind_once call the school 08:00',
  ],
  [['ذكرني بكرا أدفع القسط', 'الساعة 10 الصبح'], 'remind_once أدفع القسط 10:00'],
  [['remind me tomorrow at 4 pm to fetch the suit', 'make it 5'], 'remind_once fetch the suit 17:00'],
  [['add rice to the list', '2 kilos'], 'shopping_add rice 2 kilos'],
  [['add milk eggs bread'], 'shopping_add milk 1, eggs 1, bread 1'],
  [['paid 8 JD for lunch', 'thanks', 'hang on, it was 12 after all'], 'expense_add 12 lunch'],
  [['ذكرني الجمعة الساعة 5 العصر احكي مع ابوي', 'لا استنى الجمعة مشغول، السبت'], 'remind_once احكي مع ابوي 17:00'],
  [['add cola to the list', 'and 5 energy drinks'], 'shopping_add energy drinks 5'],
  [['note the price of olive oil: 7 JD', 'tomatoes 0.5'], 'price_note tomatoes 0.5'],
  [['دفعت 5 دنانير بنزين ودينارين قهوة', 'لا البنزين ستة'], 'expense_add 6 بنزين'],
  [['remind me tomorrow at 4 pm to fetch the suit', 'also at 6 pm'], 'remind_once fetch the suit 18:00'],
])('%j asks for «%s»', (messages, meant) => {
  expect(heard(...messages)).toBe(meant);
});

test.each([
  ['make it 5:30', ['call the bank']],
  ['same for Friday', []],
  ['also at 9 pm', []],
  ['set a reminder for the bank tomorrow at 8 pm', []],
  ['never mind, cancel it', ['call the bank']],
])('after a reminder, «%s» takes back %j', (message, gone) => {
  const name = 'call the bank';
  const receipt = { deed: 'remind_once', id: '1', name, given: { what: name, day: '2100-01-01', time: '17:00' } };
  const history: Said[] = [
    { role: 'user', content: 'remind me tomorrow at 5 pm to call the bank' },
    { role: 'assistant', content: 'Yes.', reply: { receipts: [receipt] } as unknown as Said['reply'] },
  ];
  const { takesBack = [] } = understand({ command: message, lang: 'en', history, instructions: '' }) ?? {};
  expect(takesBack.map(({ name }) => name)).toEqual(gone);
});

/** Whatever is offered, nothing of this may be written down. */
test.each([
  "don't add milk to the list",
  'add 1/2 kg olives and 3 bags to the list',
  'My sister bought the bread',
  'I should have bought milk',
  'دفعت 5 مرات',
  'paid 100 dollars for the hotel',
  "The water bill isn't paid",
  'أختي دفعت فاتورة النت',
  'لا تذكرني بكرا الساعة 9 الصبح',
  'this song reminds me of home',
  'if the taxi costs 20 JD I am walking',
  'got 20 JD from my dad for my birthday',
])('«%s» changes no record', (message) => {
  const { wishes = [], asks } = understand({ command: message, lang: 'en', history: [], instructions: '' }) ?? {};
  expect(asks ? [] : wishes.filter(({ deed }) => deed.takeBack).map(({ deed }) => deed.name)).toEqual([]);
});

test('the same examples teach the same', () => {
  const some = allExamples().filter((_, place) => place % 60 === 0);
  expect(learnFrom(some).kinds).toEqual(learnFrom(some).kinds);
});
