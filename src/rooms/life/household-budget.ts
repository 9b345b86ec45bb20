import { html, nothing } from 'lit-html';
import type {
  HouseholdBudgetSummary,
  HouseholdCategoryLine,
  HouseholdExpense,
} from '../../platform/endpoints/household';
import { cardSection } from '../../shell/kit/card-section';
import { entryForm } from '../../shell/kit/entry-form';
import { amountField, dateField, textField } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { ownSentence } from '../../shell/kit/mixed-text';
import { recordList } from '../../shell/kit/record-list';
import { remoteSource } from '../../shell/kit/remote-source';
import { failureNote, loadingSign } from '../../shell/kit/remote-view';
import { facts } from '../../shell/kit/row-texts';
import { redrawScreen } from '../../shell/screens';
import { recordsOf } from '../../util/record';
import { ammanDay, displayDate } from '../../util/time';

/** The month in Amman, as YYYY-MM. */
export function budgetMonth(): string {
  return ammanDay().slice(0, 7);
}

/** The month that the card shows: that of the newest look. */
let month = budgetMonth();

const source = remoteSource(() => {
  month = budgetMonth();
  return window.BexaroPlatform?.fetchHouseholdBudget(month);
}, redrawScreen);

/** What the household means to spend in a month and what it has spent. The platform does the sums. */
export const householdBudget = {
  load: source.load,
  view: () =>
    cardSection({ title: 'hbTitle', sub: 'hbSub' }, [
      html`<p class="meta sub">${t('hbMonth')}: <bdi>${shownMonth(month)}</bdi></p>`,
      source.failure ? failureNote(t('hbLoadFailed'), source) : nothing,
      source.failure && !source.reply ? nothing : html`<div class="note note-box" role="status">${summary()}</div>`,
      categoryLines(),
      expenses.view(),
      budgetForm.view(),
      expenseForm.view(),
    ]),
};

const expenses = recordList({
  id: 'hbExpenses',
  source,
  list: (reply) => reply.expenses,
  growsDaily: true,
  row: ({ category, amount, date, note }: HouseholdExpense) => ({
    title: [category, String(amount)],
    details: facts(displayDate(date), note),
  }),
  remove: ({ id }) => window.BexaroPlatform?.deleteHouseholdExpense(id),
  texts: { empty: 'hbNoExpenses', failed: 'hbLoadFailed', loadFailed: null },
});

const spending = {
  category: textField('hbCategoryPh', { required: true }),
  amount: amountField('hbAmountPh', { above: 0 }),
};
const surroundings = {
  texts: { saved: 'hbSaved', failed: 'hbLoadFailed' },
  source,
  redraw: redrawScreen,
} as const;

const budgetForm = entryForm(
  {
    fields: spending,
    button: 'hbSaveBudget',
    opener: 'hbBudgetOpen',
    icon: 'savings',
    keeps: ['category', 'amount'],
    save: (budget) => window.BexaroPlatform?.saveHouseholdBudget({ month, ...budget }),
  },
  surroundings,
);

/** The month to which the last expense went. */
let savedIn = month;

/** The expense that is typed may belong to another month than the card shows. */
const otherMonth = remoteSource(() => window.BexaroPlatform?.fetchHouseholdBudget(typedMonth()), redrawScreen);
const typedMonth = (): string => (expenseForm.typed('date') || ammanDay()).slice(0, 7);
const ofExpense = () => (typedMonth() === month ? source : otherMonth);
const monthOfExpense = {
  get reply() {
    return ofExpense().reply;
  },
  get failure() {
    return ofExpense().failure;
  },
  load: () => ofExpense().load(),
};

const expenseForm = entryForm(
  {
    fields: { date: dateField('hbDateLabel'), ...spending, note: textField('hbNotePh') },
    start: () => ({ date: ammanDay() }),
    button: 'hbAddExpense',
    keeps: ['date', 'category', 'amount', 'note'],
    save(expense) {
      const date = expense.date || ammanDay();
      savedIn = date.slice(0, 7);
      return window.BexaroPlatform?.saveHouseholdExpense({ ...expense, date });
    },
  },
  {
    texts: {
      saved: () => (savedIn === month ? 'hbSaved' : () => t('hbSavedIn', { month: shownMonth(savedIn) })),
      failed: 'hbLoadFailed',
    },
    source: monthOfExpense,
    reload: source.load,
    redraw: redrawScreen,
  },
);

function shownMonth(month: string): string {
  return month.split('-').reverse().join('/');
}

function summary() {
  // Until the account has answered, nobody knows whether there is a budget.
  return source.reply ? ownSentence(summaryLine(source.reply.summary)) : loadingSign();
}

export function summaryLine(summary: HouseholdBudgetSummary | null): string {
  if (!summary) return t('hbNoData');
  const { totalSpent, totalBudgeted, totalRemaining } = summary;
  const spent = `${t('hbTotalSpent')}: ${totalSpent}`;
  return totalBudgeted > 0 ? `${spent} · ${t('hbTotalRemaining')}: ${totalRemaining}` : spent;
}

function categoryLines() {
  const lines = recordsOf(source.reply?.summary?.categories);
  return lines.map((line) => html`<p class="meta sub">${ownSentence(categoryLine(line))}</p>`);
}

export function categoryLine({ category, budgeted, spent, remaining }: HouseholdCategoryLine): string {
  const parts = [`${t('hbBudgeted')}: ${budgeted ?? '—'}`, `${t('hbSpent')}: ${spent}`];
  if (remaining !== null) parts.push(`${t('hbRemaining')}: ${remaining}`);
  return `${category} — ${parts.join(' · ')}`;
}
