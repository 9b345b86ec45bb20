import { html } from 'lit-html';
import { thenAutomations } from '../../agent/automations';
import type { KidsAppointment, KidsAppointments } from '../../platform/endpoints/household';
import { soundReply } from '../../shell/kit/account/remote-source';
import { byAmman, wantedByAmman } from '../../shell/kit/by-amman';
import { cardSection } from '../../shell/kit/card-section';
import { entryForm } from '../../shell/kit/entry-form';
import { dateField, textField, typedTime } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { recordList } from '../../shell/kit/record-list';
import { remoteView } from '../../shell/kit/remote-view';
import { facts } from '../../shell/kit/row-texts';
import { rooms } from '../../shell/rooms';
import { redrawScreen } from '../../shell/screens';
import { filledIn, isRecord } from '../../util/record';
import { displayDate, isPastDay } from '../../util/time';

const appointments = remoteView<KidsAppointments>({
  read: () => soundReply(window.BexaroPlatform?.fetchKidsAppointments(), 'appointments'),
  content: (): unknown => html`${list.view()}${form.view()}`,
  guestNote: 'kidsApptGuest',
  failed: 'kidsApptLoadFailed',
  loading: 'accountLoading',
  redraw: redrawScreen,
});

/** The children's appointments. The platform reminds of them in the chat. */
rooms.kidsAppointments.onOpen = appointments.load;
rooms.kidsAppointments.content = () => html`
  <p class="meta note-box">${t('kidsApptSub')}</p>
  ${cardSection({}, appointments.view())}`;

const list = recordList({
  id: 'kidsApptList',
  source: appointments.source,
  list: (reply) => reply.appointments,
  isDone: ({ date }) => isPastDay(date),
  row: ({ childName, title, date, time, note }: KidsAppointment) => ({
    title: [childName ?? '', title ?? ''],
    details: facts(displayDate(date), byAmman(time ?? ''), note),
  }),
  remove: ({ id }) => thenAutomations(window.BexaroPlatform?.deleteKidsAppointment(id)),
  texts: { empty: 'kidsApptEmpty', removed: 'kidsApptDeleted', failed: 'kidsApptFailed', loadFailed: null },
});

const form = entryForm(
  {
    fields: {
      childName: textField('kidsApptChildPh', { required: true, maxLength: 80 }),
      title: textField('kidsApptTitlePh', { required: true, maxLength: 120, wide: true }),
      date: dateField('kidsApptDatePh', { required: true, wrong: 'kidsApptBadDate' }),
      time: typedTime(wantedByAmman('kidsApptTimePh'), { wrong: 'kidsApptBadTime' }),
      note: textField('kidsApptNotePh', { maxLength: 200, wide: true }),
    },
    button: 'kidsApptAddBtn',
    save: (appointment) => thenAutomations(window.BexaroPlatform?.saveKidsAppointment(filledIn(appointment))),
  },
  {
    texts: {
      saved(reply) {
        // The answer got lost, and with it what became of the reminder.
        if (reply === undefined) return 'saved';
        return isRecord(reply) && reply.reminderCreated === true ? 'kidsApptReminderOn' : 'kidsApptReminderOff';
      },
      failed: 'kidsApptFailed',
    },
    source: appointments.source,
    redraw: redrawScreen,
  },
);
