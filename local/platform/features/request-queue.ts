/*
 * Keeps each user's requests in a table and lets them run one at a time. Posting stores a request
 * as queued or blocked, claiming turns the first queued one into the running one, and completing
 * writes down how it went. Listing and claiming first go through queueOf, which puts overdue runs
 * back in line. Records are changed in place and compared by identity, so get and all must hand
 * out the same objects.
 */
import { CHAT_TIMEOUT_MS } from '../../../src/platform/chat-turn';
import type { QueueItem, QueueItemRecord } from '../../../src/platform/endpoints/queue';
import { type Asked, type Feature, get, post } from '../feature';
import { always, needed, oneOf, readFields, trimmed } from '../fields';
import { forReader } from '../language-of';
import { table } from '../records';
import { Refusal } from '../refusal';
import { answeredTurns } from '../turns';
import { outcomeOf } from './approvals';

const BLOCKED = /كلم[ةه] (ال)?سر|رقم (ال)?بطاقة|password|card number/i;
const SENSITIVE = /أرسل|ادفع|احذف|send|pay|delete/i;

interface KeptItem extends QueueItem {
  /**
   * In milliseconds since the epoch, set by a claim. A running request without it counts as
   * claimed at 0 and so as lost.
   */
  claimedAt?: number;
  /** What it needs the user's word for. */
  asks?: number[];
}

const requests = table<KeptItem>('request-queue');

/** Requests that wait until the user lets them run, the oldest first. */
export const queueFeatures: Feature[] = [
  get<{ queue: QueueItem[] }>('/api/vorla/request-queue', (asked) => ({
    queue: queueOf(asked).map((item) => withOutcome(asked, item)),
  })),
  post<{ item: QueueItem }>('/api/vorla/request-queue', (asked) => {
    const request = readFields(asked.body, { command: needed(trimmed(4000)), channel: always('chat' as const) });
    const analysis = analysisOf(asked, request.command);
    // A blocked request is kept and listed, but claiming looks only for queued ones, so it never
    // gets a turn.
    const status = analysis.blocked ? 'blocked' : 'queued';
    return { item: asked.mine(requests).add({ ...request, analysis, status, result: {} }) };
  }),
  get<QueueItemRecord>('/api/vorla/request-queue/:id', (asked) => ({
    item: withOutcome(asked, asked.mine(requests).get(asked.param('id'))),
  })),
  post('/api/vorla/request-queue/:id/claim', (asked) => {
    // Overdue runs must be back in the queue before the checks below, or one lost run would hold
    // up all later claims.
    const all = queueOf(asked);
    const item = asked.mine(requests).get(asked.param('id'));
    const next = all.find(({ status }) => status === 'queued');
    // With 1 done and 2 and 3 queued, only 2 can be claimed; 3 is refused until 2 has run. If
    // nothing is queued, next is undefined and no item matches it.
    if (item !== next || all.some(({ status }) => status === 'running'))
      throw new Refusal(409, 'ليس دور هذا الطلب', 'It is not this request’s turn');
    Object.assign(item, { status: 'running', claimedAt: Date.now() });
    return { item };
  }),
  post('/api/vorla/request-queue/:id/complete', ({ mine, param, body }) => {
    const item = mine(requests).get(param('id'));
    // This also refuses a run that queueOf has meanwhile put back in the queue.
    if (item.status !== 'running') throw new Refusal(409, 'هذا الطلب لا يعمل الآن', 'This request is not running now');
    item.result = readFields(body, {
      status: needed(oneOf(['done', 'failed'], undefined)),
      replyExcerpt: trimmed(200),
    });
    item.status = item.result.status ?? 'failed';
    // The turn that answered a request is found by its message id, such as queue-7 for request 7.
    // Without such a turn asks stays undefined, and withOutcome shows the request as it is stored.
    const turn = mine(answeredTurns)
      .all()
      .find(({ messageId }) => messageId === `queue-${item.id}`);
    item.asks = turn?.reply.requests?.map(({ id }) => Number(id));
    return { item };
  }),
];

/** Who has yet to sign what a request asks for finds nothing called done. */
function withOutcome(asked: Pick<Asked, 'mine'>, item: KeptItem): QueueItem {
  // Spread last, the outcome's fields win over the item's own. The result is a copy, so the stored
  // status stays as it was.
  return item.asks ? { ...item, ...outcomeOf(asked, item.asks) } : item;
}

/** A claim from which nothing came within the time of a turn is taken back. */
function queueOf({ mine }: Pick<Asked, 'mine'>) {
  const all = mine(requests).all();
  for (const item of all) {
    const isLost = item.status === 'running' && Date.now() - (item.claimedAt ?? 0) > CHAT_TIMEOUT_MS;
    if (isLost) item.status = 'queued';
  }
  return all;
}

function analysisOf(asked: Asked, command: string): QueueItem['analysis'] {
  // Tested first, so that "send my password", which fits both patterns, is blocked and not merely
  // marked as sensitive.
  if (BLOCKED.test(command)) {
    const reason = forReader(asked, {
      ar: 'لا تكتب كلمات السر وأرقام البطاقات في طلب',
      en: 'Write no passwords or card numbers into a request',
    });
    return { blocked: true, reason };
  }
  if (SENSITIVE.test(command)) {
    const warning = forReader(asked, {
      ar: 'قد يغيّر هذا الطلب شيئًا لا يُسترجع',
      en: 'This request may change something for good',
    });
    return { blocked: false, sensitive: true, warning };
  }
  return { blocked: false };
}
