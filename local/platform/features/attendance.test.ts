import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { AttendanceAnalytics } from '../../../src/platform/endpoints/attendance';
import { openFeatures } from './test-requests';

const path = '/api/vorla/attendance';

let ask: ReturnType<ReturnType<typeof openFeatures>>;

beforeEach(() => {
  // A Wednesday.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2024-05-08T12:00:00Z') });
  ask = openFeatures()('salma');
});

afterEach(() => {
  vi.useRealTimers();
});

const regular = { lateDays: 0, earlyDays: 0, overtimeMinutes: 0, absentDays: 0, compliance: 100 };
const late = { newCheckIn: '08:00', kind: 'check_in' };

test.each([
  ['who comes within the grace is on time', [['07', '08:10', '16:00']], regular],
  ['who comes after it is late from the beginning', [['07', '08:11', '16:00']], { lateMinutes: 11, compliance: 0 }],
  ['who leaves early', [['07', '08:00', '15:15']], { earlyDays: 1, earlyMinutes: 45, compliance: 0 }],
  ['who stays longer', [['07', '08:00', '16:30']], { ...regular, overtimeMinutes: 30 }],
  // Thursday and Sunday.
  [
    'nobody is absent on free days',
    [
      ['02', '08:00'],
      ['05', '08:00'],
      ['06', '08:00'],
      ['07', '08:00'],
    ],
    regular,
  ],
  [
    'work on a free day counts',
    [['03', '08:00', '17:00'], ['05'], ['06'], ['07']],
    { presentDays: 1, overtimeMinutes: 60 },
  ],
  [
    'absence counts from the first record',
    [
      ['05', '08:00'],
      ['07', '08:00'],
    ],
    { absentDays: 1, compliance: 67 },
  ],
  ['an approved correction mends the day', [['07', '09:00']], regular, late],
  ['an approved absence excuses the day', [['06', '08:00']], regular, { kind: 'absence' }],
  ['without any record there is nothing to measure', [], { ...regular, compliance: null }],
])('%s', async (_, days, figures, correction?: object) => {
  await ask('POST', `${path}/policy`, { workStart: '08:00', workEnd: '16:00', graceMinutes: 10 });
  const { employee } = await ask<{ employee: { id: number } }>('POST', `${path}/employees`, { name: 'Omar' });
  for (const [day, checkIn, checkOut] of days) {
    if (checkIn) await ask('POST', `${path}/records`, { employeeId: employee.id, date: `2024-05-${day}`, checkIn });
    // Who leaves is noted in the evening, into the same record.
    if (checkOut) await ask('POST', `${path}/records`, { employeeId: employee.id, date: `2024-05-${day}`, checkOut });
  }
  if (correction) {
    const request = { employeeId: employee.id, date: '2024-05-07', reason: 'The card failed', ...correction };
    const { adjustment } = await ask<{ adjustment: { id: number } }>('POST', `${path}/adjustments`, request);
    await ask('POST', `${path}/adjustments/${adjustment.id}/approve`, {});
  }
  const { analytics } = await ask<{ analytics: AttendanceAnalytics }>('GET', `${path}/analytics?to=2024-05-07`);
  expect(analytics.perEmployee).toEqual([expect.objectContaining(figures)]);
});
