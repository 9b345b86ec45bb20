import type { SyncPulledChange } from '../../../src/store/sync/protocol';
import type { SharedRecords, SharedRow } from './shared-records';

interface Page {
  changes: SyncPulledChange[];
  hasMore: boolean;
  cursor: string;
}

/**
 * What was written after a moment, oldest first. The cursor names the last write of the page before, not a number of
 * rows: those that change meanwhile would make others be skipped.
 */
export function pullPage(records: SharedRecords, since: string, cursor: string, limit: number): Page {
  const rows = records.rows();
  const conversations = new Map(
    rows.flatMap((row) => (row.kind === 'conversation' ? row.names.map((name) => [name, row] as const) : [])),
  );
  const conversationOf = ({ data }: SharedRow) => conversations.get(String(data.conversationClientId));
  const from = Number(cursor) || Date.parse(since) || 0;
  const waiting = rows.filter((row) => row.writtenAt > from && !conversationOf(row)?.deletedAt);
  const page = waiting.slice(0, limit);
  return {
    changes: page.map((row) => pulledChange(row, conversationOf(row)?.names[0])),
    hasMore: waiting.length > page.length,
    cursor: String(page.at(-1)?.writtenAt ?? ''),
  };
}

export function pulledChange(row: SharedRow, conversationClientId?: string): SyncPulledChange {
  const { kind, id, names, version, createdAt, updatedAt, deletedAt, data } = row;
  const [clientId = ''] = names;
  const change = { kind, clientId, serverId: id, version };
  if (deletedAt) return { ...change, op: 'delete', updatedAt: deletedAt, deletedAt };
  const home = conversationClientId && { conversationClientId };
  return { ...change, op: 'upsert', updatedAt, data: { ...data, ...home, createdAt, updatedAt } };
}
