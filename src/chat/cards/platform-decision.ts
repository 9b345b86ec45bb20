import { act, KnownFailure } from '../../shell/kit/account/act';
import { unlessGone } from '../../shell/kit/account/unless-gone';
import type { Busy } from '../../shell/kit/busy';
import type { TextKey } from '../../shell/strings';
import { noteWaitingChange } from '../../shell/waiting-changes';
import { deviceList } from '../../store/device-list';
import { owned } from '../../store/owner';
import { defineBareRecord } from '../../store/records/define';
import { text } from '../../store/records/fields';
import { isRecord, recordsOf } from '../../util/record';
import { isRefusal } from '../../util/refusal';
import { offerToResume } from '../approvals/asking-work';

interface Decision {
  /** The request's number on the platform. */
  id: number;
  action: string;
  how: 'once' | 'always' | 'reject';
  done: TextKey;
  reload: () => Promise<unknown>;
  /** Whether the request still waited when it was last read. */
  isWaiting: () => boolean;
}

/** The kinds of act of which the account may have noted "always", although no answer said so. */
const halfAllowed = deviceList('bexaro.half-allowed.v1', defineBareRecord({ action: text(Number.POSITIVE_INFINITY) }));

/** What a request came to that was decided before, where it is not what the user wants. */
const OTHER_ENDS: Record<string, TextKey> = {
  executed: 'apprWasCarriedOut',
  rejected: 'apprWasRejected',
};

/**
 * Tells the platform the user's word on a request. What is shown is read anew also after a failure: "always" may have
 * been noted all the same, and the request may have been decided by an earlier tap or on another device.
 */
export function decideRequest(task: Busy, decision: Decision): Promise<boolean> {
  const { id, action, how, done, reload, isWaiting } = decision;
  return act(task, {
    key: id,
    send: () =>
      send(decision)
        ?.finally(() => {
          noteWaitingChange();
          return reload();
        })
        .catch((error) => {
          if (isWaiting()) throw error;
          return whatBecame(decision, isRefusal(error));
        }),
    done: (reply) => (hasFailed(reply) ? 'apprActFailed' : done),
    failed: 'apprPlatformError',
    after() {
      if (how === 'always') forgetHalfAllowed(action);
      if (how !== 'reject') offerToResume(id);
    },
  });
}

function send({ id, action, how }: Decision): Promise<unknown> | undefined {
  const platform = window.BexaroPlatform;
  if (!platform) return undefined;
  if (how === 'always') halfAllowed.replace((all) => [...all, owned({ action })]);
  else if (halfAllowed.own().some((one) => one.action === action)) {
    // Whoever decides otherwise now wants to be asked again.
    return unlessGone(platform.deleteApprovalPref(action)).then(() => {
      forgetHalfAllowed(action);
      return platform.decidePlatformApproval(id, how, action);
    });
  }
  return platform.decidePlatformApproval(id, how, action);
}

function forgetHalfAllowed(action: string): void {
  halfAllowed.replace((all) => all.filter((one) => one.action !== action));
}

/** The request waits no more: gives what the user wanted, or fails with what has happened in its place. */
async function whatBecame({ id, how }: Decision, wasRefused: boolean): Promise<unknown> {
  const lists = await window.BexaroPlatform?.assistantRequests().catch(() => undefined);
  const status = recordsOf(lists?.recent).find((request) => request.id === id)?.status;
  const wanted = how === 'reject' ? ['rejected'] : ['approved', 'executed', 'failed'];
  if (status ? wanted.includes(status) : !wasRefused) return { approval: { status } };
  throw new KnownFailure(OTHER_ENDS[status ?? ''] ?? 'apprWasDecided');
}

/** An approved act may fail at once, such as the building of a skill. */
function hasFailed(reply: unknown): boolean {
  return isRecord(reply) && isRecord(reply.approval) && reply.approval.status === 'failed';
}
