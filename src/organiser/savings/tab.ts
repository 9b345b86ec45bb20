import { tabs } from '../../shell/kit/tabs';
import { renderDockPanel } from '../dock';

/** The view of the savings that is open. */
export const savingsTab = tabs(
  {
    refunds: 'savTabRefunds',
    goals: 'savTabGoals',
    bills: 'savTabBills',
    subs: 'savTabSubs',
    compare: 'savTabCompare',
  },
  renderDockPanel,
);
