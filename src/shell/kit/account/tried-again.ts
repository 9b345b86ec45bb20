import { onAccountChange } from '../../../store/account';
import { isRefusal, isSignedOut } from '../../../util/refusal';

/*
 * A reading that got no answer is made again by itself and without a word: after some seconds, then at longer distances,
 * and only while somebody looks.
 */

const DISTANCES_MS = [5_000, 15_000, 45_000, 120_000, 300_000];

/** Whether an answer came. Undefined where the account said no, or knows of no session: asking again is of no use. */
export type Came = boolean | undefined;

export function cameOf(error: unknown): Came {
  return isRefusal(error) || isSignedOut(error) ? undefined : false;
}

/** What came of several readings together. */
export function cameWhole(outcomes: Came[]): Came {
  return outcomes.includes(false) ? false : outcomes.every(Boolean) || undefined;
}

/** Gives what each outcome of `read` is told to. */
export function triedAgain(read: () => unknown): (came: Came) => void {
  let tries = 0;
  let waiting: ReturnType<typeof setTimeout> | undefined;
  const settle = (came: Came) => {
    // Whatever else fails meanwhile changes nothing.
    if (came === false && waiting !== undefined) return;
    clearTimeout(waiting);
    waiting = undefined;
    unseen.delete(read);
    if (came !== false) {
      tries = 0;
      return;
    }
    const distance = DISTANCES_MS[Math.min(tries, DISTANCES_MS.length - 1)];
    tries++;
    waiting = setTimeout(() => {
      waiting = undefined;
      if (document.hidden) unseen.add(read);
      else read();
    }, distance);
  };
  onAccountChange(() => settle(undefined));
  return settle;
}

/** Due while nobody looked. */
const unseen = new Set<() => unknown>();

document.addEventListener('visibilitychange', () => {
  if (document.hidden) return;
  const due = [...unseen];
  unseen.clear();
  for (const read of due) read();
});
