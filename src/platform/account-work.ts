import { accountMark } from '../store/account';
import { isGuest } from '../store/roles';
import { PlatformError, SESSION_ENDED } from './platform-error';
import { knowOwner } from './session';
import { sessionSettled } from './session-changes';
import { settleSignOut } from './sign-out';

/**
 * Work on the platform that is done only in the name of whoever asks for it now, however much later it begins. What a
 * guest began follows them into their account.
 */
export function accountWork<Given extends unknown[], Result>(
  work: (...given: Given) => Promise<Result>,
): (...given: Given) => Promise<Result> {
  const sameAccount = isGuest() ? () => true : accountMark();
  return async (...given) => {
    await settleSignOut();
    await sessionSettled();
    await knowOwner();
    if (!sameAccount()) throw new PlatformError(SESSION_ENDED, 401);
    return work(...given);
  };
}
