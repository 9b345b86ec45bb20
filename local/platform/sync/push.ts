import { isDeepStrictEqual } from 'node:util';
import type { SyncPushResult } from '../../../src/store/sync/protocol';
import { isRecord } from '../../../src/util/record';
import { isFilled } from '../../../src/util/text';
import { oneOf, readFields, text, wholeNumber } from '../fields';
import type { AccountRecords } from '../records';
import { answeredTurns } from '../turns';
import { pulledChange } from './pull';
import { sharedFields } from './shared-fields';
import { isNewer, type SharedData, type SharedKind, type SharedRecords, type SharedRow } from './shared-records';

const KINDS = ['conversation', 'message', 'task', 'memory', 'settings'] as const;

/** Takes one change of a device, and tells what became of it. */
export function takeChange({ shared, mine }: AccountRecords, deviceId: string, change: unknown): SyncPushResult {
  const { kind, op, clientId, baseVersion, data } = readFields(isRecord(change) ? change : {}, {
    kind: oneOf(KINDS, undefined),
    op: oneOf(['upsert', 'delete'], undefined),
    clientId: text(128),
    baseVersion: wholeNumber(1, Number.MAX_SAFE_INTEGER),
    data: (value) => (isRecord(value) ? value : {}),
  });
  const about = { kind: kind ?? '', op: op ?? 'upsert', clientId };
  const home = data.conversationClientId;
  const isHomeless = kind === 'message' && (!isFilled(home) || shared.isErased(home));
  if (!kind || !op || !clientId || isHomeless) return { ...about, status: 'rejected' };

  const names = isFilled(data.localId) ? [clientId, data.localId] : [clientId];
  if (op === 'upsert') {
    const edit = { deviceId, baseVersion, madeAt: data.updatedAt ?? data.createdAt, fields: sharedFields(kind, data) };
    return { ...about, ...upsert(shared, kind, names, edit) };
  }
  if (baseVersion !== undefined) return { ...about, ...accepted(shared.remove(kind, names, { deviceId })) };
  // A deletion for good names no version, and not even its own device takes it back.
  const row = shared.erase(kind, names);
  for (const { id, conversationId } of mine(answeredTurns).all()) {
    if (kind === 'conversation' && row.names.includes(conversationId)) mine(answeredTurns).remove(id);
  }
  return { ...about, ...accepted(row) };
}

/** What a phone that is ahead has said later than now was said right before it, in the same order. */
export function saidByNow(changes: unknown[]): unknown[] {
  const now = Date.now();
  const ahead = new Set(changes.map(timeSaid).filter((time) => time > now));
  const order = [...ahead].sort((one, other) => other - one);
  return changes.map((change) => {
    const place = order.indexOf(timeSaid(change));
    if (place < 0) return change;
    const { data, ...about } = change as { data: SharedData };
    return { ...about, data: { ...data, createdAt: new Date(now - place).toISOString() } };
  });
}

function timeSaid(change: unknown): number {
  const isMessage = isRecord(change) && change.kind === 'message' && isRecord(change.data);
  return isMessage ? Date.parse(String((change.data as SharedData).createdAt)) : Number.NaN;
}

type Outcome = Omit<SyncPushResult, 'kind' | 'op' | 'clientId'>;

interface Edit {
  deviceId: string;
  /** The version that the device changed, as far as it knew. */
  baseVersion: number | undefined;
  madeAt: unknown;
  fields: SharedData;
}

function upsert(records: SharedRecords, kind: SharedKind, names: string[], edit: Edit): Outcome {
  const row = records.find(kind, names);
  const others = row ? changesByOthers(row, edit) : {};
  if (row && !others) return { status: 'conflict', serverData: pulledChange(row).data };
  const outcome = accepted(records.write(kind, names, edit.fields, edit));
  // The device gets these with its next pull, as it gets any change that was made elsewhere.
  records.write(kind, names, others ?? {}, { madeAt: outcome.updatedAt });
  return outcome;
}

function accepted({ id, version, updatedAt, deletedAt }: SharedRow) {
  return { status: 'accepted' as const, serverId: id, version, updatedAt: deletedAt ?? updatedAt };
}

/** What others changed beside the edit, which the device didn't know; undefined when the edit has to give way to them. */
function changesByOthers(row: SharedRow, { deviceId, baseVersion, madeAt, fields }: Edit): SharedData | undefined {
  // A device also knows what it wrote itself, though the answer to that may have got lost.
  const known = row.versions.find((one) => one.version === baseVersion || (deviceId && one.deviceId === deviceId));
  const isUpToDate = known?.version === row.version;
  // Only who knows of a deletion takes it back.
  if (row.deletedAt) return row.kind === 'conversation' && isUpToDate ? {} : undefined;
  if (isUpToDate || baseVersion === undefined) return {};

  const base = known?.data ?? {};
  const differs = (one: SharedData, other: SharedData) => (name: string) => !isDeepStrictEqual(one[name], other[name]);
  const changed = Object.keys(fields).filter(differs(row.data, base));
  const contested = changed.filter(differs(fields, base)).filter(differs(fields, row.data));
  // What comes without a time of its own is made now.
  if (contested.length && madeAt !== undefined && !isNewer({ madeAt }, row)) return undefined;
  return Object.fromEntries(
    changed.filter((name) => !differs(fields, base)(name)).map((name) => [name, row.data[name]]),
  );
}
