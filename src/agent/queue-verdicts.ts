/*
 * Finds out whether a request was carried out and keeps the finding for the list to draw. A check
 * stores a function that makes the words, together with the status the request had at that moment;
 * drawing calls it only while that status still holds. Guests are answered from the request
 * itself, accounts by the platform. A change of account empties the store.
 */
import type { QueueItem, QueueItemRecord } from '../platform/endpoints/queue';
import { noteFailure } from '../shell/kit/account/told-failure';
import { busy } from '../shell/kit/busy';
import { readableReason } from '../shell/kit/failure-text';
import { t } from '../shell/kit/language';
import { toast } from '../shell/kit/toast';
import { redrawScreen } from '../shell/screens';
import { accountMark, onAccountChange } from '../store/account';
import { isGuest } from '../store/roles';
import { isRecord } from '../util/record';
import type { WaitingRequest } from './queue';

/** What was found out about requests, in words that are looked up at each drawing. It is old once they have gone on. */
const verdicts = new Map<WaitingRequest['id'], { status: WaitingRequest['status']; text: () => string }>();
onAccountChange(() => verdicts.clear());

const checking = busy(redrawScreen);

export function verdictOn({ id, status }: WaitingRequest): string {
  // A check in progress hides an earlier verdict of the same request.
  if (checking.isRunning(id)) return t('accountLoading');
  const verdict = verdicts.get(id);
  // A verdict stored at 'queued' is dropped from view once the request is 'running' or 'done',
  // without being deleted.
  return verdict?.status === status ? verdict.text() : '';
}

/** Asks the platform whether a request was carried out; of a guest's the device knows. */
export async function check(request: WaitingRequest): Promise<void> {
  const { id, status } = request;
  if (isGuest()) {
    // No platform call is needed, so the screen is redrawn by hand instead of by the busy marker.
    verdicts.set(id, { status, text: () => verdictText(request) });
    redrawScreen();
    return;
  }
  const sameAccount = accountMark();
  await checking.run(async () => {
    const text = await askPlatform(id as number);
    // The store was emptied when the account changed; a late answer must not fill it with the
    // earlier account's request.
    if (!sameAccount()) return;
    // Words mean the question was answered, even if with "no record"; undefined means that asking
    // failed, and only then is a failure noted.
    if (text) verdicts.set(id, { status, text });
    else noteFailure(toast(t('queueLoadFailed')), checking, id);
  }, id);
}

async function askPlatform(id: number): Promise<(() => string) | undefined> {
  try {
    const record = await window.BexaroPlatform?.fetchQueueItem(id);
    return record?.item ? () => verdictOnRecord(record) : () => t('rqNoRecord');
  } catch (error) {
    // A 404 is an answer, namely that no such request is known. Other errors leave the question
    // open.
    return isRecord(error) && error.status === 404 ? () => t('rqNoRecord') : undefined;
  }
}

function verdictOnRecord({ item, tasks = [] }: QueueItemRecord): string {
  const done = tasks.filter((task) => task.done).length;
  const progress = `${t('rqTasksTitle')}: ${done}/${tasks.length} ${t('queueDone')}`;
  // Two of three tasks done gives '2/3' after the verdict. With no tasks, the length 0 is filtered
  // out and the verdict stands alone.
  return [verdictText(item), tasks.length && progress].filter(Boolean).join(' · ');
}

function verdictText({ status, result }: Pick<QueueItem, 'status' | 'result'>): string {
  if (status === 'blocked') return t('queueBlocked');
  // Whatever is neither blocked nor ended, 'running' included, reads as not carried out.
  if (status !== 'done' && status !== 'failed') return t('rqNotExecuted');
  const verdict = t(status === 'done' ? 'rqExecuted' : 'rqFailed');
  return [verdict, readableReason(result?.replyExcerpt ?? '')].filter(Boolean).join(' — ');
}
