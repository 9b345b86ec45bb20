import { expect, test } from 'vitest';
import { ammanDay } from '../../../../src/util/time';
import { dayAfter } from '../../days';
import { addBill, payBill, readBills } from './bills';
import { lookAtDay, tellWhen } from './day';
import { type Wish, wish } from './deed';
import { spend, total } from './expenses';
import { remember } from './memory';
import { askPrice, notePrice } from './prices';
import { remindDaily, remindOnce } from './reminders/reminders';
import { buy, readList, takeOff, tick } from './shopping';
import { deeds } from './table';
import { removalsOf, remove } from './take-back';
import { addTask, finishTask, readTasks } from './tasks';
import { understand } from './understand';

/*
 * A button holds the whole sentence of a deed. Whoever sends it means just that, also in the other language.
 */

const tomorrow = dayAfter(ammanDay(), 1);

test.each<Wish>([
  wish(remindOnce, { what: 'طلب الزبون', day: tomorrow, time: '09:00' }),
  wish(remindDaily, { what: 'call mom', time: '21:30' }),
  wish(addTask, { title: 'تلخيص درس الخميس: الفصل 4', day: tomorrow }),
  wish(addTask, { title: 'call mom', day: dayAfter(ammanDay(), 9) }),
  wish(addTask, { title: 'water the plants', day: ammanDay() }),
  wish(addTask, { title: 'ترتيب المخزن غداً' }),
  wish(finishTask, { title: 'تلخيص الفصل الرابع' }),
  wish(readTasks, {}),
  wish(lookAtDay, { day: tomorrow }),
  wish(lookAtDay, { day: ammanDay() }),
  wish(lookAtDay, { day: dayAfter(ammanDay(), 9) }),
  wish(tellWhen, { name: 'طبيب الأسنان' }),
  wish(tellWhen, {}),
  wish(remember, { text: 'أشرب قهوتي بلا سكر' }),
  wish(remember, { text: 'Yousef: no peanuts on Fridays' }),
  wish(remove, { kind: 'bill' as const, name: 'الكهرباء' }),
  wish(remove, { kind: 'reminder' as const, name: 'call mom' }),
  wish(remove, { kind: 'price' as const, name: 'كيلو البندورة' }),
  wish(buy, {
    items: [
      { name: 'بندورة', qty: 3, unit: 'كيلو' },
      { name: 'salt and vinegar crisps', qty: 1, unit: '' },
      { name: 'omega 3', qty: 2, unit: '' },
      { name: 'كريم بعد الحلاقة', qty: 1, unit: '' },
    ],
  }),
  wish(tick, { items: [{ name: 'زيت زيتون' }, { name: 'salt and vinegar crisps' }] }),
  wish(takeOff, { items: [{ name: 'AA batteries' }] }),
  wish(readList, {}),
  ...[1, 2, 3.5, 5, 20, 120].map((amount) => wish(spend, { amount, what: 'غدا مع سامي و5 ضيوف', day: ammanDay() })),
  wish(spend, { amount: 24.3, what: 'taxi: there and back', day: dayAfter(ammanDay(), -1) }),
  wish(total, { of: ammanDay().slice(0, 7) }),
  wish(total, { of: '2026-11', what: 'الدواء' }),
  wish(addBill, { name: 'الكهرباء', amount: 24.3, due: dayAfter(ammanDay(), 17) }),
  wish(payBill, { name: 'الكهرباء' }),
  wish(payBill, { name: 'نادي الرياضة', amount: 24.3 }),
  wish(readBills, {}),
  wish(notePrice, { name: 'كيلو البندورة', price: 0.75, market: 'السوق المركزي' }),
  wish(askPrice, { name: 'البندورة' }),
])('the sentence of $deed.name asks for it, and for nothing else', ({ deed, given }) => {
  for (const command of Object.values(deed.sentence(given as never))) {
    const { wishes, asks } = understand({ command, lang: 'ar', history: [], instructions: '' }) ?? {};
    expect([command, asks, wishes]).toMatchObject([command, undefined, [{ deed, given }]]);
  }
});

/** These only mark what is there. */
const MARKS = ['shopping_bought', 'task_done', 'bill_paid'];

test('what a deed has made can also be deleted days later', () => {
  const making = deeds.filter(({ takeBack, removes, name }) => takeBack && !removes && !MARKS.includes(name));
  const lasting = making.filter(({ name }) => !removalsOf([{ deed: name, id: 1, name: 'tea', given: {} }]).length);
  expect(lasting.map(({ name }) => name)).toEqual([]);
});
