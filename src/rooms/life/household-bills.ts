import { html, nothing } from 'lit-html';
import type { HouseholdBill } from '../../platform/endpoints/household';
import { remoteSource } from '../../shell/kit/account/remote-source';
import { amountField, dateField, textField } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { ownSentence } from '../../shell/kit/mixed-text';
import { recordCard } from '../../shell/kit/record-card';
import { redrawScreen } from '../../shell/screens';
import { recordsOf } from '../../util/record';
import { ammanDay, displayDate } from '../../util/time';
import { reloadCounted } from './homemaker-summary';

const source = remoteSource(() => window.BexaroPlatform?.fetchHouseholdBills(), redrawScreen);

/** The household's bills. When one is due the platform tells, from the stored dates. */
export const householdBills = recordCard({
  title: 'blTitle',
  sub: 'blSub',
  id: 'blList',
  source,
  reload: reloadCounted(source),
  list: ({ bills }) => bills,
  isDone: ({ paid }) => paid,
  head: ({ alerts }) => alertBox(recordsOf(alerts)),
  row: (bill: HouseholdBill) => ({
    title: [bill.name, String(bill.amount)],
    details: billLine(bill),
    buttons: [
      {
        label: bill.paid ? 'blMarkUnpaid' : 'blMarkPaid',
        otherLabel: bill.paid ? 'blMarkPaid' : 'blMarkUnpaid',
        sets: { paid: !bill.paid },
        send: () => window.BexaroPlatform?.setHouseholdBillPaid(bill.id, !bill.paid),
      },
    ],
  }),
  remove: ({ id }) => window.BexaroPlatform?.deleteHouseholdBill(id),
  form: {
    fields: {
      name: textField('blNamePh', { required: true }),
      amount: amountField('blAmountPh', { above: 0 }),
      dueDate: dateField('blDuePh'),
    },
    start: () => ({ dueDate: ammanDay() }),
    button: 'blAddBtn',
    keeps: ['amount', 'dueDate'],
    save: (bill) => window.BexaroPlatform?.saveHouseholdBill({ ...bill, dueDate: bill.dueDate || null }),
  },
  texts: { empty: 'blEmpty', failed: 'blFailed', saved: 'saved' },
});

export function billLine({ paid, status, dueDate }: HouseholdBill): string {
  const due = dueDate ? t('blDueOn', { date: displayDate(dueDate) }) : '';
  if (paid) return t('blPaid');
  if (status === 'overdue') return t('blOverdue');
  if (status === 'soon') return [t('blDueSoon'), due].filter(Boolean).join(' — ');
  return due || t('blUnpaid');
}

function alertBox(alerts: HouseholdBill[]) {
  if (alerts.length === 0) return nothing;
  return html`<div class="note note-box">
    ${alerts.map((bill) => html`<p>${ownSentence(`${bill.name} — ${billLine(bill)}`)}</p>`)}
  </div>`;
}
