import { accountMark } from '../../../store/account';
import { isGone, isOutdated, isRefusal } from '../../../util/refusal';
import type { TextKey } from '../../strings';
import type { Busy } from '../busy';
import { type Wording, worded } from '../language';
import { failToast, toast } from '../toast';
import { noteFailure } from './told-failure';

interface Act<Reply> {
  /** Without a promise the platform client is missing, and the change has failed. */
  send: () => Promise<Reply> | undefined;
  /** What the change is made to: one at a time for each. */
  key?: unknown;
  done?: TextKey | ((reply?: Reply) => Wording) | undefined;
  failed: TextKey;
  /**
   * What follows for the screen once the change is made. It counts as under way until then. There is no reply where that
   * got lost.
   */
  after?: ((reply?: Reply) => unknown) | undefined;
  onAccount?: OnAccount;
}

/** What the account shows of a change, for when the answer was no, or none came. */
export interface OnAccount {
  /** Reads it anew, before anything is said. */
  read: (error: unknown) => unknown;
  /** Whether it shows the change. Without an answer, that alone tells whether it was made. */
  wasMade?: () => boolean;
  /** How the record stands now, where another device has changed it before; nothing where that is not so. */
  now?: () => string | undefined;
}

/** A failure that says what it was: in words of its own, or in those that the change has for it. */
export class KnownFailure extends Error {
  constructor(
    readonly text?: Wording,
    readonly wasAnswered = true,
    readonly status?: number,
  ) {
    super(typeof text === 'string' ? text : undefined);
  }
}

/**
 * One change on the account: a second tap does nothing, and the outcome is told to who asked for it. Gives whether it
 * was made.
 */
export async function act<Reply>(
  task: Busy,
  { send, key, done, failed, after, onAccount }: Act<Reply>,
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
      worked = false;
      const saysWhy = error instanceof KnownFailure && error.wasAnswered;
      if (saysWhy) tell(error);
      if (!wasRefused(error) || isOutdated(error)) await onAccount?.read(error);
      if (saysWhy || !sameAccount()) return;
      if (!wasRefused(error) && onAccount?.wasMade?.()) await follow();
      else tell(error);
    }
  }, key);
  return worked;

  async function follow(reply?: Reply): Promise<void> {
    worked = true;
    if (done) toast(worded(typeof done === 'function' ? done(reply) : done));
    await after?.(reply);
  }

  function tell(error: unknown): void {
    const isKnown = error instanceof KnownFailure;
    const now = !isKnown && isOutdated(error) && onAccount?.now?.();
    const told = now ? failToast(now) : toast(worded((isKnown && error.text) || failed));
    noteFailure(told, task, key, wasRefused(error) ? undefined : onAccount?.wasMade);
  }
}

/** Whether the platform said no; otherwise nobody knows what became of the request. */
export function wasRefused(error: unknown): boolean {
  if (error instanceof KnownFailure) return error.wasAnswered;
  return isRefusal(error);
}

/**
 * For a change whose failure text names a cause, such as a wrong title: where no answer came, or the record is gone,
 * that is none.
 */
export function causeKnown<Reply>(request: Promise<Reply> | undefined): Promise<Reply> | undefined {
  return request?.catch((error) => {
    if (!wasRefused(error)) throw new KnownFailure('genericFailNote', false);
    throw isGone(error) || error instanceof KnownFailure ? error : new KnownFailure(undefined, true, error.status);
  });
}
