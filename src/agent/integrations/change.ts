import { accountMark } from '../../store/account';
import { isRefusal } from '../../util/refusal';
import { logError } from './check-log';
import { refresh, wordsOf } from './live-state';

/**
 * Waits for a change on the platform. Why it failed goes into the log of who asked, and to the caller. Where only the
 * answer was lost, nothing has: `isMade` tells from what is then read anew.
 */
export async function changed<Reply>(
  serviceId: string,
  action: string,
  change: Promise<Reply>,
  isMade?: () => boolean,
): Promise<Reply | undefined> {
  const sameAccount = accountMark();
  try {
    return await change;
  } catch (error) {
    if (isMade && (await wasMade(error, isMade))) return undefined;
    const words = wordsOf(error);
    if (sameAccount()) logError(serviceId, action, words);
    throw new Error(words);
  }
}

/** Whether a change was made that seems to have failed: without an answer, only the platform knows. */
export async function wasMade(error: unknown, isMade: () => boolean): Promise<boolean> {
  if (isRefusal(error)) return false;
  const sameAccount = accountMark();
  await refresh();
  return sameAccount() && isMade();
}
