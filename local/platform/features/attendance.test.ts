import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { AttendanceAnalytics, AttendanceDailyReport } from '../../../src/platform/endpoints/attendance';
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

const MONTH = `
            Rana         Samer        Lina
2024-03-03  10:00-18:00  10:00-18:00  10:00-18:00
2024-03-04  closed
2024-03-05  10:00-18:00  14:00-01:30  10:00-18:00
2024-03-06  10:10-18:00  10:00-18:00  10:11-18:00
2024-03-07  10:00-18:00  10:00-18:00  10:00-17:15
2024-03-09  -            10:00-14:00  -
2024-03-10  10:00-18:00  10:00-18:00  10:00-18:00
2024-03-11  closed
2024-03-12  11:00-16:00  11:20-16:00  11:00-16:30
2024-03-13  -            11:00-16:00  11:00-16:00
2024-03-14  11:00-16:00  11:00-16:00  11:00-16:00
2024-03-16  11:00-16:00  11:30-16:00  -
2024-03-17  11:00-16:00  11:00-16:00  11:00-13:00
2024-03-18  closed
2024-03-19  11:00-16:00  11:00-16:00  11:00-16:00
2024-03-20  11:00-16:00  11:00-16:00  11:00-16:00
2024-03-21  11:00-16:00  11:00-16:00  11:00-16:00`;

test('a month of three employees, counted as a person would', async () => {
  const [names = '', ...days] = MONTH.trim().split('\n');
  const employees = [];
  for (const name of names.trim().split(/ +/)) {
    employees.push((await ask<{ employee: { id: number } }>('POST', `${path}/employees`, { name })).employee.id);
  }
  const save = (moment: string, workStart: string, workEnd: string) => {
    vi.setSystemTime(new Date(moment));
    return ask('POST', `${path}/policy`, { workStart, workEnd, graceMinutes: 10 });
  };
  await save('2024-03-06T09:00+03:00', '10:00', '18:00');
  // On the evening before Ramadan.
  await save('2024-03-10T19:00+03:00', '11:00', '16:00');
  // A Sunday, before work begins.
  vi.setSystemTime(new Date('2024-03-24T09:00+03:00'));
  for (const day of days) {
    const [date, ...worked] = day.split(/ +/);
    for (const [place, times] of worked.entries()) {
      const [checkIn, checkOut] = times.split('-');
      const record = { employeeId: employees[place], date };
      if (checkOut) await ask('POST', `${path}/records`, { ...record, checkIn });
      if (checkOut) await ask('POST', `${path}/records`, { ...record, checkOut });
    }
  }
  const doctor = { employeeId: employees[2], date: '2024-03-17', kind: 'absence', reason: 'At the doctor’s' };
  const { adjustment } = await ask<{ adjustment: { id: number } }>('POST', `${path}/adjustments`, doctor);
  await ask('POST', `${path}/adjustments/${adjustment.id}/approve`, {});

  const { analytics } = await ask<{ analytics: AttendanceAnalytics }>('GET', `${path}/analytics?from=2024-03-01`);
  const none = { lateMinutes: 0, earlyMinutes: 0, overtimeMinutes: 0, absentDays: 0 };
  expect(analytics).toMatchObject({
    from: '2024-03-01',
    to: '2024-03-24',
    perEmployee: [
      { ...none, presentDays: 12, absentDays: 1 },
      { ...none, presentDays: 14, lateMinutes: 240 + 20 + 30, overtimeMinutes: 7 * 60 + 30 },
      { ...none, presentDays: 12, absentDays: 1, lateMinutes: 11, earlyMinutes: 45, overtimeMinutes: 30 },
    ],
    deductions: [{ suggestedMinutes: 290 }, { suggestedMinutes: 56 }],
  });
});

// Who comes at nine each day, from Sunday to Wednesday.
test.each([
  ['the first hours hold for all days before', [['07T10:00', '08:00']], [60, 60, 60, 60]],
  [
    'new ones hold from today',
    [
      ['05T10:00', '08:00'],
      ['07T15:59', '07:00'],
    ],
    [60, 60, 120, 120],
  ],
  [
    'after closing time they hold from tomorrow',
    [
      ['05T10:00', '08:00'],
      ['07T16:00', '07:00'],
    ],
    [60, 60, 60, 120],
  ],
  [
    'what is corrected on the same day never held',
    [
      ['05T10:00', '08:00'],
      ['07T09:00', '06:00'],
      ['07T17:00', '07:00'],
    ],
    [60, 60, 120, 120],
  ],
])('%s', async (_, saved, lateMinutes) => {
  const { employee } = await ask<{ employee: { id: number } }>('POST', `${path}/employees`, { name: 'Omar' });
  for (const [moment, workStart] of saved) {
    vi.setSystemTime(new Date(`2024-05-${moment}+03:00`));
    await ask('POST', `${path}/policy`, { workStart, workEnd: '16:00', graceMinutes: 10 });
  }
  vi.setSystemTime(new Date('2024-05-08T15:00+03:00'));
  const late = [];
  for (const date of ['2024-05-05', '2024-05-06', '2024-05-07', '2024-05-08']) {
    await ask('POST', `${path}/records`, { employeeId: employee.id, date, checkIn: '09:00' });
    const day = `${path}/analytics?from=${date}&to=${date}`;
    late.push((await ask<{ analytics: AttendanceAnalytics }>('GET', day)).analytics.perEmployee[0]?.lateMinutes);
  }
  expect(late).toEqual(lateMinutes);
});

test('whoever has not come is absent only once work has begun, and the day was none without anybody', async () => {
  const absent = async (time: string, date = '2024-05-08') => {
    vi.setSystemTime(new Date(`2024-05-08T${time}+03:00`));
    const { report } = await ask<{ report: AttendanceDailyReport }>('GET', `${path}/reports/daily?date=${date}`);
    return report.counts.absent;
  };
  for (const name of ['Omar', 'Rana']) {
    const { employee } = await ask<{ employee: { id: number } }>('POST', `${path}/employees`, { name });
    await ask('POST', `${path}/records`, { employeeId: employee.id, date: '2024-05-07', checkIn: '08:00' });
    if (name === 'Omar') {
      expect(await absent('12:00', '2024-05-09')).toBe(0);
      continue;
    }
    expect(await absent('12:00')).toBe(0);
    await ask('POST', `${path}/records`, { employeeId: employee.id, date: '2024-05-08', checkIn: '07:50' });
  }
  expect([await absent('08:15'), await absent('08:16')]).toEqual([0, 1]);
});

test('who leaves after midnight and is noted then ended the day before, and did not come on a closed Monday', async () => {
  const notes: [moment: string, times: object][][] = [
    [
      ['05T08:00', { checkIn: '08:00' }],
      // The answer to the first was lost.
      ['06T01:31', { checkOut: '01:30' }],
      ['06T01:32', { checkOut: '01:30' }],
    ],
    [
      ['05T08:00', { checkIn: '08:00' }],
      // Only for a break.
      ['05T17:00', { checkOut: '17:00' }],
      ['06T01:31', { checkOut: '01:30' }],
      ['07T08:00', { checkIn: '08:00' }],
    ],
    // All of it written up at closing time.
    [
      ['06T01:31', { checkIn: '08:00' }],
      ['06T01:32', { checkOut: '01:30' }],
    ],
  ];
  for (const [place, noted] of notes.entries()) {
    const { employee } = await ask<{ employee: { id: number } }>('POST', `${path}/employees`, { name: `${place}` });
    for (const [moment, times] of noted) {
      vi.setSystemTime(new Date(`2024-05-${moment}+03:00`));
      const date = `2024-05-${moment.slice(0, 2)}`;
      await ask('POST', `${path}/records`, { employeeId: employee.id, date, ...times });
    }
  }
  const { analytics } = await ask<{ analytics: AttendanceAnalytics }>('GET', `${path}/analytics?to=2024-05-06`);
  const night = { presentDays: 1, absentDays: 0, earlyMinutes: 0, overtimeMinutes: 9 * 60 + 30 };
  expect(analytics.perEmployee).toMatchObject([night, night, night]);
});

test.each<[string, [moment: string, times: object, zone?: string][]]>([
  ['a whole day', [['06T01:15', { checkIn: '07:00', checkOut: '15:00' }]]],
  [
    'an exit shortly before it',
    [
      ['05T08:00', { checkIn: '08:00' }],
      ['06T00:05', { checkOut: '23:50' }],
    ],
  ],
  [
    'an exit from a phone in Dubai',
    [
      ['05T08:00', { checkIn: '08:00' }],
      ['06T00:30', { checkOut: '00:20' }, '+04:00'],
    ],
  ],
])('after midnight %s is written up for the day that has just ended', async (_, noted) => {
  const { employee } = await ask<{ employee: { id: number } }>('POST', `${path}/employees`, { name: 'Omar' });
  for (const [moment, times, zone = '+03:00'] of noted) {
    vi.setSystemTime(new Date(`2024-05-${moment}${zone}`));
    const date = `2024-05-${moment.slice(0, 2)}`;
    const { record } = await ask<{ record: object }>('POST', `${path}/records`, {
      employeeId: employee.id,
      date,
      ...times,
    });
    expect(record).toMatchObject({ date: '2024-05-05' });
  }
});

test('an exit in the morning ends a night that has none yet, and replaces no other', async () => {
  const days = [];
  for (const checkOut of [undefined, '23:50']) {
    const { employee } = await ask<{ employee: { id: number } }>('POST', `${path}/employees`, { name: 'Omar' });
    const note = (date: string, times: object) =>
      ask<{ record: { date: string } }>('POST', `${path}/records`, { employeeId: employee.id, date, ...times });
    vi.setSystemTime(new Date('2024-05-05T23:55+03:00'));
    await note('2024-05-05', { checkIn: '08:00', checkOut });
    vi.setSystemTime(new Date('2024-05-06T07:16+03:00'));
    days.push((await note('2024-05-06', { checkOut: '07:15' })).record.date);
  }
  expect(days).toEqual(['2024-05-05', '2024-05-06']);
});

test('who left at noon has left early only once work has ended, and may come back until then', async () => {
  const { employee } = await ask<{ employee: { id: number } }>('POST', `${path}/employees`, { name: 'Rana' });
  await ask('POST', `${path}/records`, { employeeId: employee.id, date: '2024-05-08', checkIn: '08:00' });
  await ask('POST', `${path}/records`, { employeeId: employee.id, date: '2024-05-08', checkOut: '12:00' });
  const deductions = async (time: string) => {
    vi.setSystemTime(new Date(`2024-05-08T${time}+03:00`));
    return (await ask<{ analytics: AttendanceAnalytics }>('GET', `${path}/analytics`)).analytics.deductions;
  };
  expect(await deductions('14:00')).toEqual([]);
  expect(await deductions('16:01')).toMatchObject([{ suggestedMinutes: 240 }]);
});

test('what was written last is read too, and a mistyped date stays in sight below the records that follow', async () => {
  const { employee } = await ask<{ employee: { id: number } }>('POST', `${path}/employees`, { name: 'Samer' });
  const write = (date: string, times: object) =>
    ask('POST', `${path}/records`, { employeeId: employee.id, date, ...times });
  await write('2023-11-02', { checkIn: '08:00' });
  await write('2024-05-08', { checkIn: '08:00' });
  vi.advanceTimersByTime(1000);
  await write('2023-11-02', { checkOut: '16:00' });
  vi.advanceTimersByTime(1000);
  await write('2024-05-07', { checkIn: '08:00' });
  expect(await ask('GET', `${path}/records?from=2024-05-01`)).toMatchObject({
    records: [{ date: '2024-05-08' }, { date: '2024-05-07' }],
    lastWritten: { date: '2023-11-02', checkIn: '08:00', checkOut: '16:00' },
  });
});
