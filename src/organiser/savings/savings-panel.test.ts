import { beforeEach, expect, test, vi } from 'vitest';
import { readAgain } from '../../shell/kit/account/opening-reads';
import { t } from '../../shell/kit/language';
import { byId } from '../../shell/kit/page';
import { noteAccountChange } from '../../store/account';
import { replaceState, state } from '../../store/live-state';
import { owned } from '../../store/owner';
import { savingsComparison } from '../../store/records/savings';
import { blankState, migrate } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { fillIn, tap } from '../../testing/dock-panel';
import { showPage } from '../../testing/page';
import { settled } from '../../testing/settled';
import { answer, asked, slowPlatform } from '../../testing/slow-platform';
import { MINUTE_MS } from '../../util/time';
import { setDock } from '../dock';
import './savings-panel';

beforeEach(() => {
  showPage();
  replaceState(blankState());
  signInAs('a@example.com');
  noteAccountChange();
  setDock('chat');
  slowPlatform();
});

const rows = {
  fetchSavingsPurchases: { purchases: [{ id: 1, name: 'ثلاجة', price: 300 }] },
  fetchSavingsRefunds: { refunds: [{ id: 2, purchaseId: 1, oldPrice: 300, newPrice: 250 }] },
  fetchSavingsGoals: { goals: [{ id: 3, title: 'عمرة', targetAmount: 900, savedAmount: 50 }] },
  fetchSavingsBills: { bills: [{ id: 4, provider: 'زين', monthlyAmount: 30 }] },
  fetchSavingsSubscriptions: { subscriptions: [{ id: 5, name: 'Netflix', amount: 7 }] },
  fetchSavingsComparisons: { comparisons: [{ id: 6, title: 'غسالة' }] },
};
type Pull = keyof typeof rows;
const pulls = Object.keys(rows) as Pull[];

test.each([
  [pulls, pulls.toReversed()],
  [pulls.toReversed(), pulls],
  [['fetchSavingsRefunds', 'fetchSavingsComparisons', 'fetchSavingsPurchases', ...pulls.slice(2, 5)], pulls.toSorted()],
] as [Pull[], Pull[]][])('whatever answers first, each part hangs on its record: %s', async (first, second) => {
  setDock('savings');
  for (const pull of first) await answer(pull, rows[pull]);
  await answer('fetchSavingsExpenses', { expenses: [] });
  await answer('fetchSavingsBillCompare', { plans: [] });
  await answer('fetchSavingsComparisonDetail', { options: [] });
  expect(state.savingsRefunds[0]?.purchaseId).toBe(state.savingsPurchases[0]?.id);
  await fillIn('savings', 'savTabGoals', 'savAddExpense', { svCat: 'مطاعم', svAmt: '١٢٫٥' });
  expect(await answer('saveSavingsExpense', { expense: { id: 7 } })).toEqual([3, { category: 'مطاعم', amount: 12.5 }]);
  await fillIn('savings', 'savTabBills', 'savAddPlan', { svProv: 'Orange', svMon: '20' });
  await answer('saveSavingsPlan', { plan: { id: 8 } });
  await fillIn('savings', 'savTabCompare', 'savAddOption', { svName: 'LG', svPrice: '299' });
  await answer('saveSavingsComparisonOption', new Error('offline'));
  await answer('fetchSavingsComparisons', new Error('offline'));
  await fillIn('savings', 'savTabRefunds', 'savCheckPrice', { svCur: '200' });
  const refund = { id: 9, purchaseId: 1, oldPrice: 300, newPrice: 200 };
  await answer('checkSavingsPriceDrop', { drop: true, refund });

  replaceState(migrate(JSON.parse(JSON.stringify(state))));
  noteAccountChange();
  setDock('savings');
  const refunds = [refund, ...rows.fetchSavingsRefunds.refunds];
  for (const pull of second) await answer(pull, pull === 'fetchSavingsRefunds' ? { refunds } : rows[pull]);
  // The option may have arrived after all, and has not.
  await answer('fetchSavingsComparisonDetail', { options: [] });
  expect(await answer('saveSavingsComparisonOption', { option: { id: 10 } })).toMatchObject([6, { name: 'LG' }]);
  await answer('fetchSavingsExpenses', { expenses: [{ id: 7, category: 'مطاعم', amount: 12.5 }] });
  await answer('fetchSavingsBillCompare', { plans: [{ id: 8, provider: 'Orange', monthlyAmount: 20 }] });
  expect(asked).toEqual([]);
  const { savingsPurchases, savingsGoals, savingsBills, savingsComparisons } = state;
  expect(state.savingsRefunds.map(({ purchaseId }) => purchaseId)).toEqual([
    savingsPurchases[0]?.id,
    savingsPurchases[0]?.id,
  ]);
  expect(state.savingsExpenses).toMatchObject([{ savingsGoalId: savingsGoals[0]?.id, serverId: 7 }]);
  expect(state.savingsPlans).toMatchObject([{ billId: savingsBills[0]?.id, serverId: 8 }]);
  expect(savingsComparisons).toMatchObject([{ options: [{ name: 'LG', serverId: 10 }] }]);
});

test('a pull that failed is tried again when the panel opens, and one that worked is not', async () => {
  for (const reply of [new Error('offline'), undefined]) {
    setDock('chat');
    setDock('savings');
    for (const pull of pulls) await answer(pull, reply ?? rows[pull]);
    if (reply) expect(byId('toast').textContent).toContain(t('savSyncFailed'));
  }
  await answer('fetchSavingsExpenses', { expenses: [{ id: 7, category: 'مطاعم', amount: 12.5 }] });
  await answer('fetchSavingsBillCompare', { plans: [{ id: 8, provider: 'Orange', monthlyAmount: 20 }] });
  await answer('fetchSavingsComparisonDetail', { options: [{ id: 9, name: 'LG', price: 299 }] });
  expect(state.savingsExpenses).toMatchObject([{ savingsGoalId: state.savingsGoals[0]?.id, serverId: 7 }]);
  expect(state.savingsPlans).toMatchObject([{ billId: state.savingsBills[0]?.id, serverId: 8 }]);
  expect(state.savingsComparisons).toMatchObject([{ options: [{ name: 'LG', serverId: 9 }] }]);
  setDock('chat');
  setDock('savings');
  await settled();
  expect(asked).toEqual([]);
});

test('a return to the panel reads the lists again, and what hangs on their records only of new ones and those on view', async () => {
  setDock('savings');
  for (const pull of pulls) await answer(pull, rows[pull]);
  await answer('fetchSavingsExpenses', { expenses: [] });
  await answer('fetchSavingsBillCompare', { plans: [] });
  await answer('fetchSavingsComparisonDetail', { options: [] });
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + MINUTE_MS });
  readAgain();
  const goals = [{ id: 30, title: 'سيارة', targetAmount: 5000 }, ...rows.fetchSavingsGoals.goals];
  for (const pull of pulls) await answer(pull, pull === 'fetchSavingsGoals' ? { goals } : rows[pull]);
  expect(asked.map(({ name, sent }) => [name, ...sent])).toEqual([['fetchSavingsExpenses', 30]]);
  await answer('fetchSavingsExpenses', { expenses: [] });

  tap('savTabGoals');
  vi.setSystemTime(Date.now() + MINUTE_MS);
  readAgain();
  for (const pull of pulls) await answer(pull, pull === 'fetchSavingsGoals' ? { goals } : rows[pull]);
  await answer('fetchSavingsExpenses', { expenses: [{ id: 7, category: 'مطاعم', amount: 12.5 }] });
  vi.useRealTimers();
  expect(byId('dockPanel').textContent).toContain('مطاعم');
});

test('what is done to a record before the account has it follows, in its order', async () => {
  await fillIn('savings', 'savTabGoals', 'savAddGoal', { svTitle: 'عمرة', svTarget: '1,250' });
  await fillIn('savings', 'savTabGoals', 'savDeposit', { svDep: '12,5' });
  await fillIn('savings', 'savTabGoals', 'savDeposit', { svDep: '0.1' });
  await answer('saveSavingsGoal', { goal: { id: 3 } });
  expect(await answer('depositSavingsGoal', {})).toEqual([3, 12.5]);
  expect(await answer('depositSavingsGoal', {})).toEqual([3, 0.1]);
  expect(byId('dockPanel').textContent).toContain('12.6 / 1250');
  await fillIn('savings', 'savTabSubs', 'savAddSub', { svName: 'Netflix', svAmt: '7', svLast: '٠١/٠٢/٢٠٢٠' });
  expect(byId('dockPanel').textContent).toContain(t('savForgotten'));
  tap('savCancelRequest');
  tap('savConfirmCancelled');
  document.querySelector<HTMLElement>('.modal .danger')?.click();
  await answer('saveSavingsSubscription', { subscription: { id: 5 } });
  expect(await answer('updateSavingsSubscription', {})).toEqual([5, { status: 'cancel_requested' }]);
  expect(await answer('updateSavingsSubscription', {})).toEqual([5, { status: 'cancelled', confirmCancelled: true }]);
});

test('a guest’s prices are compared on the device, and the review asks nobody', async () => {
  signInAs('');
  await fillIn('savings', 'savTabRefunds', 'savAddPurchase', { svName: 'Nike', svPrice: '20' });
  await fillIn('savings', 'savTabRefunds', 'savCheckPrice', { svCur: '20' });
  expect(state.savingsRefunds).toEqual([]);
  await fillIn('savings', 'savTabRefunds', 'savCheckPrice', { svCur: '15.5' });
  tap('savReviewApprove');
  const [purchase] = state.savingsPurchases;
  expect(state.savingsRefunds).toMatchObject([
    { purchaseId: purchase?.id, savedAmount: 4.5, status: 'review_approved' },
  ]);
  expect(byId('dockPanel').textContent).toContain(t('savRefundApproved'));
  await settled();
  expect(asked).toEqual([]);
});

test('a bill’s draft stands in its form again, whether it was sent or not, and a bill of the device has none', async () => {
  const draft = { svDraft: 'عندي عرض أفضل' };
  await fillIn('savings', 'savTabBills', 'savAddBill', { svProv: 'زين', svMon: '30' });
  tap('savDraft');
  expect(document.querySelector('.modal')?.textContent).toContain(t('savDraftNeedsAccount'));
  document.querySelector<HTMLElement>('.modal .main')?.click();
  await answer('saveSavingsBill', { bill: { id: 4 } });
  await fillIn('savings', 'savTabBills', 'savDraft', draft);
  await answer('saveSavingsDraft', new Error('offline'));
  expect(byId('toast').textContent).toContain(t('genericFailNote'));
  await fillIn('savings', 'savTabBills', 'savDraft', {});
  expect(await answer('saveSavingsDraft', {})).toEqual([4, { text: draft.svDraft }]);
  expect(byId('toast').textContent).toContain(t('savDraftSaved'));
  replaceState(migrate(JSON.parse(JSON.stringify(state))));
  await fillIn('savings', 'savTabBills', 'savDraft', {});
  expect(await answer('saveSavingsDraft', {})).toEqual([4, { text: draft.svDraft }]);
  await fillIn('savings', 'savTabBills', 'savDraft', { svDraft: '' });
  expect(await answer('saveSavingsDraft', { draft: { text: 'هل لديكم عرض أفضل؟' } })).toEqual([4, {}]);
  await fillIn('savings', 'savTabBills', 'savDraft', {});
  expect(await answer('saveSavingsDraft', {})).toEqual([4, { text: 'هل لديكم عرض أفضل؟' }]);
});

test('the fourth offer shows when it is asked for, and only below its own comparison', async () => {
  const options = ['Leaders', 'Smart Buy', 'City Mall', 'City Phones'].map((seller) => ({ name: 'iPhone 15', seller }));
  const titles = ['لأمي', 'لأبي'];
  state.savingsComparisons = titles.map((title) =>
    owned(savingsComparison({ title, options: structuredClone(options) })),
  );
  setDock('savings');
  tap('savTabCompare');
  const shown = () => byId('dockPanel').querySelectorAll('.part-row').length;
  expect(shown()).toBe(6);
  document.querySelector<HTMLElement>('[aria-label$=": لأبي"].bare')?.click();
  expect(shown()).toBe(7);
});
