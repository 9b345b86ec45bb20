import { html, nothing } from 'lit-html';
import type { AttendanceAnalytics, AttendanceSwaps } from '../../../platform/endpoints/attendance';
import { cardSection } from '../../../shell/kit/card-section';
import { t } from '../../../shell/kit/language';
import { mixedText, ownSentence } from '../../../shell/kit/mixed-text';
import { listed } from '../../../shell/kit/row-texts';
import { emptyNote } from '../../../shell/kit/rows';
import { recordsOf } from '../../../util/record';
import { displayDate } from '../../../util/time';
import { compliance, count, countWithMinutes, figureLine, line, minutes } from './figures';
import type { RegisterSource } from './register';

/** What the last weeks say of everybody. A deduction is only ever suggested. */
export function analytics({ reply }: RegisterSource) {
  // Without a reply there is no card at all, not even its title.
  if (!reply) return nothing;
  return cardSection(
    { title: 'attAnTitle' },
    html`<div id="attAnalytics" class="findings">
    ${period(reply.analytics)}${employeeLines(reply.analytics)}${deductions(reply.analytics)}${warnings(reply.analytics.warnings)}${covers(reply.swaps)}
  </div>`,
  );
}

/** By it alone one knows which deductions were made before, and that a week has only begun. */
export function period({ from, to }: Pick<AttendanceAnalytics, 'from' | 'to'>) {
  // Both days are needed: analytics that come as an empty object draw no line about a period.
  if (!from || !to) return nothing;
  const days = { from: displayDate(from), to: displayDate(to) };
  return html`<p class="meta">${ownSentence(t('attAnPeriod', days))}</p>`;
}

function employeeLines({ perEmployee, perDepartment }: AttendanceAnalytics) {
  const employees = recordsOf(perEmployee);
  // The note stands in for the employees only; departments are listed after it either way, and
  // those without a measured compliance are left out.
  return [
    employees.length ? nothing : emptyNote(t('attAnEmpty')),
    employees.map((one) =>
      figureLine(
        one.employee?.name,
        countWithMinutes('attLateLine', one.lateDays, one.lateMinutes),
        count('attAbsentLine', one.absentDays),
        countWithMinutes('attEarlyLine', one.earlyDays, one.earlyMinutes),
        minutes('attOvertimeLine', one.overtimeMinutes),
        compliance(one.compliance),
      ),
    ),
    recordsOf(perDepartment)
      .filter((one) => one.compliance != null)
      .map((one) => figureLine(one.department, compliance(one.compliance))),
  ];
}

function deductions({ deductions }: AttendanceAnalytics) {
  // A suggestion of 0 minutes is dropped like a missing one, so the note below appears only under
  // at least one deduction.
  const suggested = recordsOf(deductions).filter(({ suggestedMinutes }) => suggestedMinutes);
  if (suggested.length === 0) return nothing;
  return [
    suggested.map(({ employee, suggestedMinutes }) =>
      figureLine(employee?.name, minutes('attDeductLine', suggestedMinutes)),
    ),
    html`<p class="note">${t('attAnDeductionsNote')}</p>`,
  ];
}

/**
 * A warning without a message becomes an empty line. The result is an array, whose length the
 * follow-up counts.
 */
export function warnings(all: { message: string }[]) {
  return recordsOf(all).map(({ message }) => line(mixedText(message ?? '')));
}

/** Who could stand in today for those who are missing. */
function covers({ workingDay, suggestions }: AttendanceSwaps) {
  // Only a literal true counts; a reply that lacks the field names nobody, just like a day off.
  if (workingDay !== true) return nothing;
  return recordsOf(suggestions).map(({ employee, candidates }) => {
    // Candidates without a name are dropped before the list is joined.
    const names = recordsOf(candidates)
      .map((candidate) => candidate.employee?.name)
      .filter(Boolean);
    return line(html`<b>${mixedText(employee?.name ?? '')}</b> — ${t('attAnSwaps')}: ${listed(names) ?? '—'}`);
  });
}
