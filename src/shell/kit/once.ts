import { accountMark } from '../../store/account';
import { isGuest } from '../../store/roles';
import { HOUR_MS } from '../../util/time';
import { noteRead } from './opening-reads';
import { onPlatformBack } from './platform-back';

/**
 * A pull that runs once for each account that uses the page, and again at a call that comes an hour later. One that
 * fails runs again when the platform is back, or at a call that `retries`, and a guest has nothing to pull. `pull` gives
 * whether it worked.
 */
export function once(pull: () => Promise<boolean>): (how?: { retries?: boolean }) => void {
  /** Holds while the account that last pulled is still there. */
  let pulledHere = () => false;
  let pulledAt = 0;
  let failed = false;

  function call({ retries = false } = {}): void {
    noteRead(call);
    if (isGuest() || (pulledHere() && !isOld() && !(retries && failed))) return;
    const sameAccount = accountMark();
    pulledHere = sameAccount;
    pulledAt = Date.now();
    failed = false;
    const settle = (worked: boolean) => {
      if (sameAccount()) failed = !worked;
    };
    pull().then(settle, () => settle(false));
  }

  function isOld(): boolean {
    return Math.abs(Date.now() - pulledAt) >= HOUR_MS;
  }

  onPlatformBack(() => {
    if (failed) call({ retries: true });
  });
  return call;
}
