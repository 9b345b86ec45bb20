/*
 * Keeps an account's flights, hotels, artists, places and weekend events, each in a table of its
 * own. `kinds` describes every sort once, with its table, path, reply keys and field readers, and
 * the helpers for listing, adding and removing make their routes from that description. Changes to
 * a single aspect, such as a flight's status or an artist's follow mark, have routes of their own
 * that take only the fields named there.
 */
import type {
  PlatformArtist,
  PlatformEvent,
  PlatformFlight,
  PlatformHotel,
  PlatformPlace,
} from '../../../src/platform/endpoints/travel';
import { travelArtist, travelEvent, travelFlight, travelHotel, travelPlace } from '../../../src/store/records/travel';
import { ammanDay } from '../../../src/util/time';
import { adding, changing, listing, removing, review, reviewing } from '../collection';
import { deviceFields } from '../device-fields';
import { type Feature, get, patch } from '../feature';
import { flag, needed, oneOf, price, readChanges, readFields, trimmed } from '../fields';
import { table } from '../records';

const flights = table<PlatformFlight>('flights');
const hotels = table<PlatformHotel>('hotels');
/**
 * A review stores its word with `review_` in front. The seat and the price change only when the
 * body brings them; a price below 0 or above 1,000,000,000 is then stored as null.
 */
const artists = table<PlatformArtist>('artists');
/**
 * Served twice: as the plain list, and in the morning digest together with today's day in Amman.
 */
const places = table<PlatformPlace>('travel-places');
const events = table<PlatformEvent>('weekend-events');

const path = '/api/vorla/travel';
/**
 * Trimming comes before the check, so a name of nothing but spaces is refused. A longer one is cut
 * to 120 characters.
 */
const name = needed(trimmed(120));

/**
 * In `fields`, the needed reader stands after the spread so that it wins over a reader of the same
 * name from `deviceFields`. Turned round, a record could be added without its name or flight
 * number.
 */
const kinds = {
  flights: {
    table: flights,
    path: `${path}/flights`,
    list: 'flights',
    newestFirst: true,
    item: 'flight',
    fields: { ...deviceFields(travelFlight, 'liveStatus'), flightNumber: needed(trimmed(20)) },
  },
  hotels: {
    table: hotels,
    path: `${path}/hotels`,
    list: 'hotels',
    newestFirst: true,
    item: 'hotel',
    fields: { ...deviceFields(travelHotel), hotelName: name },
  },
  artists: {
    table: artists,
    path: `${path}/artists`,
    list: 'artists',
    newestFirst: true,
    item: 'artist',
    fields: { ...deviceFields(travelArtist), name },
  },
  places: {
    table: places,
    path: `${path}/places`,
    list: 'places',
    newestFirst: true,
    item: 'place',
    fields: { ...deviceFields(travelPlace), name },
  },
  events: {
    table: events,
    path: `${path}/weekend-events`,
    list: 'events',
    newestFirst: true,
    item: 'event',
    fields: { ...deviceFields(travelEvent, 'isWeekend'), title: name },
  },
};

/** The account's journeys and outings. Nothing is booked here. */
export const travelFeatures: Feature[] = [
  ...[listing(kinds.flights), adding(kinds.flights), removing(kinds.flights)],
  changing({
    table: flights,
    path: `${path}/flights/:id/status`,
    item: 'flight',
    fields: { statusText: trimmed(200) },
  }),

  ...[listing(kinds.hotels), adding(kinds.hotels), removing(kinds.hotels)],
  reviewing(kinds.hotels.path, hotels, 'status'),

  ...[listing(kinds.artists), adding(kinds.artists), removing(kinds.artists)],
  changing({ table: artists, path: `${path}/artists/:id/follow`, item: 'artist', fields: { followed: flag } }),
  changing({ table: artists, path: `${path}/artists/:id/on-sale`, item: 'artist', fields: { onSale: flag } }),
  patch(`${kinds.artists.path}/:id/review`, ({ mine, param, body }) => ({
    artist: Object.assign(
      mine(artists).get(param('id')),
      { reviewStatus: `review_${readFields(body, { review }).review}` },
      readChanges(body, { seatInfo: trimmed(200), totalPrice: price }),
    ),
  })),

  ...[listing(kinds.places), adding(kinds.places), removing(kinds.places)],
  get<{ date: string; places: PlatformPlace[] }>(`${path}/morning-digest`, ({ mine }) => ({
    date: ammanDay(),
    places: mine(places).all(),
  })),

  ...[listing(kinds.events), adding(kinds.events), removing(kinds.events)],
  patch(`${kinds.events.path}/:id/calendar`, ({ mine, param, body }) => {
    // Anything but the two words reads as undefined, which `needed` refuses with 400. This happens
    // before the event is looked up, so a refused request changes nothing.
    const { checked, note } = readFields(body, {
      checked: needed(oneOf(['linked', 'manual'], undefined)),
      note: trimmed(500),
    });
    // Both values are replaced each time: a request without a note empties the one kept before.
    return { event: Object.assign(mine(events).get(param('id')), { calendarChecked: checked, calendarNote: note }) };
  }),
  reviewing(kinds.events.path, events, 'reviewStatus'),
];
