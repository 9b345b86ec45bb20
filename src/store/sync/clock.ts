/*
 * The account's phones put their records in order by time, so all of them go by the platform's clock: one phone's own
 * may be off by seconds or by years. Each answer of the platform names its time, to the second.
 */

/** Between these, as the answers so far prove, lies how far this phone's clock is ahead of the platform's. */
let least = Number.NEGATIVE_INFINITY;
let most = Number.POSITIVE_INFINITY;

/** An answer was asked for and came at these moments of this phone's clock. */
export function noteAnswerTime(date: unknown, askedAt: number, cameAt: number): void {
  const second = Date.parse(String(date));
  if (Number.isNaN(second)) return;
  const [low, high] = [askedAt - second - 1000, cameAt - second];
  const isSetAnew = low > most || high < least;
  least = isSetAnew ? low : Math.max(least, low);
  most = isSetAnew ? high : Math.min(most, high);
}

/** A moment of this phone's clock on the platform's, and rather a little early: nothing is written in the future. */
export function sharedMoment(at = Date.now()): number {
  return isRight() ? at : at - most;
}

/** The same, and rather a little late: what the platform had done by that moment lies before. */
export function sharedMomentAtLatest(at: number): number {
  return isRight() ? at : at - least;
}

function isRight(): boolean {
  return least <= 0 && most >= 0;
}

export function sharedNow(): string {
  return new Date(sharedMoment()).toISOString();
}
