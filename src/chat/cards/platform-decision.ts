import { act } from '../../shell/kit/act';
import type { Busy } from '../../shell/kit/busy';
import type { TextKey } from '../../shell/strings';
import { noteWaitingChange } from '../../shell/waiting-changes';
import { isRecord } from '../../util/record';
import { offerToResume } from '../approvals/paused-work';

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

/**
 * Tells the platform the user's word on a request. What is shown is read anew also after a failure: "always" may have
 * been noted all the same, and the request may have been decided on another device.
 */
export function decideRequest(task: Busy, { id, action, how, done, reload, isWaiting }: Decision): Promise<boolean> {
  return act(task, {
    key: id,
    send: () =>
      window.BexaroPlatform?.decidePlatformApproval(id, how, action).finally(() => {
        noteWaitingChange();
        return reload();
      }),
    done: (reply) => (hasFailed(reply) ? 'apprActFailed' : done),
    failed: 'apprPlatformError',
    after: () => how !== 'reject' && offerToResume(id),
    wasMade: () => !isWaiting(),
  });
}

/** An approved act may fail at once, such as the building of a skill. */
function hasFailed(reply: unknown): boolean {
  return isRecord(reply) && isRecord(reply.approval) && reply.approval.status === 'failed';
}
