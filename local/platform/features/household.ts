import type {
  HealthHabit,
  HomemakerSummary,
  HouseholdBill,
  HouseholdBills,
  HouseholdOrder,
  ShoppingItem,
} from '../../../src/platform/endpoints/household';
import { changing, collection, removing } from '../collection';
import { daysUntil } from '../days';
import { type Feature, get, post } from '../feature';
import { always, clock, day, flag, needed, number, oneOf, price, readFields, written } from '../fields';
import { table } from '../records';

type KeptBill = Omit<HouseholdBill, 'status'>;

const shopping = table<ShoppingItem>('household-shopping');
const orders = table<HouseholdOrder>('household-orders');
const bills = table<KeptBill>('household-bills');

const name = needed(written);
const SOON_DAYS = 7;

/** What the household has to buy, to receive and to pay, and its people's habits. */
export const householdFeatures: Feature[] = [
  ...collection({
    table: shopping,
    path: '/api/vorla/household-shopping',
    list: 'items',
    item: 'item',
    fields: { name, qty: needed(number(0, 100_000)), unit: written, bought: flag },
  }),
  ...collection({
    table: orders,
    path: '/api/vorla/household-orders',
    list: 'orders',
    item: 'order',
    fields: {
      name,
      note: written,
      status: oneOf(['placed', 'shipped', 'delivered', 'cancelled'], 'placed'),
    },
  }),

  get<HouseholdBills>('/api/vorla/household-bills', ({ mine }) => {
    const all = mine(bills).all().map(withStatus);
    return { bills: all, alerts: all.filter(({ status }) => status !== 'ok') };
  }),
  post<{ bill: HouseholdBill }>('/api/vorla/household-bills', ({ mine, body }) => {
    const fields = readFields(body, { name, amount: needed(price), dueDate: day, paid: always(false) });
    return { bill: withStatus(mine(bills).add(fields)) };
  }),
  changing({ table: bills, path: '/api/vorla/household-bills/:id', item: 'bill', fields: { paid: flag } }),
  removing({ table: bills, path: '/api/vorla/household-bills' }),

  ...collection({
    table: table<HealthHabit>('health-habits'),
    path: '/api/vorla/health-habits',
    list: 'habits',
    item: 'habit',
    fields: { name, kind: oneOf(['sleep', 'health', 'other'], 'other'), time: clock, note: written },
  }),

  get<HomemakerSummary>('/api/vorla/housewife-summary', ({ mine, shared }) => ({
    shoppingLeft: mine(shopping)
      .all()
      .filter(({ bought }) => !bought).length,
    billsDue: mine(bills)
      .all()
      .map(withStatus)
      .filter(({ status }) => status !== 'ok').length,
    ordersOpen: mine(orders)
      .all()
      .filter(({ status }) => status === 'placed' || status === 'shipped').length,
    tasksOpen: shared.all('task').filter(({ data }) => !data.done).length,
  })),
];

function withStatus(bill: KeptBill): HouseholdBill {
  const daysLeft = bill.paid ? undefined : daysUntil(bill.dueDate);
  if (daysLeft === undefined || daysLeft > SOON_DAYS) return { ...bill, status: 'ok' };
  return { ...bill, status: daysLeft < 0 ? 'overdue' : 'soon' };
}
