import type {
  AttendanceAnalytics,
  AttendanceDailyReport,
  AttendanceFollowup,
  AttendanceProfessionAnalysis,
  AttendanceRecord,
  AttendanceSwaps,
  AttendanceWeeklyReport,
} from '../../../src/platform/endpoints/attendance';
import { ammanDay } from '../../../src/util/time';
import { dayAfter, daysUntil } from '../days';
import { type Asked, type Feature, get } from '../feature';
import { day } from '../fields';
import { forReader } from '../language-of';
import { adjustments, employees, records } from './attendance';
import {
  complianceOf,
  figuresOf,
  isWorkingDay,
  type Register,
  type WorkDay,
  type WorkFigures,
  workDays,
} from './attendance-figures';
import { policy, policyOn } from './attendance-hours';
import { knownProfession } from './profession-catalogue';

const path = '/api/vorla/attendance';
const LATE_DAYS_TO_WARN = 3;
const ANALYSED_DAYS = 30;
const RECENT_RECORDS = 10;

/** What follows from the register. A deduction is only ever a suggestion. */
export const attendanceReportFeatures: Feature[] = [
  get<{ report: AttendanceDailyReport }>(`${path}/reports/daily`, (asked) => {
    const date = dayIn(asked, 'date');
    const register = registerOf(asked);
    const rows = asked
      .mine(employees)
      .all()
      .flatMap((employee) => workDays(employee, [date], register).map((day) => ({ employee, ...rowOf(day) })));
    const count = (...wanted: RowStatus[]) => rows.filter(({ status }) => wanted.includes(status)).length;
    const counts = { present: count('present', 'early', 'late'), late: count('late'), absent: count('absent') };
    return { report: { counts, rows } };
  }),
  get<{ report: AttendanceWeeklyReport }>(`${path}/reports/weekly`, (asked) => {
    const start = dayIn(asked, 'weekStart');
    return { report: { perEmployee: figures(asked, daysFrom(start, dayAfter(start, 6))) } };
  }),
  get<{ analytics: AttendanceAnalytics }>(`${path}/analytics`, (asked) => {
    const days = analysedDays(asked);
    const perEmployee = figures(asked, days);
    const departments = [...new Set(perEmployee.map(({ employee }) => employee.department ?? ''))].filter(Boolean);
    return {
      analytics: {
        from: days[0],
        to: days.at(-1),
        perEmployee,
        perDepartment: departments.map((department) => ({
          department,
          compliance: together(perEmployee.filter(({ employee }) => employee.department === department)),
        })),
        deductions: perEmployee
          .map(({ employee, lateMinutes, earlyMinutes }) => ({
            employee,
            suggestedMinutes: lateMinutes + earlyMinutes,
          }))
          .filter(({ suggestedMinutes }) => suggestedMinutes > 0),
        warnings: perEmployee.flatMap((figures) => warningsAbout(asked, figures)),
      },
    };
  }),
  get<{ swaps: AttendanceSwaps }>(`${path}/analytics/swaps`, (asked) => {
    const date = dayIn(asked, 'date');
    const today = figures(asked, [date]);
    const present = today.filter(({ presentDays }) => presentDays > 0);
    const suggestions = today
      .filter(({ absentDays }) => absentDays > 0)
      .map(({ employee }) => ({
        employee,
        candidates: present.filter((other) => other.employee.department === employee.department),
      }));
    return { swaps: { workingDay: isWorkingDay(date, registerOf(asked)), suggestions } };
  }),
  get<{ followup: AttendanceFollowup }>(`${path}/analytics/followup/:id`, (asked) => {
    const employee = asked.mine(employees).get(asked.param('id'));
    const totals = figuresOf(employee, workDays(employee, analysedDays(asked), registerOf(asked)));
    const recentRecords = asked
      .mine(records)
      .all()
      .filter(({ employeeId }) => employeeId === employee.id)
      .sort((one, other) => other.date.localeCompare(one.date))
      .slice(0, RECENT_RECORDS);
    return { followup: { employee, totals, recentRecords, warnings: warningsAbout(asked, totals) } };
  }),
  get<{ analysis: AttendanceProfessionAnalysis }>(`${path}/analytics/profession`, (asked) => {
    const profession = asked.query.get('profession')?.trim() ?? '';
    const known = knownProfession(profession);
    const same = figures(asked, analysedDays(asked)).filter(({ employee }) => employee.job?.trim() === profession);
    return {
      analysis: {
        matchedCatalog: known !== undefined,
        prompts: known?.prompts ?? [],
        employees: same,
        note: forReader(
          asked,
          same.length
            ? { ar: `آخر ${ANALYSED_DAYS} يومًا من سجل دوامك.`, en: `The last ${ANALYSED_DAYS} days of your register.` }
            : { ar: 'لا موظف بهذه المهنة في سجلك.', en: 'Nobody in your register has this profession.' },
        ),
      },
    };
  }),
];

type RowStatus = AttendanceDailyReport['rows'][number]['status'];

function rowOf({ record, lateMinutes, earlyMinutes }: WorkDay): { status: RowStatus; record: AttendanceRecord | null } {
  if (!record) return { status: 'absent', record: null };
  return { status: lateMinutes ? 'late' : earlyMinutes ? 'early' : 'present', record };
}

function figures(asked: Asked, dates: string[]): WorkFigures[] {
  const register = registerOf(asked);
  return asked
    .mine(employees)
    .all()
    .map((employee) => figuresOf(employee, workDays(employee, dates, register)));
}

function registerOf({ mine, my }: Asked): Register {
  const absences = mine(adjustments)
    .all()
    .filter(({ kind, status }) => kind === 'absence' && status === 'approved');
  return { records: mine(records).all(), absences, policyOn: (date) => policyOn(my(policy), date) };
}

function dayIn({ query }: Asked, name: string): string {
  return day(query.get(name), name) ?? ammanDay();
}

/** The asked days, or the last thirty. */
function analysedDays({ query }: Asked): string[] {
  const to = day(query.get('to'), 'to') ?? ammanDay();
  return daysFrom(day(query.get('from'), 'from') ?? dayAfter(to, 1 - ANALYSED_DAYS), to);
}

/** Up to the last one, or to today: nobody is absent from a day to come. */
function daysFrom(from: string, to: string): string[] {
  const length = Math.min(daysUntil(to) ?? 0, 0) - (daysUntil(from) ?? 0) + 1;
  return Array.from({ length: Math.min(366, Math.max(0, length)) }, (_, index) => dayAfter(from, index));
}

function together(all: WorkFigures[]): number | null {
  const sum = (measure: (figures: WorkFigures) => number) => all.reduce((total, one) => total + measure(one), 0);
  return complianceOf(
    sum(({ regularDays }) => regularDays),
    sum(({ presentDays, absentDays }) => presentDays + absentDays),
  );
}

function warningsAbout(asked: Asked, { employee, lateDays }: WorkFigures): { message: string }[] {
  const message = forReader(asked, {
    ar: `${employee.name} — أيام التأخير: ${lateDays}`,
    en: `${employee.name} was late on ${lateDays} days`,
  });
  return lateDays >= LATE_DAYS_TO_WARN ? [{ message }] : [];
}
