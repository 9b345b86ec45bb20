import { html } from 'lit-html';
import { amountField, textField } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { mixedText } from '../../shell/kit/mixed-text';
import { recordForm } from '../../shell/kit/record-form';
import { facts } from '../../shell/kit/row-texts';
import { listRow, rowButton } from '../../shell/kit/rows';
import { state } from '../../store/live-state';
import { ownRecords } from '../../store/owner';
import { type SavingsExpense, type SavingsGoal, savingsExpense, savingsGoal } from '../../store/records/savings';
import { displayDate } from '../../util/time';
import { addButton, partRows, recordRows } from '../record-rows';
import { savCutCandidate, savingsProgress } from './figures';
import { addExpense, savingsGoals } from './lists';

const goalRows = recordRows(savingsGoals, 'savGoalsEmpty', goalRow);
const expenseRows = partRows(3, expenseRow);

/** What is being saved for, and where the money goes meanwhile. */
export function renderSavGoals() {
  return [goalRows(savingsGoals.records()), addButton('savAddGoal', savGoalForm)];
}

function goalRow(goal: SavingsGoal) {
  const { id, title, savedAmount, targetAmount } = goal;
  const { percent, remaining } = savingsProgress(goal);
  const expenses = ownRecords(state.savingsExpenses).filter(({ savingsGoalId }) => savingsGoalId === id);
  const category = savCutCandidate(expenses);
  return html`
    ${listRow({
      title: [title, `${savedAmount} / ${targetAmount}`],
      details: [
        facts(`${t('savProgress')}: ${percent}%`, `${t('savRemaining')}: ${remaining}`),
        category === undefined ? t('savNoCut') : html`${t('savCutCandidate')}: ${mixedText(category)}`,
      ],
      controls: [
        rowButton(t('savDeposit'), () => savDepositForm(goal), { of: title }),
        rowButton(t('savAddExpense'), () => savExpenseForm(goal), { of: title }),
      ],
    })}
    ${savingsGoals.unsure(goal).map((deposit) => depositQuestion(goal, deposit))}
    ${expenseRows(expenses, id, title)}`;
}

/** Only who saves knows whether an amount is missing on the account, where no answer came about it. */
function depositQuestion(
  { title, savedAmount }: SavingsGoal,
  { amount, settle }: { amount: number; settle: (isMissing: boolean) => void },
) {
  return html`<div class="card stack awaits-word" role="status">
    <p>${t('savDepositUnclear', { amount, total: savedAmount })}</p>
    <div class="buttons start">
      ${rowButton(t('savDepositAgain', { amount }), () => settle(true), { of: title })}
      ${rowButton(t('savDepositThere'), () => settle(false), { of: title })}
    </div>
  </div>`;
}

function expenseRow({ category, amount, note, spentAt }: SavingsExpense) {
  return listRow({ title: [category, String(amount)], details: [facts(note, displayDate(spentAt))], look: 'part-row' });
}

function savGoalForm(): void {
  const fields = {
    svTitle: textField('savGoalTitlePh', { required: true, maxLength: savingsGoal.limits.title }),
    svTarget: amountField('savTargetPh', { above: 0 }),
  };
  recordForm('savAddGoal', fields, ({ svTitle, svTarget }) => {
    savingsGoals.add({ title: svTitle, targetAmount: svTarget });
  });
}

function savDepositForm(goal: SavingsGoal): void {
  const fields = { svDep: amountField('savDepositPh', { above: 0 }) };
  recordForm('savDeposit', fields, ({ svDep }) => void savingsGoals.increase(goal, 'deposit', svDep), {
    about: goal.id,
  });
}

function savExpenseForm(goal: SavingsGoal): void {
  const fields = {
    svCat: textField('savExpenseCatPh', { required: true, maxLength: savingsExpense.limits.category }),
    svAmt: amountField('savPricePh', { above: 0 }),
  };
  const add = ({ svCat, svAmt }: { svCat: string; svAmt: number }) =>
    addExpense(goal, { category: svCat, amount: svAmt });
  recordForm('savAddExpense', fields, add, { about: goal.id });
}
