import type {
  HouseholdBudget,
  HouseholdBudgetSummary,
  HouseholdCategoryLine,
  HouseholdExpense,
} from '../../../src/platform/endpoints/household';
import { roundCents } from '../../../src/util/number';
import { isSameName, oneSpelling } from '../../../src/util/spelling';
import { ammanDay } from '../../../src/util/time';
import { removing } from '../collection';
import { type Feature, get, post } from '../feature';
import { day, needed, number, type Reader, readFields, written } from '../fields';
import { table } from '../records';

interface Budget {
  id: number;
  /** As YYYY-MM. */
  month: string;
  category: string;
  amount: number;
}

const budgets = table<Budget>('household-budgets');
const expenses = table<HouseholdExpense>('household-expenses');

const path = '/api/vorla/household-budget';
const category = needed(written);
const amount = needed(number(0.01, 1_000_000_000));
const month: Reader<string | null> = (value, name) => day(`${value}-01`, name)?.slice(0, 7) ?? null;

/** What the household means to spend in a month, and what it has spent. */
export const householdBudgetFeatures: Feature[] = [
  get<HouseholdBudget>(path, ({ mine, query }) => {
    const asked = month(query.get('month'), 'month') ?? ammanDay().slice(0, 7);
    const spent = mine(expenses)
      .all()
      .filter(({ date }) => date.startsWith(asked));
    const planned = mine(budgets)
      .all()
      .filter((budget) => budget.month === asked);
    return { summary: summaryOf(planned, spent), expenses: spent.reverse() };
  }),
  post<{ budget: Budget }>(`${path}/budget`, ({ mine, body }) => {
    const fields = readFields(body, { month: needed(month), category, amount });
    const earlier = inCategory(fields.category, mine(budgets).all()).find((budget) => budget.month === fields.month);
    return { budget: earlier ? Object.assign(earlier, fields) : mine(budgets).add(fields) };
  }),
  post<{ expense: HouseholdExpense }>(`${path}/expenses`, ({ mine, body }) => ({
    expense: mine(expenses).add(readFields(body, { date: needed(day), category, amount, note: written })),
  })),
  removing({ table: expenses, path: `${path}/expenses` }),
];

function summaryOf(budgets: Budget[], expenses: HouseholdExpense[]): HouseholdBudgetSummary | null {
  const typed = [...budgets, ...expenses].map(({ category }) => category);
  const names = typed.filter((name, place) => typed.findIndex((earlier) => isSame(earlier, name)) === place);
  if (!names.length) return null;
  const categories = names.map((name) => lineOf(inCategory(name, budgets), inCategory(name, expenses)));
  const totalSpent = sum(expenses);
  const totalBudgeted = sum(budgets);
  return { totalSpent, totalBudgeted, totalRemaining: roundCents(totalBudgeted - totalSpent), categories };
}

function lineOf([budget]: Budget[], expenses: HouseholdExpense[]): HouseholdCategoryLine {
  const category = budget?.category ?? expenses[0]?.category ?? '';
  const spent = sum(expenses);
  const budgeted = budget?.amount ?? null;
  return { category, budgeted, spent, remaining: budgeted === null ? null : roundCents(budgeted - spent) };
}

function inCategory<Entry extends { category: string }>(name: string, entries: Entry[]): Entry[] {
  return entries.filter(({ category }) => isSame(category, name));
}

function isSame(one: string, other: string): boolean {
  return isSameName(oneSpelling(one), oneSpelling(other));
}

function sum(entries: { amount: number }[]): number {
  return roundCents(entries.reduce((total, entry) => total + entry.amount, 0));
}
