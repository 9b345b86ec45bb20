/*
 * Turns each operation on an attendance register into one request to the platform and gives the
 * reply its type. Reads go through read, new entries and decisions through post, and updates and
 * deletions through jsonApi with the method spelled out. The ids that come back with employees,
 * records and adjustments are what later calls take. Nothing is kept between calls, and the reply
 * types are compile-time promises that no code here checks at run time.
 */
import { asText } from '../../util/text';
import { given, path } from '../path';
import { jsonApi, post, read } from '../request';
import type { BilingualText, Draft } from './records';

/** The register of a small business: its employees, when they came and went, and what follows from it. */
export const attendance = {
  fetchAttendanceEmployees: () => read<Ok & { employees: AttendanceEmployee[] }>('/api/vorla/attendance/employees'),
  saveAttendanceEmployee: (employee: Draft<AttendanceEmployee>) => post('/api/vorla/attendance/employees', employee),
  updateAttendanceEmployee: (id: number, employee: Draft<AttendanceEmployee>) =>
    jsonApi(path`/api/vorla/attendance/employees/${id}`, 'PUT', employee ?? {}),
  deleteAttendanceEmployee: (id: number) => jsonApi(path`/api/vorla/attendance/employees/${id}`, 'DELETE', null),

  fetchAttendancePolicy: () => read<Ok & { policy: AttendancePolicy | null }>('/api/vorla/attendance/policy'),
  saveAttendancePolicy: (policy: AttendancePolicy) => post('/api/vorla/attendance/policy', policy),

  /** Days are written as YYYY-MM-DD. */
  fetchAttendanceRecords: (from?: string, to?: string) =>
    read<Ok & AttendanceRecords>(path`/api/vorla/attendance/records${given({ from, to })}`),
  saveAttendanceRecord: (record: Draft<AttendanceRecord>) => post('/api/vorla/attendance/records', record),
  deleteAttendanceRecord: (id: number) => jsonApi(path`/api/vorla/attendance/records/${id}`, 'DELETE', null),

  fetchAttendanceAdjustments: () =>
    read<Ok & { adjustments: AttendanceAdjustment[] }>('/api/vorla/attendance/adjustments'),
  // The type keeps id and status out of a request. The decision comes later through
  // decideAttendanceAdjustment, whose boolean picks the last part of the address: id 7 with false
  // posts to /api/vorla/attendance/adjustments/7/reject.
  saveAttendanceAdjustment: (request: Omit<AttendanceAdjustment, 'id' | 'status'>) =>
    post('/api/vorla/attendance/adjustments', request),
  /** An approval corrects the record. */
  decideAttendanceAdjustment: (id: number, approve: boolean) =>
    post(path`/api/vorla/attendance/adjustments/${id}/${approve ? 'approve' : 'reject'}`),

  // The day is required here and in the weekly report, so it goes into the query through asText;
  // the optional ranges go through given instead.
  fetchAttendanceDaily: (date: string) =>
    read<Ok & { report: AttendanceDailyReport }>(path`/api/vorla/attendance/reports/daily${{ date: asText(date) }}`),
  fetchAttendanceWeekly: (weekStart: string) =>
    read<Ok & { report: AttendanceWeeklyReport }>(
      path`/api/vorla/attendance/reports/weekly${{ weekStart: asText(weekStart) }}`,
    ),
  fetchAttendanceAnalytics: (from?: string, to?: string) =>
    read<Ok & { analytics: AttendanceAnalytics }>(path`/api/vorla/attendance/analytics${given({ from, to })}`),
  fetchAttendanceSwaps: (date?: string) =>
    read<Ok & { swaps: AttendanceSwaps }>(path`/api/vorla/attendance/analytics/swaps${given({ date })}`),
  fetchAttendanceFollowup: (employeeId: number) =>
    read<Ok & { followup: AttendanceFollowup }>(path`/api/vorla/attendance/analytics/followup/${employeeId}`),
  fetchAttendanceProfession: (profession: string) =>
    read<Ok & { analysis: AttendanceProfessionAnalysis }>(
      path`/api/vorla/attendance/analytics/profession${{ profession: asText(profession) }}`,
    ),
};

/**
 * Intersected with the payload of the reads, so ok sits beside employees or report, not around it.
 * The operations hand it on unread, and a caller that depends on it must look at it.
 */
interface Ok {
  ok: boolean;
}

export interface AttendanceEmployee {
  id: number;
  name: string;
  department?: string;
  task?: string;
  workplace?: string;
  job?: string;
}

/**
 * Saved as a whole: a change to graceMinutes alone still sends both hours with it.
 */
export interface AttendancePolicy {
  /** The hours are written as HH:MM. */
  workStart: string;
  workEnd: string;
  graceMinutes: number;
  policyText?: string;
}

export interface AttendanceRecord {
  id: number;
  employeeId: number;
  date: string;
  /** The hours are written as HH:MM. */
  checkIn?: string;
  checkOut?: string;
  note?: string;
}

export interface AttendanceRecords {
  records: AttendanceRecord[];
  /** Also where its day lies outside the asked ones, since it may be a mistyped one. */
  lastWritten?: AttendanceRecord;
}

/** A request to correct a day. */
export interface AttendanceAdjustment {
  id: number;
  employeeId: number;
  date: string;
  kind: 'check_in' | 'check_out' | 'absence';
  reason: string;
  status: 'pending' | 'approved' | 'rejected';
  newCheckIn?: string;
  newCheckOut?: string;
}

/** The figures of one employee. */
interface Of {
  /**
   * Only the name is promised, not the id, so the type gives no way to tell two employees of the
   * same name apart.
   */
  employee: { name: string };
}

/** In percent; null when there is nothing to measure. */
type Compliance = number | null;

export interface AttendanceDailyReport {
  counts: { present: number; late: number; absent: number };
  rows: (Of & {
    status: 'absent' | 'late' | 'early' | 'present';
    /**
     * Null has to be handled before the hours are read, and even a record may lack either hour.
     */
    record: Pick<AttendanceRecord, 'checkIn' | 'checkOut'> | null;
  })[];
}

export interface AttendanceWeeklyReport {
  perEmployee: (Of & { presentDays: number; lateDays: number; absentDays: number; overtimeMinutes: number })[];
}

export interface AttendanceAnalytics {
  /** The first and the last of the analysed days. */
  from?: string;
  to?: string;
  perEmployee: (Of & {
    lateDays: number;
    lateMinutes: number;
    absentDays: number;
    earlyDays: number;
    earlyMinutes: number;
    overtimeMinutes: number;
    /**
     * Compare with null rather than test for truth: 0 is a percentage, while null means that there
     * is no figure.
     */
    compliance: Compliance;
  })[];
  perDepartment: { department: string; compliance: Compliance }[];
  deductions: (Of & { suggestedMinutes: number })[];
  warnings: { message: string }[];
}

/** Who could stand in for those who are missing. */
export interface AttendanceSwaps {
  workingDay: boolean;
  suggestions: (Of & { candidates: Of[] })[];
}

/**
 * The employee stands at the top level here, beside totals, because the reply is about one person
 * and not a list of rows.
 */
export interface AttendanceFollowup extends Of {
  totals: { presentDays: number; lateDays: number; absentDays: number; compliance: Compliance };
  recentRecords: Pick<AttendanceRecord, 'date' | 'checkIn' | 'checkOut'>[];
  warnings: { message: string }[];
}

export interface AttendanceProfessionAnalysis {
  /** Whether the platform knows the profession. */
  matchedCatalog: boolean;
  prompts: BilingualText[];
  employees: (Of & { presentDays: number; absentDays: number; compliance: Compliance })[];
  note: string;
}
