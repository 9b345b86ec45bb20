import { wasRefused } from '../../shell/kit/act';
import { accountMark } from '../../store/account';
import { logError } from './check-log';
import { refresh, wordsOf } from './live-state';

/** Waits for a change on the platform. Why it failed goes into the log of who asked, and to the caller. */
export async function changed<Reply>(serviceId: string, action: string, change: Promise<Reply>): Promise<Reply> {
  const sameAccount = accountMark();
  try {
    return await change;
  } catch (error) {
    const words = wordsOf(error);
    if (sameAccount()) {
      logError(serviceId, action, words);
      // The change may have been made, and only its answer lost.
      if (!wasRefused(error)) void refresh();
    }
    throw new Error(words);
  }
}
