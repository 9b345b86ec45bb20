import { html } from 'lit-html';
import { dateField, typedTime } from '../../../shell/kit/form-fields';
import { mixedText } from '../../../shell/kit/mixed-text';
import { recordCard } from '../../../shell/kit/record-card';
import { filledIn } from '../../../util/record';
import { deviceDay, displayDate } from '../../../util/time';
import { employeeField } from './employee-field';
import { nameOf, type RegisterSource } from './register';
import { timesRefusal, withTimes } from './work-times';

const ROWS = 30;

/** When each employee came and went, noted by hand. */
export const workRecords = (source: RegisterSource) =>
  recordCard({
    title: 'attRecTitle',
    id: 'attRecords',
    source,
    list: ({ records }) => records.slice(0, ROWS),
    growsDaily: true,
    row: ({ employeeId, date, note, ...times }) => ({
      title: nameOf(source.reply, employeeId),
      details: html`${withTimes(mixedText(displayDate(date)), times)}${note ? html` · ${mixedText(note)}` : ''}`,
    }),
    remove: ({ id }) => window.BexaroPlatform?.deleteAttendanceRecord(id),
    form: {
      fields: () => ({
        employeeId: employeeField(source),
        date: dateField('attRecDatePh', { required: true, wrong: 'attRecBadDate' }),
        checkIn: typedTime('attRecInPh', { wrong: 'attRecBadTime' }),
        checkOut: typedTime('attRecOutPh', { wrong: 'attRecBadTime' }),
      }),
      start: () => ({ date: deviceDay() }),
      check: timesRefusal,
      button: 'attRecSaveBtn',
      save: (record) => window.BexaroPlatform?.saveAttendanceRecord(filledIn(record)),
    },
    texts: {
      empty: 'attRecEmpty',
      saved: 'attRecSaved',
      removed: 'attRecDeleted',
      failed: 'attFailed',
      loadFailed: null,
    },
  });
