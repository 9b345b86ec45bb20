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
  if (op === 'delete') {
    // A deletion for good names no version, and not even its own device takes it back.
    const deleting = baseVersion === undefined ? {} : { deviceId };
    return { ...about, ...accepted(records.remove(kind, names, deleting)) };
  }
  const fields = sharedFields(kind, data);
  const writer = { deviceId, madeAt: data.updatedAt ?? data.createdAt };
  const row = records.find(kind, names);
  // Only who knows of a deletion takes it back. Its own device does, also when the answer to it got lost.
  const knowsDeletion = kind === 'conversation' && row && (baseVersion === row.version || isBy(deviceId, row));
  const isGone = row?.deletedAt && !knowsDeletion;
  const others = row && !row.deletedAt ? changesByOthers(row, fields, baseVersion, writer) : {};
  if (row && (isGone || !others)) return { ...about, status: 'conflict', serverData: pulledChange(row).data };

  const answer = accepted(records.write(kind, names, fields, writer));
  // The device learns of these with its next pull, as of any change made elsewhere.
  records.write(kind, names, others ?? {}, { madeAt: answer.updatedAt });
  return { ...about, ...answer };
}

function accepted({ id, version, updatedAt, deletedAt }: SharedRow) {
  return { status: 'accepted' as const, serverId: id, version, updatedAt: deletedAt ?? updatedAt };
}

function isBy(deviceId: string | undefined, row: SharedRow): boolean {
  return row.deviceId !== '' && row.deviceId === deviceId;
}

/**
 * What other devices changed since the version that this one knew, as far as it did not change the same. Nothing at
 * all when both changed the same and the other's change is the later one.
 */
function changesByOthers(
  row: SharedRow,
  fields: SharedData,
  baseVersion: number | undefined,
  writer: Writer,
): SharedData | undefined {
  if (baseVersion === undefined || baseVersion >= row.version || isBy(writer.deviceId, row)) return {};
  const base = row.earlier[baseVersion] ?? {};
  const changed = Object.keys(fields).filter((name) => !isDeepStrictEqual(row.data[name], base[name]));
  const isOwn = (name: string) => !isDeepStrictEqual(fields[name], base[name]);
  const clash = changed.some((name) => isOwn(name) && !isDeepStrictEqual(fields[name], row.data[name]));
  // What comes without a time of its own is made now.
  const isLater = writer.madeAt === undefined || isNewer(writer, row);
  if (clash && !isLater) return undefined;
  return Object.fromEntries(changed.filter((name) => !isOwn(name)).map((name) => [name, row.data[name]]));
}
