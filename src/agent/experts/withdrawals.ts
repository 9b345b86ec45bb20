import type { AssistantRequest } from '../../platform/endpoints/approvals';
import { sentAgain } from '../../shell/kit/account/unsent';
import { t } from '../../shell/kit/language';
import { FAILURE_MS, toastUntilOk, type Withdraw } from '../../shell/kit/toast';
import { toastDoor } from '../../shell/toast-door';
import { noteWaitingChange } from '../../shell/waiting-changes';
import { accountMark } from '../../store/account';
import { deviceList } from '../../store/device-list';
import { defineBareRecord, type RecordOf } from '../../store/records/define';
import { text } from '../../store/records/fields';
import { recordsOf } from '../../util/record';
import { isRefusal } from '../../util/refusal';
import { asText, cut } from '../../util/text';
import { type ExpertRun, requestsOf } from './run';

const withdrawal = defineBareRecord({ request: text(Number.POSITIVE_INFINITY), task: text(60) });
type Withdrawal = RecordOf<typeof withdrawal>;

/**
 * What tasks had asked of the platform when the user gave them up. Approved by mistake it would still be carried out, so
 * it goes out until the account has heard of it.
 */
const due = deviceList('bexaro.vorla.experts.v1.withdrawn', withdrawal);

/** Takes back whatever a task that is given up has asked for and not got. */
export function withdrawRequests({ steps, title, ownerEmail }: ExpertRun): void {
  const open = steps.filter(({ status }) => status !== 'done');
  const made = open.flatMap(requestsOf).map((id) => ({ request: asText(id), task: cut(title, 60), ownerEmail }));
  if (!made.length) return;
  for (const step of open) step.platformApprovalId = null;
  due.replace((all) => [...all, ...made]);
  void sendWithdrawals(true);
}

async function sendWithdrawals(isNew = false): Promise<void> {
  await Promise.all(due.own().map((one) => send(one, isNew)));
}

/** Each says that a request still waits, until that is no longer so. */
const warnings = new Map<string, Withdraw>();

async function send(one: Withdrawal, isNew: boolean): Promise<void> {
  const { request, task } = one;
  const sameAccount = accountMark();
  const outcome = await withdrawn(request);
  if (!sameAccount()) return;
  noteWaitingChange();
  if (outcome !== 'unknown') {
    due.replace((all) => all.filter((other) => other !== one));
    warnings.get(request)?.();
  }
  sendLater(outcome !== 'unknown');
  if (outcome === 'tooLate') toastUntilOk(t('expWithdrawnTooLate', { task }));
  // It goes out again by itself, but until then somebody may approve it.
  else if (outcome === 'refused' || (outcome === 'unknown' && isNew)) {
    warnings.set(
      request,
      toastDoor(t('expNotWithdrawn', { task }), t('approvals'), 'approvals', { id: 'pending' }, FAILURE_MS),
    );
  }
}

async function withdrawn(request: string): Promise<'gone' | 'tooLate' | 'refused' | 'unknown'> {
  const platform = window.BexaroPlatform;
  try {
    if (!platform) return 'unknown';
    await platform.cancelAssistantRequest(request);
    return 'gone';
  } catch (error) {
    // Somebody has decided on it before.
    const lists = isRefusal(error) ? await platform?.assistantRequests().catch(() => undefined) : undefined;
    if (!lists) return 'unknown';
    const isIt = ({ id }: AssistantRequest) => asText(id) === request;
    if (recordsOf(lists.requests).some(isIt)) return 'refused';
    const status = recordsOf(lists.recent).find(isIt)?.status ?? '';
    return ['approved', 'executed'].includes(status) ? 'tooLate' : 'gone';
  }
}

const sendLater = sentAgain({ isDue: () => due.own().length > 0, send: sendWithdrawals });
