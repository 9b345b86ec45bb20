import { accountMark } from '../../../store/account';
import { isGuest } from '../../../store/roles';
import { HOUR_MS, MINUTE_MS } from '../../../util/time';
import { asWhole, comesIntoView, noteRead } from './opening-reads';
import { onPlatformBack } from './platform-back';
import { type Came, cameOf, triedAgain } from './tried-again';

/**
 * A pull that runs once for each account that uses the page, and again at a call that comes an hour later. Where it
 * brings what just comes into view, it runs again after a minute, and after a failure at once. One that fails is tried
 * again by itself, and a guest has nothing to pull.
 */
export function once(pull: () => Promise<Came>): () => void {
  /** Holds while the account that last pulled is still there. */
  let pulledHere = () => false;
  let pulledAt = 0;
  let came: Came = true;
  const settle = triedAgain(run);

  function call(): void {
    noteRead(call);
    if (isGuest() || (pulledHere() && !isOld())) return;
    run();
  }

  function isOld(): boolean {
    const isShown = comesIntoView();
    return Math.abs(Date.now() - pulledAt) >= (isShown ? MINUTE_MS : HOUR_MS) || (isShown && !came);
  }

  function run(): void {
    const sameAccount = accountMark();
    pulledHere = sameAccount;
    pulledAt = Date.now();
    came = true;
    const end = (outcome: Came) => {
      if (!sameAccount()) return;
      came = outcome;
      settle(outcome);
    };
    asWhole(pull).then(end, (error) => end(cameOf(error)));
  }

  onPlatformBack(() => {
    if (!came && !isGuest()) run();
  });
  return call;
}
