/*
 * Checks how changes are split into batches, with a `send` that answers 413 above a given length.
 * Whatever is not given back must have arrived in its old order.
 */
import { expect, test } from 'vitest';
import type { SyncChange } from '../store/sync/protocol';
import { PlatformError } from './platform-error';
import { sendInBatches } from './sync-batches';

// A change of 8000 letters has about 8076 bytes, so seven fit into 60000. With a limit of 20000,
// six are tried, then three, then one, and the room stays that small for the rest.
test.each([
  ['many short ones', Array(120).fill(10), 1_000_000, [50, 50, 20], 0],
  ['long ones, by their size', Array(20).fill(8000), 1_000_000, [7, 7, 6], 0],
  ['a platform that takes less', Array(6).fill(8000), 20_000, [1, 1, 1, 1, 1, 1], 0],
  ['one that is too large alone', [10, 10, 30_000, 10, 10], 20_000, [2, 2], 1],
])('%s', async (_, lengths, limit, taken, left) => {
  const changes = lengths.map((length, place) => change(`${place}`, length));
  const batches: SyncChange[][] = [];
  const tooLarge = await sendInBatches(changes, async (batch) => {
    if (JSON.stringify(batch).length > limit) throw new PlatformError('HTTP 413', 413);
    batches.push(batch);
  });
  expect(batches.map(({ length }) => length)).toEqual(taken);
  expect(tooLarge).toHaveLength(left);
  expect(batches.flat()).toEqual(changes.filter((one) => !tooLarge.includes(one)));
});

function change(clientId: string, length: number): SyncChange {
  return { opId: '', kind: 'message', op: 'upsert', clientId, data: { text: 'x'.repeat(length) } };
}
