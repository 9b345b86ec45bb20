import type { HouseholdBill } from '../../../../src/platform/endpoints/household';
import { ammanDay } from '../../../../src/util/time';
import type { Texts, Told } from '../told';
import { type Deed, offerOf, wish } from './deed';
import { spend, sum } from './expenses';
import type { Hands } from './hands';
import { isSameThing } from './reading/goods';
import { meantBy } from './reading/names';
import { wordsOf } from './reading/words';
import { remove } from './take-back';
import { amountInWords, dayInWords, inARow, say, tellAll } from './wording';

const PATH = '/api/vorla/household-bills';

interface Bill {
  name: string;
  amount: number;
  /** Left out where nobody has said it. */
  due?: string;
}

export const addBill: Deed<Bill> = {
  name: 'bill_add',
  about: 'Keeps a bill that is to be paid.',
  takes: {
    name: { type: 'string', description: 'what it is for, such as electricity' },
    amount: { type: 'number', description: 'in dinars' },
    due: { type: 'string', format: 'date', description: 'the last day to pay it', optional: true },
  },
  sentence: (bill) => say('سجّل فاتورة {name} {dinars}{on}', 'Note the {name} bill of {dinars}{on}', partsOf(bill)),
  async carryOut({ hands, replaces }, given) {
    const { name, amount, due } = given;
    const there = (await toPay(hands)).find(
      (bill) =>
        isSameThing(bill.name, name) &&
        bill.due?.slice(0, 7) === due?.slice(0, 7) &&
        !replaces.some(({ id }) => id === bill.id),
    );
    if (there) return known(there, given);
    const { bill } = await hands.change<{ bill: HouseholdBill }>('POST', PATH, { name, amount, dueDate: due });
    return {
      result: say('سجّلت فاتورة {bill}.', 'Noted the bill: {bill}.', { bill: billInWords(given) }),
      receipts: [{ deed: 'bill_add', id: bill.id, name, given }],
    };
  },
  takeBack: (hands, { id }) => hands.change('DELETE', `${PATH}/${id}`),
};

/** One bill of a month isn't written down twice. Where it has changed, its user decides. */
function known(bill: Bill, { amount, due }: Bill): Told {
  const said = billInWords(bill);
  const there = say('هذه الفاتورة عندي من قبل: {said}.', 'This bill is already there: {said}.', { said });
  if (bill.amount === amount && bill.due === due) return { result: there };
  const again = { ar: 'إن تغيّرت، احذفها ثم سجّلها من جديد.', en: 'If it has changed, delete it and note it again.' };
  return {
    words: inARow([there, again], ' '),
    offers: [offerOf(wish(remove, { kind: 'bill' as const, name: bill.name }))],
  };
}

function billInWords(bill: Bill): Texts {
  return say('{name} {dinars}{on}', '{name} {dinars}{on}', partsOf(bill));
}

function partsOf({ name, amount, due }: Partial<Bill>) {
  const on = due && say('، آخر موعد {day}', ', due {day}', { day: dayInWords(due) });
  return { name, dinars: amount && amountInWords(amount), on };
}

export const payBill: Deed<{ name: string; amount?: number }> = {
  name: 'bill_paid',
  about: 'Marks a bill as paid.',
  takes: {
    name: { type: 'string', description: 'what it is for, such as electricity' },
    amount: { type: 'number', description: 'in dinars', optional: true },
  },
  sentence: (paid) => say('دفعت فاتورة {name} {dinars}', 'I paid the {name} bill {dinars}', partsOf(paid)),
  async carryOut({ hands }, { name, amount }) {
    const open = await toPay(hands);
    const same = open.filter((bill) => isSameThing(bill.name, name));
    // "The roof" is paid where "roof insulation" is the only such bill.
    const known = same.length ? same : meantBy(wordsOf(name), open, (bill) => bill.name);
    const [bill, ...more] = known.filter((bill) => amount === undefined || bill.amount === amount);
    if (!bill || more.length) return unknown(name, amount, known);
    await hands.change('PATCH', `${PATH}/${bill.id}`, { paid: true });
    return {
      result: say(
        'تمام، فاتورة {name} مدفوعة: {dinars}.',
        'The {name} bill is marked as paid: {dinars}.',
        partsOf(bill),
      ),
      receipts: [{ deed: 'bill_paid', id: bill.id, name: bill.name, given: { name: bill.name, amount: bill.amount } }],
    };
  },
  takeBack: (hands, { id }) => hands.change('PATCH', `${PATH}/${id}`, { paid: false }),
};

/** What was paid and is no known bill may be an expense. */
function unknown(name: string, amount: number | undefined, known: Bill[]): Told {
  const wishes = known.map((bill) => wish(payBill, { name: bill.name, amount: bill.amount }));
  if (amount !== undefined) wishes.push(wish(spend, { amount, what: name, day: ammanDay() }));
  const asks =
    amount === undefined
      ? { ar: 'كم دفعت؟', en: 'How much was it?' }
      : { ar: 'أسجّلها مصروفاً؟', en: 'Shall I note it as an expense?' };
  const words = known.length
    ? { ar: 'أي واحدة تقصد؟', en: 'Which one do you mean?' }
    : say('لا أجد فاتورة {name} غير مدفوعة. {asks}', 'I know of no {name} bill to pay. {asks}', { name, asks });
  return { words, offers: wishes.map(offerOf) };
}

export const readBills: Deed<Record<never, never>> = {
  name: 'bills_due',
  about: 'Tells which bills are to be paid.',
  takes: {},
  sentence: () => ({ ar: 'ما فواتيري؟', en: 'What are my bills?' }),
  async carryOut({ hands }) {
    const bills = await toPay(hands);
    const total = amountInWords(sum(bills));
    return tellAll(
      bills.map(billInWords),
      { ar: 'لا فواتير تنتظر الدفع.', en: 'There are no bills to pay.' },
      { ar: 'عليك أن تدفع', en: 'To be paid' },
      bills.length > 1 ? say('المجموع {total}.', 'Together {total}.', { total }) : undefined,
    );
  },
};

/** Those that are due first come first. */
async function toPay(hands: Hands): Promise<(Bill & { id: number })[]> {
  const { bills } = await hands.read<{ bills: HouseholdBill[] }>(PATH);
  return bills
    .filter(({ paid }) => !paid)
    .map(({ id, name, amount, dueDate }) => ({ id, name, amount, due: dueDate ?? undefined }))
    .sort((one, other) => ((one.due ?? '9') < (other.due ?? '9') ? -1 : 1));
}
