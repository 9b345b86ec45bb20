import type {
  AttendanceAdjustment,
  AttendanceAnalytics,
  AttendanceEmployee,
  AttendancePolicy,
  AttendanceRecords,
  AttendanceSwaps,
} from '../../../platform/endpoints/attendance';
import { type RemoteSource, soundReply } from '../../../shell/kit/account/remote-source';
import { isRecord } from '../../../util/record';
import { DAY_MS, deviceDay } from '../../../util/time';

const DAYS_SHOWN = 30;

/** All that the room shows before anybody asks for more. */
export interface Register extends AttendanceRecords {
  employees: AttendanceEmployee[];
  /** Null until the user has saved one. */
  policy: AttendancePolicy | null;
  adjustments: AttendanceAdjustment[];
  analytics: AttendanceAnalytics;
  swaps: AttendanceSwaps;
}

/** The cards share it: what one of them changes may show in all. */
export type RegisterSource = RemoteSource<Register>;

/** The whole register, or nothing: half of it would tell wrong figures. */
export async function readRegister(): Promise<Register | null> {
  const platform = window.BexaroPlatform;
  const firstDay = deviceDay(Date.now() - (DAYS_SHOWN - 1) * DAY_MS);
  const replies = await Promise.all([
    soundReply(platform?.fetchAttendanceEmployees(), 'employees'),
    soundReply(platform?.fetchAttendancePolicy()),
    soundReply(platform?.fetchAttendanceRecords(firstDay, deviceDay()), 'records'),
    soundReply(platform?.fetchAttendanceAdjustments(), 'adjustments'),
    soundReply(platform?.fetchAttendanceAnalytics()),
    soundReply(platform?.fetchAttendanceSwaps()),
  ]);
  const [employees, policy, records, adjustments, analytics, swaps] = replies;
  if (!employees || !policy || !records || !adjustments) return null;
  if (!isRecord(analytics?.analytics) || !isRecord(swaps?.swaps)) return null;
  return { ...employees, ...policy, ...records, ...adjustments, ...analytics, ...swaps };
}

/** Empty for one who has left the register. */
export function nameOf(register: Register | undefined, employeeId: unknown): string {
  return register?.employees.findLast(({ id }) => String(id) === String(employeeId))?.name ?? '';
}
