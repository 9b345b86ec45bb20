import { html } from 'lit-html';
import { isTextOf } from '../../../chat/message-text';
import { cardSection } from '../../../shell/kit/card-section';
import { textField } from '../../../shell/kit/form-fields';
import { t } from '../../../shell/kit/language';
import { mixedText } from '../../../shell/kit/mixed-text';
import { recordForm } from '../../../shell/kit/record-form';
import { facts } from '../../../shell/kit/row-texts';
import { rowButton } from '../../../shell/kit/rows';
import { type TravelFlight, travelFlight } from '../../../store/records/travel';
import { displayDate, isPastDay } from '../../../util/time';
import { morningReminder } from '../morning-reminder';
import { offerToEnd } from '../needless-reminders';
import { flights } from './lists';
import { closingNote, confirmChange, dayField, nameField, travelForm, travelRows } from './travel-card';

/** The user's flights. Nothing here knows how a flight really stands: its status is what the user wrote. */
export const trvFlightsCard = () =>
  cardSection({ title: 'trvFlightsTitle', sub: 'trvFlightsSub' }, [rows(), form.view(), reminder.view()]);

const { limits } = travelFlight;
const form = travelForm({
  fields: {
    flightNumber: nameField('trvFlightNumberPh', limits.flightNumber),
    flightDate: dayField('trvFlightDatePh'),
    origin: textField('trvFlightOriginPh', { maxLength: limits.origin }),
    destination: textField('trvFlightDestPh', { maxLength: limits.destination }),
  },
  button: 'trvAddFlight',
  add: flights.add,
});

const reminder = morningReminder({
  label: 'trvReminderTimePh',
  start: '08:00',
  button: 'trvFlightReminder',
  opener: 'trvFlightReminder',
  note: 'trvFlightReminderNote',
  saved: 'trvReminderSaved',
  failed: 'trvReminderFailed',
});

const rows = travelRows({
  list: flights,
  empty: 'trvFlightsEmpty',
  isOver: ({ flightDate }) => isPastDay(flightDate),
  row: (flight: TravelFlight) => ({
    name: flight.flightNumber,
    title: facts(flight.flightNumber, route(flight)),
    details: facts(displayDate(flight.flightDate), t('trvLiveUnavailable'), flight.statusText),
    controls: rowButton(t('trvUpdateStatus'), () => updateStatus(flight), { of: flight.flightNumber }),
  }),
  below: () => closingNote('trvLiveNote'),
  onRemoved: offerToEndReminder,
});

/** Without a flight there is nothing left to check every morning. */
async function offerToEndReminder(): Promise<void> {
  if (flights.records().length > 0) return;
  await offerToEnd({
    among: (daily) => daily.filter(({ note }) => isTextOf('trvFlightReminderNote', note)),
    told: () => t('hhReminderStays', { name: t('trvFlightsTitle') }),
    end: 'hhReminderEnd',
  });
}

function route({ origin, destination }: TravelFlight) {
  if (!origin || !destination) return origin || destination;
  return html`${mixedText(origin)} <span class="onward">←</span> ${mixedText(destination)}`;
}

function updateStatus(flight: TravelFlight): void {
  const { id, statusText } = flight;
  recordForm(
    'trvUpdateStatus',
    { statusText: textField('trvFlightStatusPh', { maxLength: limits.statusText }) },
    (entered) => void confirmChange(flight, flights.change(flight, entered, 'status'), 'trvStatusUpdated'),
    { start: { statusText }, about: id },
  );
}
