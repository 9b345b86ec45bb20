import { uuid } from '../../util/id';
import { isNumber } from '../../util/number';
import type { AnyRecord } from '../../util/record';
import { isFilled, isText, oneOf } from '../../util/text';
import { SYNC_STATES, type SyncIdentity } from '../app-state';
import { sharedMoment, sharedNow } from './clock';

/** Completes in place the fields by which the sync knows a record; what is valid already stays. */
export function stampSyncFields<Entry extends object>(entry: Entry, ownerEmail: unknown): Entry & SyncIdentity {
  const record = entry as AnyRecord;
  const updatedAt = isFilled(record.updatedAt) ? exactTime(record.updatedAt) : undefined;
  if (!isFilled(record.clientId)) record.clientId = uuid();
  if (!isNumber(record.serverId)) record.serverId = null;
  if (!isNumber(record.version) || record.version < 1) record.version = 1;
  record.syncState = oneOf(record.syncState, SYNC_STATES, isFilled(ownerEmail) ? 'dirty' : 'never');
  if (record.trashed === true && !record.deletedAt) record.deletedAt = updatedAt ?? sharedNow();
  record.deletedAt ||= null;
  record.updatedAt = updatedAt ?? (isFilled(record.createdAt) ? exactTime(record.createdAt) : sharedNow());
  return entry as Entry & SyncIdentity;
}

/** The record goes out with the next sync; a guest's stays here. */
export function markDirty(record: Pick<SyncIdentity, 'syncState'>): void {
  if (record.syncState !== 'never') record.syncState = 'dirty';
}

/** The present moment, and later than a time that another phone may have set: the merge goes by these times. */
export function nowAfter(time: unknown): string {
  return new Date(Math.max(sharedMoment(), momentOf(time) + 1)).toISOString();
}

/** Notes when the platform deleted a record. What a fast clock dated later must not outlast a change after that. */
export function noteDeleted(record: SyncIdentity, deletedAt: string): void {
  record.deletedAt = deletedAt;
  if (momentOf(record.updatedAt) > momentOf(deletedAt)) record.updatedAt = deletedAt;
}

/** The later of two stored times. */
export function later(time: string, other: string | undefined): string {
  return isText(other) && momentOf(other) > momentOf(time) ? other : time;
}

/** A stored time in milliseconds; 0, the oldest of all, for one that can't be read. */
export function momentOf(time: unknown): number {
  return (isText(time) && Date.parse(time)) || 0;
}

/**
 * A stored date as an ISO time. Older states stored days as DD/MM/YYYY, which the engine's own parser would read with
 * the month first; `legacy` tells that the value was such a day.
 */
export function normalizeConvDate(value: unknown): { value: string; legacy: boolean } {
  if (!isFilled(value)) return { value: '', legacy: false };
  if (/^\d{4}-\d{2}-\d{2}T/.test(value)) return { value, legacy: false };
  const day = /^([^/]*)\/([^/]*)\/(\d{4})$/.exec(value);
  const midnight = day ? isoTime(Date.UTC(Number(day[3]), Number(day[2]) - 1, Number(day[1]))) : undefined;
  if (midnight) return { value: midnight, legacy: true };
  return { value: isoTime(Date.parse(value)) ?? value, legacy: false };
}

function exactTime(value: string): string {
  return normalizeConvDate(value).value;
}

function isoTime(moment: number): string | undefined {
  return Number.isNaN(new Date(moment).getTime()) ? undefined : new Date(moment).toISOString();
}
