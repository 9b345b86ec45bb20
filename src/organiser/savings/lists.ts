import type { Review } from '../../platform/endpoints/records';
import type {
  PlatformPurchase,
  PlatformRefund,
  PlatformSavingsBill,
  PlatformSavingsComparison,
  PlatformSavingsGoal,
  PlatformSubscription,
} from '../../platform/endpoints/savings';
import { policies, type Sum } from '../../shell/kit/account/account-rows';
import { collection } from '../../shell/kit/account/collection';
import { once } from '../../shell/kit/account/once';
import { comesBack, comesIntoView } from '../../shell/kit/account/opening-reads';
import { cameWhole } from '../../shell/kit/account/tried-again';
import { t } from '../../shell/kit/language';
import { toastNote } from '../../shell/kit/toast';
import { accountMark } from '../../store/account';
import { state } from '../../store/live-state';
import { owned, ownRecords } from '../../store/owner';
import {
  type SavingsBill,
  type SavingsComparison,
  type SavingsExpense,
  type SavingsGoal,
  type SavingsOption,
  type SavingsPlan,
  savingsBill,
  savingsComparison,
  savingsExpense,
  savingsGoal,
  savingsOption,
  savingsPlan,
  savingsPurchase,
  savingsRefund,
  savingsSubscription,
} from '../../store/records/savings';
import { pushFront } from '../../util/list';
import { pick } from '../../util/record';
import { renderDockPanel } from '../dock';
import { parts } from '../parts';
import { savingsTab } from './tab';

/** What the user bought, saves for and pays every month: on the device first, and on the account. */

const shared = {
  redraw: renderDockPanel,
  policy: policies.mirror,
  notes: { created: 'savSavedLocalOnly', changed: 'savSavedLocalOnly' },
} as const;

export const purchases = collection({
  ...shared,
  list: () => state.savingsPurchases,
  normalize: savingsPurchase,
  madeOf: ['name', 'price', 'market'],
  create: (purchase) => window.BexaroPlatform?.saveSavingsPurchase(purchase).then((reply) => reply?.purchase),
  changes: {},
  pull: () => window.BexaroPlatform?.fetchSavingsPurchases().then((reply) => reply?.purchases),
  fieldsOf: (row: PlatformPurchase) => pick(row, 'name', 'barcode', 'price', 'market', 'purchasedAt', 'createdAt'),
});

export const refunds = collection({
  ...shared,
  list: () => state.savingsRefunds,
  normalize: savingsRefund,
  // The account finds its refunds itself; one that the device found stays there.
  madeOf: [],
  create: () => undefined,
  changes: {
    review: {
      send: (serverId: number, _: unknown, decision: Review) =>
        window.BexaroPlatform?.decideSavingsRefund(serverId, decision),
    },
  },
  pull: async () => {
    // Each names its purchase, which must be here first.
    const [reply] = await Promise.all([window.BexaroPlatform?.fetchSavingsRefunds(), purchases.pull()]);
    return reply?.refunds;
  },
  fieldsOf: (row: PlatformRefund) => ({
    ...pick(row, 'oldPrice', 'newPrice', 'currentMarket', 'source', 'status', 'createdAt'),
    purchaseId: purchases.records().find(({ serverId }) => serverId === row.purchaseId)?.id ?? null,
  }),
});

const expenses = parts({
  of: ({ id }: SavingsGoal) => ownRecords(state.savingsExpenses).filter(({ savingsGoalId }) => savingsGoalId === id),
  add({ id: savingsGoalId }, fields) {
    const expense = owned(savingsExpense({ ...fields, savingsGoalId }));
    pushFront(state.savingsExpenses, expense);
    return expense;
  },
  normalize: savingsExpense,
  madeOf: ['category', 'amount'],
  send: (goalId, expense) => window.BexaroPlatform?.saveSavingsExpense(goalId, expense).then((reply) => reply?.expense),
  read: (goalId) => window.BexaroPlatform?.fetchSavingsExpenses(goalId).then((reply) => reply?.expenses),
  fieldsOf: (row) => pick(row, 'category', 'amount', 'note', 'spentAt', 'createdAt'),
});

export const savingsGoals = collection({
  ...shared,
  list: () => state.savingsGoals,
  normalize: savingsGoal,
  madeOf: ['title', 'targetAmount'],
  create: (goal) => window.BexaroPlatform?.saveSavingsGoal(goal).then((reply) => reply?.goal),
  changes: {
    deposit: {
      send: (serverId: number, _: unknown, { amount }: Sum) =>
        window.BexaroPlatform?.depositSavingsGoal(serverId, amount),
      adds: { to: 'savedAmount', total: (answer?: { goal?: PlatformSavingsGoal }) => answer?.goal?.savedAmount },
    },
    expense: expenses.change,
  },
  pull: () => window.BexaroPlatform?.fetchSavingsGoals().then((reply) => reply?.goals),
  fieldsOf: (row: PlatformSavingsGoal) => pick(row, 'title', 'targetAmount', 'savedAmount', 'note', 'createdAt'),
});

export function addExpense(goal: SavingsGoal, fields: Pick<SavingsExpense, 'category' | 'amount'>): void {
  void savingsGoals.change(goal, {}, 'expense', expenses.add(goal, fields).id);
}

const plans = parts({
  of: ({ id }: SavingsBill) => ownRecords(state.savingsPlans).filter(({ billId }) => billId === id),
  add({ id: billId }, fields) {
    const plan = owned(savingsPlan({ ...fields, billId }));
    pushFront(state.savingsPlans, plan);
    return plan;
  },
  normalize: savingsPlan,
  madeOf: ['provider', 'planName', 'monthlyAmount', 'source'],
  send: (billId, plan) => window.BexaroPlatform?.saveSavingsPlan(billId, plan).then((reply) => reply?.plan),
  read: (billId) => window.BexaroPlatform?.fetchSavingsBillCompare(billId).then((reply) => reply?.plans),
  fieldsOf: (row) => pick(row, 'provider', 'planName', 'monthlyAmount', 'source', 'sourceNote', 'createdAt'),
});

export const bills = collection({
  ...shared,
  list: () => state.savingsBills,
  normalize: savingsBill,
  madeOf: ['provider', 'planName', 'monthlyAmount'],
  create: (bill) => window.BexaroPlatform?.saveSavingsBill(bill).then((reply) => reply?.bill),
  changes: {
    plan: plans.change,
  },
  pull: () => window.BexaroPlatform?.fetchSavingsBills().then((reply) => reply?.bills),
  fieldsOf: (row: PlatformSavingsBill) => pick(row, 'provider', 'planName', 'monthlyAmount', 'note', 'createdAt'),
});

export function addPlan(
  bill: SavingsBill,
  fields: Pick<SavingsPlan, 'provider' | 'planName' | 'monthlyAmount' | 'source'>,
): void {
  void bills.change(bill, {}, 'plan', plans.add(bill, fields).id);
}

export const subscriptions = collection({
  ...shared,
  list: () => state.savingsSubscriptions,
  normalize: savingsSubscription,
  madeOf: ['name', 'amount', 'period', 'source', 'lastUsedAt', 'cancelInstructions'],
  create: (subscription) =>
    window.BexaroPlatform?.saveSavingsSubscription(subscription).then((reply) => reply?.subscription),
  changes: {
    cancel: {
      send: (serverId: number, _: unknown, status: 'cancel_requested' | 'cancelled') =>
        window.BexaroPlatform?.updateSavingsSubscription(
          serverId,
          status === 'cancelled' ? { status, confirmCancelled: true } : { status },
        ),
    },
  },
  pull: () => window.BexaroPlatform?.fetchSavingsSubscriptions().then((reply) => reply?.subscriptions),
  fieldsOf: (row: PlatformSubscription) =>
    pick(
      row,
      'name',
      'amount',
      'period',
      'source',
      'sourceDetail',
      'lastUsedAt',
      'cancelInstructions',
      'status',
      'createdAt',
    ),
});

const options = parts({
  of: ({ options }: SavingsComparison) => options,
  add({ id: comparisonId, options }, fields) {
    const option = savingsOption({ ...fields, comparisonId });
    options.push(option);
    return option;
  },
  normalize: savingsOption,
  madeOf: ['name', 'seller', 'price', 'rating', 'ratingSource'],
  send: (comparisonId, option) =>
    window.BexaroPlatform?.saveSavingsComparisonOption(comparisonId, option).then((reply) => reply?.option),
  read: (comparisonId) =>
    window.BexaroPlatform?.fetchSavingsComparisonDetail(comparisonId).then((reply) => reply?.options),
  fieldsOf: (row) => pick(row, 'name', 'seller', 'price', 'rating', 'ratingSource', 'source', 'createdAt'),
});

export const comparisons = collection({
  ...shared,
  list: () => state.savingsComparisons,
  normalize: savingsComparison,
  madeOf: ['title'],
  create: (comparison) => window.BexaroPlatform?.saveSavingsComparison(comparison).then((reply) => reply?.comparison),
  changes: {
    review: {
      send: (serverId: number, _: unknown, decision: Review) =>
        window.BexaroPlatform?.reviewSavingsComparison(serverId, decision),
    },
    option: options.change,
  },
  pull: () => window.BexaroPlatform?.fetchSavingsComparisons().then((reply) => reply?.comparisons),
  // The options stay as they are: the rows come without them.
  fieldsOf: (row: PlatformSavingsComparison) => pick(row, 'title', 'status', 'createdAt'),
});

export function addOption(
  comparison: SavingsComparison,
  fields: Pick<SavingsOption, 'name' | 'seller' | 'price' | 'rating' | 'ratingSource'>,
): void {
  void comparisons.change(comparison, {}, 'option', options.add(comparison, fields).id);
}

/** Brings the account's lists, and then what hangs on their records. */
export const syncSavingsFromPlatform = once(async () => {
  const sameAccount = accountMark();
  // What is tried again by itself fails without a word.
  const isAwaited = comesIntoView() && !comesBack();
  const lists = [purchases, refunds, savingsGoals, bills, subscriptions, comparisons];
  const came = await Promise.all(lists.map((list) => list.pull()));
  if (!came[0] && isAwaited && sameAccount()) toastNote(t('savSyncFailed'));
  if (!sameAccount()) return undefined;
  const hanging = [
    expenses.bring(savingsGoals.records(), savingsTab.current === 'goals'),
    plans.bring(bills.records(), savingsTab.current === 'bills'),
    options.bring(comparisons.records(), savingsTab.current === 'compare'),
  ];
  return cameWhole([...came, ...(await Promise.all(hanging))]);
});
