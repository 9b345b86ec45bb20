/*
 * Draws the appointments screen and changes the list behind it. The current user's own entries go
 * through rows, which learns from isOver which of them are behind the user; an entry can be marked
 * as done or deleted, and the button below opens a form for a new one. Each of these changes
 * passes through change, which alters the live state, saves it and redraws the screen.
 */
import { html } from 'lit-html';
import { arrangedRows } from '../shell/kit/arranged-rows';
import type { Left } from '../shell/kit/arrangement';
import { confirmDelete } from '../shell/kit/dialogs';
import { dateField, textField } from '../shell/kit/form-fields';
import { signed } from '../shell/kit/icon';
import { t } from '../shell/kit/language';
import { recordForm } from '../shell/kit/record-form';
import { dashed, facts } from '../shell/kit/row-texts';
import { deleteButton, emptyNote, listRow, rowButton } from '../shell/kit/rows';
import { redrawScreen, screens } from '../shell/screens';
import { state } from '../store/live-state';
import { owned, ownRecords } from '../store/owner';
import { save } from '../store/persistence';
import { type Appointment, appointment } from '../store/records/appointments';
import { pushFront, takeOut } from '../util/list';
import { displayDate, isPastDay } from '../util/time';

/**
 * An entry is over once it is done, whatever its date, and also once its day is past, even if it
 * was never marked.
 */
const rows = arrangedRows<Appointment>(redrawScreen, { isOver: ({ date, done }) => done || isPastDay(date) });

screens.appointments.content = () => html`
    <div id="appointmentsList">${rows.view(ownRecords(state.appointments), appointmentRow, emptyNote(t('apptEmpty')))}</div>
    <button id="newApptBtn" class="btn main wide" @click=${appointmentForm}>${t('newAppt')}</button>`;

function appointmentRow(entry: Appointment, left?: Left) {
  const { title, date, note, done } = entry;
  return listRow({
    title: done ? dashed(title, signed('done', t('taskDone'))) : title,
    details: facts(displayDate(date), note),
    controls: [
      rowButton(t(done ? 'taskUndone' : 'taskDone'), () => change(() => (entry.done = !done)), { of: title }),
      deleteButton(title, async () => {
        if (!(await confirmDelete())) return;
        // Told while the entry is still in the list; the removal and the redraw come after.
        rows.mayLeave(entry, 'deleted');
        change(() => takeOut(state.appointments, entry));
      }),
    ],
    left,
  });
}

function appointmentForm(): void {
  const fields = {
    apTitle: textField('newAppt', { required: true, placeholder: 'apptTitlePh' }),
    apDate: dateField('apptDate'),
    apNote: textField('apptNotePh'),
  };
  recordForm(
    'newAppt',
    fields,
    ({ apTitle, apDate, apNote }) =>
      change(() => pushFront(state.appointments, owned(appointment({ title: apTitle, date: apDate, note: apNote })))),
    { note: html`<p class="meta">${t('apptAbout')}</p>` },
  );
}

/**
 * make works on the live state in place and must run first, so that the save and the redraw both
 * find the new value.
 */
function change(make: () => unknown): void {
  make();
  save();
  redrawScreen();
}
