import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { understand } from '../understand';

beforeAll(() => {
  vi.useFakeTimers({ now: Date.parse('2027-01-03T10:00:00+03:00'), toFake: ['Date'] });
});
afterAll(() => {
  vi.useRealTimers();
});

const thing = (name: string, qty = 1) => ({ deed: 'shopping_add', name, given: { items: [{ name, qty, unit: '' }] } });
const lunch = (amount: number) => ({
  deed: 'expense_add',
  name: 'lunch',
  given: { amount, what: 'lunch', day: '2027-01-03' },
});
const waste = { deed: 'bill_add', name: 'waste', given: { name: 'waste', amount: 20, due: '2027-01-20' } };
const call = { deed: 'task_add', name: 'call Omar', given: { title: 'call Omar' } };

/** What is done in place of what the last answer has done. */
function corrected(done: { deed: string; name: string; given: object }[], command: string) {
  const receipts = done.map((receipt, id) => ({ ...receipt, id }));
  const history = [
    { role: 'user' as const, content: '…' },
    { role: 'assistant' as const, content: 'تمام.', reply: { reply: 'تمام.', receipts } },
  ];
  const { wishes, takesBack, asks } = understand({ command, lang: 'ar', history, instructions: '' }) ?? {};
  return asks
    ? 'asked'
    : takesBack && [...takesBack.map(({ name }) => name), ...(wishes ?? []).map(({ given }) => given)];
}

test.each([
  [[thing('زنجبيل')], 'مش زنجبيل، قرفة', ['زنجبيل', thing('قرفة').given]],
  [[thing('زنجبيل')], 'لا، قرفة مش زنجبيل', ['زنجبيل', thing('قرفة').given]],
  [[thing('brown bread')], 'Not the brown one, the white one', ['brown bread', thing('white bread').given]],
  [[thing('milk'), thing('eggs', 6)], 'sorry, 12, not 6', ['eggs', thing('eggs', 12).given]],
  // That it is the third of the month says nothing of the money.
  [[lunch(3)], 'It was 4, not 3', ['lunch', lunch(4).given]],
  // These may mean either of two.
  [[thing('milk', 6), thing('eggs', 6)], '12, not 6', 'asked'],
  [[waste], '25, not 20', 'asked'],
  [[thing('زنجبيل')], 'مش خيار، قرفة', 'asked'],
  [[thing('زنجبيل')], 'مش زنجبيل، غلط', ['زنجبيل']],
  [[thing('milk')], 'milk is not good', undefined],
  [[call], 'not Omar, Sami', 'asked'],
  [[thing('brown bread')], 'Not the brown one, the white one, two of them', 'asked'],
])('after %j, «%s» does %j', (done, command, anew) => {
  expect(corrected(done, command)).toEqual(anew);
});
