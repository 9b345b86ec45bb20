import { html } from 'lit-html';
import { t } from '../../shell/kit/language';
import { emptyNote } from '../../shell/kit/rows';
import { rooms } from '../../shell/rooms';
import { isGuest } from '../../store/roles';
import { householdBills } from './household-bills';
import { householdOrders } from './household-orders';
import { inbox } from './inbox';
import { meals } from './meals';

/** The user's own day and household, all of it kept on the account. */
const cards = [meals, inbox, householdOrders, householdBills];

rooms.daily.onOpen = () => {
  if (!isGuest()) for (const card of cards) void card.load();
};
rooms.daily.content = () => html`
  <p class="meta note-box">${t('dailySub')}</p>
  ${isGuest() ? emptyNote(t('dailyGuest')) : cards.map((card) => card.view())}`;
