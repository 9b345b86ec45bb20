import type { HouseholdBudget, HouseholdExpense } from '../../../../src/platform/endpoints/household';
import { roundCents } from '../../../../src/util/number';
import { ammanDay } from '../../../../src/util/time';
import type { Texts } from '../told';
import { type Context, type Deed, type Meaning, type Wish, wish } from './deed';
import type { Hands } from './hands';
import { isKindOf, isSameThing, isUsualBill, isUsualExpense, namesExpense } from './reading/goods';
import { type Money, type MoneyWord, withMoney, withNumbers } from './reading/money';
import { TELLS } from './reading/talk';
import { bare, isUnit, thingsIn } from './reading/things';
import { around, spansIn, together } from './reading/when';
import { after, find, isAll, plainOf, saidIn, trimmed, type Word, wordsOf } from './reading/words';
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
    const parts = what ? '' : partsOf(spent);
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
function partsOf(expenses: HouseholdExpense[]): string {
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
  /(?:كم|قديش|اديش|شو|ما) (?:انا )?(?:(?:مجموع |اجمالي )?(?:مصروفي|مصاريفي|مصاريفنا|المصاريف|مصاريف)|صرفت|صرفنا|دفعت|دفعنا|دافع|دافعين|صارف|صارفين|حطيت)|(?:how much|what) (?:did|have|do) (?:i|we) (?:already )?(?:spend|spent|pay|paid)|(?:what are|show me|total of) my expenses|how much (?:i|we) (?:spend|spent|pay|paid)/;
const THIS_MONTH = /(?:من )?(?:اول |بدايه )?(?:هذا |ه)?ال?شهر(?: هذا| هاد)?|(?:so far )?this month|since the first/;
const LAST_MONTH = /(?:ب|في )?الشهر (?:الماضي|اللي فات|اللي راح|الفايت)|(?:in )?last month/;
const IN_MONTH = /(?:في |ب)?شهر (?<month>\d+)(?:\/(?<year>\d{4}))?|in (?<monthOf>\d+)\/(?<yearOf>\d{4})/;

function asksTotal(words: Word[], context: Context): Meaning | undefined {
  const asked = after(words, HOW_MUCH);
  if (!asked) return undefined;
  const { today } = context;
  const last = find(asked, LAST_MONTH);
  const other = find(asked, /(?:في |ب)?شهر \d+(?:\/\d{4})?|in \d+\/\d{4}/) && find(asked, IN_MONTH);
  const month = last ?? other ?? find(asked, THIS_MONTH);
  const spans = month ? [] : spansIn(asked, context, 'last');
  const { days, isUnclear, rhythm } = together(spans.map(({ when }) => when));
  const rest = trimmed(month ? [...month.before, ...month.after] : around(asked, spans).flat(), /^[?.,!]$/);
  const what = withoutLead(rest);
  const of = last ? monthBefore(today) : other ? monthOf(other.parts, today) : (days[0] ?? today.slice(0, 7));
  if (what && (find(rest, TELLS) || wordsOf(what).length > LONGEST_NAME)) return undefined;
  const wishes = [wish(total, what ? { of, what } : { of })];
  if (isUnclear || rhythm || days.length > 1)
    return { wishes, asks: { ar: 'أجمع شهراً أو يوماً.', en: 'I can add up a month or a day.' } };
  return { wishes };
}

/** A month without a year is the last that was. */
function monthOf({ month, year, monthOf = month, yearOf = year }: Record<string, string | undefined>, today: string) {
  const named = String(monthOf).padStart(2, '0');
  const thisYear = Number(today.slice(0, 4));
  return `${yearOf ?? (today.slice(5, 7) < named ? thisYear - 1 : thisYear)}-${named}`;
}

const NOTE =
  /(?:سجل|اكتب|ضيف|اضف|اضيف|دون)(?:ي|لي|يلي)?(?: لي)?(?: علي)? (?:مصروفا?|مصاريف|صرفيه)|(?:note|log|record|add|write)(?: down)?(?: an?| my)? expenses?(?: of)?/;
const I = '(?:(?:i|we|انا|احنا|خلص|اه|كمان|and|و) )*(?:(?:just|already|have|also) )*';
const PAID = new RegExp(`${I}(?:دفعت|دفعنا|صرفت|صرفنا|حاسبت|paid|spent)`);
/** These can't be said of somebody else: «دفعت سلمى» may be Salma. */
const GAVE = new RegExp(`${I}(?:اعطيت|عطيت|حولت|بعثت|gave|sent)|i (?:send|give|pay|spend)`);
const BOUGHT = new RegExp(`${I}(?:اشتريت|اشترينا|شريت|جبت|bought|buy|got)`);
const NOW = /i (?:already )?(?:send|give|pay|spend)/;
const AGAIN = /^و?(?:دفعت|صرفت|اشتريت|paid|spent|bought|i)$/;
const AND = /^(?:and|و|,|\.|plus)$/;
const FOR = /for|on|to|of|at|from|in|:|-|=|,|علي|عل|ع|في|من|عند|عن|حق|ثمن|ب|ل|الي/;
const ALL = /(?:(?:in )?all|total|altogether|together|only|كلهم|كله|كلها|المجموع|بس|فقط)/;
const PLACE = /from|at|من|عند|في/;
const REASON = /لانه?|لاني|لانها|عشان|علشان|because|cause|since|so/;
const LONGEST_NAME = 6;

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
  const colon = find(following, /:/);
  const { rest, day } = datedIn(withMoney(colon?.before ?? following), context);
  if (!colon) return meaningOf(entriesIn(withNumbers(rest), day), 'noted', context);
  const [amount, ...more] = withNumbers(rest);
  const what = saidIn(colon.after);
  const isWhole = amount?.money && !amount.money.isOther && !more.length && day && what;
  return isWhole ? { wishes: [wish(spend, { amount: amount.money?.value ?? 0, what, day })] } : undefined;
}

type Verb = 'noted' | 'paid' | 'gave' | 'bought' | 'none';

function told(words: Word[], context: Context): Meaning | undefined {
  const { read, verb } = spentBy(words, context);
  const [entry, ...more] = read?.entries ?? [];
  // Whether there is such a bill is for the bills to know.
  if (verb === 'paid' && entry && !more.length && isUsualBill(entry.what)) return undefined;
  return meaningOf(read, verb, context);
}

/** The one thing that was paid for, where the sentence leaves no doubt. */
export function paidFor(words: Word[], context: Context): Spent | undefined {
  const { read, verb } = spentBy(words, context);
  const wishes = verb === 'paid' ? (meaningOf(read, verb, context)?.wishes ?? []) : [];
  return wishes.length === 1 && read?.day ? (wishes[0]?.given as Spent) : undefined;
}

function spentBy(words: Word[], context: Context): { read?: Entries; verb: Verb } {
  if (words.at(-1)?.plain === '?') return { verb: 'none' };
  const reason = find(words, REASON);
  const { rest, day, isDated } = datedIn(withMoney(reason?.before.length ? reason.before : words), context);
  const said = trimmed(withNumbers(rest), /^[,.!]$/) as MoneyWord[];
  // «كيلو البندورة بدينار» is a price.
  if (isUnit(said[0]?.plain ?? '')) return { verb: 'none' };
  const verbs: [Verb, RegExp][] = [
    ['gave', GAVE],
    ['paid', PAID],
    ['bought', BOUGHT],
  ];
  const [verb = 'none'] = verbs.find(([, pattern]) => after(said, pattern)) ?? [];
  const following = verbs.map(([, pattern]) => after(said, pattern)).find(Boolean) ?? said;
  // "I send 5 JD" may be what somebody does every day.
  const isOver = isDated || !after(said, NOW);
  return { read: entriesIn(following, isOver ? day : undefined), verb };
}

/** The day on which it was spent, today unless the sentence says another; none where that isn't clear. */
function datedIn(words: MoneyWord[], context: Context): { rest: Word[]; day?: string; isDated: boolean } {
  // What was spent lies behind: «غدا» is a lunch then, and no tomorrow. And 23 is rather an amount than an hour.
  const spans = spansIn(words, context, 'last').filter(
    ({ when: { days, part, times } }) =>
      !days.some((day) => day > context.today) && (days.length || part || !times.length),
  );
  const { days, rhythm, isUnclear } = together(spans.map(({ when }) => when));
  const isClear = days.length < 2 && !rhythm && !isUnclear;
  const rest = around(words, spans).flat();
  return { rest, day: isClear ? (days[0] ?? context.today) : undefined, isDated: days.length === 1 };
}

interface Entry {
  money: Money;
  what: string;
  /** Whether «على» or "for" stands between the amount and the thing, which makes a plain number money. */
  isFor: boolean;
  isBehind: boolean;
}

interface Entries {
  entries: Entry[];
  day?: string;
}

/** Each amount with what it was for: «ليرة ونص مواصلات وليرتين شاورما». Nothing where they can't be told apart. */
function entriesIn(words: MoneyWord[], day?: string): Entries | undefined {
  const said = words.flatMap((word) => {
    if (!AGAIN.test(word.plain)) return [word];
    return word.plain.startsWith('و') ? [{ ...word, plain: 'و', said: 'و' }] : [];
  });
  const hasCurrency = said.some(({ plain }) => plain === '§');
  const places = said.flatMap(({ plain }, place) => (plain === (hasCurrency ? '§' : '#') ? [place] : []));
  const entries: Entry[] = [];
  let from = 0;
  for (const [order, place] of places.entries()) {
    const next = places[order + 1];
    const between = said.slice(place + 1, next);
    const isLast = next === undefined;
    const isSplitBehind = isLast || AND.test(between.at(-1)?.plain ?? '');
    if (!isSplitBehind && !AND.test(between[0]?.plain ?? '')) return undefined;
    const behind = isLast ? between : isSplitBehind ? between.slice(0, -1) : [];
    const entry = entryOf(said.slice(from, place), said[place]?.money, behind);
    if (!entry) return undefined;
    entries.push(entry);
    from = isSplitBehind ? (next ?? 0) : place + 2;
  }
  return entries.length ? { entries, day } : undefined;
}

function entryOf(before: Word[], money: Money | undefined, behind: Word[]): Entry | undefined {
  if (!money) return undefined;
  const [first, last] = [withoutLead(trimmed(before, AND)), withoutLead(trimmed(behind, /^[,.!]$/))];
  const isFor = Boolean(find(before.slice(-1), FOR) || find(behind.slice(0, 1), FOR) || find(before.slice(0, 1), FOR));
  const isFirst = first && (!last || isAll(behind, ALL) || after(behind, PLACE));
  const what = isFirst ? first : [first, first ? saidIn(behind) : last].filter(Boolean).join(' ');
  return { money, what: withoutAmount(what), isFor: isFor || isAll(behind, ALL), isBehind: !first };
}

/** "2 kilos of tomatoes" belong to the tomatoes. */
function withoutAmount(what: string): string {
  const [[thing, ...more] = []] = thingsIn(wordsOf(what));
  return thing && !more.length ? thing.name : bare(what);
}

/** «على التاكسي», «عالتاكسي», «للتاكسي» and "for the taxi" are all the taxi. */
function withoutLead(words: Word[]): string {
  const rest = after(words, FOR);
  if (rest) return withoutLead(rest);
  const end = words.at(-1);
  if (end && find([end], FOR)) return withoutLead(words.slice(0, -1));
  return saidIn(words).replace(/^(?:عال|لل)(?=..)/u, 'ال');
}

function meaningOf(read: Entries | undefined, verb: Verb, context: Context): Meaning | undefined {
  if (!read) return undefined;
  const { entries, day } = read;
  if (verb !== 'none' && entries.some(({ money }) => money.isOther))
    return { wishes: [], asks: { ar: 'أسجّل بالدينار. كم كان بالدينار؟', en: 'I keep dinars. How much was it in JD?' } };
  const [{ money, what } = { money: { value: 0 }, what: '' }] = entries;
  if (entries.length === 1 && !what && !money.isPlain && (verb === 'paid' || verb === 'noted')) {
    const given = { amount: money.value, day: day ?? context.today };
    return { wishes: [], asks: { ar: 'على ماذا؟', en: 'What was it for?' }, open: { deed: spend.name, given } };
  }
  if (!entries.every(isNamed)) return undefined;
  const isSpent = verb === 'none' ? isSpending(entries) : entries.every((entry) => isMoney(entry, verb));
  if (!isSpent) return undefined;
  const wishes = entries.map(({ money, what }) =>
    wish(spend, { amount: money.value, what, day: day ?? context.today }),
  );
  if (day && verb !== 'none' && entries.every((entry) => isOwn(entry, verb)))
    return { wishes: verb === 'bought' ? [...entries.map(ticked), ...wishes] : wishes };
  return { wishes, asks: { ar: 'أسجّلها مصروفاً؟', en: 'Shall I note this as an expense?' } };
}

function isNamed({ what, money }: Entry): boolean {
  const words = withNumbers(withMoney(wordsOf(what)));
  return (
    words.length > 0 &&
    words.length <= LONGEST_NAME &&
    money.value > 0 &&
    !find(words, TELLS) &&
    !/[§#]/.test(plainOf(words)) &&
    /\p{L}/u.test(what)
  );
}

/** «دفعت 5 مرات» and "bought 2 cakes" speak of no money. */
function isMoney({ money, what, isFor, isBehind }: Entry, verb: Verb): boolean {
  if (!money.isPlain || verb === 'noted') return true;
  if (verb === 'bought') return isFor && !isBehind;
  return isFor || isUsualExpense(what);
}

/** "Taxi 3.50" may be an expense, "eggs 12" is none. */
function isSpending(entries: Entry[]): boolean {
  return (
    entries.some(({ what }) => namesExpense(what)) &&
    entries.some(({ money }) => !money.isPlain || !Number.isInteger(money.value))
  );
}

/** «دفعت سلمى 20 دينار» may be Salma's money. */
function isOwn({ what, isFor, isBehind }: Entry, verb: Verb): boolean {
  return verb !== 'paid' || isBehind || isFor || /^[a-z]/i.test(what) || isUsualExpense(what);
}

/** What was bought may stand on the shopping list; if not, nobody has asked for that. */
const tickIfListed: typeof tick = {
  ...tick,
  async carryOut(asking, given) {
    const { result, receipts } = await tick.carryOut(asking, given);
    return { result, receipts };
  },
};

function ticked({ what }: Entry): Wish {
  return wish(tickIfListed, { items: thingsIn(wordsOf(what))[0] ?? [] });
}

const NO =
  /(?:لا|لأ|no|ay no|oops|sorry|عفوا|اقصد|قصدي|i mean|i meant)(?: ,)?(?: (?:اقصد|قصدي|i mean|i meant|it was|كانت|كان))?/;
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
  const right = after(words, NO);
  const [entry, ...more] = entriesIn(withNumbers(withMoney(right ?? [])))?.entries ?? [];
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
