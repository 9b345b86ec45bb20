/*
 * Keeps the list of a car's oil changes on the account, with a form to add one and a button to
 * remove one. A single source feeds the whole card: the reply's `records` become the rows, and its
 * `last` becomes the note above them. Saving and removing go straight to the platform, and the
 * card is given separate texts for a failed change and a failed load.
 */
import { html, nothing } from 'lit-html';
import type { CarMaintenanceRecord } from '../../platform/endpoints/assets';
import { remoteSource, soundReply } from '../../shell/kit/account/remote-source';
import { dateField, patternField, textField } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { recordCard } from '../../shell/kit/record-card';
import { dashed, facts } from '../../shell/kit/row-texts';
import { redrawScreen } from '../../shell/screens';
import { isGuest } from '../../store/roles';
import { displayDate } from '../../util/time';

const source = remoteSource(() => soundReply(window.BexaroPlatform?.fetchCarMaintenance(), 'records'), redrawScreen);

const card = recordCard({
  title: 'carMaintTitle',
  sub: 'carMaintSub',
  id: 'carMaintList',
  source,
  list: ({ records }) => records,
  // The latest change is taken from the reply as it stands and not worked out from `records`.
  // Without one there is no note.
  head: ({ last }) => (last ? lastChange(last) : nothing),
  row: ({ date, km, note }: CarMaintenanceRecord) => ({
    title: displayDate(date),
    details: facts(t('carMaintKm', { n: km }), note),
  }),
  remove: ({ id }) => window.BexaroPlatform?.deleteCarMaintenance(id),
  form: {
    fields: {
      date: dateField('carMaintDatePh', { required: true, wrong: 'carMaintBadDate' }),
      // An amount would take "1,200" and Arabic digits.
      km: patternField('carMaintKmPh', /^[0-9]+$/, { type: 'code', wrong: 'carMaintBadKm' }),
      note: textField('carMaintNotePh', { maxLength: 200 }),
    },
    button: 'carMaintSaveBtn',
    opener: 'carMaintOpen',
    // The field holds text and the platform gets a number; the pattern lets digits alone through,
    // so `Number` has no separators to stumble over. An empty note is left out altogether: km
    // '45000' with note '' sends the date and `km: 45000`.
    save: ({ date, km, note }) =>
      window.BexaroPlatform?.saveCarMaintenance({ date, km: Number(km), ...(note && { note }) }),
  },
  texts: {
    empty: 'carMaintEmpty',
    saved: 'carMaintSaved',
    removed: 'carMaintDeleted',
    failed: 'carMaintSaveFailed',
    loadFailed: 'carMaintLoadFailed',
  },
});

/** The car's oil changes, the latest one above the others. */
export const oilChanges = {
  view: card.view,
  // For a guest this resolves to `true` and asks the platform for nothing. Being `async`, it gives
  // a promise either way.
  load: async () => isGuest() || card.load(),
};

function lastChange({ date, km, note }: CarMaintenanceRecord) {
  return html`<p class="note">${t('carMaintLast')}: ${dashed(displayDate(date), t('carMaintKm', { n: km }), note)}</p>`;
}
