import { expect, test } from 'vitest';
import { travelArtist, travelEvent, travelFlight } from './travel';

test.each([
  ['2024-03-01', true],
  ['2024-03-02', true],
  ['2024-03-03', false],
  ['2024-03-01T10:00', false],
  ['2023-02-31', false],
  [null, false],
])('an event on %s is on a weekend: %s', (eventDate, isWeekend) => {
  expect(travelEvent({ eventDate, isWeekend: !isWeekend }).isWeekend).toBe(isWeekend);
});

test('a stored live status is replaced', () => {
  expect(travelFlight({ liveStatus: 'landed' }).liveStatus).toBe('not_available');
});

test('only false unfollows an artist', () => {
  expect([undefined, null, 'false', false].map((followed) => travelArtist({ followed }).followed)).toEqual([
    true,
    true,
    true,
    false,
  ]);
});
