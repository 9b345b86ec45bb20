import type { SyncChange } from '../store/sync/protocol';
import { statusOf } from './platform-error';

/** The most changes that the platform takes at once. */
const SYNC_BATCH = 50;
/** More than fifty ordinary changes have, and little enough for a weak network. */
const BATCH_BYTES = 60_000;

/**
 * Sends changes in batches, one after the other. What the platform finds too large goes in halves; a change that is too
 * large alone is left out, and given back at the end.
 */
export async function sendInBatches(
  changes: SyncChange[],
  send: (batch: SyncChange[]) => Promise<void>,
): Promise<SyncChange[]> {
  const tooLarge: SyncChange[] = [];
  let room = BATCH_BYTES;
  for (let start = 0; start < changes.length; ) {
    const batch = batchFrom(changes, start, room);
    try {
      await send(batch);
    } catch (error) {
      if (statusOf(error) !== 413) throw error;
      if (batch.length > 1) {
        room = bytesOf(batch) / 2;
        continue;
      }
      tooLarge.push(...batch);
    }
    start += batch.length;
  }
  return tooLarge;
}

/** At least one change, however large it is. */
function batchFrom(changes: SyncChange[], start: number, room: number): SyncChange[] {
  const most = changes.slice(start, start + SYNC_BATCH);
  let bytes = 0;
  const end = most.findIndex((change) => {
    bytes += bytesOf(change);
    return bytes > room;
  });
  return end < 0 ? most : most.slice(0, Math.max(end, 1));
}

function bytesOf(value: SyncChange | SyncChange[]): number {
  return new TextEncoder().encode(JSON.stringify(value)).length;
}
