import type {
  AttendanceAdjustment,
  AttendanceEmployee,
  AttendancePolicy,
  AttendanceRecord,
} from '../../../src/platform/endpoints/attendance';
import { ammanClock, nowIso, parseDay } from '../../../src/util/time';
import { dayAfter } from '../days';

/** What the days are measured by. */
export interface Register {
  records: AttendanceRecord[];
  /** Approved ones. */
  absences: AttendanceAdjustment[];
  policyOn: (date: string) => AttendancePolicy;
}

/** A day of work, measured against the policy. */
export interface WorkDay {
  /** Missing when the employee was absent. */
  record?: AttendanceRecord;
  lateMinutes: number;
  earlyMinutes: number;
  overtimeMinutes: number;
}

/** The figures of one employee over some days. */
export interface WorkFigures extends Omit<WorkDay, 'record'> {
  employee: AttendanceEmployee;
  presentDays: number;
  absentDays: number;
  lateDays: number;
  earlyDays: number;
  /** Those that went by the policy from beginning to end. */
  regularDays: number;
  compliance: number | null;
}

const FREE_DAYS = ['Friday', 'Saturday'];
const DAY_MINUTES = 24 * 60;

/**
 * Whether the day was one of work, as who came tells: where several work and nobody came, it was closed, and a free day
 * is one of work when most of those came who came in the seven days up to it.
 */
export function isWorkingDay(date: string, { records }: Register): boolean {
  const cameSince = (first: string) =>
    new Set(records.filter((one) => one.date >= first && one.date <= date).map(({ employeeId }) => employeeId)).size;
  const came = cameSince(date);
  const weekday = parseDay(date)?.toLocaleDateString('en', { weekday: 'long', timeZone: 'UTC' });
  if (FREE_DAYS.includes(weekday ?? '')) return came > cameSince(dayAfter(date, -6)) / 2;
  return came > 0 || cameSince('') < 2;
}

/**
 * The days on which the employee was to work, or did. Nobody was absent before their first record, nor is before today's
 * work has begun; and before it ends, who has left may come back for the second half of a split shift. Who came on a
 * free day, or was excused, is neither late nor early.
 */
export function workDays({ id }: AttendanceEmployee, dates: string[], register: Register): WorkDay[] {
  const isOwn = ({ employeeId }: { employeeId: number }) => employeeId === id;
  const records = register.records.filter(isOwn);
  const [firstDay = '9999'] = records.map(({ date }) => date).sort();
  const excused = register.absences.filter(isOwn).map(({ date }) => date);
  return dates.flatMap((date) => {
    const record = records.find((one) => one.date === date);
    const policy = register.policyOn(date);
    const isToWork = !excused.includes(date) && isWorkingDay(date, register);
    const hasBegun = hasPassed(date, minutesOf(policy.workStart) + policy.graceMinutes);
    if (!record) return isToWork && date >= firstDay && hasBegun ? [measured(record, policy)] : [];
    const { lateMinutes, earlyMinutes, ...day } = measured(record, policy);
    const hasEnded = hasPassed(date, minutesOf(policy.workEnd));
    return [{ ...day, lateMinutes: isToWork ? lateMinutes : 0, earlyMinutes: isToWork && hasEnded ? earlyMinutes : 0 }];
  });
}

export function figuresOf(employee: AttendanceEmployee, days: WorkDay[]): WorkFigures {
  const count = (fits: (day: WorkDay) => unknown) => days.filter(fits).length;
  const sum = (measure: (day: WorkDay) => number) => days.reduce((total, day) => total + measure(day), 0);
  const regularDays = count(({ record, lateMinutes, earlyMinutes }) => record && !lateMinutes && !earlyMinutes);
  return {
    employee,
    presentDays: count(({ record }) => record),
    absentDays: count(({ record }) => !record),
    lateDays: count(({ lateMinutes }) => lateMinutes),
    lateMinutes: sum(({ lateMinutes }) => lateMinutes),
    earlyDays: count(({ earlyMinutes }) => earlyMinutes),
    earlyMinutes: sum(({ earlyMinutes }) => earlyMinutes),
    overtimeMinutes: sum(({ overtimeMinutes }) => overtimeMinutes),
    regularDays,
    compliance: complianceOf(regularDays, days.length),
  };
}

/** The share of regular days in percent; null when there is nothing to measure. */
export function complianceOf(regularDays: number, days: number): number | null {
  return days ? Math.round((regularDays / days) * 100) : null;
}

/** Whether it is later than so many minutes after the midnight with which a day began. */
function hasPassed(date: string, minutes: number): boolean {
  const [today = '', time = ''] = ammanClock(nowIso()).split(' ');
  return date < today || (date === today && minutesOf(time) > minutes);
}

function measured(record: AttendanceRecord | undefined, policy: AttendancePolicy): WorkDay {
  const { checkIn, checkOut } = record ?? {};
  const start = minutesOf(policy.workStart);
  const late = checkIn ? minutesOf(checkIn) - start : 0;
  // Who left before they came, or before work begins, left after midnight.
  const isNextDay = checkOut && checkOut < (checkIn ?? policy.workStart);
  const over = checkOut ? minutesOf(checkOut) + (isNextDay ? DAY_MINUTES : 0) - minutesOf(policy.workEnd) : 0;
  return {
    record,
    lateMinutes: late > policy.graceMinutes ? late : 0,
    earlyMinutes: Math.max(0, -over),
    overtimeMinutes: Math.max(0, over),
  };
}

/** Of a time written as HH:MM, since midnight. */
function minutesOf(time: string): number {
  const [hours = 0, minutes = 0] = time.split(':').map(Number);
  return hours * 60 + minutes;
}
