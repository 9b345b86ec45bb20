import { html } from 'lit-html';
import { type CardHead, cardSection } from '../../shell/kit/card-section';
import { t } from '../../shell/kit/language';
import { signInNote } from '../../shell/kit/sign-in-door';
import { openRoom, type RoomId, rooms } from '../../shell/rooms';
import type { TextKey } from '../../shell/strings';
import { isGuest } from '../../store/roles';
import { ammanDay } from '../../util/time';
import { dayPlan } from './day-plan';
import { healthHabits } from './health-habits';
import { homemakerSummary } from './homemaker-summary';
import { householdBills } from './household-bills';
import { budgetMonth, householdBudget } from './household-budget';
import { householdOrders } from './household-orders';
import { householdShopping } from './household-shopping';
import { importedKnowledge } from './imported-knowledge';
import { inbox } from './inbox';
import { meals } from './meals';
import { quittingPlans } from './quitting-plans';
import { siteCopies } from './site-copies';

/** The user's own day and household, all of it kept on the account. */
const cards = [
  meals,
  quittingPlans,
  dayPlan,
  importedKnowledge,
  siteCopies,
  inbox,
  householdBudget,
  householdShopping,
  householdOrders,
  householdBills,
  healthHabits,
  homemakerSummary,
];

rooms.daily.onOpen = () => {
  if (!isGuest()) for (const card of cards) void card.load();
};
rooms.daily.content = () => html`
  <p class="meta note-box">${t('dailySub')}</p>
  ${isGuest() ? signInNote('dailyGuest') : [cards.map((card) => card.view()), entries()]}`;

function entries() {
  return [
    entry('kidsAppointments', {
      title: 'kidsApptTitle',
      sub: 'kidsApptSub',
      button: 'kidsApptOpenBtn',
      id: 'dailyKidsApptBtn',
    }),
    entry('attendance', { title: 'attTitle', sub: 'attSub', button: 'attOpenBtn', id: 'dailyAttendanceBtn' }),
  ];
}

/** The way into a room that belongs here but fills its own. */
function entry(room: RoomId, { button, id, ...head }: CardHead & { button: TextKey; id: string }) {
  return cardSection(head, html`<button id=${id} class="btn" @click=${() => openRoom(room)}>${t(button)}</button>`);
}

/** For the host app and tools. */
export const dailyDoor = { open: () => openRoom('daily'), today: () => ammanDay(), budgetMonth };
window.BexaroDaily = dailyDoor;
