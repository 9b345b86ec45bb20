import { nothing } from 'lit-html';
import type { Review } from '../../../platform/endpoints/records';
import { cardSection } from '../../../shell/kit/card-section';
import { textField } from '../../../shell/kit/form-fields';
import { t } from '../../../shell/kit/language';
import { facts } from '../../../shell/kit/row-texts';
import { rowButton } from '../../../shell/kit/rows';
import { type TravelEvent, travelEvent } from '../../../store/records/travel';
import { displayDate, isPastDay } from '../../../util/time';
import { CALENDAR, calendarResult, trvCheckCalendar } from './calendar-check';
import { events } from './lists';
import {
  closingNote,
  confirmChange,
  dayField,
  nameField,
  reviewOfTotal,
  totalField,
  totalText,
  travelForm,
  travelRows,
} from './travel-card';

const DECIDED = { approved: 'trvEventApproved', rejected: 'trvEventRejected' } as const;

/** Events for which the user has a look at the calendar, and then at the total. Nothing is bought. */
export const trvEventsCard = () => cardSection({ title: 'trvEventsTitle', sub: 'trvEventsSub' }, [rows(), form.view()]);

const form = travelForm({
  fields: {
    title: nameField('trvEventTitlePh', travelEvent.limits.title),
    eventDate: dayField('trvEventDatePh', { required: true }),
    venue: textField('trvVenuePh', { maxLength: travelEvent.limits.venue }),
    totalPrice: totalField,
  },
  button: 'trvAddEvent',
  add: events.add,
});

const rows = travelRows({
  list: events,
  empty: 'trvEventsEmpty',
  isOver: ({ eventDate }) => isPastDay(eventDate),
  row: (event: TravelEvent) => ({
    name: event.title,
    title: event.title,
    details: facts(
      displayDate(event.eventDate),
      t(event.isWeekend ? 'trvWeekend' : 'trvNotWeekend'),
      event.venue,
      totalText(event),
      t(CALENDAR[event.calendarChecked]),
      event.reviewStatus === 'review_approved' && t(DECIDED.approved),
      event.reviewStatus === 'review_rejected' && t(DECIDED.rejected),
    ),
    controls: [
      rowButton(t('trvCheckCalendar'), () => void trvCheckCalendar(event), { of: event.title }),
      event.reviewStatus === 'none'
        ? reviewOfTotal(event.title, (decision) => trvReviewEvent(event, decision))
        : nothing,
    ],
  }),
  below: () => [calendarResult(), closingNote('trvNoPurchase')],
});

function trvReviewEvent(event: TravelEvent, decision: Review): void {
  const taken = events.change(event, { reviewStatus: `review_${decision}` }, 'review', decision);
  void confirmChange(event, taken, DECIDED[decision]);
}
