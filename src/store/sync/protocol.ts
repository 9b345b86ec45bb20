import type { AnyRecord } from '../../util/record';

/** What a device and the platform say to each other in a sync round. */

/** One change made on this device. */
export interface SyncChange {
  opId: string;
  kind: string;
  op: 'upsert' | 'delete';
  clientId: string;
  /** The version that the change was made to. */
  baseVersion?: number;
  data?: AnyRecord;
}

/** What the platform says to one pushed change. */
export interface SyncPushResult {
  kind: string;
  op: 'upsert' | 'delete';
  clientId: string;
  status: 'accepted' | 'conflict' | 'rejected';
  serverId?: number;
  version?: number;
  updatedAt?: string;
  /** The platform's own copy, where that is newer. */
  serverData?: unknown;
}

/** One change made elsewhere. */
export interface SyncPulledChange {
  kind: string;
  op: 'upsert' | 'delete';
  clientId: string;
  serverId?: number;
  version?: number;
  updatedAt?: string;
  deletedAt?: string;
  data?: AnyRecord;
}

/** What came of a page of pulled changes. */
export interface SyncMergeCounts {
  applied: number;
  skipped: number;
  restored: number;
  trashed: number;
}
