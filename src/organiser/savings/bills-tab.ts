import { html } from 'lit-html';
import { act } from '../../shell/kit/account/act';
import { busy } from '../../shell/kit/busy';
import { infoModal } from '../../shell/kit/dialogs';
import { amountField, choiceField, longField, textField } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { recordForm } from '../../shell/kit/record-form';
import { dashed, facts } from '../../shell/kit/row-texts';
import { listRow, rowButton } from '../../shell/kit/rows';
import { state } from '../../store/live-state';
import { ownRecords } from '../../store/owner';
import { save } from '../../store/persistence';
import { type SavingsBill, savingsBill } from '../../store/records/savings';
import { textOf } from '../../util/text';
import { renderDockPanel } from '../dock';
import { addButton, recordRows } from '../record-rows';
import { bestPlan } from './figures';
import { addPlan, bills } from './lists';

const DRAFT_LENGTH = 2000;
const billRows = recordRows(bills, 'savBillsEmpty', billRow);
const sendingDraft = busy(renderDockPanel);

/** What is paid every month, and the plans that could cost less. */
export function renderSavBills() {
  return [billRows(bills.records()), addButton('savAddBill', savBillForm)];
}

function billRow(bill: SavingsBill) {
  const { provider, planName, monthlyAmount } = bill;
  return listRow({
    title: provider,
    details: [dashed(planName, String(monthlyAmount)), planAdvice(bill)],
    controls: [
      rowButton(t('savAddPlan'), () => savPlanForm(bill), { of: provider }),
      rowButton(t('savDraft'), () => savDraftForm(bill), {
        running: sendingDraft.isRunning(bill),
        of: provider,
      }),
    ],
  });
}

function planAdvice(bill: SavingsBill) {
  const plans = ownRecords(state.savingsPlans).filter(({ billId }) => billId === bill.id);
  if (plans.length === 0) return t('savNoPlans');
  const best = bestPlan(bill, plans);
  if (!best) return t('savNoCheaperPlan', { n: plans.length });
  const { plan, saving } = best;
  return facts(
    html`${t('savBestPlan')}: ${dashed(plan.planName, plan.provider)} (${plan.monthlyAmount})`,
    `${t('savMonthlySaving')}: ${saving}`,
  );
}

const billFields = {
  svProv: textField('savProviderPh', { required: true, maxLength: savingsBill.limits.provider }),
  svPlan: textField('savPlanPh', { maxLength: savingsBill.limits.planName }),
  svMon: amountField('savMonthlyPh', { above: 0 }),
};

function savBillForm(): void {
  recordForm('savAddBill', billFields, ({ svProv, svPlan, svMon }) => {
    bills.add({ provider: svProv, planName: svPlan, monthlyAmount: svMon });
  });
}

function savPlanForm(bill: SavingsBill): void {
  const fields = {
    ...billFields,
    svSrc: choiceField('savPlanSource', { user: 'savPlanSourceUser', documented: 'savPlanSourceDoc' }),
  };
  recordForm(
    'savAddPlan',
    fields,
    ({ svProv, svPlan, svMon, svSrc }) => {
      addPlan(bill, { provider: svProv, planName: svPlan, monthlyAmount: svMon, source: svSrc });
    },
    { about: bill.id },
  );
}

/** Opens with the draft that was saved last. */
function savDraftForm(bill: SavingsBill): void {
  const { id, serverId, draftText = '' } = bill;
  if (serverId === null) {
    infoModal(t('savDraft'), t('savDraftNeedsAccount'));
    return;
  }
  const send = ({ svDraft }: { svDraft: string }) =>
    act(sendingDraft, {
      key: bill,
      send: () => window.BexaroPlatform?.saveSavingsDraft(serverId, svDraft ? { text: svDraft } : {}),
      done: 'savDraftSaved',
      failed: 'genericFailNote',
      after: (reply) => {
        // Without a text the platform writes one.
        bill.draftText = svDraft || textOf(reply?.draft?.text);
        save();
      },
    });
  const fields = { svDraft: longField('savDraft', { hint: 'savDraftHint', maxLength: DRAFT_LENGTH }) };
  recordForm('savDraft', fields, send, { about: id, start: { svDraft: draftText } });
}
