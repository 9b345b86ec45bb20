import { expect, test } from 'vitest';
import { displayDate, parseDay } from './time';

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
