import { asText } from '../../util/text';
import { given, path } from '../path';
import { jsonApi, patch, post, read, remove } from '../request';
import type { Draft } from './records';

/** The household: its budget, what is to buy, to receive and to pay, and its people's habits. */
export const household = {
  /** Of a month written as YYYY-MM. */
  fetchHouseholdBudget: (month?: string) => read<HouseholdBudget>(path`/api/vorla/household-budget${given({ month })}`),
  saveHouseholdBudget: (budget: { month: string; category: string; amount: number }) =>
    post('/api/vorla/household-budget/budget', budget),
  saveHouseholdExpense: (expense: Draft<HouseholdExpense>) => post('/api/vorla/household-budget/expenses', expense),
  deleteHouseholdExpense: (id: number) => remove(path`/api/vorla/household-budget/expenses/${id || ''}`),

  fetchHouseholdShopping: () => read<{ items: ShoppingItem[] }>('/api/vorla/household-shopping'),
  saveShoppingItem: (item: Pick<ShoppingItem, 'name' | 'qty' | 'unit'>) => post('/api/vorla/household-shopping', item),
  setShoppingBought: (id: number, bought: boolean) =>
    patch(path`/api/vorla/household-shopping/${id || ''}`, { bought: Boolean(bought) }),
  deleteShoppingItem: (id: number) => remove(path`/api/vorla/household-shopping/${id || ''}`),

  fetchHouseholdOrders: () => read<{ orders: HouseholdOrder[] }>('/api/vorla/household-orders'),
  saveHouseholdOrder: (order: Pick<HouseholdOrder, 'name' | 'note'>) => post('/api/vorla/household-orders', order),
  setHouseholdOrderStatus: (id: number, status: HouseholdOrder['status']) =>
    patch(path`/api/vorla/household-orders/${id || ''}`, { status: asText(status) }),
  deleteHouseholdOrder: (id: number) => remove(path`/api/vorla/household-orders/${id || ''}`),

  fetchHouseholdBills: () => read<HouseholdBills>('/api/vorla/household-bills'),
  saveHouseholdBill: (bill: Pick<HouseholdBill, 'name' | 'amount' | 'dueDate'>) =>
    post('/api/vorla/household-bills', bill),
  setHouseholdBillPaid: (id: number, paid: boolean) =>
    patch(path`/api/vorla/household-bills/${id || ''}`, { paid: Boolean(paid) }),
  deleteHouseholdBill: (id: number) => remove(path`/api/vorla/household-bills/${id || ''}`),

  fetchHealthHabits: () => read<{ habits: HealthHabit[] }>('/api/vorla/health-habits'),
  saveHealthHabit: (habit: Draft<HealthHabit>) => post('/api/vorla/health-habits', habit),
  deleteHealthHabit: (id: number) => remove(path`/api/vorla/health-habits/${id || ''}`),

  fetchHousewifeSummary: () => read<HomemakerSummary>('/api/vorla/housewife-summary'),

  fetchKidsAppointments: () => read<KidsAppointments>('/api/vorla/kids-appointments'),
  /** The platform reminds of an appointment that has a time to come. */
  saveKidsAppointment: (appointment: Draft<KidsAppointment>) =>
    post<{ reminderCreated: boolean }>('/api/vorla/kids-appointments', appointment),
  deleteKidsAppointment: (id: number) => jsonApi(path`/api/vorla/kids-appointments/${id}`, 'DELETE', null),
};

export interface HouseholdBudget {
  /** Null for a month with neither a budget nor an expense. */
  summary: HouseholdBudgetSummary | null;
  expenses: HouseholdExpense[];
}

export interface HouseholdBudgetSummary {
  totalSpent: number;
  totalBudgeted: number;
  /** Below 0 when more was spent than there was. */
  totalRemaining: number;
  categories: HouseholdCategoryLine[];
}

/** A category without a budget has nothing that could remain. */
export interface HouseholdCategoryLine {
  category: string;
  budgeted: number | null;
  spent: number;
  remaining: number | null;
}

export interface HouseholdExpense {
  id: number;
  /** As YYYY-MM-DD. */
  date: string;
  category: string;
  amount: number;
  note: string;
}

export interface ShoppingItem {
  id: number;
  name: string;
  qty: number;
  unit: string;
  bought: boolean;
}

export interface HouseholdOrder {
  id: number;
  name: string;
  note: string;
  status: 'placed' | 'shipped' | 'delivered' | 'cancelled';
}

export interface HouseholdBills {
  bills: HouseholdBill[];
  /** Those that are overdue, or due within a week. */
  alerts: HouseholdBill[];
}

export interface HouseholdBill {
  id: number;
  name: string;
  amount: number;
  /** As YYYY-MM-DD. */
  dueDate: string | null;
  paid: boolean;
  status: 'overdue' | 'soon' | 'ok';
}

export interface HealthHabit {
  id: number;
  name: string;
  kind: 'sleep' | 'health' | 'other';
  /** Of the reminder, as HH:MM. */
  time: string | null;
  note: string;
}

/** What is still open in the household. */
export interface HomemakerSummary {
  ok: boolean;
  shoppingLeft: number;
  billsDue: number;
  ordersOpen: number;
  tasksOpen: number;
}

export interface KidsAppointments {
  ok: boolean;
  appointments: KidsAppointment[];
}

export interface KidsAppointment {
  id: number;
  childName: string;
  title: string;
  /** As YYYY-MM-DD. */
  date: string;
  /** As HH:MM. */
  time?: string;
  note?: string;
}
