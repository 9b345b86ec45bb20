import { mkdtempSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { keptIn } from './learned';

test('what was made is kept until what it was made from changes, and made anew where the file is of no use', () => {
  const folder = mkdtempSync(join(tmpdir(), 'learned-'));
  const file = join(folder, 'new', 'kept');
  const make = vi.fn(() => new Map([[7, new Int16Array([1, -2, 3])]]));
  const isMade = (from: string, path = file) => {
    make.mockClear();
    expect(keptIn(path, from, make)).toEqual(make.getMockImplementation()?.());
    return make.mock.calls.length === 1;
  };
  expect([isMade('old'), isMade('old'), isMade('new'), isMade('new')]).toEqual([true, false, true, false]);

  writeFileSync(file, readFileSync(file).subarray(0, -4));
  expect([isMade('new'), isMade('new')]).toEqual([true, false]);
  expect(readdirSync(join(folder, 'new'))).toEqual(['kept']);

  // Below a file nothing can be written, whoever asks.
  const nowhere = join(file, 'kept');
  expect([isMade('new', nowhere), isMade('new', nowhere)]).toEqual([true, true]);
});
