import { type AnyRecord, isRecord, recordsOf } from '../util/record';
import { isText, textOf } from '../util/text';
import { ammanClock, ammanDay, DAY_MS, MINUTE_MS } from '../util/time';

/** When automations run. `now` is a moment, the present one unless given; what is no automation never runs. */

/** The time of a daily automation, in Amman. */
export const AUTOMATION_TIME_RE = /^([01]\d|2[0-3]):[0-5]\d$/;

type Moment = Date | number;

/** Two clocks that are right may differ by so much. */
const CLOCK_MS = MINUTE_MS;

/** Also a moment that has passed, for one that was to run once and has not. */
export function automationNextRunAt(automation: unknown, now?: Moment): string | null {
  if (!isRecord(automation)) return null;
  const present = momentOf(now);
  const slot = slotOf(automation, present);
  if (Number.isNaN(slot) || (isOnce(automation) && isDone(automation, present))) return null;
  return new Date(isOnce(automation) || slot > present ? slot : slot + DAY_MS).toISOString();
}

/** The moment of its turn, a daily one's on the present day; NaN when there is none. */
export function automationTurnAt(automation: unknown, now?: Moment): number {
  return isRecord(automation) ? slotOf(automation, momentOf(now)) : Number.NaN;
}

export function automationIsDue(automation: unknown, now?: Moment): boolean {
  if (!isRecord(automation)) return false;
  const present = momentOf(now);
  return (
    present >= slotOf(automation, present) && !isDone(automation, present) && !automationIsNew(automation, present)
  );
}

/** Whether a daily one was made today after its time: it first comes tomorrow. */
export function automationIsNew(automation: unknown, now?: Moment): boolean {
  if (!isRecord(automation) || isOnce(automation)) return false;
  const present = momentOf(now);
  const madeAt = Date.parse(textOf(automation.createdAt));
  // A clock that has been set back since may have dated it later still, and says nothing.
  return madeAt > slotOf(automation, present) && madeAt <= present + CLOCK_MS;
}

/** Whether it should have run once, more than a day ago. It stays due all the same. */
export function automationIsMissed(automation: unknown, now?: Moment): boolean {
  if (!isRecord(automation) || !isOnce(automation)) return false;
  const present = momentOf(now);
  return present - slotOf(automation, present) > DAY_MS && !isDone(automation, present);
}

export function automationRunStatus(automation: unknown, now?: Moment): 'pending' | 'due' | 'done' | 'missed' {
  const present = momentOf(now);
  if (isRecord(automation) && isDone(automation, present)) return 'done';
  if (automationIsMissed(automation, present)) return 'missed';
  return automationIsDue(automation, present) ? 'due' : 'pending';
}

function momentOf(now: Moment = 0): number {
  return Number(now) || Date.now();
}

/** The moment at which it runs, on the present day unless it runs once; NaN when there is none. */
function slotOf(automation: AnyRecord, present: number): number {
  if (isOnce(automation)) return Date.parse(textOf(automation.runAt));
  const { time } = automation;
  return isText(time) && AUTOMATION_TIME_RE.test(time) ? Date.parse(`${ammanDay(present)}T${time}+03:00`) : Number.NaN;
}

/** A daily one has had its turn for the day also when the run failed, or when the clock was set back after it. */
function isDone(automation: AnyRecord, present: number): boolean {
  if (isOnce(automation)) return recordsOf(automation.runs).some((run) => run.status === 'ok');
  const today = ammanDay(present);
  return (
    automation.lastRunDate === today || recordsOf(automation.runs).some(({ at }) => ammanClock(at).startsWith(today))
  );
}

function isOnce(automation: AnyRecord): boolean {
  return automation.kind === 'once';
}
