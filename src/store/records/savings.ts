/*
 * Defines how each kind of savings record is cleaned when it comes from outside. The definitions
 * run once as the module loads and give normalizers that write onto the record passed in; the
 * types are derived from them, so a changed row changes its type too. Links to parent records are
 * kept as they come, without a check that the parent exists.
 */
import { roundCents } from '../../util/number';
import { defineRecord, type RecordOf } from './define';
import { amount, choice, link, listOf, optionalText, sizeOrNull, text, trimmed } from './fields';

/**
 * `optionalText` accepts text alone, so a barcode stored as a number becomes null.
 */
export const savingsPurchase = defineRecord({
  name: trimmed(120),
  barcode: optionalText(64),
  price: amount,
  market: text(80),
  purchasedAt: optionalText(),
});
export type SavingsPurchase = RecordOf<typeof savingsPurchase>;

/** A price drop found on an earlier purchase. */
export const savingsRefund = defineRecord({
  purchaseId: link,
  oldPrice: amount,
  newPrice: amount,
  // Derived from the two prices, whatever was stored: 12.5 and 10 give 2.5, a rise from 10 to 12
  // gives 0. Cleaning both prices again here keeps the result independent of the order of the
  // rows.
  savedAmount: (_, refund) => roundCents(Math.max(0, amount(refund.oldPrice) - amount(refund.newPrice))),
  currentMarket: text(80),
  source: text(500),
  status: choice('pending_review', 'review_approved', 'review_rejected'),
});
export type SavingsRefund = RecordOf<typeof savingsRefund>;

/**
 * Here `savedAmount` is kept as stored, unlike the derived field of that name in a refund.
 */
export const savingsGoal = defineRecord({
  title: text(120),
  targetAmount: amount,
  savedAmount: amount,
  note: text(500),
});
export type SavingsGoal = RecordOf<typeof savingsGoal>;

export const savingsExpense = defineRecord({
  savingsGoalId: link,
  category: text(80),
  amount,
  note: text(500),
  spentAt: optionalText(),
});
export type SavingsExpense = RecordOf<typeof savingsExpense>;

export const savingsBill = defineRecord({
  provider: text(120),
  planName: text(120),
  monthlyAmount: amount,
  note: text(500),
});
/**
 * `draftText` has no row, so normalizing leaves it on the record as it is, without cutting it.
 */
export type SavingsBill = RecordOf<typeof savingsBill> & {
  /** The message to the provider that was saved last. The account doesn't give it back. */
  draftText?: string;
};

/** A plan that the user compares with a bill. */
export const savingsPlan = defineRecord({
  billId: link,
  provider: text(120),
  planName: text(120),
  monthlyAmount: amount,
  source: choice('user', 'documented'),
  sourceNote: text(500),
});
export type SavingsPlan = RecordOf<typeof savingsPlan>;

/**
 * The first value of each `choice` is the fallback, so an unknown period becomes 'monthly' and an
 * unknown status 'active'.
 */
export const savingsSubscription = defineRecord({
  name: text(120),
  amount,
  period: choice('monthly', 'weekly', 'yearly', 'other'),
  source: choice('manual', 'gmail_receipt'),
  sourceDetail: text(500),
  lastUsedAt: optionalText(),
  cancelInstructions: text(500),
  status: choice('active', 'cancel_requested', 'cancelled'),
});
export type SavingsSubscription = RecordOf<typeof savingsSubscription>;

export const savingsOption = defineRecord({
  comparisonId: link,
  name: text(120),
  seller: text(120),
  price: amount,
  rating,
  ratingSource: text(500),
  source: text(500),
});
export type SavingsOption = RecordOf<typeof savingsOption>;

/**
 * Each option goes through its own normalizer. An entry that is no record becomes a blank option,
 * so the number and order of options stay the same.
 */
export const savingsComparison = defineRecord({
  title: text(120),
  status: choice('draft', 'review_approved', 'review_rejected'),
  options: listOf(savingsOption),
});
export type SavingsComparison = RecordOf<typeof savingsComparison>;

function rating(value: unknown): number | null {
  const stars = sizeOrNull(value);
  // A rating above 5 is dropped, not lowered: 6 gives null, while 0 and '4.5' are kept as numbers.
  return stars === null || stars > 5 ? null : stars;
}
