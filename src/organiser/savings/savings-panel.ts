import { html, nothing } from 'lit-html';
import { t } from '../../shell/kit/language';
import { isGuest } from '../../store/roles';
import { panels } from '../dock';
import { renderSavBills } from './bills-tab';
import { renderSavCompare } from './compare-tab';
import { renderSavGoals } from './goals-tab';
import { syncSavingsFromPlatform } from './lists';
import { renderSavRefunds } from './refunds-tab';
import { renderSavSubs } from './subscriptions-tab';
import { savingsTab } from './tab';

const views = {
  refunds: renderSavRefunds,
  goals: renderSavGoals,
  bills: renderSavBills,
  subs: renderSavSubs,
  compare: renderSavCompare,
};

panels.savings.onOpen = syncSavingsFromPlatform;
panels.savings.content = () => html`
  ${isGuest() ? html`<p class="note">${t('savGuest')}</p>` : nothing}
  ${savingsTab.bar()}
  ${views[savingsTab.current]()}`;
