import { isDeepStrictEqual } from 'node:util';
import type { SyncPushResult } from '../../../src/store/sync/protocol';
import { isRecord } from '../../../src/util/record';
import { isFilled } from '../../../src/util/text';
import { oneOf, readFields, text, wholeNumber } from '../fields';
import { pulledChange } from './pull';
import { sharedFields } from './shared-fields';
import { isNewer, type SharedData, type SharedRecords, type SharedRow, type Writer } from './shared-records';

const KINDS = ['conversation', 'message', 'task', 'memory', 'settings'] as const;

/** Takes one change of a device, and tells what became of it. */
export function takeChange(records: SharedRecords, deviceId: string, change: unknown): SyncPushResult {
  const { kind, op, clientId, baseVersion, data } = readFields(isRecord(change) ? change : {}, {
    kind: oneOf(KINDS, undefined),
    op: oneOf(['upsert', 'delete'], undefined),
    clientId: text(128),
    baseVersion: wholeNumber(1, Number.MAX_SAFE_INTEGER),
    data: (value) => (isRecord(value) ? value : {}),
  });
  const about = { kind: kind ?? '', op: op ?? 'upsert', clientId };
  const isHomeless = kind === 'message' && !isFilled(data.conversationClientId);
  if (!kind || !op || !clientId || isHomeless) return { ...about, status: 'rejected' };

  const names = isFilled(data.localId) ? [clientId, data.localId] : [clientId];
  if (op === 'delete') return { ...about, ...accepted(records.remove(kind, names, { deviceId })) };
  const fields = sharedFields(kind, data);
  const writer = { deviceId, madeAt: data.updatedAt ?? data.createdAt };
  const row = records.find(kind, names);
  if (row && isOvertaken(row, fields, baseVersion, writer)) {
    return { ...about, status: 'conflict', serverData: pulledChange(row).data };
  }
  return { ...about, ...accepted(records.write(kind, names, fields, writer)) };
}

function accepted({ id, version, updatedAt, deletedAt }: SharedRow) {
  return { status: 'accepted' as const, serverId: id, version, updatedAt: deletedAt ?? updatedAt };
}

/** Whether the row holds a change that the device didn't know and may not replace. */
function isOvertaken(row: SharedRow, fields: SharedData, baseVersion: number | undefined, writer: Writer): boolean {
  // Only who knows of a deletion takes it back.
  if (row.deletedAt) return row.kind !== 'conversation' || baseVersion !== row.version;
  if (baseVersion === undefined || baseVersion >= row.version || row.deviceId === writer.deviceId) return false;
  // What comes without a time of its own is made now.
  const isLater = writer.madeAt === undefined || isNewer(writer, row);
  return !isLater && !isDeepStrictEqual({ ...row.data, ...fields }, row.data);
}
