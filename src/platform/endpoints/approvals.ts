import type { DecisionCard, Owned } from '../../store/app-state';
import { asText } from '../../util/text';
import { path } from '../path';
import { PlatformError } from '../platform-error';
import { post, read, readList, remove } from '../request';
import { DEFAULT_TIMEOUT_MS } from '../transport';

/** What waits for the user's word: requests to act, the questions of the agents, and the kinds always allowed. */
export const approvals = {
  fetchPlatformApprovals: () => read<PlatformApprovals>('/api/approvals?limit=100'),
  decidePlatformApproval,

  fetchApprovalPrefs: () => readList<ApprovalPref>('/api/approvals/prefs', 'prefs'),
  saveApprovalPref,
  deleteApprovalPref: (action: string) => remove(path`/api/approvals/prefs/${action || ''}`),

  fetchOpenDecisions: () => readList<PlatformDecision>('/api/vorla/decisions?status=open', 'decisions'),
  answerDecision: (id: string, answer: { choice?: string; note?: string }) =>
    post(path`/api/vorla/decisions/${id}/answer`, answer),

  assistantRequests: () => read<AssistantRequests>('/api/assistant/requests', DEFAULT_TIMEOUT_MS),
  resumeAssistantRequest: (id: number, threadId?: string | null) =>
    post<{ reply: string }>(path`/api/assistant/requests/${id}/resume`, { thread_id: threadId ?? null }),
  cancelAssistantRequest: (id: number | string) => post(path`/api/assistant/requests/${id}/cancel`),
};

/** Approves this once, or always from now on; then nothing is approved unless the platform remembers it. */
async function decidePlatformApproval(id: number, decision: 'once' | 'always' | 'reject', action: string) {
  const request = Number(id);
  if (!request) throw new PlatformError('missing approval id');
  if (decision === 'always') await saveApprovalPref(action);
  return post(path`/api/approvals/${request}/${decision === 'reject' ? 'reject' : 'approve'}`);
}

function saveApprovalPref(action: string) {
  return post('/api/approvals/prefs', { action: asText(action) });
}

export interface PlatformApprovals {
  pending: PlatformApprovalRequest[];
  recent: PlatformApprovalRequest[];
  counts: { pending: number };
  /** Whether the account may decide. */
  canApprove: boolean;
}

export interface PlatformApprovalRequest {
  id: number;
  /** The kind of the act, such as "gmail.send". */
  action: string;
  title: string;
  summary: string;
  sensitiveCheck?: {
    sensitive: boolean;
    /** What the act does, and its risks. */
    warning: string;
    neverAuto: boolean;
  };
}

/** A question of the agents; only the device has answers that are still to be sent. */
export type PlatformDecision = Omit<DecisionCard, 'savedLocally' | keyof Owned>;

/** A kind of act that needs no approval any more. */
export interface ApprovalPref {
  action: string;
  label: string;
}

/** What the account has asked for, whoever decides on it. */
export interface AssistantRequests {
  requests: AssistantRequest[];
  /** The decided ones. */
  recent: AssistantRequest[];
}

export interface AssistantRequest extends Partial<Pick<PlatformApprovalRequest, 'action' | 'title' | 'summary'>> {
  id: number;
  /** Such as "pending", "rejected", "executed" or "failed". */
  status?: string;
  /** Why it was not carried out. */
  error?: string;
}
