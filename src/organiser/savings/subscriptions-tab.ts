import { html } from 'lit-html';
import { confirmDialog } from '../../shell/kit/dialogs';
import { amountField, textField } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { mixedText } from '../../shell/kit/mixed-text';
import { recordForm } from '../../shell/kit/record-form';
import { facts } from '../../shell/kit/row-texts';
import { listRow, rowButton } from '../../shell/kit/rows';
import { type SavingsSubscription, savingsSubscription } from '../../store/records/savings';
import { displayDate } from '../../util/time';
import { addButton, recordRows } from '../record-rows';
import { savingsForgotten } from './figures';
import { subscriptions } from './lists';

const DATE_LENGTH = 10;
const subscriptionRows = recordRows(subscriptions, 'savSubsEmpty', subscriptionRow);

/** What is paid again and again, and what nobody uses any more. Nothing is cancelled from here. */
export function renderSavSubs() {
  return [subscriptionRows(subscriptions.records()), addButton('savAddSub', savSubForm)];
}

function subscriptionRow(subscription: SavingsSubscription) {
  const { name, amount, period, sourceDetail, lastUsedAt, cancelInstructions } = subscription;
  return listRow({
    title: name,
    details: [
      facts(String(amount), t(PERIODS[period]), sourceDetail, displayDate(lastUsedAt)),
      statusText(subscription),
      cancelInstructions && html`${t('savCancelHow')}: ${mixedText(cancelInstructions)}`,
    ],
    controls: nextStep(subscription),
  });
}

const PERIODS = {
  weekly: 'savWeekly',
  monthly: 'savMonthly',
  yearly: 'savYearly',
  other: 'savOtherPeriod',
} as const;

function statusText(subscription: SavingsSubscription): string {
  if (subscription.status === 'cancelled') return t('savCancelled');
  if (subscription.status === 'cancel_requested') return t('savCancelRequested');
  return savingsForgotten(subscription) ? t('savForgotten') : '';
}

function nextStep(subscription: SavingsSubscription) {
  const of = subscription.name;
  if (subscription.status === 'active') {
    return rowButton(t('savCancelRequest'), () => savSubCancelRequest(subscription), { of });
  }
  if (subscription.status === 'cancel_requested') {
    return rowButton(t('savConfirmCancelled'), () => savSubConfirmCancelled(subscription), { look: 'main', of });
  }
  return undefined;
}

function savSubCancelRequest(subscription: SavingsSubscription): void {
  subscriptions.change(subscription, { status: 'cancel_requested' }, 'cancel', 'cancel_requested');
}

/** Only the user's word makes it cancelled. */
async function savSubConfirmCancelled(subscription: SavingsSubscription): Promise<void> {
  const text = t('savConfirmCancelled');
  if (!(await confirmDialog(t('confirmTitle'), text, text, 'danger'))) return;
  subscriptions.change(subscription, { status: 'cancelled' }, 'cancel', 'cancelled');
}

function savSubForm(): void {
  const { limits } = savingsSubscription;
  const fields = {
    svName: textField('savSubNamePh', { required: true, maxLength: limits.name }),
    svAmt: amountField('savMonthlyPh'),
    svLast: textField('savLastUsedPh', { type: 'figures', maxLength: DATE_LENGTH }),
    svHow: textField('savCancelHow', { maxLength: limits.cancelInstructions }),
  };
  recordForm('savAddSub', fields, ({ svName, svAmt, svLast, svHow }) => {
    subscriptions.add({ name: svName, amount: svAmt, lastUsedAt: svLast || null, cancelInstructions: svHow });
  });
}
