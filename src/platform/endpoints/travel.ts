/*
 * Gives one function per request for flights, hotels, artists, places and events, and derives the
 * reply types from the store's records. Creations go through slowPost and hand back the new
 * record, whose platform id the later patch and remove calls need. Changes are split into narrow
 * addresses such as status, follow or calendar, so one call touches one aspect of a record. No
 * state is held between calls.
 */
import type { TravelArtist, TravelEvent, TravelFlight, TravelHotel, TravelPlace } from '../../store/records/travel';
import { path } from '../path';
import { patch, read, remove, slowPost } from '../request';
import type { OnPlatform, Review } from './records';

/** The user's journeys and outings. */
export const travel = {
  fetchTravelFlights: () => read<{ flights: PlatformFlight[] }>('/api/vorla/travel/flights'),
  saveTravelFlight: (flight: Pick<TravelFlight, 'flightNumber' | 'flightDate' | 'origin' | 'destination'>) =>
    slowPost<{ flight: PlatformFlight }>('/api/vorla/travel/flights', flight),
  // Sends free text under the name statusText. The flight type below has no liveStatus, so that
  // field of the store's record cannot be filled from a fetched flight.
  updateTravelFlightStatus: (serverId: number, statusText: string) =>
    patch(path`/api/vorla/travel/flights/${serverId}/status`, { statusText }),
  deleteTravelFlight: (serverId: number) => remove(path`/api/vorla/travel/flights/${serverId}`),

  fetchTravelHotels: () => read<{ hotels: PlatformHotel[] }>('/api/vorla/travel/hotels'),
  saveTravelHotel: (
    hotel: Pick<
      TravelHotel,
      'hotelName' | 'location' | 'checkIn' | 'checkOut' | 'totalPrice' | 'currency' | 'source' | 'details'
    >,
  ) => slowPost<{ hotel: PlatformHotel }>('/api/vorla/travel/hotels', hotel),
  // Takes the bare review and wraps it, whereas the reviews of artists and events expect an object
  // that already holds it under review.
  reviewTravelHotel: (serverId: number, review: Review) =>
    patch(path`/api/vorla/travel/hotels/${serverId}/review`, { review }),
  deleteTravelHotel: (serverId: number) => remove(path`/api/vorla/travel/hotels/${serverId}`),

  fetchTravelArtists: () => read<{ artists: PlatformArtist[] }>('/api/vorla/travel/artists'),
  saveTravelArtist: (artist: Pick<TravelArtist, 'name'>) =>
    slowPost<{ artist: PlatformArtist }>('/api/vorla/travel/artists', artist),
  // Following and being on sale are separate flags with separate addresses; setting one sends
  // nothing about the other.
  setTravelArtistFollowed: (serverId: number, followed: boolean) =>
    patch(path`/api/vorla/travel/artists/${serverId}/follow`, { followed }),
  setTravelArtistOnSale: (serverId: number, onSale: boolean) =>
    patch(path`/api/vorla/travel/artists/${serverId}/on-sale`, { onSale }),
  // The object goes out as the whole body, so seat details and a total price can travel with the
  // review in one request. Both may be left out.
  reviewTravelArtist: (
    serverId: number,
    review: { review: Review } & Partial<Pick<TravelArtist, 'seatInfo' | 'totalPrice'>>,
  ) => patch(path`/api/vorla/travel/artists/${serverId}/review`, review),
  deleteTravelArtist: (serverId: number) => remove(path`/api/vorla/travel/artists/${serverId}`),

  fetchTravelPlaces: () => read<{ places: PlatformPlace[] }>('/api/vorla/travel/places'),
  saveTravelPlace: (place: Pick<TravelPlace, 'name' | 'kind'>) =>
    slowPost<{ place: PlatformPlace }>('/api/vorla/travel/places', place),
  deleteTravelPlace: (serverId: number) => remove(path`/api/vorla/travel/places/${serverId}`),
  // No reply type is named, so a caller cannot rely on the compiler for the digest's shape.
  fetchTravelMorningDigest: () => read('/api/vorla/travel/morning-digest'),

  fetchTravelEvents: () => read<{ events: PlatformEvent[] }>('/api/vorla/travel/weekend-events'),
  saveTravelEvent: (event: Pick<TravelEvent, 'title' | 'eventDate' | 'venue' | 'totalPrice'>) =>
    slowPost<{ event: PlatformEvent }>('/api/vorla/travel/weekend-events', event),
  // Records how the calendar was checked, linked or manual, with a note, which must be given even
  // if it is empty.
  setTravelEventCalendar: (serverId: number, look: { checked: 'linked' | 'manual'; note: string }) =>
    patch(path`/api/vorla/travel/weekend-events/${serverId}/calendar`, look),
  reviewTravelEvent: (serverId: number, review: { review: Review }) =>
    patch(path`/api/vorla/travel/weekend-events/${serverId}/review`, review),
  deleteTravelEvent: (serverId: number) => remove(path`/api/vorla/travel/weekend-events/${serverId}`),
};

export type PlatformFlight = Omit<OnPlatform<TravelFlight>, 'liveStatus'>;
export type PlatformHotel = OnPlatform<TravelHotel>;
export type PlatformArtist = OnPlatform<TravelArtist>;
export type PlatformPlace = OnPlatform<TravelPlace>;
/**
 * The reply type lacks isWeekend, so code that turns a fetched event into a store record has to
 * supply it.
 */
export type PlatformEvent = Omit<OnPlatform<TravelEvent>, 'isWeekend'>;
