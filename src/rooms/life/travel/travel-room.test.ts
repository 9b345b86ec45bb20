/*
 * Drives the travel room through its page, as a user would, against a platform whose requests wait
 * until the test answers them. `enter` and `tap` fill in forms and press buttons, `answer` settles
 * a waiting request by name and gives back what was sent with it, and `asked` holds the requests
 * still waiting. Because the test picks the order of answers, it can let them come late, fail, or
 * arrive after another account has signed in. The checks then read the room's text, the toast and
 * the stored state.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { t } from '../../../shell/kit/language';
import { byId } from '../../../shell/kit/page';
import { openRoom } from '../../../shell/rooms';
import type { TextKey } from '../../../shell/strings';
import { noteAccountChange } from '../../../store/account';
import { replaceState, state } from '../../../store/live-state';
import { blankState, migrate } from '../../../store/state-fields';
import { signInAs } from '../../../testing/account';
import { showPage } from '../../../testing/page';
import { settled } from '../../../testing/settled';
import { answer, asked, slowPlatform } from '../../../testing/slow-platform';
import './travel-room';

beforeEach(() => {
  showPage();
  replaceState(blankState());
  use('a@example.com');
  slowPlatform();
});

/**
 * Both steps are needed for a switch: the first changes who is signed in, the second announces it
 * to the code that compares accounts across a wait.
 */
function use(email: string): void {
  signInAs(email);
  noteAccountChange();
}

/**
 * Runs of white space become one space, so that line breaks in the templates do not break a
 * comparison.
 */
const text = () => byId('roomBody').textContent?.replace(/\s+/g, ' ');
const toasted = () => document.querySelector('#toast span')?.textContent ?? '';
const field = (id: string) => byId(id) as HTMLInputElement;

async function enter(form: TextKey, typed: Record<string, string>): Promise<void> {
  // Waits until the button accepts a press, since an earlier entry may still be on its way.
  await vi.waitFor(() => expect(byId(form).ariaDisabled).toBe('false'));
  // Fields that are not named keep what they hold. An empty object therefore sends the form as it
  // stands, with the values it kept from the last time.
  for (const [name, value] of Object.entries(typed)) field(`${form}Form-${name}`).value = value;
  byId(form).click();
  await settled();
}

/** Taps the button of that name in the row, or else anywhere in the room. */
function tap(label: string, row = ''): void {
  const places = row ? [...document.querySelectorAll('#roomBody .list-row')] : [byId('roomBody')];
  const buttons = places
    .filter((place) => place.querySelector('b')?.textContent?.includes(row) || !row)
    .flatMap((place) => [...place.querySelectorAll('button')]);
  // The label must match the whole text or the whole aria label, and the first match is pressed.
  // Without a row, that is the first such button in the room.
  const button = buttons.find(({ textContent, ariaLabel }) => [textContent?.trim(), ariaLabel].includes(label));
  if (!button) throw new Error(`No button «${label}» at «${row}»`);
  button.click();
}

/**
 * Keyed by the request that fetches each list. The ids differ across the lists, so an id that is
 * sent later tells which record was meant.
 */
const onAccount = {
  fetchTravelFlights: { flights: [{ id: 1, flightNumber: 'RJ100' }] },
  fetchTravelHotels: { hotels: [{ id: 2, hotelName: 'البتراء', totalPrice: 90 }] },
  fetchTravelArtists: { artists: [{ id: 3, name: 'فيروز' }] },
  fetchTravelPlaces: { places: [{ id: 4, name: 'جارا', kind: 'event' }] },
  fetchTravelEvents: { events: [{ id: 5, title: 'جرش', eventDate: '2099-01-02' }] },
};
type Pull = keyof typeof onAccount;
const pulls = Object.keys(onAccount) as Pull[];

async function openWithRows(order = pulls): Promise<void> {
  openRoom('travel');
  for (const pull of order) await answer(pull, onAccount[pull]);
}

// Three orders of the same five answers: as declared, reversed, and by name, which begins with the
// artists and ends with the places.
test.each([[pulls], [pulls.toReversed()], [pulls.toSorted()]])(
  'nothing is lost, doubled or another’s, whatever answers first: %s',
  async (order) => {
    openRoom('travel');
    await enter('trvAddFlight', { flightNumber: 'TK815', flightDate: '٣/٧/2026' });
    // Typed but not saved: the redraws that the answers cause must leave it in the field.
    field('trvAddHotelForm-details').value = 'مع الإفطار';
    for (const pull of order) await answer(pull, onAccount[pull]);
    expect(field('trvAddHotelForm-details').value).toBe('مع الإفطار');
    tap(t('trvReviewApprove'), 'البتراء');
    tap(`${t('del')}: فيروز`, 'فيروز');
    tap(`${t('del')}: جارا`, 'جارا');
    // Of the three changes just made, this one alone reaches the account before the other user
    // signs in. The approval and the deleted place are still waiting.
    await answer('deleteTravelArtist', {});

    use('b@example.com');
    openRoom('travel');
    for (const pull of pulls) await answer(pull, {});
    expect(text()).not.toMatch(/TK815|RJ100|البتراء|فيروز|جارا|جرش/);
    // The flight was saved by the first user and is answered while the second is signed in. Its
    // day was typed as ٣/٧/2026 and goes out as 2026-07-03.
    expect(await answer('saveTravelFlight', { flight: { id: 6 } })).toMatchObject([{ flightDate: '2026-07-03' }]);
    await answer('reviewTravelHotel', new Error('offline'));
    await answer('deleteTravelPlace', new Error('offline'));

    // A restart in small: what cannot be written as JSON is lost here, so the two unsent changes
    // must be part of the stored state to survive.
    replaceState(migrate(JSON.parse(JSON.stringify(state))));
    use('a@example.com');
    openRoom('travel');
    const flights = [
      { id: 6, flightNumber: 'TK815', flightDate: '2026-07-03' },
      ...onAccount.fetchTravelFlights.flights,
    ];
    // The account has since learned of the flight, now number 6, and of the deleted artist. It
    // still lists the place and the undecided hotel, because those two requests failed.
    const now = { ...onAccount, fetchTravelFlights: { flights }, fetchTravelArtists: { artists: [] } };
    for (const pull of order.toReversed()) await answer(pull, now[pull]);
    // The old rows undo nothing of what the account has not heard of.
    expect(await answer('reviewTravelHotel', {})).toEqual([2, 'approved']);
    expect(await answer('deleteTravelPlace', {})).toEqual([4]);
    // Nothing else may be waiting: a second save of the flight, for instance, would show up here.
    expect(asked).toEqual([]);
    expect(state.travelFlights.map(({ flightNumber }) => flightNumber)).toEqual(['TK815', 'RJ100']);
    expect(state.travelHotels).toMatchObject([{ status: 'review_approved', serverId: 2 }]);
    expect([state.travelArtists, state.travelPlaces]).toEqual([[], []]);
    expect(state.travelEvents).toMatchObject([{ title: 'جرش', isWeekend: true }]);
  },
);

test('what stands below a list stays there when its last row is deleted', async () => {
  await openWithRows();
  tap('حذف: RJ100');
  // `travelRows` leaves out what is below once the list shows its empty note, so this holds only
  // while the list still counts as drawn after its one flight has gone.
  expect(text()).toContain(t('trvLiveNote'));
});

test('an offer reads in one line what is known of it, and the next one begins with the same source', async () => {
  use('');
  openRoom('travel');
  // Chosen once, before the first offer. The second entry does not name it, yet its row must show
  // the same source.
  field('trvAddHotelForm-source').value = 'documented';
  await enter('trvAddHotel', { hotelName: 'العقبة', totalPrice: '250', checkOut: '10/1/2027' });
  await enter('trvAddHotel', { hotelName: 'البتراء', totalPrice: '90', checkIn: '8/1/2027', checkOut: '10/1/2027' });
  // With a check-out alone, the dash stands straight after the total. With both days, a dot parts
  // the total from the span. Days are padded, so 8/1/2027 reads 08/01/2027.
  expect(text()).toContain(`الإجمالي: 250 — 10/01/2027 · ${t('trvSourceDoc')}`);
  expect(text()).toContain(`الإجمالي: 90 · 08/01/2027 — 10/01/2027 · ${t('trvSourceDoc')}`);
});

test('a decision is confirmed when the account has it, and at once where the device alone has the record', async () => {
  await openWithRows();
  tap(t('trvReviewReject'), 'البتراء');
  expect(toasted()).not.toContain(t('trvHotelRejected'));
  await answer('reviewTravelHotel', {});
  expect(toasted()).toBe(t('trvHotelRejected'));
  tap(t('trvReviewReject'), 'جرش');
  await answer('reviewTravelEvent', new Error('offline'));
  await answer('fetchTravelEvents', new Error('offline'));
  // The event's rejection is not confirmed, as neither request got through. The toast of the hotel
  // is still up and gets the note added to it.
  expect(toasted()).toBe(`${t('trvHotelRejected')} — ${t('trvSavedLocalOnly')}`);

  use('');
  openRoom('travel');
  await enter('trvAddArtist', { name: 'عمر خيرت' });
  tap(t('trvMarkOnSale'));
  expect(state.tasks).toMatchObject([{ title: `${t('trvOnSale')}: عمر خيرت`, date: '', ownerEmail: '' }]);
  tap(t('trvReviewReject'));
  // The artist of a guest has no `serverId`, so `confirmChange` has nothing to wait for and the
  // toast is there at once.
  expect(toasted()).toBe(t('trvArtistRejected'));
});

// Each row names a form, what is typed and the wanted hint: an empty name, a 31st of April, a
// total of zero, a check-out on 1 July before a check-in on 2 July, and an event without its day.
test.each([
  ['trvAddFlight', { flightNumber: '' }, 'required'],
  ['trvAddFlight', { flightNumber: 'RJ1', flightDate: '31/04/2026' }, 'trvDayWanted'],
  ['trvAddHotel', { hotelName: 'البتراء', totalPrice: '0' }, 'wantsAboveZero'],
  [
    'trvAddHotel',
    { hotelName: 'البتراء', totalPrice: '9', checkIn: '2/7/2026', checkOut: '1/7/2026' },
    'trvCheckOutWanted',
  ],
  ['trvAddEvent', { title: 'جرش', venue: 'المدرج' }, 'trvDayWanted'],
] as [TextKey, Record<string, string>, TextKey][])(
  '%s refuses %o, which stays in the form, and says what it wants',
  async (form, typed, wanted) => {
    use('');
    openRoom('travel');
    await enter(form, typed);
    expect(toasted()).toContain(t('trvSaveFailed'));
    expect(byId(`${form}Form`).querySelector('.bad')?.textContent).toContain(t(wanted));
    for (const [name, value] of Object.entries(typed)) expect(field(`${form}Form-${name}`).value).toBe(value);
    expect([state.travelFlights, state.travelHotels, state.travelEvents]).toEqual([[], [], []]);
  },
);

test('of two calendar checks only the newest shows, and its buttons mean its event', async () => {
  const events = [...onAccount.fetchTravelEvents.events, { id: 6, title: 'معرض', eventDate: '2099-01-03' }];
  openRoom('travel');
  for (const pull of pulls) await answer(pull, { ...onAccount, fetchTravelEvents: { events } }[pull]);
  tap(t('trvCheckCalendar'), 'جرش');
  tap(t('trvCheckCalendar'), 'معرض');
  // The five lists have been answered, so the two checks are all that is waiting, in the order of
  // the taps.
  const [first, second] = asked;
  const calendar = (title: string) => ({ calendar: { connected: true, items: [{ title, when: '10:00' }] } });
  await second?.settle(calendar('طبيب'));
  // The older check answers last, and its appointment must not replace the one already shown.
  await first?.settle(calendar('اجتماع'));
  expect(second?.sent).toEqual(['2099-01-03']);
  expect(byId('trvCalendar').textContent).toContain('طبيب');
  expect(byId('trvCalendar').textContent).not.toContain('اجتماع');
  tap(t('trvCalLinked'));
  expect(await answer('setTravelEventCalendar', {})).toEqual([6, { checked: 'linked', note: '' }]);
  expect(toasted()).toBe(t('trvCalChecked'));

  tap(t('trvCheckCalendar'), 'جرش');
  await answer('gatherDayPlan', new Error('offline'));
  expect(toasted()).toContain(t('trvCalCheckFailed'));
  // A failed check leaves no earlier result standing that could be taken for this event's.
  expect(byId('trvCalendar').textContent?.trim()).toBe('');
});

test('the morning alert is made once, and not for a session that ended meanwhile', async () => {
  await openWithRows();
  // Refused by the field itself, as a day ends at 23:59, so no request goes out.
  await enter('trvMorningBundle', { time: '24:00' });
  expect(toasted()).toContain(t('trvReminderFailed'));
  expect(byId('trvMorningBundleForm').textContent).toContain(t('wantsTime'));
  await enter('trvMorningBundle', { time: '٧:٣٠' });
  const note = t('trvMorningNote');
  await answer('fetchAutomations', []);
  expect(await answer('createAutomation', new Error('offline'))).toEqual(['chat_reminder', '07:30', note, undefined]);
  // After the failed creation the list is read once more. As that fails too, nothing is known to
  // exist, and neither flag nor task is kept.
  await answer('fetchAutomations', new Error('offline'));
  expect([state.travelMorningBundle, state.tasks]).toEqual([false, []]);
  // The account has made it, and only its answer was lost.
  await enter('trvMorningBundle', {});
  await answer('fetchAutomations', [{ id: 'a1', action: 'chat_reminder', time: '07:30', note }]);
  expect(asked.map(({ name }) => name)).not.toContain('createAutomation');
  expect(toasted()).toBe(t('trvMorningBundleCreated'));
  await enter('trvMorningBundle', {});
  await answer('fetchAutomations', [{ id: 'a1', action: 'chat_reminder', time: '07:30', note }]);
  expect(toasted()).toBe(t('trvMorningBundleExists'));

  // Deleted, it can be made again, with the task that is still open.
  await enter('trvMorningBundle', {});
  for (let readings = 0; readings < 2; readings++) await answer('fetchAutomations', []);
  await answer('createAutomation', { automation: { id: 'a2', action: 'chat_reminder', time: '07:30', note } });
  expect(toasted()).toBe(t('trvMorningBundleCreated'));
  expect(state.tasks).toHaveLength(1);

  // Lowered by hand, so that the last check can tell whether the late answer raised it. The guest
  // signs in while the creation is waiting, `sameAccount` then says no, and the task count stays
  // at 1.
  state.travelMorningBundle = false;
  use('b@example.com');
  openRoom('travel');
  await enter('trvMorningBundle', {});
  await answer('fetchAutomations', []);
  use('');
  await answer('createAutomation', {});
  expect([state.travelMorningBundle, state.tasks.length]).toEqual([false, 1]);
});

test('a guest is told of the task alone, and asks nobody', async () => {
  use('');
  openRoom('travel');
  await enter('trvMorningBundle', {});
  expect(toasted()).toBe(`${t('trvAlertTaskCreated')} — ${t('trvSavedLocalOnly')}`);
  await enter('trvAddEvent', { title: 'جرش', eventDate: '3/7/2026' });
  expect(text()).toContain(`03/07/2026 · ${t('trvWeekend')}`);
  tap(t('trvCheckCalendar'));
  // A guest has no linked calendar to ask, so the manual confirmation is what the test uses.
  expect(byId('trvCalendar').textContent).not.toContain(t('trvCalLinked'));
  tap(t('trvCalManual'));
  expect(toasted()).toBe(t('trvCalChecked'));
  expect([asked, state.tasks.length]).toEqual([[], 1]);
});

// A day that the calendar lacks gives null, so 29 February passes in 2028 but not in 2026. Spaces
// around it are dropped, while a two-digit year or an unpadded year-first form is refused.
test.each([
  ['2026-02-29', null],
  ['29/2/2026', null],
  ['29/02/2028', '2028-02-29'],
  ['2026-7-3', null],
  [' 03/07/2026 ', '2026-07-03'],
  ['3/7/26', null],
  ['0050-01-01', null],
  [undefined, null],
])('the date %s is %s', (typed, iso) => {
  expect(window.BexaroTravel.dateToIso(typed)).toBe(iso);
});
