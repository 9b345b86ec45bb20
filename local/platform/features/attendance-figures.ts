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

/** What the app shows, and the register goes by, until the user has saved a policy. */
const USUAL_POLICY: AttendancePolicy = { workStart: '08:00', workEnd: '16:00', graceMinutes: 15 };
const FREE_DAYS = ['Friday', 'Saturday'];

export function isWorkingDay(date: string): boolean {
  const weekday = parseDay(date)?.toLocaleDateString('en', { weekday: 'long', timeZone: 'UTC' });
  return !FREE_DAYS.includes(weekday ?? '');
}

interface Presence {
  records: AttendanceRecord[];
  /** The days of approved absences. */
  excused: string[];
}

/** The days on which the employee was to work, or did. Nobody was absent before their first record. */
export function workDays(dates: string[], { records, excused }: Presence, policy: AttendancePolicy | null): WorkDay[] {
  const [firstDay = '9999'] = records.map(({ date }) => date).sort();
  const isExpected = (date: string) => date >= firstDay && isWorkingDay(date) && !excused.includes(date);
  return dates
    .map((date) => ({ date, record: records.find((one) => one.date === date) }))
    .filter(({ date, record }) => record || isExpected(date))
    .map(({ record }) => measured(record, policy ?? USUAL_POLICY));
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

function measured(record: AttendanceRecord | undefined, policy: AttendancePolicy): WorkDay {
  const late = minutesBetween(policy.workStart, record?.checkIn);
  const over = minutesBetween(policy.workEnd, record?.checkOut);
  return {
    record,
    lateMinutes: late > policy.graceMinutes ? late : 0,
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
