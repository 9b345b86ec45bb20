/*
 * Reads and saves the user's purchases, refunds, savings goals, bills, subscriptions and
 * comparisons on the platform. The entries below a goal, a bill or a comparison are addressed
 * through their parent's `serverId`, so the parent must have been saved there first. The types at
 * the end derive from the device's records: they take the platform's numeric id and drop the
 * fields that this exchange doesn't carry.
 */
import type {
  SavingsBill,
  SavingsComparison,
  SavingsExpense,
  SavingsGoal,
  SavingsOption,
  SavingsPlan,
  SavingsPurchase,
  SavingsRefund,
  SavingsSubscription,
} from '../../store/records/savings';
import { path } from '../path';
import { patch, post, read, slowPost } from '../request';
import type { OnPlatform, Review } from './records';

/** What the user bought, saves for and pays every month, and what could cost less. */
export const savings = {
  fetchSavingsPurchases: () => read<{ purchases: PlatformPurchase[] }>('/api/vorla/savings/purchases'),
  saveSavingsPurchase: (purchase: Pick<SavingsPurchase, 'name' | 'price' | 'market'>) =>
    slowPost<{ purchase: PlatformPurchase }>('/api/vorla/savings/purchases', purchase),

  fetchSavingsRefunds: () => read<{ refunds: PlatformRefund[] }>('/api/vorla/savings/refunds'),
  // `purchaseId` is the id that the platform gave the purchase, so the purchase has to be saved
  // before its price can be checked. Read `refund` only after `drop` has proved true.
  checkSavingsPriceDrop: (check: { purchaseId: number; currentPrice: number; market: string }) =>
    slowPost<PriceDrop>('/api/vorla/savings/refunds/check', check),
  // The decision is either 'approved' or 'rejected'; the type leaves no way to set a refund back
  // to undecided.
  decideSavingsRefund: (serverId: number, decision: Review) =>
    patch(path`/api/vorla/savings/refunds/${serverId}`, { decision }),

  fetchSavingsGoals: () => read<{ goals: PlatformSavingsGoal[] }>('/api/vorla/savings/savings-goals'),
  saveSavingsGoal: (goal: Pick<SavingsGoal, 'title' | 'targetAmount'>) =>
    slowPost<{ goal: PlatformSavingsGoal }>('/api/vorla/savings/savings-goals', goal),
  // Sends the amount of this deposit and gets the goal back, so the caller can take over the
  // platform's record instead of working out the new total.
  depositSavingsGoal: (serverId: number, amount: number) =>
    post<{ goal: PlatformSavingsGoal }>(path`/api/vorla/savings/savings-goals/${serverId}/deposit`, { amount }),
  fetchSavingsExpenses: (serverId: number) =>
    read<{ expenses: PlatformSavingsExpense[] }>(path`/api/vorla/savings/savings-goals/${serverId}/expenses`),
  saveSavingsExpense: (serverId: number, expense: Pick<SavingsExpense, 'category' | 'amount'>) =>
    slowPost<{ expense: PlatformSavingsExpense }>(path`/api/vorla/savings/savings-goals/${serverId}/expenses`, expense),
  // No reply type is given here, so a caller has to narrow the result before using it.
  fetchSavingsGoalSummary: (serverId: number) => read(path`/api/vorla/savings/savings-goals/${serverId}/summary`),

  fetchSavingsBills: () => read<{ bills: PlatformSavingsBill[] }>('/api/vorla/savings/bills'),
  saveSavingsBill: (bill: Pick<SavingsBill, 'provider' | 'planName' | 'monthlyAmount'>) =>
    slowPost<{ bill: PlatformSavingsBill }>('/api/vorla/savings/bills', bill),
  // The reply holds plans alone; the bill that they are compared with has to come from the list of
  // bills.
  fetchSavingsBillCompare: (serverId: number) =>
    read<{ plans: PlatformSavingsPlan[] }>(path`/api/vorla/savings/bills/${serverId}/compare`),
  saveSavingsPlan: (serverId: number, plan: Pick<SavingsPlan, 'provider' | 'planName' | 'monthlyAmount' | 'source'>) =>
    slowPost<{ plan: PlatformSavingsPlan }>(path`/api/vorla/savings/bills/${serverId}/plans`, plan),
  /** Without a text the platform writes one. */
  saveSavingsDraft: (serverId: number, draft: { text?: string }) =>
    slowPost<{ draft?: { text?: string } }>(path`/api/vorla/savings/bills/${serverId}/negotiation-drafts`, draft),

  fetchSavingsSubscriptions: () => read<{ subscriptions: PlatformSubscription[] }>('/api/vorla/savings/subscriptions'),
  saveSavingsSubscription: (
    subscription: Pick<
      SavingsSubscription,
      'name' | 'amount' | 'period' | 'source' | 'lastUsedAt' | 'cancelInstructions'
    >,
  ) => slowPost<{ subscription: PlatformSubscription }>('/api/vorla/savings/subscriptions', subscription),
  // Cancelling has two forms: 'cancel_requested' stands alone, while 'cancelled' must come with
  // `confirmCancelled: true`, or the code doesn't compile.
  updateSavingsSubscription: (
    serverId: number,
    change: { status: 'cancel_requested' } | { status: 'cancelled'; confirmCancelled: true },
  ) => patch(path`/api/vorla/savings/subscriptions/${serverId}`, change),

  fetchSavingsComparisons: () => read<{ comparisons: PlatformSavingsComparison[] }>('/api/vorla/savings/comparisons'),
  saveSavingsComparison: (comparison: Pick<SavingsComparison, 'title'>) =>
    slowPost<{ comparison: PlatformSavingsComparison }>('/api/vorla/savings/comparisons', comparison),
  // The options come beside the comparison, not inside it, which is why its type leaves `options`
  // out.
  fetchSavingsComparisonDetail: (serverId: number) =>
    read<{ comparison: PlatformSavingsComparison; options: PlatformSavingsOption[] }>(
      path`/api/vorla/savings/comparisons/${serverId}`,
    ),
  saveSavingsComparisonOption: (
    serverId: number,
    option: Pick<SavingsOption, 'name' | 'seller' | 'price' | 'rating' | 'ratingSource'>,
  ) => slowPost<{ option: PlatformSavingsOption }>(path`/api/vorla/savings/comparisons/${serverId}/options`, option),
  // The verdict travels as `review`, whereas a refund's travels as `decision`, though both have
  // the same type.
  reviewSavingsComparison: (serverId: number, review: Review) =>
    patch(path`/api/vorla/savings/comparisons/${serverId}/review`, { review }),
};

export type PlatformPurchase = OnPlatform<SavingsPurchase>;
/** Names its purchase by the platform's id. */
export type PlatformRefund = Omit<OnPlatform<SavingsRefund>, 'savedAmount' | 'purchaseId'> & { purchaseId: number };
export type PlatformSavingsGoal = OnPlatform<SavingsGoal>;
/**
 * The goal's id is left out because the expenses are read and saved under that goal's address; the
 * caller already holds it.
 */
export type PlatformSavingsExpense = Omit<OnPlatform<SavingsExpense>, 'savingsGoalId'>;
/**
 * The draft's text isn't part of a bill here; it comes in the reply to `saveSavingsDraft`.
 */
export type PlatformSavingsBill = Omit<OnPlatform<SavingsBill>, 'draftText'>;
/**
 * As with expenses, the parent is known from the address, here the bill.
 */
export type PlatformSavingsPlan = Omit<OnPlatform<SavingsPlan>, 'billId'>;
export type PlatformSubscription = OnPlatform<SavingsSubscription>;
export type PlatformSavingsComparison = Omit<OnPlatform<SavingsComparison>, 'options'>;
/**
 * Belongs to the comparison whose `serverId` was in the request, so it doesn't name it.
 */
export type PlatformSavingsOption = Omit<OnPlatform<SavingsOption>, 'comparisonId'>;

/** Only a price that has fallen makes a refund. */
export type PriceDrop = { drop: false } | { drop: true; refund: PlatformRefund };
