import { html, nothing } from 'lit-html';
import { t } from '../../../shell/kit/language';
import { openRoom, rooms } from '../../../shell/rooms';
import { travelIsWeekend } from '../../../store/records/travel';
import { isGuest } from '../../../store/roles';
import { trvArtistsCard } from './artists';
import { forgetCheck } from './calendar-check';
import { trvDateToIso } from './dates';
import { trvEventsCard } from './events';
import { trvFlightsCard } from './flights';
import { trvHotelsCard } from './hotels';
import { syncTravelFromPlatform } from './lists';
import { trvMorningCard, trvMorningDigestLocal } from './morning-alert';

/** Journeys and outings that the user notes here, also as a guest and offline. Nothing is looked up, booked or bought. */
rooms.travel.onOpen = () => {
  forgetCheck();
  syncTravelFromPlatform();
};
rooms.travel.content = () => html`
  <p class="meta note-box">${t('trvSub')}</p>
  ${isGuest() ? html`<p class="note empty-note">${t('trvSavedLocalOnly')}</p>` : nothing}
  ${[trvFlightsCard, trvHotelsCard, trvArtistsCard, trvMorningCard, trvEventsCard].map((card) => card())}`;

/** For the host app and tools. */
export const travelDoor = {
  open: () => openRoom('travel'),
  isWeekend: travelIsWeekend,
  dateToIso: trvDateToIso,
  morningDigest: trvMorningDigestLocal,
};
window.BexaroTravel = travelDoor;
