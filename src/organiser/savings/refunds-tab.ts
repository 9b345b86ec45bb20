import { html } from 'lit-html';
import { act } from '../../shell/kit/account/act';
import { makingOnce } from '../../shell/kit/account/lost-answer';
import { busy } from '../../shell/kit/busy';
import { amountField, textField } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { recordForm } from '../../shell/kit/record-form';
import { facts } from '../../shell/kit/row-texts';
import { listRow, rowButton } from '../../shell/kit/rows';
import { toast } from '../../shell/kit/toast';
import { type SavingsPurchase, type SavingsRefund, savingsPurchase, savingsRefund } from '../../store/records/savings';
import { isGuest } from '../../store/roles';
import { displayDate } from '../../util/time';
import { renderDockPanel } from '../dock';
import { addButton, recordRows } from '../record-rows';
import { reviewButtons } from '../review';
import { purchases, refunds } from './lists';

const purchaseRows = recordRows(purchases, 'savPurchasesEmpty', purchaseRow);
const refundRows = recordRows(refunds, 'savRefundsEmpty', refundRow);
const checking = busy(renderDockPanel);

/** What was bought, and what became cheaper since. */
export function renderSavRefunds() {
  return [
    purchaseRows(purchases.records()),
    refundRows(refunds.records()),
    addButton('savAddPurchase', savPurchaseForm),
  ];
}

function purchaseRow(purchase: SavingsPurchase) {
  const { name, price, market, purchasedAt } = purchase;
  return listRow({
    title: [name, String(price)],
    details: [facts(market, displayDate(purchasedAt))],
    controls: rowButton(t('savCheckPrice'), () => savCheckPriceForm(purchase), {
      running: checking.isRunning(purchase),
      of: name,
    }),
  });
}

const STATUS = {
  pending_review: 'savRefundPending',
  review_approved: 'savRefundApproved',
  review_rejected: 'savRefundRejected',
} as const;

function refundRow(refund: SavingsRefund) {
  const { purchaseId, savedAmount, oldPrice, newPrice, currentMarket, status } = refund;
  const product = purchases.records().find(({ id }) => id === purchaseId)?.name ?? '';
  return listRow({
    title: html`${t('savSavedAmount')}: ${savedAmount} (${oldPrice} <span class="onward">←</span> ${newPrice})`,
    details: [facts(product, t(STATUS[status]), currentMarket)],
    controls:
      status === 'pending_review' &&
      reviewButtons(refunds, refund, [`${t('savSavedAmount')}: ${savedAmount}`, product]),
  });
}

function savPurchaseForm(): void {
  const fields = {
    svName: textField('savPurchaseNamePh', { required: true, maxLength: savingsPurchase.limits.name }),
    svPrice: amountField('savPricePh', { above: 0 }),
    svMarket: textField('savMarketPh', { maxLength: savingsPurchase.limits.market }),
  };
  recordForm('savAddPurchase', fields, ({ svName, svPrice, svMarket }) => {
    purchases.add({ name: svName, price: svPrice, market: svMarket });
  });
}

function savCheckPriceForm(purchase: SavingsPurchase): void {
  const fields = {
    svCur: amountField('savCurrentPricePh'),
    svCurMarket: textField('savMarketPh', { maxLength: savingsRefund.limits.currentMarket }),
  };
  recordForm(
    'savCheckPrice',
    fields,
    ({ svCur, svCurMarket }) => {
      if (purchase.serverId === null || isGuest()) compareHere(purchase, svCur, svCurMarket);
      else return compareOnPlatform(purchase, purchase.serverId, svCur, svCurMarket);
    },
    { about: purchase.id },
  );
}

function compareHere({ id, price }: SavingsPurchase, currentPrice: number, currentMarket: string): void {
  const dropped = currentPrice < price;
  if (dropped) refunds.add({ purchaseId: id, oldPrice: price, newPrice: currentPrice, currentMarket });
  toast(t(dropped ? 'savDropFound' : 'savNoDrop'));
}

/** The account keeps what it has found, and nothing else of a comparison. */
const found = makingOnce({
  get reply() {
    return refunds.records();
  },
  load: refunds.pull,
});

function compareOnPlatform(purchase: SavingsPurchase, purchaseId: number, currentPrice: number, market: string) {
  const comparison = { purchaseId, currentPrice, market };
  const send = () => window.BexaroPlatform?.checkSavingsPriceDrop(comparison);
  return act(checking, {
    key: purchase,
    send: () => found.make(send, { texts: [String(currentPrice)] }, comparison),
    after: (reply) => reply?.drop && refunds.take(reply.refund),
    done: (reply) => (reply?.drop === false ? 'savNoDrop' : 'savDropFound'),
    failed: 'savSyncFailed',
  });
}
