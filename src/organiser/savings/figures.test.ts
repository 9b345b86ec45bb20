import { afterEach, expect, test, vi } from 'vitest';
import { savingsOption, savingsPlan } from '../../store/records/savings';
import { bestPlan, savBestOption, savCutCandidate, savingsForgotten, savingsProgress } from './figures';

afterEach(() => {
  vi.useRealTimers();
});

test.each([
  ['2026-10-03', '2027-01-01T00:00:00Z', true],
  ['03/10/2026', '2027-01-01T23:59:00Z', true],
  ['3-10-2026', '2027-01-01T00:00:00Z', true],
  ['3.10.2026', '2027-01-01T00:00:00Z', true],
  ['2026/10/3', '2027-01-01T00:00:00Z', true],
  ['3/10/26', '2027-01-01T00:00:00Z', true],
  ['4/10/26', '2027-01-01T00:00:00Z', false],
  ['3/10/2026', '2026-12-31T23:59:00Z', false],
  ['2027-06-01', '2027-01-01T00:00:00Z', false],
  ['31/02/2026', '2027-01-01T00:00:00Z', false],
  ['الصيف الماضي', '2027-01-01T00:00:00Z', false],
  [null, '2027-01-01T00:00:00Z', false],
])('a subscription last used on %s is forgotten at %s: %s', (lastUsedAt, now, forgotten) => {
  vi.useFakeTimers({ now: new Date(now), toFake: ['Date'] });
  expect(savingsForgotten({ lastUsedAt })).toBe(forgotten);
});

test.each([
  [['طعام 0.1', 'سفر 0.3', 'طعام 0.2'], 'طعام'],
  [['سفر 0.3', 'طعام 0.3'], 'سفر'],
  [['طعام 1', 'سفر 5', 'طعام 2'], 'سفر'],
  [['مواصلات 30', 'أكل 20', 'اكل 20'], 'أكل'],
  [['مواصلات 30', 'الأكل 20', 'اكل 20'], 'الأكل'],
  [['مواصلات 30', 'ألعاب 20', 'الألعاب 20'], 'ألعاب'],
  [['طعام 0'], undefined],
  [[], undefined],
])('of the expenses %j the category to cut is %s', (entries, category) => {
  const expenses = entries
    .map((entry) => entry.split(' '))
    .map(([name = '', sum]) => ({ category: name, amount: Number(sum) }));
  expect(savCutCandidate(expenses)).toBe(category);
});

test('a goal that is passed is complete and lacks nothing', () => {
  expect(savingsProgress({ savedAmount: 250, targetAmount: 200 })).toEqual({ percent: 100, remaining: 0 });
  expect(savingsProgress({ savedAmount: 0.1, targetAmount: 0.3 })).toEqual({ percent: 33, remaining: 0.2 });
  expect(savingsProgress({ savedAmount: 5, targetAmount: 0 })).toEqual({ percent: 0, remaining: 0 });
});

test('the best plan is the cheapest that costs less than the bill', () => {
  const plans = [25, 20, 30].map((monthlyAmount) => savingsPlan({ monthlyAmount }));
  expect(bestPlan({ monthlyAmount: 30.3 }, plans)).toEqual({ plan: plans[1], saving: 10.3 });
  expect(bestPlan({ monthlyAmount: 20 }, plans)).toBeUndefined();
});

test('of equal options the cheaper is the best rated, then the one added first', () => {
  const options = [
    { price: 3, rating: 4 },
    { price: 2, rating: 4 },
    { price: 2, rating: 4 },
    { price: 0.1, rating: null },
  ].map(savingsOption);
  expect(savBestOption({ options })).toEqual({ bestPrice: options[3], bestRating: options[1], total: 7.1 });
  expect(savBestOption({ options: options.slice(3) })?.bestRating).toBeUndefined();
  expect(savBestOption({ options: [] })).toBeUndefined();
});
