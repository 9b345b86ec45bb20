import { path } from '../path';
import { post, read } from '../request';

/** The requests that wait until the user lets them run, one at a time. */
export const queue = {
  fetchRequestQueue: () => read<{ queue: QueueItem[] }>('/api/vorla/request-queue'),
  fetchQueueItem: (id: number) => read<QueueItemRecord>(path`/api/vorla/request-queue/${id || ''}`),
  /** The platform looks at the request first, and may block it. */
  enqueueRequest: (request: Pick<QueueItem, 'command' | 'channel'>) =>
    post<{ item: QueueItem }>('/api/vorla/request-queue', request),
  /** Refused unless it is this request's turn. */
  claimRequest: (id: number) => post(path`/api/vorla/request-queue/${id || ''}/claim`),
  completeRequest: (id: number, result: QueueResult) =>
    post(path`/api/vorla/request-queue/${id || ''}/complete`, result),
};

export interface QueueItem {
  id: number;
  command: string;
  channel: 'chat';
  /** It waits while the user has yet to sign what it asks for. */
  status: 'queued' | 'running' | 'waiting' | 'done' | 'failed' | 'blocked';
  analysis: {
    blocked: boolean;
    reason?: string;
    sensitive?: boolean;
    /** Shown when the request is sensitive. */
    warning?: string;
  };
  /** Empty until it has run. */
  result: Partial<QueueResult>;
}

export interface QueueResult {
  status: 'done' | 'failed';
  /** The beginning of the reply. */
  replyExcerpt: string;
}

export interface QueueItemRecord {
  item: QueueItem;
  tasks?: { done: boolean }[];
}
