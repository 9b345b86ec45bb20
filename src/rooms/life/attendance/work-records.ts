import { html } from 'lit-html';
import type { AttendanceRecord, AttendanceRecords } from '../../../platform/endpoints/attendance';
import type { Draft } from '../../../platform/endpoints/records';
import { KnownFailure } from '../../../shell/kit/account/act';
import { soundReply } from '../../../shell/kit/account/remote-source';
import { whenUndisturbed } from '../../../shell/kit/dialog';
import { confirmDialog } from '../../../shell/kit/dialogs';
import { dateField, typedTime } from '../../../shell/kit/form-fields';
import { t } from '../../../shell/kit/language';
import { mixedText } from '../../../shell/kit/mixed-text';
import { recordCard } from '../../../shell/kit/record-card';
import { touchMark } from '../../../shell/kit/touch-mark';
import { accountMark } from '../../../store/account';
import { filledIn, recordsOf } from '../../../util/record';
import { clockTime, DAY_MS, deviceDay, displayDate } from '../../../util/time';
import { employeeField } from './employee-field';
import { nameOf, type RegisterSource } from './register';
import { isOfDayBefore } from './work-day';
import { timesRefusal, withTimes } from './work-times';

const ROWS = 30;

/** When each employee came and went, noted by hand. */
export const workRecords = (source: RegisterSource) =>
  recordCard({
    title: 'attRecTitle',
    id: 'attRecords',
    source,
    list: inSight,
    growsDaily: true,
    most: ROWS,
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
      save(typed) {
        const platform = window.BexaroPlatform;
        const record = filledIn(typed);
        return platform && askBeforeReplacing(record, source).then(() => platform.saveAttendanceRecord(record));
      },
    },
    texts: {
      empty: 'attRecEmpty',
      saved: 'attRecSaved',
      removed: 'attRecDeleted',
      failed: 'attFailed',
      loadFailed: null,
    },
  });

/** What was written last stands first where it would be out of sight: a mistyped date is found by it. */
function inSight({ records, lastWritten }: AttendanceRecords): AttendanceRecord[] {
  const rows = recordsOf(records);
  const place = rows.findIndex(({ id }) => id === lastWritten?.id);
  if (!lastWritten || (place >= 0 && place < ROWS)) return rows;
  return [lastWritten, ...rows.filter(({ id }) => id !== lastWritten.id)];
}

/**
 * A day has one record for each employee, which takes what is missing there. A different time is only replaced after a
 * yes; without it nothing is saved.
 */
async function askBeforeReplacing(record: Draft<AttendanceRecord>, source: RegisterSource): Promise<void> {
  const { employeeId, date } = record;
  const sameAccount = accountMark();
  const isUntouched = touchMark();
  const { activeElement } = document;
  const name = nameOf(source.reply, employeeId);
  const now = clockTime(Date.now());
  const mayBeOfYesterday = date === deviceDay() && isOfDayBefore(record, now);
  const firstDay = mayBeOfYesterday ? deviceDay(Date.now() - DAY_MS) : date;
  const listed = replacement(record, name, firstDay, source.reply);
  // Another phone may have noted it since the list was read, and an older day is not in it.
  const readDays = () => soundReply(window.BexaroPlatform?.fetchAttendanceRecords(firstDay, date), 'records');
  const question = listed ?? replacement(record, name, firstDay, await readDays().catch(() => null));
  if (!question) return;
  const ask = () => sameAccount() && confirmDialog(t('attRecReplaceTitle'), question, t('attRecReplaceOk'));
  // Over a weak network the next entry is being written by then.
  const isAwaited = listed || (isUntouched() && document.activeElement === activeElement);
  const isMeant = await (isAwaited ? ask() : whenUndisturbed(ask));
  if (!isMeant || !sameAccount()) throw new KnownFailure('attRecStays');
}

/** What to ask where a different time stands on the newest of the days that has any. */
function replacement(
  record: Draft<AttendanceRecord>,
  name: string,
  firstDay: string,
  noted: Pick<AttendanceRecords, 'records'> | null | undefined,
): string | undefined {
  const noteOn = (day: string) =>
    recordsOf(noted?.records).find(({ employeeId, date }) => employeeId === record.employeeId && date === day);
  const known = noteOn(record.date) ?? noteOn(firstDay);
  const replaced = (['checkIn', 'checkOut'] as const).filter(
    (time) => known?.[time] && record[time] && known[time] !== record[time],
  );
  const timesOf = (one?: Partial<AttendanceRecord>) => replaced.map((time) => one?.[time]).join(' — ');
  const texts = { name, date: displayDate(known?.date), known: timesOf(known), time: timesOf(record) };
  return replaced.length ? t('attRecReplaceBody', texts) : undefined;
}
