/*
 * Serves the account's purchases, refunds, savings goals, bills, subscriptions and comparisons,
 * each kept in its own table. Plain listing and adding come from shared helpers fed with one
 * description per kind; the routes written out here do the sums, the drafts and the changes of
 * status. Expenses, plans, drafts and options are parts that belong to a goal, bill or comparison
 * through a parent id. Sums such as savings and remainders are worked out on reading and are not
 * stored.
 */
import type {
  PlatformPurchase,
  PlatformRefund,
  PlatformSavingsBill,
  PlatformSavingsComparison,
  PlatformSavingsExpense,
  PlatformSavingsGoal,
  PlatformSavingsOption,
  PlatformSavingsPlan,
  PlatformSubscription,
  PriceDrop,
} from '../../../src/platform/endpoints/savings';
import {
  savingsBill,
  savingsComparison,
  savingsExpense,
  savingsGoal,
  savingsOption,
  savingsPlan,
  savingsPurchase,
  savingsSubscription,
} from '../../../src/store/records/savings';
import { roundCents } from '../../../src/util/number';
import { adding, addingTo, listing, type PartOf, partsOf, review, reviewing } from '../collection';
import { deviceFields } from '../device-fields';
import { type Feature, get, patch, post } from '../feature';
import { flag, needed, number, oneOf, readFields, trimmed } from '../fields';
import { forReader } from '../language-of';
import { table } from '../records';
import { Refusal } from '../refusal';

const purchases = table<PlatformPurchase>('purchases');
const refunds = table<PlatformRefund>('refunds');
const goals = table<PlatformSavingsGoal>('savings-goals');
const expenses = table<PartOf<PlatformSavingsExpense>>('savings-expenses');
const bills = table<PlatformSavingsBill>('savings-bills');
const plans = table<PartOf<PlatformSavingsPlan>>('savings-plans');
/**
 * Each draft carries the id of its bill in parentId, which the drafts route sets itself.
 */
const drafts = table<PartOf<{ id: number; text: string }>>('bill-drafts');
const subscriptions = table<PlatformSubscription>('subscriptions');
const comparisons = table<PlatformSavingsComparison>('savings-comparisons');
const options = table<PartOf<PlatformSavingsOption>>('savings-options');

const path = '/api/vorla/savings';
const name = needed(trimmed(120));
/**
 * The lower bound of a cent keeps zero and negative sums out of targets, deposits and expenses.
 */
const positive = needed(number(0.01, 1_000_000_000));

/**
 * Listing and adding share this one description, so both work on the same table and path. In
 * fields, name must come after the spread, since the later entry replaces a reader of the same key
 * from the record's own fields.
 */
const purchaseKind = {
  table: purchases,
  path: `${path}/purchases`,
  list: 'purchases',
  newestFirst: true,
  item: 'purchase',
  fields: { ...deviceFields(savingsPurchase), name },
};
const goalKind = {
  table: goals,
  path: `${path}/savings-goals`,
  list: 'goals',
  newestFirst: true,
  item: 'goal',
  fields: { ...deviceFields(savingsGoal), title: name, targetAmount: positive },
};
const billKind = {
  table: bills,
  path: `${path}/bills`,
  list: 'bills',
  newestFirst: true,
  item: 'bill',
  fields: { ...deviceFields(savingsBill), provider: name },
};
const subscriptionKind = {
  table: subscriptions,
  path: `${path}/subscriptions`,
  list: 'subscriptions',
  newestFirst: true,
  item: 'subscription',
  fields: { ...deviceFields(savingsSubscription), name },
};
const comparisonKind = {
  table: comparisons,
  path: `${path}/comparisons`,
  list: 'comparisons',
  newestFirst: true,
  item: 'comparison',
  fields: { ...deviceFields(savingsComparison, 'options'), title: name },
};

/** What the account bought, saves for and pays every month. Nothing is cancelled, asked back or paid here. */
export const savingsFeatures: Feature[] = [
  ...[listing(purchaseKind), adding(purchaseKind)],
  listing({ table: refunds, path: `${path}/refunds`, list: 'refunds', newestFirst: true }),
  post<PriceDrop>(`${path}/refunds/check`, ({ mine, body }) => {
    const { purchaseId, currentPrice, market } = readFields(body, {
      purchaseId: needed(number(1, Number.MAX_SAFE_INTEGER)),
      currentPrice: needed(number(0, 1_000_000_000)),
      market: trimmed(80),
    });
    // The old price comes from the stored purchase and not from the request, so the caller can't
    // set both sides of the comparison.
    const { price: oldPrice } = mine(purchases).get(purchaseId);
    // An equal price is no drop. For a purchase at 100, a current price of 100 ends here, while 80
    // adds a refund with oldPrice 100 and newPrice 80.
    if (currentPrice >= oldPrice) return { drop: false };
    const found = { purchaseId, oldPrice, newPrice: currentPrice, currentMarket: market, source: 'أدخله المستخدم' };
    // The refund starts as pending_review and stays so until the patch route below puts a decision
    // in its place.
    return { drop: true, refund: mine(refunds).add({ ...found, status: 'pending_review' }) };
  }),
  patch<{ refund: PlatformRefund }>(`${path}/refunds/:id`, ({ mine, param, body }) => {
    const { decision } = readFields(body, { decision: review });
    // The stored status is the decision behind a fixed prefix, so whoever reads it must expect the
    // review_ form and not the bare decision.
    return { refund: Object.assign(mine(refunds).get(param('id')), { status: `review_${decision}` }) };
  }),

  ...[listing(goalKind), adding(goalKind)],
  post<{ goal: PlatformSavingsGoal }>(`${path}/savings-goals/:id/deposit`, ({ mine, param, body }) => {
    const { amount } = readFields(body, { amount: positive });
    const goal = mine(goals).get(param('id'));
    // Rounding after each deposit keeps binary remainders from piling up: 0.1 + 0.2 gives
    // 0.30000000000000004 and is stored as 0.3.
    goal.savedAmount = roundCents(goal.savedAmount + amount);
    return { goal };
  }),
  get<{ expenses: PlatformSavingsExpense[] }>(`${path}/savings-goals/:id/expenses`, (asked) => ({
    expenses: partsOf(asked, expenses, goals),
  })),
  addingTo({
    parent: goals,
    table: expenses,
    path: `${path}/savings-goals/:id/expenses`,
    item: 'expense',
    fields: { ...deviceFields(savingsExpense, 'savingsGoalId'), amount: positive },
  }),
  get(`${path}/savings-goals/:id/summary`, (asked) => {
    const goal = asked.mine(goals).get(asked.param('id'));
    // Starting at 0 gives a goal without expenses a spent of 0 instead of an error from reduce on
    // an empty list.
    const spent = partsOf(asked, expenses, goals).reduce((sum, { amount }) => sum + amount, 0);
    // Expenses don't count against the remainder. A target of 500 with 350 saved and 40 spent
    // leaves 150; with 600 saved it is 0 and not -100.
    return { goal, spent, remaining: Math.max(0, goal.targetAmount - goal.savedAmount) };
  }),

  ...[listing(billKind), adding(billKind)],
  get(`${path}/bills/:id/compare`, (asked) => {
    const bill = asked.mine(bills).get(asked.param('id'));
    // Each plan is copied before monthlySaving is added, so the stored plans stay free of it. For
    // a bill of 50 a month, a plan at 35 saves 15 and one at 60 saves -10.
    const compared = partsOf(asked, plans, bills).map((plan) => ({
      ...plan,
      monthlySaving: bill.monthlyAmount - plan.monthlyAmount,
    }));
    // The greatest saving comes first, and dearer plans stay in the list at its end. Sorting in
    // place is harmless to the table because map has made a new array.
    return { bill, plans: compared.sort((one, other) => other.monthlySaving - one.monthlySaving) };
  }),
  addingTo({
    parent: bills,
    table: plans,
    path: `${path}/bills/:id/plans`,
    item: 'plan',
    fields: { ...deviceFields(savingsPlan, 'billId'), provider: name },
  }),
  post(`${path}/bills/:id/negotiation-drafts`, (asked) => {
    const { mine, param, body } = asked;
    const { id: parentId, provider, monthlyAmount } = mine(bills).get(param('id'));
    const { text } = readFields(body, { text: trimmed(2000) });
    const written = forReader(asked, {
      ar: `مرحبًا ${provider}، أدفع ${monthlyAmount} شهريًا. هل لديكم عرض أفضل لعميل قديم؟`,
      en: `Hello ${provider}, I pay ${monthlyAmount} a month. Do you have a better offer for a long-standing customer?`,
    });
    // The user's own text wins. With || an empty text, too, gives way to the letter written from
    // the bill's provider and monthly amount.
    return { draft: mine(drafts).add({ parentId, text: text || written }) };
  }),

  ...[listing(subscriptionKind), adding(subscriptionKind)],
  patch<{ subscription: PlatformSubscription }>(`${path}/subscriptions/:id`, ({ mine, param, body }) => {
    const { status, confirmCancelled } = readFields(body, {
      status: needed(oneOf(['active', 'cancel_requested', 'cancelled'], undefined)),
      confirmCancelled: flag,
    });
    // Checked before the record is touched, so a refused request leaves the old status. The other
    // two statuses need no confirmation, and the confirmation itself is not stored.
    if (status === 'cancelled' && !confirmCancelled)
      throw new Refusal(
        400,
        'أكّد أنك ألغيت الاشتراك بنفسك',
        'Confirm that you have cancelled the subscription yourself',
      );
    return { subscription: Object.assign(mine(subscriptions).get(param('id')), { status }) };
  }),

  ...[listing(comparisonKind), adding(comparisonKind)],
  get<{ comparison: PlatformSavingsComparison; options: PlatformSavingsOption[] }>(
    `${path}/comparisons/:id`,
    (asked) => ({
      comparison: asked.mine(comparisons).get(asked.param('id')),
      options: partsOf(asked, options, comparisons),
    }),
  ),
  addingTo({
    parent: comparisons,
    table: options,
    path: `${path}/comparisons/:id/options`,
    item: 'option',
    fields: { ...deviceFields(savingsOption, 'comparisonId'), name },
  }),
  reviewing(`${path}/comparisons`, comparisons, 'status'),
];
