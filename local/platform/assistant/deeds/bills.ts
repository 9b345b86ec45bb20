import type { HouseholdBill } from '../../../../src/platform/endpoints/household';
import { ammanDay } from '../../../../src/util/time';
import type { Texts, Told } from '../told';
import { type Context, type Deed, type Meaning, wish } from './deed';
import { spend } from './expenses';
import type { Hands } from './hands';
import { beginsUsually, isSameThing, isUsualBill } from './reading/goods';
import { type MoneyWord, withMoney, withNumbers } from './reading/money';
import { spendingIn } from './reading/spending';
import { TELLS } from './reading/talk';
import { thingsIn } from './reading/things';
import { around, spansIn, together } from './reading/when';
import { after, find, isAll, saidIn, trimmed, type Word, without, wordsOf } from './reading/words';
import { amountInWords, dayInWords, inBoth, listed } from './wording';

const PATH = '/api/vorla/household-bills';

interface Bill {
  name: string;
  amount: number;
  due: string;
}

export const addBill: Deed<Bill> = {
  name: 'bill_add',
  about: 'Keeps a bill that is to be paid.',
  takes: {
    name: { type: 'string', description: 'what it is for, such as electricity' },
    amount: { type: 'number', description: 'in dinars' },
    due: { type: 'string', format: 'date', description: 'the last day to pay it' },
  },
  sentence({ name, amount, due }) {
    const [dinars, on] = [amountInWords(amount), dayInWords(due, ammanDay())];
    return {
      ar: `سجّل فاتورة ${name} ${dinars.ar}، آخر موعد ${on.ar}`,
      en: `Note the ${name} bill of ${dinars.en}, due ${on.en}`,
    };
  },
  async carryOut({ hands }, given) {
    const { name, amount, due } = given;
    const { bill } = await hands.change<{ bill: HouseholdBill }>('POST', PATH, { name, amount, dueDate: due });
    const said = billInWords(bill);
    return {
      result: { ar: `سجّلت فاتورة ${said.ar}.`, en: `Noted the bill: ${said.en}.` },
      receipts: [{ deed: 'bill_add', id: bill.id, name, given }],
    };
  },
  takeBack: (hands, { id }) => hands.change('DELETE', `${PATH}/${id}`),
};

function billInWords({ name, amount, dueDate }: Pick<HouseholdBill, 'name' | 'amount' | 'dueDate'>): Texts {
  const dinars = amountInWords(amount);
  const on = dueDate ? dayInWords(dueDate, ammanDay()) : undefined;
  return {
    ar: `${name} ${dinars.ar}${on ? `، آخر موعد ${on.ar}` : ''}`,
    en: `${name} ${dinars.en}${on ? `, due ${on.en}` : ''}`,
  };
}

interface Paid {
  name: string;
  amount?: number;
}

export const payBill: Deed<Paid> = {
  name: 'bill_paid',
  about: 'Marks a bill as paid.',
  takes: {
    name: { type: 'string', description: 'what it is for, such as electricity' },
    amount: { type: 'number', description: 'in dinars', optional: true },
  },
  sentence({ name, amount }) {
    const dinars = amount === undefined ? { ar: '', en: '' } : inBoth((lang) => ` ${amountInWords(amount)[lang]}`);
    return { ar: `دفعت فاتورة ${name}${dinars.ar}`, en: `I paid the ${name} bill${dinars.en}` };
  },
  async carryOut({ hands }, { name, amount }) {
    const known = (await toPay(hands)).filter((bill) => isSameThing(bill.name, name));
    const [bill, ...more] = known.filter((bill) => amount === undefined || bill.amount === amount);
    if (!bill || more.length) return unknown(name, amount, known);
    await hands.change('PATCH', `${PATH}/${bill.id}`, { paid: true });
    const dinars = amountInWords(bill.amount);
    return {
      result: {
        ar: `تمام، فاتورة ${bill.name} مدفوعة: ${dinars.ar}.`,
        en: `The ${bill.name} bill is marked as paid: ${dinars.en}.`,
      },
      receipts: [{ deed: 'bill_paid', id: bill.id, name: bill.name, given: { name: bill.name, amount: bill.amount } }],
    };
  },
  takeBack: (hands, { id }) => hands.change('PATCH', `${PATH}/${id}`, { paid: false }),
};

/** What was paid and is no known bill may be an expense. */
function unknown(name: string, amount: number | undefined, known: HouseholdBill[]): Told {
  const wishes = known.map((bill) => wish(payBill, { name: bill.name, amount: bill.amount }));
  if (amount !== undefined) wishes.push(wish(spend, { amount, what: name, day: ammanDay() }));
  const words = known.length
    ? { ar: 'أي واحدة تقصد؟', en: 'Which one do you mean?' }
    : amount === undefined
      ? {
          ar: `لا فاتورة ${name} عندي تنتظر الدفع. كم دفعت؟`,
          en: `I know of no ${name} bill to pay. How much was it?`,
        }
      : {
          ar: `لا فاتورة ${name} عندي تنتظر الدفع. أسجّلها مصروفاً؟`,
          en: `I know of no ${name} bill to pay. Shall I note it as an expense?`,
        };
  return {
    words,
    offers: wishes.map(({ deed, given }) => {
      const sentence = deed.sentence(given as never);
      return { label: sentence, sentence };
    }),
  };
}

export const readBills: Deed<Record<never, never>> = {
  name: 'bills_due',
  about: 'Tells which bills are to be paid.',
  takes: {},
  sentence: () => ({ ar: 'ما فواتيري؟', en: 'What are my bills?' }),
  async carryOut({ hands }) {
    const bills = (await toPay(hands)).map(billInWords);
    if (!bills.length) return { result: { ar: 'لا فواتير تنتظر الدفع.', en: 'There are no bills to pay.' } };
    return {
      result: {
        ar: `عليك أن تدفع:${listed(bills.map(({ ar }) => ar))}`,
        en: `To be paid:${listed(bills.map(({ en }) => en))}`,
      },
    };
  },
};

/** Those that are due first come first. */
async function toPay(hands: Hands): Promise<HouseholdBill[]> {
  const { bills } = await hands.read<{ bills: HouseholdBill[] }>(PATH);
  const due = ({ dueDate }: HouseholdBill) => dueDate ?? '9';
  return bills.filter(({ paid }) => !paid).sort((one, other) => (due(one) < due(other) ? -1 : 1));
}

const ASKS_BILLS =
  /(?:علي|علينا|عندي|عندنا) فواتير|(?:ما|ماذا|شو|ايش|كم|اي|اعرض|ورجيني) (?:هي )?(?:ال)?(?:فواتير|فواتيري|فواتيرنا)(?: (?:علي|اللي علي|المستحقه|اللي لازم ادفعها))?|(?:what|which)(?: are)?(?: my| the| our)? bills(?: are)?(?: due| open| left)?(?: (?:do i have|have i got))?(?: to pay)?|(?:show me )?my bills/;
const SOON = /هالاسبوع|هذا الاسبوع|هالشهر|هذا الشهر|اليوم|this week|this month|today|now|soon/;
const KEEP = /(?:سجل|خلي|اكتب|ضيف|اضف|احفظ)(?:ي|لي|يلي)?(?: لي)?(?: عندك)?|note|add|record|save|keep|write(?: down)?/;
/** What else people say of a bill. */
const ABOUT_BILL =
  /the|my|a|an|is|of|for|on|by|before|until|it is|it's|has to be paid|to be paid|to pay|due|لازم|تندفع|للدفع|عندي|عندنا|علينا|i have|we have|اجت|اجتنا|وصلت|وصلتنا|طلعت|و?اخر يوم|و?اخر موعد|و?اخرها|came|to|ندفعها|ادفعها|قبل|اخرها|اخر موعد|اخر يوم|موعدها|بتستحق|تستحق|مستحقه|يوم|لحد|بمبلغ|قيمتها|ب|,|:|\./;
const PAID = /(?:(?:i|we|انا|خلص|اه) )*(?:(?:just|already|have) )*(?:دفعت|دفعنا|سددت|paid)(?: (?:the|my|our))?/;
const BILL = /(?:ال)?فاتوره|bill/;
const LONGEST_NAME = 4;

export function readBill(words: Word[], context: Context): Meaning | undefined {
  const request = trimmed(words, /^[?.!,]$/);
  const asked = after(request, ASKS_BILLS);
  if (asked && (!asked.length || isAll(asked, SOON))) return { wishes: [wish(readBills, {})] };
  if (words.at(-1)?.plain === '?') return undefined;
  return answered(request, context) ?? (after(request, PAID) ? paid(request, context) : toKeep(request, context));
}

/** "24 JD", said to the question of what was paid. */
function answered(words: Word[], { before, done }: Context): Meaning | undefined {
  const [asked, ...others] = before?.wishes ?? [];
  const [{ money } = {}, ...more] = withNumbers(withMoney(words)) as MoneyWord[];
  const isAnswer = asked?.deed.name === payBill.name && !others.length && !done.length;
  if (!isAnswer || !money || money.isOther || more.length) return undefined;
  return { wishes: [wish(payBill, { ...(asked.given as Paid), amount: money.value })] };
}

function paid(words: Word[], context: Context): Meaning | undefined {
  const spans = spansIn(withMoney(words), context, 'last');
  const rest = withNumbers(without(after(around(withMoney(words), spans).flat(), PAID) ?? [], ABOUT_BILL));
  const named = rest.filter(({ money }) => !money);
  const [money, ...more] = rest.flatMap(({ money }) => money ?? []);
  const amount = money && { amount: money.value };
  const name = nameOf(named);
  if (find(named, BILL)) {
    if (!name) return { wishes: [], asks: { ar: 'أي فاتورة دفعت؟', en: 'Which bill did you pay?' } };
    const isWhole = !more.length && !money?.isOther && !find(wordsOf(name), TELLS) && named.length <= LONGEST_NAME + 1;
    const names = thingsIn(wordsOf(name))[0].items.map(({ name }) => name);
    if (!isWhole || (money && names.length > 1)) return undefined;
    return { wishes: (names.length > 1 ? names : [name]).map((name) => wish(payBill, { name, ...amount })) };
  }
  if (!money) return isUsualBill(name) ? { wishes: [wish(payBill, { name })] } : undefined;
  const { entries = [], isSure } = spendingIn(words, context) ?? {};
  const [{ what } = { what: '' }] = entries;
  return isSure && !more.length && isUsualBill(what)
    ? { wishes: [wish(payBill, { name: what, ...amount })] }
    : undefined;
}

/** «فاتورة المي» and "the water bill" are kept as «المي» and "water". */
function nameOf(words: Word[]): string {
  const found = find(words, BILL);
  const name = found ? [...found.before, ...found.after] : words;
  return saidIn(after(name, /the|my|our/) ?? name);
}

/** «فاتورة المي 18 دينار لازم تندفع قبل 15 الشهر», in one message or in two. */
function toKeep(words: Word[], context: Context): Meaning | undefined {
  const { open } = context.before ?? {};
  const known = open?.deed === addBill.name ? (open.given as Partial<Bill>) : {};
  const order = after(words, KEEP);
  const masked = withMoney(order ?? words);
  const spans = spansIn(masked, context);
  const { days, rhythm, isUnclear } = together(spans.map(({ when }) => when));
  const rest = withNumbers(without(around(masked, spans).flat(), ABOUT_BILL));
  const [money, ...more] = rest.flatMap(({ money }) => money ?? []);
  const named = rest.filter(({ money }) => !money);
  const name = find(named, BILL) ? nameOf(named) : (known.name ?? '');
  const isRead = find(named, BILL) ? !name || order || beginsUsually(name) : known.name && !named.length;
  if (!isRead || more.length || money?.isOther || days.length > 1 || rhythm || isUnclear) return undefined;
  if (find(wordsOf(name), TELLS) || wordsOf(name).length > LONGEST_NAME) return undefined;
  const given = { ...known, name, amount: money?.value ?? known.amount, due: days[0] ?? known.due };
  const asks = missing(given);
  return asks ? { wishes: [], asks, open: { deed: addBill.name, given } } : { wishes: [wish(addBill, given as Bill)] };
}

function missing({ name, amount, due }: Partial<Bill>): Texts | undefined {
  if (!name) return { ar: 'فاتورة ماذا؟', en: 'What is the bill for?' };
  if (!amount) return { ar: `كم فاتورة ${name}؟`, en: `How much is the ${name} bill?` };
  return due ? undefined : { ar: `متى آخر موعد لفاتورة ${name}؟`, en: `When is the ${name} bill due?` };
}
