import type { HouseholdBill } from '../../../../src/platform/endpoints/household';
import { roundCents } from '../../../../src/util/number';
import { ammanDay } from '../../../../src/util/time';
import type { Texts, Told } from '../told';
import { type Context, type Deed, type Meaning, offerOf, wish } from './deed';
import { spend } from './expenses';
import type { Hands } from './hands';
import type { Towards } from './reading/calendar';
import { beginsUsually, isSameThing, isUsualBill } from './reading/goods';
import { type MoneyWord, withMoney, withNumbers } from './reading/money';
import { spendingIn } from './reading/spending';
import { DENIED, PEOPLE, TELLS, UNREAL } from './reading/talk';
import { thingsIn } from './reading/things';
import { PUT } from './reading/verbs';
import { around, spansIn, together } from './reading/when';
import { after, anyOf, between, find, isAll, saidIn, trimmed, type Word, without, wordsOf } from './reading/words';
import { remove } from './take-back';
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
    const there = (await toPay(hands)).find(
      (bill) => isSameThing(bill.name, name) && bill.dueDate?.slice(0, 7) === due.slice(0, 7),
    );
    if (there) return known(there, given);
    const { bill } = await hands.change<{ bill: HouseholdBill }>('POST', PATH, { name, amount, dueDate: due });
    const said = billInWords(bill);
    return {
      result: { ar: `سجّلت فاتورة ${said.ar}.`, en: `Noted the bill: ${said.en}.` },
      receipts: [{ deed: 'bill_add', id: bill.id, name, given }],
    };
  },
  takeBack: (hands, { id }) => hands.change('DELETE', `${PATH}/${id}`),
};

/** One bill of a month isn't written down twice. Where it has changed, its user decides. */
function known(bill: HouseholdBill, { amount, due }: Bill): Told {
  const said = billInWords(bill);
  const there = { ar: `هذه الفاتورة عندي من قبل: ${said.ar}.`, en: `This bill is already there: ${said.en}.` };
  if (bill.amount === amount && bill.dueDate === due) return { result: there };
  return {
    words: {
      ar: `${there.ar} إن تغيّرت، احذفها ثم سجّلها من جديد.`,
      en: `${there.en} If it has changed, delete it and note it again.`,
    },
    offers: [offerOf(wish(remove, { kind: 'bill' as const, name: bill.name }))],
  };
}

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
  return { words, offers: wishes.map(offerOf) };
}

export const readBills: Deed<Record<never, never>> = {
  name: 'bills_due',
  about: 'Tells which bills are to be paid.',
  takes: {},
  sentence: () => ({ ar: 'ما فواتيري؟', en: 'What are my bills?' }),
  async carryOut({ hands }) {
    const bills = await toPay(hands);
    if (!bills.length) return { result: { ar: 'لا فواتير تنتظر الدفع.', en: 'There are no bills to pay.' } };
    const said = inBoth((lang) => listed(bills.map((bill) => billInWords(bill)[lang])));
    const total = amountInWords(roundCents(bills.reduce((sum, { amount }) => sum + amount, 0)));
    const sum = bills.length > 1 ? { ar: `\nالمجموع ${total.ar}.`, en: `\nTogether ${total.en}.` } : { ar: '', en: '' };
    return { result: { ar: `عليك أن تدفع:${said.ar}${sum.ar}`, en: `To be paid:${said.en}${sum.en}` } };
  },
};

/** Those that are due first come first. */
async function toPay(hands: Hands): Promise<HouseholdBill[]> {
  const { bills } = await hands.read<{ bills: HouseholdBill[] }>(PATH);
  const due = ({ dueDate }: HouseholdBill) => dueDate ?? '9';
  return bills.filter(({ paid }) => !paid).sort((one, other) => (due(one) < due(other) ? -1 : 1));
}

const ASKS_BILLS =
  /(?:علي|علينا|عندي|عندنا) فواتير|(?:ما|ماذا|شو|ايش|كم|اي|اعرض|ورجيني) (?:هي )?(?:ال)?(?:فواتير|فواتيري|فواتيرنا)(?: (?:علي|اللي علي|المستحقه|اللي لازم ادفعها))?|(?:what|which)(?: are)?(?: my| the| our)? bills(?: are)?(?: due| open| left)?(?: (?:do i have|have i got))?(?: to pay)?|(?:show me )?(?:my|the|our)? ?bills|(?:ال)?فواتير(?:ي|نا)?/;
const SOON = /هالاسبوع|هذا الاسبوع|هالشهر|هذا الشهر|اليوم|this week|this month|today|now|soon/;
/** What else people say of a bill. Its name is what this leaves. */
const ABOUT_BILL = anyOf(
  /[,:.]|§|#|و|ب|في|من|علي|علينا|لازم|عندي|عندنا|جديده?|هي|كانت|صارت|طالعه?|طلعت?|طلعلي|ال[هي]ا?|الو|ا?جت(?:ني|نا)?|ا?جاني|ا?جانا|وصلت(?:ني|نا)?|ب?مبلغ|ب?قيمت?ها?|بقيمه|و?سجل(?:ي)?ها|و?حطي?ها/,
  /(?:تن|ا|ن|ان|للا?)?دفع(?:ها)?|للدفع|(?:و?اخر|لاخر)(?: (?:يوم|موعد))?|و?اخرها|و?موعدها|(?:ال)?تاريخ(?:ها)?|(?:ال)?استحقاق(?:ها)?|[بت]?[تي]?ستحق|مستحقه|قبل|يوم|لحد|لغايه/,
  /the|my|our|a|an|new|is|of|for|on|by|in|before|until|and|so|it|it's|that|this|which|has|have|had|got|been|to be|i|we|i've|we've|me|us|there is|there's/,
  /billed|charged|came|arrived|comes? to|to|pay|paid by|payable|due(?: date)?|(?:last|final) (?:day|date)|deadline|put (?:it|that)|amount|worth/,
);
/** Where a sentence names a bill without saying so: "save the rent as a bill". */
const AS_BILL =
  /(?:مع|علي|في|ل|الي) (?:ال)?فواتير(?:ي|نا)?|(?:عال|لل|بال)فواتير|كفاتوره|(?:as an?|with|to|in|among) (?:(?:my|the|our) )?bills?/;
const BILL = /(?:ال)?(?:فاتوره|فواتير(?:ي|نا)?)|bill(?:['’]?s)?/;
const PAID =
  /(?:و?(?:دفعت|دفعنا|سددت|سددنا)(?:ها)?|اندفعت|انسددت|مدفوع(?:ه|ات|ين)|مسدده|خالصه|خلص(?:ت|نا) من|paid|taken care of|settled|cleared|sorted|(?:finished|done) (?:to pay|paying))/;
/** How, where and by whom a bill was paid. */
const ABOUT_PAID = anyOf(
  PAID,
  /[,:.]|§|#|ب|انا|احنا|خلص|اه|علي|علمي?(?: علي)?|حطي?|انها|انه|هي|صارت|كامله|كلها|كلهم|كل|ال?شهر|(?:من|عن طريق) (?:ال)?(?:تطبيق|موبايل|بنك|نت)|بالبنك|اونلاين|كاش/,
  /i|we|i've|we've|have|has|been|just|already|finally|the|my|our|of|for|is|are|it|it's|as|off|all|in full|mark|tick|set|(?:at|in|from|through|with) (?:the|my) (?:app|bank|post office|phone|card)|online|in cash|by card|cash/,
);
/** Then it may have been the bill before this one. */
const SOME_TIME_AGO = /(?:ال)?(?:اسبوع|شهر) (?:الماضي|اللي فات)|last (?:week|month)/;
const ASKS = /(?:have|has|did|do|is|are|was) .+|هل .+/;
const LONGEST_NAME = 4;

export function readBill(words: Word[], context: Context): Meaning | undefined {
  const request = trimmed(words, /^[?.!,]$/);
  const asked = after(request, ASKS_BILLS);
  if (asked && (!asked.length || isAll(asked, SOON))) return { wishes: [wish(readBills, {})] };
  if (words.at(-1)?.plain === '?') return undefined;
  return answered(request, context) ?? (find(request, PAID) ? paid(request, context) : toKeep(request, context));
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
  const lately = without(words, SOME_TIME_AGO);
  const { wishes = [] } = (lately.length < words.length && paid(lately, context)) || {};
  if (wishes.length) return { wishes, asks: { ar: 'أعلّمها مدفوعة؟', en: 'Shall I mark it as paid?' } };
  if (after(words, ASKS) || find(words, UNREAL) || find(words, DENIED)) return undefined;
  const { names, money, isNamed } = billIn(words, context, ABOUT_PAID, 'last');
  const [[name = '', ...others], [first, ...more]] = [names, money];
  if (others.length || more.length || first?.isOther || !isName(name)) return undefined;
  const amount = first && { amount: first.value };
  if (isNamed) {
    if (!name) return { wishes: [], asks: { ar: 'أي فاتورة دفعت؟', en: 'Which bill did you pay?' } };
    const paid = thingsIn(wordsOf(name))[0].items.map(({ name }) => name);
    if (amount && paid.length > 1) return undefined;
    return { wishes: (paid.length > 1 ? paid : [name]).map((name) => wish(payBill, { name, ...amount })) };
  }
  if (!amount) return isUsualBill(name) ? { wishes: [wish(payBill, { name })] } : undefined;
  const { entries = [], isSure } = spendingIn(words, context) ?? {};
  const [{ what } = { what: '' }] = entries;
  return isSure && isUsualBill(what) ? { wishes: [wish(payBill, { name: what, ...amount })] } : undefined;
}

/** What a sentence says of a bill: its name is all that is said of nothing else. */
function billIn(words: Word[], context: Context, about: RegExp, towards: Towards) {
  const listed = find(words, AS_BILL);
  const masked = withMoney(listed ? [...listed.before, ...listed.after] : words);
  const spans = spansIn(masked, context, towards);
  const rest = around(masked, spans).map(withNumbers);
  const pieces = rest.flatMap((piece) => between(piece, about));
  return {
    names: pieces.map((piece) => saidIn(without(piece, BILL))).filter(Boolean),
    money: rest.flat().flatMap(({ money }) => money ?? []),
    when: together(spans.map(({ when }) => when)),
    isNamed: Boolean(listed || find(words, BILL)),
  };
}

function isName(name: string): boolean {
  const words = wordsOf(name);
  return words.length <= LONGEST_NAME && !find(words, TELLS);
}

/** «فاتورة المي 18 دينار لازم تندفع قبل 15 الشهر», in one message or in two. */
function toKeep(words: Word[], context: Context): Meaning | undefined {
  const { open } = context.before ?? {};
  const known = open?.deed === addBill.name ? (open.given as Partial<Bill>) : {};
  const order = after(words, PUT);
  const { names, money, when, isNamed } = billIn(order ?? words, context, ABOUT_BILL, 'next');
  const [[first = '', ...others], [{ value, isOther } = {}, ...more], { days, rhythm, isUnclear }] = [
    names,
    money,
    when,
  ];
  const name = isNamed ? first : (known.name ?? '');
  const given = { ...known, name, amount: value ?? known.amount, due: days[0] ?? known.due };
  const asks = missing(given);
  const isRead = isNamed ? !name || order || !asks || beginsUsually(name) : known.name && !names.length;
  const isOthers = !order && find(wordsOf(name), PEOPLE);
  if (!isRead || isOthers || others.length || more.length || isOther || rhythm || isUnclear || !isName(name))
    return undefined;
  // "Pay the water bill" is no new one.
  if (!value && !days.length && find(words, /pay|ادفعي?|ندفع/)) return undefined;
  if (!asks && days.length > 1)
    return {
      wishes: days.map((due) => wish(addBill, { ...(given as Bill), due })),
      asks: { ar: 'أي يوم؟', en: 'Which day?' },
    };
  return asks ? { wishes: [], asks, open: { deed: addBill.name, given } } : { wishes: [wish(addBill, given as Bill)] };
}

function missing({ name, amount, due }: Partial<Bill>): Texts | undefined {
  if (!name) return { ar: 'فاتورة ماذا؟', en: 'What is the bill for?' };
  if (!amount) return { ar: `كم فاتورة ${name}؟`, en: `How much is the ${name} bill?` };
  return due ? undefined : { ar: `متى آخر موعد لفاتورة ${name}؟`, en: `When is the ${name} bill due?` };
}
