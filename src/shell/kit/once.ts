import { accountMark } from '../../store/account';
import { isGuest } from '../../store/roles';
import { onPlatformBack } from './platform-back';

/**
 * A pull that runs once for each account that uses the page. One that fails runs again when the platform is back, or at
 * a call that `retries`, and a guest has nothing to pull. `pull` gives whether it worked.
 */
export function once(pull: () => Promise<boolean>): (how?: { retries?: boolean }) => void {
  /** Holds while the account that last pulled is still there. */
  let pulledHere = () => false;
  let failed = false;

  function call({ retries = false } = {}): void {
    if (isGuest() || (pulledHere() && !(retries && failed))) return;
    const sameAccount = accountMark();
    pulledHere = sameAccount;
    failed = false;
    const settle = (worked: boolean) => {
      if (sameAccount()) failed = !worked;
    };
    pull().then(settle, () => settle(false));
  }

  onPlatformBack(() => {
    if (failed) call({ retries: true });
  });
  return call;
}
