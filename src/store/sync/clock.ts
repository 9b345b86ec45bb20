/*
 * The account's phones put their records in order by time, so all of them go by the platform's clock: one phone's own
 * may be off by seconds or by years. Each answer of the platform tells its time, to the second.
 */

/** How far this phone's clock is ahead of the platform's; 0 until an answer proves it wrong. */
let ahead = 0;

/** An answer that was asked for and came at these moments of this phone's clock names the second in which it was given. */
export function noteAnswerTime(date: unknown, askedAt: number, cameAt: number): void {
  const second = Date.parse(String(date));
  if (!Number.isNaN(second)) ahead = Math.min(Math.max(ahead, askedAt - second - 1000), cameAt - second);
}

/** A moment of this phone's clock on the platform's. */
export function sharedMoment(at = Date.now()): number {
  return at - ahead;
}

export function sharedNow(): string {
  return new Date(sharedMoment()).toISOString();
}
