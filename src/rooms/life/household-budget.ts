import { html, nothing } from 'lit-html';
import type {
  HouseholdBudget,
  HouseholdBudgetSummary,
  HouseholdCategoryLine,
  HouseholdExpense,
} from '../../platform/endpoints/household';
import { openingMark } from '../../shell/kit/account/opening-reads';
import { remoteSource } from '../../shell/kit/account/remote-source';
import { cardSection } from '../../shell/kit/card-section';
import { entryForm } from '../../shell/kit/entry-form';
import { amountField, dateField, textField } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { ownSentence } from '../../shell/kit/mixed-text';
import { recordList } from '../../shell/kit/record-list';
import { failureNote, loadingSign } from '../../shell/kit/remote-view';
import { facts } from '../../shell/kit/row-texts';
import { redrawScreen } from '../../shell/screens';
import { recordsOf } from '../../util/record';
import { ammanDay, displayDate } from '../../util/time';

/** The month in Amman, as YYYY-MM. */
export function budgetMonth(): string {
  return ammanDay().slice(0, 7);
}

/** The month that the card shows: that of what was read, also while the next one is still on its way. */
const monthShown = () => source.reply?.month ?? budgetMonth();

type Spent = Pick<HouseholdExpense, 'date' | 'category' | 'amount'>;
/** What went to other months since the room was opened. */
let elsewhere: Spent[] = [];
let isSameOpening = openingMark();

const source = remoteSource(async () => {
  const month = budgetMonth();
  if (!isSameOpening()) elsewhere = [];
  isSameOpening = openingMark();
  const reply = await (elsewhere.length ? withElsewhere(month) : window.BexaroPlatform?.fetchHouseholdBudget(month));
  return reply ? { ...reply, month } : null;
}, redrawScreen);

/** Its rows stand there too: who mistook the day, or saved it twice, would find them nowhere else to delete them. */
async function withElsewhere(month: string): Promise<HouseholdBudget | null> {
  const months = [...new Set([month, ...elsewhere.map(monthOf)])];
  const replies = months.map((each) => window.BexaroPlatform?.fetchHouseholdBudget(each));
  const [shown, ...others] = await Promise.all(replies);
  const isFromHere = (expense: Spent) => elsewhere.some((sent) => isSame(sent, expense));
  const further = others.flatMap((reply) => recordsOf(reply?.expenses)).filter(isFromHere);
  return shown ? { ...shown, expenses: [...further, ...recordsOf(shown.expenses)] } : null;
}

/** What the household means to spend in a month and what it has spent. The platform does the sums. */
export const householdBudget = {
  load: source.load,
  view: () =>
    cardSection({ title: 'hbTitle', sub: 'hbSub' }, [
      html`<p class="meta sub">${t('hbMonth')}: <bdi>${displayMonth(monthShown())}</bdi></p>`,
      source.told ? failureNote(t('hbLoadFailed'), source) : nothing,
      source.told && !source.reply ? nothing : html`<div class="note note-box" role="status">${summary()}</div>`,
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
    save: (budget) => window.BexaroPlatform?.saveHouseholdBudget({ month: monthShown(), ...budget }),
  },
  surroundings,
);

/** The month to which the last expense went. */
let savedIn = '';

const expenseForm = entryForm(
  {
    fields: { date: dateField('hbDateLabel'), ...spending, note: textField('hbNotePh') },
    start: () => ({ date: ammanDay() }),
    button: 'hbAddExpense',
    keeps: ['date', 'category', 'amount', 'note'],
    save(typed) {
      const expense = { ...typed, date: typed.date || ammanDay() };
      savedIn = monthOf(expense);
      if (savedIn !== monthShown()) elsewhere.push(expense);
      return window.BexaroPlatform?.saveHouseholdExpense(expense);
    },
  },
  {
    ...surroundings,
    texts: {
      saved: () => (savedIn === monthShown() ? 'hbSaved' : () => t('hbSavedIn', { month: displayMonth(savedIn) })),
      failed: 'hbLoadFailed',
    },
  },
);

function monthOf({ date }: Pick<Spent, 'date'>): string {
  return date.slice(0, 7);
}

function isSame(one: Spent, other: Spent): boolean {
  return one.date === other.date && one.category === other.category && one.amount === other.amount;
}

function displayMonth(month: string): string {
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
