import type { AttendancePolicy } from '../../../src/platform/endpoints/attendance';
import { ammanClock, nowIso } from '../../../src/util/time';
import { dayAfter } from '../days';
import { single } from '../records';

interface Kept {
  saved: AttendancePolicy | null;
  /** The day on which these hours were saved. What was saved before their first change has none. */
  savedOn?: string;
  /** The hours that held before, oldest first, each with the day on which others took their place. */
  earlier?: { policy: AttendancePolicy; until: string }[];
}

export const policy = single<Kept>('attendance-policy', () => ({ saved: null }));

/** What the app shows, and the register goes by, until the user has saved a policy. */
const USUAL_POLICY: AttendancePolicy = { workStart: '08:00', workEnd: '16:00', graceMinutes: 15 };

/**
 * A day that is over keeps the hours by which people came. New ones hold from today, or from tomorrow once today's work
 * has ended; those that take the place of what was saved today correct it.
 */
export function savePolicy(kept: Kept, next: AttendancePolicy): void {
  const { saved, savedOn, earlier = [] } = kept;
  const [today = '', time = ''] = ammanClock(nowIso()).split(' ');
  if (savedOn !== today && !hasSameHours(saved, next)) {
    if (saved) kept.earlier = [...earlier, { policy: saved, until: time < saved.workEnd ? today : dayAfter(today, 1) }];
    kept.savedOn = today;
  }
  kept.saved = next;
}

/** The first ones that were saved hold for all days before, too. */
export function policyOn({ saved, earlier = [] }: Kept, date: string): AttendancePolicy {
  return earlier.find(({ until }) => date < until)?.policy ?? saved ?? USUAL_POLICY;
}

function hasSameHours(one: AttendancePolicy | null, other: AttendancePolicy): boolean {
  return (['workStart', 'workEnd', 'graceMinutes'] as const).every((name) => one?.[name] === other[name]);
}
