import type { HouseholdBudget, HouseholdExpense } from '../../../../src/platform/endpoints/household';
import { roundCents } from '../../../../src/util/number';
import { ammanDay } from '../../../../src/util/time';
import type { Texts } from '../told';
import { type Context, type Deed, type Meaning, type Wish, wish } from './deed';
import type { Hands } from './hands';
import { monthIn } from './reading/calendar';
import { isKindOf, isSameThing, isUsualBill, isUsualExpense } from './reading/goods';
import { withMoney, withNumbers } from './reading/money';
import { datedIn, type Entry, LONGEST_NAME, partsOf, spendingIn, withoutLead } from './reading/spending';
import { CORRECTS, TELLS } from './reading/talk';
import { bare, thingsIn } from './reading/things';
import { around, spansIn, together, whenIn } from './reading/when';
import { after, find, saidIn, trimmed, type Word, without, wordsOf } from './reading/words';
import { tick } from './shopping';
import { amountInWords, dayInWords, inBoth } from './wording';

const PATH = '/api/vorla/household-budget';

interface Spent {
  amount: number;
  what: string;
  day: string;
}

export const spend: Deed<Spent> = {
  name: 'expense_add',
  about: 'Notes what the user has spent.',
  takes: {
    amount: { type: 'number', description: 'in dinars' },
    what: { type: 'string', description: 'what it was for, in the words of the user' },
    day: { type: 'string', format: 'date', default: 'today', description: 'when it was spent' },
  },
  sentence({ amount, what, day }) {
    const [dinars, on] = [amountInWords(amount), day === ammanDay() ? undefined : dayInWords(day, ammanDay())];
    return {
      ar: `سجّل مصروفاً ${[dinars.ar, on?.ar].filter(Boolean).join(' ')}: ${what}`,
      en: `Note an expense of ${[dinars.en, on?.en].filter(Boolean).join(' ')}: ${what}`,
    };
  },
  async carryOut({ hands }, given) {
    const { amount, what, day } = given;
    const { summary } = await spentIn(hands, day.slice(0, 7));
    const known = summary?.categories.find(({ category }) => isSameThing(category, what));
    const { expense } = await hands.change<{ expense: HouseholdExpense }>('POST', `${PATH}/expenses`, {
      date: day,
      category: known?.category ?? what,
      amount,
    });
    const [dinars, on] = [amountInWords(amount), dayInWords(day, ammanDay())];
    return {
      result: { ar: `سجّلت ${dinars.ar}: ${what}، ${on.ar}.`, en: `Noted ${dinars.en}: ${what}, ${on.en}.` },
      receipts: [{ deed: 'expense_add', id: expense.id, name: what, given }],
    };
  },
  takeBack: (hands, { id }) => hands.change('DELETE', `${PATH}/expenses/${id}`),
};

function spentIn(hands: Hands, month: string): Promise<HouseholdBudget> {
  return hands.read(`${PATH}?month=${month}`);
}

interface Asked {
  of: string;
  what?: string;
}

export const total: Deed<Asked> = {
  name: 'expense_total',
  about: 'Tells what the user has spent in a month or on a day, all together or on one thing.',
  takes: {
    of: { type: 'string', format: 'period', description: 'the month or the day' },
    what: { type: 'string', description: 'only what was spent on this', optional: true },
  },
  sentence({ of, what }) {
    const [when, on] = [periodInWords(of), what ? { ar: ` على ${what}`, en: ` on ${what}` } : { ar: '', en: '' }];
    return { ar: `كم صرفت${on.ar} ${when.ar}؟`, en: `What did I spend${on.en} ${when.en}?` };
  },
  async carryOut({ hands }, { of, what }) {
    const { expenses } = await spentIn(hands, of.slice(0, 7));
    const spent = expenses.filter(({ date, category }) => date.startsWith(of) && (!what || isKindOf(category, what)));
    const [when, on] = [periodInWords(of), what ? { ar: ` على ${what}`, en: ` on ${what}` } : { ar: '', en: '' }];
    if (!spent.length)
      return {
        result: { ar: `لا شيء مسجّل${on.ar} ${when.ar}.`, en: `Nothing is noted${on.en} ${when.en}.` },
      };
    const dinars = amountInWords(sum(spent));
    const parts = what ? '' : madeOf(spent);
    return {
      result: {
        ar: `صرفت${on.ar} ${when.ar} ${dinars.ar}${parts}.`,
        en: `You spent ${dinars.en}${on.en} ${when.en}${parts}.`,
      },
    };
  },
};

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

function sum(expenses: HouseholdExpense[]): number {
  return roundCents(expenses.reduce((sum, { amount }) => sum + amount, 0));
}

function periodInWords(of: string): Texts {
  const today = ammanDay();
  if (of.length > 7) return dayInWords(of, today);
  if (today.startsWith(of)) return { ar: 'هذا الشهر', en: 'this month' };
  if (of === monthBefore(today)) return { ar: 'الشهر الماضي', en: 'last month' };
  const [year, month] = of.split('-');
  return inBoth((lang) => `${{ ar: 'في شهر', en: 'in' }[lang]} ${Number(month)}/${year}`);
}

function monthBefore(day: string): string {
  return new Date(Date.parse(`${day.slice(0, 7)}-01`) - 1).toISOString().slice(0, 7);
}

const HOW_MUCH =
  /(?:كم|قديش|اديش|شو|ما) (?:مجموع |اجمالي )?(?:مصروفي|مصاريفي|مصاريفنا|المصاريف|مصاريف)|(?:كم|قديش|اديش|شو) (?:انا )?(?:صرفت|صرفنا|دفعت|دفعنا|دافع|دافعين|صارف|صارفين|حطيت|كلفني|كلفتني|كلفنا)|(?:how (?:much|many)(?: money| dinars?| jds?)?|what) (?:(?:did|have|do) )?(?:i|we) (?:already )?(?:spend|spent|pay|paid)|(?:ال)?(?:مجموع|اجمالي) (?:ال)?(?:مصاريف(?:ي|نا)?|مصروف)|(?:my )?total (?:expenses|spending)|how much(?: money)? (?:went|has gone|goes)|(?:what are|show me|total of) my expenses/;
/** "What did I spend money on?" */
const MONEY = /(?:my |the )?money(?: on)?|on(?= \?$)/;
/** What is asked for then is the dearest, or a price. */
const OTHERWISE = /most|least|اكثر|اكتر|اقل|last time|اخر مره/;
const SO_FAR = /لهلا|لهلق|لهسا|لهسه|لحد (?:هلا|الان|اليوم)|حتي الان|so far|until now|up to now/;
const THIS_MONTH = /(?:من )?(?:اول |بدايه )?(?:هذا |ه)?ال?شهر(?: هذا| هاد)?|this month|since the first/;
const LAST_MONTH = /(?:ب|في )?الشهر (?:الماضي|اللي فات|اللي راح|الفايت)|(?:in )?last month/;
const IN_MONTH = /(?:في |ب)?شهر (?<month>\d+)(?:\/(?<year>\d{4}))?|in (?<monthOf>\d+)\/(?<yearOf>\d{4})/;

function asksTotal(words: Word[], context: Context): Meaning | undefined {
  const following = after(words, HOW_MUCH);
  if (!following) return undefined;
  const asked = without(without(following, SO_FAR), MONEY);
  if (find(asked, OTHERWISE)) return undefined;
  const { today } = context;
  const named = whenIn(asked, context, 'last').days.length ? undefined : monthIn(asked);
  const last = find(asked, LAST_MONTH);
  const other = find(asked, /(?:في |ب)?شهر \d+(?:\/\d{4})?|in \d+\/\d{4}/) && find(asked, IN_MONTH);
  const month = last ?? other ?? named ?? find(asked, THIS_MONTH);
  const spans = month ? [] : spansIn(asked, context, 'last');
  const { days, isUnclear, rhythm } = together(spans.map(({ when }) => when));
  const rest = trimmed(month ? [...month.before, ...month.after] : around(asked, spans).flat(), /^[?.,!]$/);
  const what = withoutLead(rest);
  const wholeMonth = last
    ? monthBefore(today)
    : other
      ? monthOf(other.parts, today)
      : named
        ? monthOf({ month: String(named.month) }, today)
        : today.slice(0, 7);
  if (what && (find(rest, TELLS) || wordsOf(what).length > LONGEST_NAME)) return undefined;
  const wishes = (days.length ? days : [wholeMonth]).map((of) => wish(total, what ? { of, what } : { of }));
  if (isUnclear || rhythm || days.length > 1 || find(asked, /(?:ال)?(?:اسبوع|سنه)|week|year/))
    return { wishes, asks: { ar: 'أجمع شهراً أو يوماً.', en: 'I can add up a month or a day.' } };
  return { wishes };
}

/** What was spent in the month that a question names, or in this one. */
export function totalAsked(words: Word[], { today }: Context): Wish {
  const named = monthIn(words);
  if (named) return wish(total, { of: monthOf({ month: String(named.month) }, today) });
  return wish(total, { of: find(words, LAST_MONTH) ? monthBefore(today) : today.slice(0, 7) });
}

/** A month without a year is the last that was. */
function monthOf({ month, year, monthOf = month, yearOf = year }: Record<string, string | undefined>, today: string) {
  const named = String(monthOf).padStart(2, '0');
  const thisYear = Number(today.slice(0, 4));
  return `${yearOf ?? (today.slice(5, 7) < named ? thisYear - 1 : thisYear)}-${named}`;
}

const NOTE =
  /(?:سجل|اكتب|ضيف|اضف|اضيف|دون)(?:ي|لي|يلي)?(?: لي)?(?: علي)? (?:مصروفا?|مصاريف|صرفيه)|(?:note|log|record|add|write)(?: down)?(?: an?| my)? expenses?(?: of)?|(?:a )?new expense|مصروف جديد/;
export function readExpense(words: Word[], context: Context): Meaning | undefined {
  return (
    asksTotal(words, context) ??
    noted(words, context) ??
    corrected(words, context) ??
    answered(words, context) ??
    told(words, context)
  );
}

/** "Note an expense of 3.5 JD: …": what stands behind the colon is its name, whatever it says. */
function noted(words: Word[], context: Context): Meaning | undefined {
  const following = after(words, NOTE);
  if (!following) return undefined;
  const order = trimmed(following, /^:$/);
  const colon = find(order, /:/);
  const { rest, day } = datedIn(colon?.before ?? order, context);
  const said = withNumbers(rest);
  const [part, ...more] = partsOf(said) ?? [];
  const what = colon ? saidIn(colon.after) : (part?.what ?? '');
  if (!part || more.length || part.money.isOther || !day || (colon && said.length > 1)) return undefined;
  if (!what) return askedFor(part.money.value, day);
  const wishes = [wish(spend, { amount: part.money.value, what, day })];
  return colon || !find(wordsOf(what), TELLS) ? { wishes } : { wishes, asks: IS_EXPENSE };
}

const IS_EXPENSE = { ar: 'أسجّلها مصروفاً؟', en: 'Shall I note this as an expense?' };

function told(words: Word[], context: Context): Meaning | undefined {
  const spending = spendingIn(words, context);
  if (!spending) return undefined;
  const { entries, day, isBought, isSure } = spending;
  const [{ money, what } = { money: { value: 0 }, what: '' }, ...more] = entries;
  if (entries.some(({ money }) => money.isOther))
    return { wishes: [], asks: { ar: 'كم كان بالدينار بالضبط؟', en: 'How much was it in JD exactly?' } };
  if (entries.some(({ what }) => !what)) return more.length ? undefined : askedFor(money.value, day);
  // Whether there is such a bill is for the bills to know.
  if (!isBought && !more.length && isUsualBill(what)) return undefined;
  const wishes = entries.map(({ money, what }) => wish(spend, { amount: money.value, what, day }));
  if (isSure) return { wishes: isBought ? [...entries.map(ticked), ...wishes] : wishes };
  return { wishes, asks: IS_EXPENSE };
}

function askedFor(amount: number, day: string): Meaning {
  return {
    wishes: [],
    asks: { ar: 'على ماذا صرفتها؟', en: 'What was it for?' },
    open: { deed: spend.name, given: { amount, day } },
  };
}

/** What was bought may stand on the shopping list; if not, nobody has asked for that. */
const tickIfListed: typeof tick = {
  ...tick,
  async carryOut(asking, given) {
    const { result, receipts } = await tick.carryOut(asking, given);
    return { result, receipts };
  },
  forGuest: () => ({}),
};

function ticked({ what }: Entry): Wish {
  return wish(tickIfListed, { items: thingsIn(wordsOf(what))[0].items });
}

const OTHERS_PAID = /(?:دفعها|دفعه|دفعتها|دفعهم|حاسب عليها|was paid by|were paid by) .+/;

/** «لا، 4 دنانير» and «الشاورما دفعها صاحبي», right after these were noted. */
function corrected(words: Word[], context: Context): Meaning | undefined {
  const done = context.done.filter(({ deed }) => deed === spend.name);
  const named = (what: string) => done.filter(({ name }) => (what ? isSameThing(name, what) : true));
  const others = find(after(words, /(?:لا ,?|امسح|شيل|احذف|الغي|delete|no ,?)/) ?? words, OTHERS_PAID);
  if (others?.before.length && !others.after.length) {
    const takesBack = named(saidIn(others.before));
    return takesBack.length === 1 ? { wishes: [], takesBack } : undefined;
  }
  const right = after(words, CORRECTS);
  const [entry, ...more] = partsOf(withNumbers(withMoney(right ?? []))) ?? [];
  const [wrong, ...otherwise] = entry ? named(entry.what) : [];
  if (!entry || more.length || entry.money.isOther || !wrong || otherwise.length) return undefined;
  return { wishes: [wish(spend, { ...(wrong.given as Spent), amount: entry.money.value })], takesBack: [wrong] };
}

/** The answer to "What was it for?" */
function answered(words: Word[], { before }: Context): Meaning | undefined {
  const { open } = before ?? {};
  if (open?.deed !== spend.name) return undefined;
  const what = bare(withoutLead(words));
  if (!what || find(words, TELLS) || wordsOf(what).length > LONGEST_NAME || /\d/.test(what)) return undefined;
  const wishes = [wish(spend, { ...(open.given as Omit<Spent, 'what'>), what })];
  return isUsualExpense(what) ? { wishes } : { wishes, asks: { ar: 'أسجّلها هكذا؟', en: 'Shall I note it so?' } };
}
