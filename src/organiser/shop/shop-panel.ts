import { html, nothing } from 'lit-html';
import { once } from '../../shell/kit/account/once';
import { cameWhole } from '../../shell/kit/account/tried-again';
import { t } from '../../shell/kit/language';
import { tabs } from '../../shell/kit/tabs';
import { isGuest } from '../../store/roles';
import { panels, renderDockPanel } from '../dock';
import { renderShpCompare } from './compare-tab';
import { renderShpInsurance } from './insurance-tab';
import { listings, outfits, pickups, policies, pullComparisons, roomItems, rooms } from './lists';
import { renderShpMarket } from './market-tab';
import { pullProfile } from './profile';
import { renderShpProfile } from './profile-tab';
import { renderShpRoom } from './room-tab';

const dockShopTab = tabs(
  {
    profile: 'shpTabProfile',
    compare: 'shpTabCompare',
    market: 'shpTabMarket',
    insurance: 'shpTabInsurance',
    room: 'shpTabRoom',
  },
  renderDockPanel,
);

const views = {
  profile: renderShpProfile,
  compare: renderShpCompare,
  market: renderShpMarket,
  insurance: renderShpInsurance,
  room: renderShpRoom,
};

/** Brings what the account holds and the device does not. */
const syncShopFromPlatform = once(async () => {
  const lists = [outfits, listings, pickups, policies, rooms, roomItems];
  const came = await Promise.all([pullProfile(), pullComparisons(), ...lists.map((list) => list.pull())]);
  return cameWhole(came);
});

panels.shop.onOpen = syncShopFromPlatform;
panels.shop.content = () => html`
  ${isGuest() ? html`<p class="note">${t('shpGuest')}</p>` : nothing}
  ${dockShopTab.bar()}
  ${views[dockShopTab.current]()}`;
