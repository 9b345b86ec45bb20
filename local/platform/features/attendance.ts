import type {
  AttendanceAdjustment,
  AttendanceEmployee,
  AttendancePolicy,
  AttendanceRecord,
  AttendanceRecords,
} from '../../../src/platform/endpoints/attendance';
import { isOfDayBefore } from '../../../src/rooms/life/attendance/work-day';
import { ammanClock, DAY_MS, NIGHT_ENDS, nowIso } from '../../../src/util/time';
import { adding, listing, removing } from '../collection';
import { dayAfter } from '../days';
import { type Asked, type Feature, get, post, put, remove } from '../feature';
import { always, clock, day, needed, number, oneOf, optional, readFields, trimmed } from '../fields';
import { table } from '../records';
import { Refusal } from '../refusal';
import { policy, policyOn, savePolicy } from './attendance-hours';

export const employees = table<AttendanceEmployee>('employees');
export const records = table<AttendanceRecord & { writtenAt?: string }>('attendance-records');
export const adjustments = table<AttendanceAdjustment>('attendance-adjustments');

const path = '/api/vorla/attendance';
const WEEK_MS = 7 * DAY_MS;
const employeeId = needed(number(1, Number.MAX_SAFE_INTEGER));

const employeeKind = {
  table: employees,
  path: `${path}/employees`,
  list: 'employees',
  item: 'employee',
  fields: {
    name: needed(trimmed(80)),
    department: optional(trimmed(80)),
    task: optional(trimmed(200)),
    workplace: optional(trimmed(120)),
    job: optional(trimmed(120)),
  },
};

/** The register of a small business: who works there, when they came and went, and what they ask to correct. */
export const attendanceFeatures: Feature[] = [
  ...[listing(employeeKind), adding(employeeKind)],
  put(`${path}/employees/:id`, ({ mine, param, body }) => ({
    employee: Object.assign(mine(employees).get(param('id')), readFields(body, employeeKind.fields)),
  })),
  remove(`${path}/employees/:id`, ({ mine, param }) => {
    const { id } = mine(employees).get(param('id'));
    for (const record of mine(records).all()) if (record.employeeId === id) mine(records).remove(record.id);
    for (const request of mine(adjustments).all()) if (request.employeeId === id) mine(adjustments).remove(request.id);
    mine(employees).remove(id);
  }),

  get<{ policy: AttendancePolicy | null }>(`${path}/policy`, ({ my }) => ({ policy: my(policy).saved })),
  post<{ policy: AttendancePolicy }>(`${path}/policy`, ({ my, body }) => {
    const saved = readFields(body, {
      workStart: needed(clock),
      workEnd: needed(clock),
      graceMinutes: needed(number(0, 120)),
      policyText: optional(trimmed(2000)),
    });
    if (saved.workEnd <= saved.workStart)
      throw new Refusal(400, 'نهاية الدوام بعد بدايته', 'Work ends after it begins');
    savePolicy(my(policy), saved);
    return { policy: saved };
  }),

  get<AttendanceRecords>(`${path}/records`, ({ mine, query }) => {
    const newestFirst = mine(records).all().reverse();
    const isAsked = within(query);
    const asWritten = newestFirst.toSorted((one, other) => (other.writtenAt ?? '').localeCompare(one.writtenAt ?? ''));
    // A date far from the day of its writing is mostly a mistyped one, and the next records would hide it.
    const isFarOff = ({ date, writtenAt = '' }: (typeof asWritten)[number]) =>
      isAsked({ date: writtenAt.slice(0, 10) }) && Math.abs(Date.parse(date) - Date.parse(writtenAt)) > WEEK_MS;
    return {
      records: newestFirst.filter(isAsked).sort((one, other) => other.date.localeCompare(one.date)),
      lastWritten: asWritten.find(isFarOff) ?? asWritten[0],
    };
  }),
  post<{ record: AttendanceRecord }>(`${path}/records`, (asked) => {
    const given = readFields(asked.body, {
      employeeId,
      date: needed(day),
      checkIn: optional(clock),
      checkOut: optional(clock),
      note: optional(trimmed(300)),
    });
    if (!given.checkIn && !given.checkOut)
      throw new Refusal(400, 'اكتب وقت الحضور أو الانصراف', 'Write when they came or left');
    return { record: note(asked, { ...given, date: dayOfWork(asked, given) }) };
  }),
  removing({ table: records, path: `${path}/records` }),

  get<{ adjustments: AttendanceAdjustment[] }>(`${path}/adjustments`, ({ mine }) => ({
    adjustments: mine(adjustments).all().reverse(),
  })),
  post<{ adjustment: AttendanceAdjustment }>(`${path}/adjustments`, ({ mine, body }) => {
    const request = readFields(body, {
      employeeId,
      date: needed(day),
      kind: needed(oneOf(['check_in', 'check_out', 'absence'], undefined)),
      reason: needed(trimmed(500)),
      newCheckIn: optional(clock),
      newCheckOut: optional(clock),
      status: always('pending' as const),
    });
    mine(employees).get(request.employeeId);
    return { adjustment: mine(adjustments).add(request) };
  }),
  post<{ adjustment: AttendanceAdjustment }>(`${path}/adjustments/:id/approve`, (asked) => {
    const adjustment = pendingOne(asked);
    const { employeeId: id, date, newCheckIn: checkIn, newCheckOut: checkOut } = adjustment;
    if (checkIn || checkOut) note(asked, { employeeId: id, date, checkIn, checkOut });
    adjustment.status = 'approved';
    return { adjustment };
  }),
  post<{ adjustment: AttendanceAdjustment }>(`${path}/adjustments/:id/reject`, (asked) => ({
    adjustment: Object.assign(pendingOne(asked), { status: 'rejected' as const }),
  })),
];

/** Whether a record lies between the days that the query names, both included. */
export function within(query: URLSearchParams): (record: { date: string }) => boolean {
  const from = query.get('from') || '0000';
  const to = query.get('to') || '9999';
  return ({ date }) => date >= from && date <= to;
}

/** An employee who has no times on a day yet may be noted there for the one before. */
function dayOfWork(asked: Asked, { employeeId, date, ...times }: Omit<AttendanceRecord, 'id'>): string {
  const [today = '', now = ''] = ammanClock(nowIso()).split(' ');
  if (date < today || recordOf(asked, employeeId, date)) return date;
  const dayBefore = dayAfter(date, -1);
  const noted = recordOf(asked, employeeId, dayBefore);
  // A night may last until work begins, but a morning replaces no exit. The answer to the same one may have been lost.
  const isOpen = !noted?.checkOut || noted.checkOut === times.checkOut;
  const exitsUntil = isOpen ? policyOn(asked.my(policy), date).workStart : undefined;
  const hasCome = times.checkIn ?? noted?.checkIn;
  // East of Amman the new day has begun already: nobody has left on a day to come.
  return hasCome && isOfDayBefore(times, date > today ? NIGHT_ENDS : now, exitsUntil) ? dayBefore : date;
}

function recordOf({ mine }: Asked, employee: number, day: string) {
  return mine(records)
    .all()
    .find(({ employeeId, date }) => employeeId === employee && date === day);
}

/** An employee has one record for a day; what comes later completes or corrects it. */
function note(asked: Asked, given: Omit<AttendanceRecord, 'id'>): AttendanceRecord {
  const { mine } = asked;
  mine(employees).get(given.employeeId);
  const earlier = recordOf(asked, given.employeeId, given.date);
  const written = { ...given, writtenAt: nowIso() };
  if (!earlier) return mine(records).add(written);
  const news = Object.entries(written).filter(([, value]) => value !== undefined);
  return Object.assign(earlier, Object.fromEntries(news));
}

function pendingOne({ mine, param }: Asked): AttendanceAdjustment {
  const adjustment = mine(adjustments).get(param('id'));
  if (adjustment.status !== 'pending')
    throw new Refusal(409, 'حُسم هذا الطلب من قبل', 'This request is already decided');
  return adjustment;
}
