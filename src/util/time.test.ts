import { expect, test } from 'vitest';
import { displayAmmanMoment, displayDate, displayMoment, parseDay } from './time';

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

test('a moment shows on the device’s clock or on Amman’s, and what is none shows nothing', () => {
  expect(displayAmmanMoment('2024-05-01T21:30:00.000Z')).toBe('02/05/2024 00:30');
  expect(displayMoment(new Date(2024, 4, 2, 9, 5).toISOString())).toBe('02/05/2024 09:05');
  expect([displayAmmanMoment('soon'), displayMoment(''), displayMoment(7)]).toEqual(['', '', '']);
});
