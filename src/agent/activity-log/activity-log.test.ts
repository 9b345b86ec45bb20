/*
 * Tests the activity log against answers that each test releases by hand, so replies can arrive
 * late, out of order or as failures. The log draws into a detached element, and the checks read
 * its titles and notes from there. The rest covers the sorting of times into days and the writing
 * of days and durations.
 */
import { render } from 'lit-html';
import { beforeEach, expect, test, vi } from 'vitest';
import type { ActivityLog, ActivityLogFilter, ActivityLogItem } from '../../platform/endpoints/activity';
import { t } from '../../shell/kit/language';
import { noteAccountChange } from '../../store/account';
import { replaceState } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { activityLog } from './activity-log';
import { arabicDayLabel, dayBucket, formatDurationMs, groupItemsByDay } from './days';

const place = document.createElement('div');
/** The answers that are still to come, by filter. */
let answers: Partial<Record<ActivityLogFilter, { resolve: (log: ActivityLog) => void; reject: (why: Error) => void }>>;

// Signing in comes after the state is blanked, and clearing the storage keeps one test's saved
// copy from the next.
beforeEach(() => {
  replaceState(blankState());
  signInAs('a@example.com');
  noteAccountChange();
  localStorage.clear();
  answers = {};
});

function openLog() {
  const fetchLog = (filter: ActivityLogFilter) =>
    new Promise<ActivityLog>((resolve, reject) => {
      // Asking again for a filter replaces its entry, so answers reach the latest request for it.
      answers[filter] = { resolve, reject };
    });
  const log = activityLog({ t, isGuest: false, fetchLog, fetchItem: async () => null }, () =>
    render(log.view(), place),
  );
  void log.load();
  return log;
}

const shown = () => [...place.querySelectorAll('.list-row b')].map((title) => title.textContent);
/**
 * A timer runs after the promise callbacks already waiting, so the log has taken the reply in and
 * drawn it.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));

async function answer(filter: ActivityLogFilter, ...titles: string[]): Promise<void> {
  const items = titles.map((title) => ({ id: title, title, createdAt: '2026-05-10 10:00:00' }) as ActivityLogItem);
  answers[filter]?.resolve({ items, total: items.length });
  await settled();
}

test('quick taps on the filters show and keep each list under its own one', async () => {
  const log = openLog();
  log.setFilter('today');
  log.setFilter('yesterday');
  // The last filter tapped is answered first; the replies for the two earlier requests must then
  // change nothing.
  await answer('yesterday', 'أمس');
  await answer('today', 'اليوم');
  await answer('all', 'الكل');
  expect(shown()).toEqual(['أمس']);
  log.setFilter('today');
  answers.today?.reject(new Error('لا اتصال'));
  await vi.waitFor(() => expect(place.textContent).toContain(t('actLogLoadFailed')));
});

test('without the platform the last copy shows as one, and to its owner alone', async () => {
  openLog();
  await answer('all', 'سر ليان');
  const fail = async () => {
    openLog();
    answers.all?.reject(new Error('لا اتصال'));
    await settled();
  };
  await fail();
  expect(shown()).toEqual(['سر ليان']);
  expect(place.textContent).toContain(t('actLogCached'));
  // The second account fails in the same way but must not see the first one's saved titles.
  signInAs('b@example.com');
  noteAccountChange();
  await fail();
  expect(place.textContent).toContain(t('actLogLoadFailed'));
  expect(shown()).toEqual([]);
});

/**
 * At 180 minutes east this is already 01:30 on 11 May. There 21:30 UTC falls on the same day, at
 * 00:30, while 20:30 UTC is 23:30 the day before.
 */
const NOW = Date.parse('2026-05-10T22:30:00Z');

test.each([
  ['2026-05-10 21:30:00', 180, 'today'],
  ['2026-05-10 20:30:00', 180, 'yesterday'],
  ['2026-05-10 20:30:00', 0, 'today'],
  ['2026-05-10T23:30:00+03:00', 180, 'yesterday'],
  ['2026-05-08T22:00:00Z', 180, 'twoDays'],
  ['2027-01-01T00:00:00Z', 0, 'today'],
  ['2026-05-10T11:40:00Z', -5000, 'yesterday'],
  ['gestern', 0, 'older'],
] as const)('%s lies for a clock %i minutes east of UTC on %s', (createdAt, offset, bucket) => {
  // The offset of -5000 is held at -720, which puts now at 10:30 on 10 May and 11:40 UTC at 23:40
  // on 9 May, hence yesterday.
  expect(dayBucket(createdAt, NOW, offset)).toBe(bucket);
});

test('days and durations read as the log writes them', () => {
  // Three hours east, 22:00 on 28 February is 01:00 on 1 March.
  expect(arabicDayLabel('2026-02-28 22:00:00', NOW, 180)).toBe('١ آذار ٢٠٢٦');
  expect(arabicDayLabel('', NOW, 180)).toBe('أقدم');
  expect([0, 59_999, 3_428_000, 3_723_000].map(formatDurationMs)).toEqual(['0:00', '0:59', '57:08', '1:02:03']);
  const items = ['2026-05-10T22:00:00Z', 'x', '2026-05-10T21:00:00Z'].map((createdAt) => ({ createdAt }));
  // The two readable times share one group although the unreadable one stands between them.
  expect(groupItemsByDay(items, NOW, 0)).toMatchObject([{ label: 'اليوم', items: [{}, {}] }, { label: 'أقدم' }]);
});
