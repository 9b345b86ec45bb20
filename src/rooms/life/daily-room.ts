import { html } from 'lit-html';
import { cardSection } from '../../shell/kit/card-section';
import { t } from '../../shell/kit/language';
import { emptyNote } from '../../shell/kit/rows';
import { openRoom, rooms } from '../../shell/rooms';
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
  ${isGuest() ? emptyNote(t('dailyGuest')) : [cards.map((card) => card.view()), kidsEntry(), attendanceEntry()]}`;

function kidsEntry() {
  return cardSection(
    { title: 'kidsApptTitle', sub: 'kidsApptSub' },
    html`<button id="dailyKidsApptBtn" class="btn main primary" @click=${() => openRoom('kidsAppointments')}>
      ${t('kidsApptOpenBtn')}
    </button>`,
  );
}

function attendanceEntry() {
  return cardSection(
    { title: 'attTitle', sub: 'attSub' },
    html`<button id="dailyAttendanceBtn" class="btn main primary" @click=${() => openRoom('attendance')}>
      ${t('attOpenBtn')}
    </button>`,
  );
}

/** For the host app and tools. */
export const dailyDoor = { open: () => openRoom('daily'), today: () => ammanDay(), budgetMonth };
window.BexaroDaily = dailyDoor;
