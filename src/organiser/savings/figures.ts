import type {
  SavingsBill,
  SavingsComparison,
  SavingsExpense,
  SavingsGoal,
  SavingsOption,
  SavingsPlan,
  SavingsSubscription,
} from '../../store/records/savings';
import { roundCents } from '../../util/number';
import { isSameName, oneSpelling } from '../../util/spelling';
import { DAY_MS, parseDay } from '../../util/time';

/** What the user's own entries add up to. Nothing here is estimated. */

const FORGOTTEN_DAYS = 90;

/** Whether a subscription has not been used for long, by the days of the UTC calendar. */
export function savingsForgotten({ lastUsedAt }: Pick<SavingsSubscription, 'lastUsedAt'>): boolean {
  const lastUse = dayIn(lastUsedAt ?? '');
  return lastUse !== undefined && Math.floor((Date.now() - lastUse.getTime()) / DAY_MS) >= FORGOTTEN_DAYS;
}

const YEAR_FIRST = /^(?<year>\d{4})(?<sign>[-/.])(?<month>\d{1,2})\k<sign>(?<day>\d{1,2})$/;
const DAY_FIRST = /^(?<day>\d{1,2})(?<sign>[-/.])(?<month>\d{1,2})\k<sign>(?<year>\d{4}|\d{2})$/;

function dayIn(text: string): Date | undefined {
  const { year = '', month = '', day = '' } = (YEAR_FIRST.exec(text) ?? DAY_FIRST.exec(text))?.groups ?? {};
  return parseDay(`${year.padStart(4, '20')}-${month.padStart(2, '0')}-${day.padStart(2, '0')}`);
}

/**
 * The category on which most was spent, if any; of equal ones the first in the list. It is one category however it is
 * spelled, and has its name from the first.
 */
export function savCutCandidate(expenses: Pick<SavingsExpense, 'category' | 'amount'>[]): string | undefined {
  const spent: { name: string; category: string; sum: number }[] = [];
  for (const { category, amount } of expenses) {
    const name = oneSpelling(category);
    const known = spent.find((one) => isSameName(one.name, name));
    if (known) known.sum = roundCents(known.sum + amount);
    else spent.push({ name, category, sum: amount });
  }
  const [top] = spent.filter(({ sum }) => sum > 0).sort((one, other) => other.sum - one.sum);
  return top?.category;
}

/** How far a savings goal has come, in percent, and what it still lacks. */
export function savingsProgress({ savedAmount, targetAmount }: Pick<SavingsGoal, 'savedAmount' | 'targetAmount'>) {
  return {
    percent: targetAmount ? Math.min(100, Math.round((savedAmount / targetAmount) * 100)) : 0,
    remaining: roundCents(Math.max(0, targetAmount - savedAmount)),
  };
}

/** The cheapest of the plans that cost less than the bill, and what it would save each month. */
export function bestPlan({ monthlyAmount }: Pick<SavingsBill, 'monthlyAmount'>, plans: SavingsPlan[]) {
  const [plan] = plans
    .filter((plan) => plan.monthlyAmount < monthlyAmount)
    .sort((one, other) => one.monthlyAmount - other.monthlyAmount);
  return plan && { plan, saving: roundCents(monthlyAmount - plan.monthlyAmount) };
}

interface Best {
  bestPrice: SavingsOption;
  /** Without ratings there is none. */
  bestRating: SavingsOption | undefined;
  total: number;
}

/** Of equal options the first in the list is the best. Without options there is nothing to say. */
export function savBestOption({ options }: Pick<SavingsComparison, 'options'>): Best | undefined {
  const byPrice = [...options].sort((one, other) => one.price - other.price);
  const [bestPrice] = byPrice;
  const [bestRating] = byPrice
    .filter(({ rating }) => rating !== null)
    .sort((one, other) => Number(other.rating) - Number(one.rating));
  const total = roundCents(options.reduce((sum, { price }) => sum + price, 0));
  return bestPrice && { bestPrice, bestRating, total };
}
