import type { Review } from '../../../platform/endpoints/records';
import type {
  PlatformArtist,
  PlatformEvent,
  PlatformFlight,
  PlatformHotel,
  PlatformPlace,
} from '../../../platform/endpoints/travel';
import { policies } from '../../../shell/kit/account/account-rows';
import { collection } from '../../../shell/kit/account/collection';
import { once } from '../../../shell/kit/account/once';
import { cameWhole } from '../../../shell/kit/account/tried-again';
import { currentRoom } from '../../../shell/rooms';
import { currentScreen, redrawScreen } from '../../../shell/screens';
import { state } from '../../../store/live-state';
import {
  type TravelArtist,
  type TravelFlight,
  travelArtist,
  travelEvent,
  travelFlight,
  travelHotel,
  travelPlace,
} from '../../../store/records/travel';
import { pick } from '../../../util/record';

/** The user's journeys and outings: on the device first, and on the account. */

const shared = {
  redraw: trvRefresh,
  policy: policies.mirror,
  notes: { created: 'trvSavedLocalOnly', changed: 'trvSavedLocalOnly' },
} as const;

export const flights = collection({
  ...shared,
  list: () => state.travelFlights,
  normalize: travelFlight,
  madeOf: ['flightNumber', 'flightDate', 'origin', 'destination'],
  create: (flight) => window.BexaroPlatform?.saveTravelFlight(flight).then((reply) => reply?.flight),
  changes: {
    status: {
      send: (serverId: number, { statusText }: TravelFlight) =>
        window.BexaroPlatform?.updateTravelFlightStatus(serverId, statusText),
    },
  },
  remove: (serverId) => window.BexaroPlatform?.deleteTravelFlight(serverId),
  pull: () => window.BexaroPlatform?.fetchTravelFlights().then((reply) => reply?.flights),
  fieldsOf: (row: PlatformFlight) =>
    pick(row, 'flightNumber', 'flightDate', 'origin', 'destination', 'statusText', 'note', 'createdAt'),
});

export const hotels = collection({
  ...shared,
  list: () => state.travelHotels,
  normalize: travelHotel,
  madeOf: ['hotelName', 'location', 'checkIn', 'checkOut', 'totalPrice', 'currency', 'source', 'details'],
  create: (hotel) => window.BexaroPlatform?.saveTravelHotel(hotel).then((reply) => reply?.hotel),
  changes: {
    review: {
      send: (serverId: number, _: unknown, decision: Review) =>
        window.BexaroPlatform?.reviewTravelHotel(serverId, decision),
    },
  },
  remove: (serverId) => window.BexaroPlatform?.deleteTravelHotel(serverId),
  pull: () => window.BexaroPlatform?.fetchTravelHotels().then((reply) => reply?.hotels),
  fieldsOf: (row: PlatformHotel) =>
    pick(
      row,
      'hotelName',
      'location',
      'checkIn',
      'checkOut',
      'totalPrice',
      'currency',
      'source',
      'sourceNote',
      'details',
      'status',
      'createdAt',
    ),
});

export const artists = collection({
  ...shared,
  list: () => state.travelArtists,
  normalize: travelArtist,
  madeOf: ['name'],
  create: (artist) => window.BexaroPlatform?.saveTravelArtist(artist).then((reply) => reply?.artist),
  changes: {
    follow: {
      send: (serverId: number, { followed }: TravelArtist) =>
        window.BexaroPlatform?.setTravelArtistFollowed(serverId, followed),
    },
    onSale: { send: (serverId: number) => window.BexaroPlatform?.setTravelArtistOnSale(serverId, true) },
    review: {
      send: (serverId: number, artist: TravelArtist, review: Review) =>
        window.BexaroPlatform?.reviewTravelArtist(serverId, {
          review,
          ...(review === 'approved' && pick(artist, 'seatInfo', 'totalPrice')),
        }),
    },
  },
  remove: (serverId) => window.BexaroPlatform?.deleteTravelArtist(serverId),
  pull: () => window.BexaroPlatform?.fetchTravelArtists().then((reply) => reply?.artists),
  fieldsOf: (row: PlatformArtist) =>
    pick(row, 'name', 'note', 'followed', 'onSale', 'seatInfo', 'totalPrice', 'reviewStatus', 'createdAt'),
});

export const places = collection({
  ...shared,
  list: () => state.travelPlaces,
  normalize: travelPlace,
  madeOf: ['name', 'kind'],
  create: (place) => window.BexaroPlatform?.saveTravelPlace(place).then((reply) => reply?.place),
  changes: {},
  remove: (serverId) => window.BexaroPlatform?.deleteTravelPlace(serverId),
  pull: () => window.BexaroPlatform?.fetchTravelPlaces().then((reply) => reply?.places),
  fieldsOf: (row: PlatformPlace) => pick(row, 'name', 'kind', 'note', 'createdAt'),
});

export const events = collection({
  ...shared,
  list: () => state.travelEvents,
  normalize: travelEvent,
  madeOf: ['title', 'eventDate', 'venue', 'totalPrice'],
  create: (event) => window.BexaroPlatform?.saveTravelEvent(event).then((reply) => reply?.event),
  changes: {
    calendar: {
      send: (serverId: number, _: unknown, checked: 'linked' | 'manual') =>
        window.BexaroPlatform?.setTravelEventCalendar(serverId, { checked, note: '' }),
    },
    review: {
      send: (serverId: number, _: unknown, review: Review) =>
        window.BexaroPlatform?.reviewTravelEvent(serverId, { review }),
    },
  },
  remove: (serverId) => window.BexaroPlatform?.deleteTravelEvent(serverId),
  pull: () => window.BexaroPlatform?.fetchTravelEvents().then((reply) => reply?.events),
  fieldsOf: (row: PlatformEvent) =>
    pick(
      row,
      'title',
      'eventDate',
      'venue',
      'totalPrice',
      'calendarChecked',
      'calendarNote',
      'reviewStatus',
      'createdAt',
    ),
});

/** Brings the account's lists. */
export const syncTravelFromPlatform = once(async () => {
  const came = await Promise.all([flights, hotels, artists, places, events].map((list) => list.pull()));
  return cameWhole(came);
});

/** Draws the room again, where it is open. */
export function trvRefresh(): void {
  if (currentScreen === 'room' && currentRoom === 'travel') redrawScreen();
}
