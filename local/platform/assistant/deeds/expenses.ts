import type { HouseholdBudget, HouseholdExpense } from '../../../../src/platform/endpoints/household';
import { roundCents } from '../../../../src/util/number';
import { ammanDay, twoDigits } from '../../../../src/util/time';
import type { Texts } from '../told';
import type { Deed } from './deed';
import type { Hands } from './hands';
import type { Request } from './hearing/request';
import { monthIn } from './reading/calendar';
import { isKindOf, isSameThing } from './reading/goods';
import { find } from './reading/words';
import { amountInWords, dayInWords, inARow, say } from './wording';

const PATH = '/api/vorla/household-budget';

export const spend: Deed<{ amount: number; what: string; day: string }> = {
  name: 'expense_add',
  about: 'Notes what the user has spent.',
  takes: {
    amount: { type: 'number', description: 'in dinars' },
    what: { type: 'string', description: 'what it was for, in the words of the user' },
    day: { type: 'string', format: 'date', default: 'today', description: 'when it was spent' },
  },
  sentence: ({ amount, what, day }) =>
    say('سجّل مصروفاً {spent}: {what}', 'Note an expense of {spent}: {what}', {
      what,
      spent: inARow([amountInWords(amount), day === ammanDay() ? undefined : dayInWords(day)], ' '),
    }),
  async carryOut({ hands }, given) {
    const { amount, what, day } = given;
    const { summary } = await spentIn(hands, day.slice(0, 7));
    const known = summary?.categories.find(({ category }) => isSameThing(category, what));
    const kept = { date: day, category: known?.category ?? what, amount };
    const { expense } = await hands.change<{ expense: HouseholdExpense }>('POST', `${PATH}/expenses`, kept);
    const values = { what, dinars: amountInWords(amount), on: dayInWords(day) };
    return {
      result: say('سجّلت {dinars}: {what}، {on}.', 'Noted {dinars}: {what}, {on}.', values),
      receipts: [{ deed: 'expense_add', id: expense.id, name: what, given }],
    };
  },
  takeBack: (hands, { id }) => hands.change('DELETE', `${PATH}/expenses/${id}`),
};

function spentIn(hands: Hands, month: string): Promise<HouseholdBudget> {
  return hands.read(`${PATH}?month=${month}`);
}

export const total: Deed<{ of: string; what?: string }> = {
  name: 'expense_total',
  about: 'Tells what the user has spent in a month or on a day, all together or on one thing.',
  takes: {
    of: { type: 'string', format: 'period', description: 'the month or the day' },
    what: { type: 'string', description: 'only what was spent on this', optional: true },
  },
  sentence: ({ of, what }) => say('كم صرفت{on} {when}؟', 'What did I spend{on} {when}?', asked(of, what)),
  async carryOut({ hands }, { of, what }) {
    const { expenses } = await spentIn(hands, of.slice(0, 7));
    const spent = expenses.filter(({ date, category }) => date.startsWith(of) && (!what || isKindOf(category, what)));
    const values = { ...asked(of, what), dinars: amountInWords(sum(spent)), parts: what ? '' : madeOf(spent) };
    return {
      result: spent.length
        ? say('صرفت{on} {when} {dinars}{parts}.', 'You spent {dinars}{on} {when}{parts}.', values)
        : say('لا شيء مسجّل{on} {when}.', 'Nothing is noted{on} {when}.', values),
    };
  },
};

function asked(of: string, what?: string) {
  return { when: periodInWords(of), on: what && say(' على {what}', ' on {what}', { what }) };
}

const MOST_PARTS = 5;

/** What the sum is made of, the largest first. */
function madeOf(expenses: HouseholdExpense[]): string {
  const names = [...new Set(expenses.map(({ category }) => category))];
  const parts = names
    .map((name) => ({ name, amount: sum(expenses.filter(({ category }) => category === name)) }))
    .sort((one, other) => other.amount - one.amount);
  const said = parts.slice(0, MOST_PARTS).map(({ name, amount }) => (parts.length > 1 ? `${name} ${amount}` : name));
  return `: ${said.join(' · ')}${parts.length > MOST_PARTS ? ' …' : ''}`;
}

export function sum(paid: { amount: number }[]): number {
  return roundCents(paid.reduce((sum, { amount }) => sum + amount, 0));
}

function periodInWords(of: string): Texts {
  const today = ammanDay();
  if (of.length > 7) return dayInWords(of);
  if (today.startsWith(of)) return { ar: 'هذا الشهر', en: 'this month' };
  if (of === monthBefore(today)) return { ar: 'الشهر الماضي', en: 'last month' };
  const [year, month] = of.split('-');
  return say('في شهر {month}/{year}', 'in {month}/{year}', { month: Number(month), year });
}

function monthBefore(day: string): string {
  return new Date(Date.parse(`${day.slice(0, 7)}-01`) - 1).toISOString().slice(0, 7);
}

const SINCE_ITS_FIRST = /من (?:اول|بدايه) (?:ه?ال)?شهر|since the first/;
const LAST_MONTH = /(?:ب|في |خلال )?الشهر (?:الماضي|اللي فات|اللي راح|الفايت)|last month/;
const MONTH_OF_YEAR = /(?<month>\d+)\/(?<year>\d{4})/;

/** The month or the day that is asked about. */
export function periodAsked({ words, when }: Request, today: string): string {
  const thisMonth = today.slice(0, 7);
  if (find(words, SINCE_ITS_FIRST)) return thisMonth;
  if (find(words, LAST_MONTH)) return monthBefore(today);
  const { month = monthIn(words), year } = find(words, MONTH_OF_YEAR)?.parts ?? {};
  if (when.days[0] || !month) return when.days[0] ?? thisMonth;
  // Without a year it is the last that was.
  const last = Number(today.slice(0, 4)) - (Number(month) > Number(today.slice(5, 7)) ? 1 : 0);
  return `${year ?? last}-${twoDigits(Number(month))}`;
}
