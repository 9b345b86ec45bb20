import { parseDay } from '../../util/time';
import { defineRecord, type RecordOf } from './define';
import { amount, amountOrNull, choice, flag, optionalText, text, trimmed } from './fields';

export const travelFlight = defineRecord({
  flightNumber: trimmed(20),
  flightDate: optionalText(),
  origin: text(120),
  destination: text(120),
  statusText: text(200),
  note: text(500),
  liveStatus: () => 'not_available' as const,
});
export type TravelFlight = RecordOf<typeof travelFlight>;

/** A hotel's offer, kept for review before any booking. */
export const travelHotel = defineRecord({
  hotelName: text(120),
  location: text(120),
  checkIn: optionalText(),
  checkOut: optionalText(),
  totalPrice: amount,
  currency: text(10),
  source: choice('user', 'documented'),
  sourceNote: text(500),
  details: text(500),
  status: choice('draft', 'review_approved', 'review_rejected'),
});
export type TravelHotel = RecordOf<typeof travelHotel>;

/** An artist whose concerts the user follows. */
export const travelArtist = defineRecord({
  name: text(120),
  note: text(500),
  followed: (value) => value !== false,
  onSale: flag,
  seatInfo: text(200),
  totalPrice: amountOrNull,
  reviewStatus: choice('none', 'review_approved', 'review_rejected'),
});
export type TravelArtist = RecordOf<typeof travelArtist>;

/** A place or an event that the user noted for the morning digest. */
export const travelPlace = defineRecord({
  name: text(120),
  kind: choice('place', 'event'),
  note: text(500),
});
export type TravelPlace = RecordOf<typeof travelPlace>;

export const travelEvent = defineRecord({
  title: text(120),
  eventDate: optionalText(),
  venue: text(120),
  totalPrice: amountOrNull,
  calendarChecked: choice('none', 'linked', 'manual'),
  calendarNote: text(500),
  reviewStatus: choice('none', 'review_approved', 'review_rejected'),
  isWeekend: (_, event) => travelIsWeekend(event.eventDate),
});
export type TravelEvent = RecordOf<typeof travelEvent>;

/** Whether a day written as YYYY-MM-DD is a Friday or a Saturday. */
export function travelIsWeekend(value: unknown): boolean {
  const weekday = parseDay(value)?.getUTCDay();
  return weekday === 5 || weekday === 6;
}
