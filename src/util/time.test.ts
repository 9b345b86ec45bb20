import { expect, test } from 'vitest';
import { displayAmmanMoment, displayDate, displayMoment, exactClockTime, parseDay, typedClockTime } from './time';

test.each([
  ['2024-02-29', true],
  ['2023-02-29', false],
  ['2024-13-01', false],
  ['2024-1-01', false],
  ['05/03/2024', false],
  ['0099-03-05', false],
  ['٢٠٢٤-٠٣-٠٥', false],
  [null, false],
])('%s is a real day: %s', (text, real) => {
  expect(parseDay(text) !== undefined).toBe(real);
});

test('a time shows the day as written, whatever the time zone', () => {
  expect(displayDate('2024-03-05T23:30:00.000Z')).toBe('05/03/2024');
  expect(displayDate('05/03/2024')).toBe('05/03/2024');
  expect(displayDate(7)).toBe('');
});

test('a moment shows on the clocks of Amman, and what is none shows nothing', () => {
  expect(displayAmmanMoment('2024-05-01T21:30:00.000Z')).toBe('02/05/2024 00:30');
  expect(displayAmmanMoment('soon')).toBe('');
});

const MOMENT = new Date(2024, 4, 2, 9, 5).toISOString();
test.each([
  [MOMENT, '02/05/2024 09:05'],
  [MOMENT.slice(0, 19).replace('T', ' '), '02/05/2024 09:05'],
  [`${MOMENT.slice(0, 16).replace('T', ' ')} UTC`, '02/05/2024 09:05'],
  ['2024-05-02', '02/05/2024'],
  ['02/05/2024', '02/05/2024'],
  ['أمس', 'أمس'],
  [undefined, ''],
])('the stored time %s shows as %s', (stored, shown) => {
  expect(displayMoment(stored)).toBe(shown);
});

test.each([
  ['08:00', '08:00'],
  ['8:05', '08:05'],
  [' ٠٨:٠٠ ', '08:00'],
  ['٨:٣٠', '08:30'],
  ['4:30 م', '16:30'],
  ['٤:٣٠ مساءً', '16:30'],
  ['4:30 مساءا', '16:30'],
  ['4:30م', '16:30'],
  ['\u200f4:30\u202fPM\u200f', '16:30'],
  ['4:30 p.m.', '16:30'],
  ['04:30 ص', '04:30'],
  ['٨:٠٠ صباحًا', '08:00'],
  ['12:30 ص', '00:30'],
  ['12:30 م', '12:30'],
  ['16:30 م', '16:30'],
  ['1:00 ظهراً', '13:00'],
  ['12:30 الظهر', '12:30'],
  ['٢:٠٠ بعد الظهر', '14:00'],
  ['4:00 عصرًا', '16:00'],
  ['3:30 العصر', '15:30'],
  ['6:30 المغرب', '18:30'],
  ['8:00 في المساء', '20:00'],
  ['7:30 الصُّبح', '07:30'],
  ['12:30 ليلاً', '00:30'],
  ['1:00 ليلاً', '01:00'],
  ['9:00 بالليل', '21:00'],
  ['1:00 بعد منتصف الليل', '01:00'],
  ['5:00 فجراً', '05:00'],
  ['4:00 in the afternoon', '16:00'],
  ['5:30 ليلاً', undefined],
  ['9:00 عصراً', undefined],
  ['16:30 ص', undefined],
  ['4:30 مراجعة', undefined],
  ['4:30 مُراجعة', undefined],
  ['4:30 م غداً', undefined],
  ['', undefined],
  ['24:00', undefined],
  ['8:5', undefined],
  [':00', undefined],
])('who types "%s" means %s', (typed, meant) => {
  expect(typedClockTime(typed)).toBe(meant);
});

test.each([
  ['4:30', undefined],
  ['٤:٣٠', undefined],
  ['4:30 م', '16:30'],
  ['04:30', '04:30'],
  ['12:30', '12:30'],
])('an appointment at "%s" is at %s', (typed, meant) => {
  expect(exactClockTime(typed)).toBe(meant);
});
