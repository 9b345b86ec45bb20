/*
 * Fetches the attendance of one day or of one week and shows it under a form with a single date
 * and two buttons. Both buttons put their result into the same findings, so the card holds one
 * report at a time. The daily and weekly functions fetch and return a function that draws, or null
 * when there is no report.
 */
import type { AttendanceDailyReport, AttendanceWeeklyReport } from '../../../platform/endpoints/attendance';
import { soundReply } from '../../../shell/kit/account/remote-source';
import { cardSection } from '../../../shell/kit/card-section';
import { entryForm } from '../../../shell/kit/entry-form';
import { findings } from '../../../shell/kit/findings';
import { dateField } from '../../../shell/kit/form-fields';
import { t } from '../../../shell/kit/language';
import { ownSentence } from '../../../shell/kit/mixed-text';
import { emptyNote } from '../../../shell/kit/rows';
import type { TextKey } from '../../../shell/strings';
import { recordsOf } from '../../../util/record';
import { DAY_MS, deviceDay, utcDay } from '../../../util/time';
import { period } from './analytics';
import { count, figureLine, figures, line, minutes } from './figures';
import type { RegisterSource } from './register';
import { withTimes } from './work-times';

/**
 * Keyed by unknown so that whatever status arrives can be looked up; one that is not listed gives
 * no label, and the row shows just the name.
 */
const STATUSES = new Map<unknown, TextKey>([
  ['absent', 'attAnAbsent'],
  ['late', 'attAnLate'],
  ['early', 'attAnEarly'],
]);

/** The register of one day, or of the seven days that begin with it. */
export function periodicReports({ redraw }: RegisterSource) {
  const report = findings(redraw);
  const form = entryForm(
    {
      fields: { date: dateField('attRecDatePh', { required: true, wrong: 'attRecBadDate' }) },
      // The form starts with today, and the date is kept after a report so that the other button
      // can use it again.
      start: () => ({ date: deviceDay() }),
      keeps: ['date'],
      button: 'attRepDailyBtn',
      opener: 'attRepOpen',
      icon: 'chart',
      save: ({ date }) => report.find(() => daily(date)),
      more: [{ button: 'attRepWeeklyBtn', save: ({ date }) => report.find(() => weekly(date)) }],
    },
    { texts: { failed: 'attFailed' }, redraw },
  );
  // Gives out forget so that the room can drop the report once the register is read anew.
  return { forget: report.forget, view: () => cardSection({ title: 'attRepTitle' }, [form.view(), report.view()]) };
}

async function daily(date: string) {
  const report = (await soundReply(window.BexaroPlatform?.fetchAttendanceDaily(date)))?.report;
  // With null the search counts as failed, and the report shown before stays.
  return report ? () => dayReport(report) : null;
}

/**
 * The counts are shown even when there are no rows, and a missing count reads as 0.
 */
function dayReport({ counts, rows }: AttendanceDailyReport) {
  const lines = recordsOf(rows).map(dayRow);
  return [
    line(
      figures(
        count('attPresentLine', counts?.present),
        count('attLateLine', counts?.late),
        count('attAbsentLine', counts?.absent),
      ),
    ),
    lines.length ? lines : emptyNote(t('attRepEmpty')),
  ];
}

function dayRow({ employee, status, record }: AttendanceDailyReport['rows'][number]) {
  const label = STATUSES.get(status);
  const who = employee?.name ?? '';
  // Somebody absent may have no record, and the empty object then stands for a day without times.
  return line(withTimes(ownSentence(label ? `${who} — ${t(label)}` : who), record ?? {}));
}

async function weekly(firstDay: string) {
  const report = (await soundReply(window.BexaroPlatform?.fetchAttendanceWeekly(firstDay)))?.report;
  // Six days are added, as the first day counts too: 2026-12-27 leads to 2027-01-02. A bare date
  // is parsed as midnight UTC, so the result must be read as a UTC day, or it could shift by one
  // where the clock is behind UTC.
  const days = { from: firstDay, to: utcDay(Date.parse(firstDay) + 6 * DAY_MS) };
  return report ? () => [period(days), weekReport(report)] : null;
}

function weekReport({ perEmployee }: AttendanceWeeklyReport) {
  const employees = recordsOf(perEmployee);
  // Without employees the note alone is returned; the period above it is still shown.
  if (employees.length === 0) return emptyNote(t('attRepEmpty'));
  return employees.map(({ employee, presentDays, lateDays, absentDays, overtimeMinutes }) =>
    figureLine(
      employee?.name,
      count('attPresentLine', presentDays),
      count('attLateLine', lateDays),
      count('attAbsentLine', absentDays),
      minutes('attOvertimeLine', overtimeMinutes),
    ),
  );
}
