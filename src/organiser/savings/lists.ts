import type { Review } from '../../platform/endpoints/records';
import type {
  PlatformPurchase,
  PlatformRefund,
  PlatformSavingsBill,
  PlatformSavingsComparison,
  PlatformSavingsGoal,
  PlatformSubscription,
} from '../../platform/endpoints/savings';
import { collection, policies } from '../../shell/kit/collection';
import { t } from '../../shell/kit/language';
import { once } from '../../shell/kit/once';
import { toastNote } from '../../shell/kit/toast';
import { accountMark } from '../../store/account';
import { state } from '../../store/live-state';
import {
  type SavingsBill,
  type SavingsComparison,
  type SavingsGoal,
  type SavingsPurchase,
  type SavingsSubscription,
  savingsBill,
  savingsComparison,
  savingsGoal,
  savingsPurchase,
  savingsRefund,
  savingsSubscription,
} from '../../store/records/savings';
import { roundCents } from '../../util/number';
import { pick } from '../../util/record';
import { renderDockPanel } from '../dock';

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
  create: (purchase: SavingsPurchase) =>
    window.BexaroPlatform?.saveSavingsPurchase(pick(purchase, 'name', 'price', 'market')).then(
      (reply) => reply?.purchase,
    ),
  changes: {},
  pull: () => window.BexaroPlatform?.fetchSavingsPurchases().then((reply) => reply?.purchases),
  fieldsOf: (row: PlatformPurchase) => pick(row, 'name', 'barcode', 'price', 'market', 'purchasedAt', 'createdAt'),
  sameBy: ['name', 'price', 'market'],
});

export const refunds = collection({
  ...shared,
  list: () => state.savingsRefunds,
  normalize: savingsRefund,
  // The account finds its refunds itself; one that the device found stays there.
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
  sameBy: ['purchaseId', 'oldPrice', 'newPrice', 'currentMarket'],
});

export const savingsGoals = collection({
  ...shared,
  list: () => state.savingsGoals,
  normalize: savingsGoal,
  create: (goal: SavingsGoal) =>
    window.BexaroPlatform?.saveSavingsGoal(pick(goal, 'title', 'targetAmount')).then((reply) => reply?.goal),
  changes: {
    deposit: {
      send: (serverId: number, _: unknown, { amount }: Deposit) =>
        window.BexaroPlatform?.depositSavingsGoal(serverId, amount),
      isDue: ({ savedAmount }: PlatformSavingsGoal, { before }: Deposit) => roundCents(savedAmount) === before,
    },
  },
  pull: () => window.BexaroPlatform?.fetchSavingsGoals().then((reply) => reply?.goals),
  fieldsOf: (row: PlatformSavingsGoal) => pick(row, 'title', 'targetAmount', 'savedAmount', 'note', 'createdAt'),
  sameBy: ['title', 'targetAmount'],
});

interface Deposit {
  amount: number;
  /** What was saved until then. */
  before: number;
}

export function deposit(goal: SavingsGoal, amount: number): void {
  const before = goal.savedAmount;
  savingsGoals.change(goal, { savedAmount: roundCents(before + amount) }, 'deposit', { amount, before });
}

export const bills = collection({
  ...shared,
  list: () => state.savingsBills,
  normalize: savingsBill,
  create: (bill: SavingsBill) =>
    window.BexaroPlatform?.saveSavingsBill(pick(bill, 'provider', 'planName', 'monthlyAmount')).then(
      (reply) => reply?.bill,
    ),
  changes: {},
  pull: () => window.BexaroPlatform?.fetchSavingsBills().then((reply) => reply?.bills),
  fieldsOf: (row: PlatformSavingsBill) => pick(row, 'provider', 'planName', 'monthlyAmount', 'note', 'createdAt'),
  sameBy: ['provider', 'planName', 'monthlyAmount'],
});

export const subscriptions = collection({
  ...shared,
  list: () => state.savingsSubscriptions,
  normalize: savingsSubscription,
  create: (subscription: SavingsSubscription) =>
    window.BexaroPlatform?.saveSavingsSubscription(
      pick(subscription, 'name', 'amount', 'period', 'source', 'lastUsedAt', 'cancelInstructions'),
    ).then((reply) => reply?.subscription),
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
  sameBy: ['name', 'amount', 'lastUsedAt'],
});

export const comparisons = collection({
  ...shared,
  list: () => state.savingsComparisons,
  normalize: savingsComparison,
  create: (comparison: SavingsComparison) =>
    window.BexaroPlatform?.saveSavingsComparison(pick(comparison, 'title')).then((reply) => reply?.comparison),
  changes: {
    review: {
      send: (serverId: number, _: unknown, decision: Review) =>
        window.BexaroPlatform?.reviewSavingsComparison(serverId, decision),
    },
  },
  pull: () => window.BexaroPlatform?.fetchSavingsComparisons().then((reply) => reply?.comparisons),
  // The options stay as they are: the rows come without them.
  fieldsOf: (row: PlatformSavingsComparison) => pick(row, 'title', 'status', 'createdAt'),
  sameBy: ['title'],
});

/** Brings the account's lists. */
export const syncSavingsFromPlatform = once(async () => {
  const sameAccount = accountMark();
  const lists = [purchases, refunds, savingsGoals, bills, subscriptions, comparisons];
  const came = await Promise.all(lists.map((list) => list.pull()));
  if (!came[0] && sameAccount()) toastNote(t('savSyncFailed'));
  return came.every(Boolean);
});
