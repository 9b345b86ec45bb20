import { accountMark } from '../../store/account';
import { isRefusal } from '../../util/refusal';
import type { TextKey } from '../strings';
import type { Busy } from './busy';
import { t } from './language';
import { toast } from './toast';

interface Act<Reply> {
  /** Without a promise the platform client is missing, and the change has failed. */
  send: () => Promise<Reply> | undefined;
  /** What the change is made to: one at a time for each. */
  key?: unknown;
  done?: TextKey | ((reply?: Reply) => TextKey) | undefined;
  failed: TextKey;
  /**
   * What follows for the screen once the change is made. It counts as under way until then. There is no reply where that
   * got lost.
   */
  after?: ((reply?: Reply) => unknown) | undefined;
  /** Reads anew what the change concerns when no answer came, so that nobody knows whether it was made. */
  unanswered?: (() => unknown) | undefined;
  /** Whether it turns out then that the change was made. */
  wasMade?: (() => boolean) | undefined;
}

/** A failure that says what it was, in place of the general words. */
export class KnownFailure extends Error {
  constructor(
    readonly text: TextKey,
    readonly wasAnswered = true,
  ) {
    super(text);
  }
}

/**
 * One change on the account: a second tap does nothing, and the outcome is told to who asked for it. Gives whether it
 * was made.
 */
export async function act<Reply>(
  task: Busy,
  { send, key, done, failed, after, unanswered, wasMade }: Act<Reply>,
): Promise<boolean> {
  const sameAccount = accountMark();
  let worked = false;
  await task.run(async () => {
    try {
      const request = send();
      if (!request) throw new KnownFailure(failed);
      const reply = await request;
      if (sameAccount()) await follow(reply);
    } catch (error) {
      if (!sameAccount()) return;
      if (!wasRefused(error)) await unanswered?.();
      if (!sameAccount()) return;
      worked = false;
      if (!wasRefused(error) && wasMade?.()) await follow();
      else toast(t(error instanceof KnownFailure ? error.text : failed));
    }
  }, key);
  return worked;

  async function follow(reply?: Reply): Promise<void> {
    worked = true;
    if (done) toast(t(typeof done === 'function' ? done(reply) : done));
    await after?.(reply);
  }
}

/** Whether the platform said no; otherwise nobody knows what became of the request. */
export function wasRefused(error: unknown): boolean {
  if (error instanceof KnownFailure) return error.wasAnswered;
  return isRefusal(error);
}

/** For a change whose failure text names a cause, such as a wrong title: where no answer came, nobody knows one. */
export function causeKnown<Reply>(request: Promise<Reply> | undefined): Promise<Reply> | undefined {
  return request?.catch((error) => {
    throw wasRefused(error) ? error : new KnownFailure('genericFailNote', false);
  });
}
