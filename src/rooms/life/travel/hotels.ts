import { html, nothing } from 'lit-html';
import type { Review } from '../../../platform/endpoints/records';
import { cardSection } from '../../../shell/kit/card-section';
import { amountField, choiceField, textField } from '../../../shell/kit/form-fields';
import { t } from '../../../shell/kit/language';
import { mixedText } from '../../../shell/kit/mixed-text';
import { dashed, facts } from '../../../shell/kit/row-texts';
import { type TravelHotel, travelHotel } from '../../../store/records/travel';
import { displayDate, isPastDay } from '../../../util/time';
import { hotels } from './lists';
import { closingNote, confirmChange, dayField, nameField, reviewOfTotal, travelForm, travelRows } from './travel-card';

const SOURCES = { user: 'trvSourceUser', documented: 'trvSourceDoc' } as const;
const DECIDED = { approved: 'trvHotelApproved', rejected: 'trvHotelRejected' } as const;

/** Offers of hotels, each with a total on which the user decides. Nothing is booked. */
export const trvHotelsCard = () => cardSection({ title: 'trvHotelsTitle', sub: 'trvHotelsSub' }, [rows(), form.view()]);

const { limits } = travelHotel;
const form = travelForm({
  fields: {
    hotelName: nameField('trvHotelNamePh', limits.hotelName),
    location: textField('trvHotelLocPh', { maxLength: limits.location }),
    checkIn: dayField('trvCheckInPh'),
    checkOut: dayField('trvCheckOutPh'),
    totalPrice: amountField('trvTotalPh', { above: 0, wrong: 'trvSaveFailed', wants: 'wantsAboveZero' }),
    currency: textField('trvCurrencyPh', { maxLength: limits.currency }),
    source: { ...choiceField('briefSource', SOURCES), wide: true },
    details: textField('trvDetailsPh', { maxLength: limits.details }),
  },
  button: 'trvAddHotel',
  keeps: ['source'],
  check: ({ checkIn, checkOut }) =>
    checkIn && checkOut && checkOut < checkIn ? { refused: 'checkOut', wants: 'trvCheckOutWanted' } : undefined,
  add: hotels.add,
});

const rows = travelRows({
  list: hotels,
  empty: 'trvHotelsEmpty',
  isOver: ({ checkOut }) => isPastDay(checkOut),
  row: (hotel: TravelHotel) => ({
    name: hotel.hotelName,
    title: facts(hotel.hotelName, hotel.location),
    details: facts(
      dashed(facts(totalOf(hotel), displayDate(hotel.checkIn)), displayDate(hotel.checkOut)),
      hotel.details,
      t(SOURCES[hotel.source]),
      hotel.status === 'review_approved' && t(DECIDED.approved),
      hotel.status === 'review_rejected' && t(DECIDED.rejected),
    ),
    controls:
      hotel.status === 'draft'
        ? reviewOfTotal(hotel.hotelName, (decision) => trvReviewHotel(hotel, decision))
        : nothing,
  }),
  below: () => closingNote('trvNoBooking'),
});

function totalOf({ totalPrice, currency }: TravelHotel) {
  return html`${t('trvTotalPh')}: ${totalPrice}${currency && html` ${mixedText(currency)}`}`;
}

function trvReviewHotel(hotel: TravelHotel, decision: Review): void {
  const taken = hotels.change(hotel, { status: `review_${decision}` }, 'review', decision);
  void confirmChange(hotel, taken, DECIDED[decision]);
}
