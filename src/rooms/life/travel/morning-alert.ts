/*
 * Draws the card where places and events are noted, sums them up for the morning, and sets a daily
 * reminder of them. Digest, rows and form share the list `places`, so a record added or removed
 * shows in the digest at the next redraw. Saving the alert goes one of two ways: a guest gets a
 * task on the device, while an account gets a recurring automation as well. Both ways end in
 * `keepAlert` and share the flag `state.travelMorningBundle`, which says that this device counts
 * the alert as made.
 */
import { nothing } from 'lit-html';
import { addAutomation, automations } from '../../../agent/automations';
import { isTextOf } from '../../../chat/message-text';
import { addTask } from '../../../organiser/tasks';
import { KnownFailure } from '../../../shell/kit/account/act';
import { cardSection } from '../../../shell/kit/card-section';
import { entryForm } from '../../../shell/kit/entry-form';
import { choiceField, reminderTime } from '../../../shell/kit/form-fields';
import { t } from '../../../shell/kit/language';
import { facts } from '../../../shell/kit/row-texts';
import { emptyNote, listRow } from '../../../shell/kit/rows';
import { toast, toastNote } from '../../../shell/kit/toast';
import type { TextKey } from '../../../shell/strings';
import { accountMark } from '../../../store/account';
import type { Automation, Task } from '../../../store/app-state';
import { state } from '../../../store/live-state';
import { ownRecords } from '../../../store/owner';
import { type TravelPlace, travelPlace } from '../../../store/records/travel';
import { isGuest } from '../../../store/roles';
import { places, trvRefresh } from './lists';
import { nameField, travelForm, travelRows } from './travel-card';

const KINDS = { place: 'trvKindPlace', event: 'trvKindEvent' } as const;

/** Places and events near the user, who names them here, and an alert that reminds of them every morning. */
export const trvMorningCard = () =>
  cardSection({ title: 'trvMorningTitle', sub: 'trvMorningSub' }, [digestRows(), rows(), form.view(), alert.view()]);

const form = travelForm({
  fields: {
    name: nameField('trvPlaceNamePh', travelPlace.limits.name),
    kind: choiceField('assetsTypeLabel', KINDS),
  },
  button: 'trvAddPlace',
  keeps: ['kind'],
  add: places.add,
});

const rows = travelRows({
  list: places,
  empty: 'trvPlacesEmpty',
  row: ({ name, kind }: TravelPlace) => ({ name, title: name, details: t(KINDS[kind]) }),
});

/** What there is to see this morning, from the user's own notes alone. */
export function trvMorningDigestLocal() {
  // Whatever is not an event counts as a place, so a record lands in exactly one of the two lists:
  // three records with one event among them give two places, one event and a total of 3.
  const named = (isEvent: boolean) =>
    places
      .records()
      .filter(({ kind }) => (kind === 'event') === isEvent)
      .map(({ name }) => name);
  const [placeNames, eventNames] = [named(false), named(true)];
  const total = placeNames.length + eventNames.length;
  return { places: placeNames, events: eventNames, total, empty: total === 0 };
}

function digestRows() {
  const digest = trvMorningDigestLocal();
  // The list below says how far it has come.
  if (digest.empty) return places.isKnown() ? emptyNote(t('trvDigestEmpty')) : nothing;
  return [
    digest.places.length > 0 && listRow({ title: t('trvDigestPlaces'), details: facts(...digest.places) }),
    digest.events.length > 0 && listRow({ title: t('trvDigestEvents'), details: facts(...digest.events) }),
  ].filter(Boolean);
}

const alert = entryForm(
  {
    fields: {
      time: reminderTime('trvReminderTimePh', { wrong: 'trvReminderFailed' }),
    },
    start: () => ({ time: '08:00' }),
    button: 'trvMorningBundle',
    icon: 'alerts',
    keeps: ['time'],
    save: ({ time }) => (isGuest() ? noteAlert() : makeAlert(time)),
  },
  { texts: { failed: 'trvReminderFailed' }, redraw: trvRefresh },
);

async function makeAlert(time: string): Promise<void> {
  // Taken before the first wait, so that a change of account during the requests is noticed at the
  // end and nothing is kept for the wrong one.
  const sameAccount = accountMark();
  if (!(await automations.pull())) throw new KnownFailure('trvReminderFailed');
  const isAlert = (one: Automation) => !automations.isLocal(one) && isTextOf('trvMorningNote', one.note);
  const alerts = automations.entries().filter(isAlert);
  if (alerts.length === 0) {
    // The account has no such alert, so a flag left over from a deleted one is lowered first. If
    // the creation then fails, the next try is not refused because of it.
    state.travelMorningBundle = false;
    const note = t('trvMorningNote');
    const made = await addAutomation({ action: 'chat_reminder', kind: 'recurring', time, runAt: '', note });
    if (made === 'automationCreateFailed') throw new KnownFailure('trvReminderFailed');
    // One at this time that the phone knows nothing of is its own: only the answer got lost.
  } else if (state.travelMorningBundle || alerts.some((one) => one.time !== time)) {
    // With an alert at 07:30 on the account, asking for 08:00 ends here, and so does 07:30 while
    // the flag is up. With the flag down, 07:30 passes and the existing alert is adopted.
    throw new KnownFailure('trvMorningBundleExists');
  }
  if (sameAccount()) keepAlert('trvMorningBundleCreated');
}

/** Only an account has automations that run every day. */
async function noteAlert(): Promise<void> {
  if (state.travelMorningBundle) throw new KnownFailure('trvMorningBundleExists');
  keepAlert('trvAlertTaskCreated');
  // Has to follow `keepAlert`, whose toast it adds to.
  toastNote(t('trvSavedLocalOnly'));
}

function keepAlert(told: TextKey): void {
  state.travelMorningBundle = true;
  const isOpen = ({ title, done }: Task) => !done && isTextOf('trvMorningTitle', title);
  // An open task of this title is reused, so an alert made again brings no second one; a finished
  // task does not count.
  if (!ownRecords(state.tasks).some(isOpen)) {
    addTask({ title: t('trvMorningTitle'), date: '', note: t('trvMorningNote') });
  }
  toast(t(told));
}
