import type {
  AttendanceEmployee,
  AttendancePolicy,
  AttendanceRecord,
} from '../../../src/platform/endpoints/attendance';
import { parseDay } from '../../../src/util/time';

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

/** Friday is the day off. */
export function isWorkingDay(date: string): boolean {
  return parseDay(date)?.getUTCDay() !== 5;
}

/** The days on which the employee was to work, or did. `records` are their own. */
export function workDays(dates: string[], records: AttendanceRecord[], policy: AttendancePolicy | null): WorkDay[] {
  return dates
    .map((date) => ({ date, record: records.find((one) => one.date === date) }))
    .filter(({ date, record }) => record || isWorkingDay(date))
    .map(({ record }) => measured(record, policy));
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

function measured(record: AttendanceRecord | undefined, policy: AttendancePolicy | null): WorkDay {
  const late = minutesBetween(policy?.workStart, record?.checkIn);
  const over = minutesBetween(policy?.workEnd, record?.checkOut);
  return {
    record,
    lateMinutes: late > (policy?.graceMinutes ?? 0) ? late : 0,
    earlyMinutes: Math.max(0, -over),
    overtimeMinutes: Math.max(0, over),
  };
}

/** From one time of a day to another, both as HH:MM; 0 when either is missing. */
function minutesBetween(from: string | undefined, to: string | undefined): number {
  return from && to ? minutesOf(to) - minutesOf(from) : 0;
}

function minutesOf(time: string): number {
  const [hours = 0, minutes = 0] = time.split(':').map(Number);
  return hours * 60 + minutes;
}
