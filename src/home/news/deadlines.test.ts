import { expect, test } from 'vitest';
import { newsCountdownText } from './deadlines';
import { filterNewsCards } from './filters';

const now = Date.parse('2027-01-01T10:00:00.000Z');
const after = (seconds: number) => new Date(now + seconds * 1000).toISOString();

test.each([
  [after(2 * 86_400 + 3 * 3600 + 4 * 60), 'يومان 3 ساعات 4 دقائق'],
  [after(86_400), 'يوم واحد'],
  [after(90), 'دقيقة واحدة'],
  [after(59), '0 دقيقة 59 ثانية'],
  [after(0), 'انتهت المهلة'],
  ['next week', ''],
  [null, ''],
])('until %s there is "%s" left', (deadline, text) => {
  expect(newsCountdownText(deadline, now)).toBe(text);
});

test('a filter shows the open and the passed deadlines apart, and an unreadable one under neither', () => {
  const cards = [after(1), after(0), 'soon', null].map((deadlineAt, id) => ({ id, deadlineAt, liked: id === 2 }));
  const shown = (filter: string) => filterNewsCards(cards, filter, now).map(({ id }) => id);
  expect(['all', 'liked', 'deadline', 'expired'].map(shown)).toEqual([[0, 1, 2, 3], [2], [0], [1]]);
});
