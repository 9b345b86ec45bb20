/*
 * Puts the room together from cards that share one register. Opening the room loads the register
 * through remoteView, and the cards draw from its source, so they see the same reply. A new read
 * also clears what the three look-up cards had found.
 */
import { html } from 'lit-html';
import { t } from '../../../shell/kit/language';
import { remoteView } from '../../../shell/kit/remote-view';
import { rooms } from '../../../shell/rooms';
import { redrawScreen } from '../../../shell/screens';
import { analytics } from './analytics';
import { corrections } from './corrections';
import { employeeFollowup } from './employee-followup';
import { employees } from './employees';
import { periodicReports } from './periodic-reports';
import { professionAnalysis } from './profession-analysis';
import { type Register, readRegister } from './register';
import { workPolicy } from './work-policy';
import { workRecords } from './work-records';

/**
 * Must stand before the cards, which take its source at once. Its own functions name cards
 * declared further down, which works only because they run later.
 */
const register = remoteView<Register>({
  read() {
    // What was looked up before may be wrong by now.
    for (const card of lookUps) card.forget();
    return readRegister();
  },
  content: (): unknown => [
    records.map((card) => card.view()),
    reports.view(),
    analytics(register.source),
    followup.view(),
    profession.view(),
  ],
  guestNote: 'attGuest',
  failed: 'attLoadFailed',
  loading: 'accountLoading',
  redraw: redrawScreen,
});

const records = [employees, workRecords, workPolicy, corrections].map((card) => card(register.source));
const reports = periodicReports(register.source);
const followup = employeeFollowup(register.source);
const profession = professionAnalysis(register.source);
/**
 * A card that keeps a result of its own belongs in this list, or that result would outlive the
 * next read.
 */
const lookUps = [reports, followup, profession];

/** A manager's register: who works there, when they came and went, and what the platform counts from it. */
rooms.attendance.onOpen = register.load;
rooms.attendance.content = () => html`
  <p class="meta note-box">${t('attSub')}</p>
  ${register.view()}`;
