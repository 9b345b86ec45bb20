import { mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { openStore } from './store';

vi.mock('node:fs', { spy: true });

test('a crash in the middle of a write leaves the records of the last whole one', () => {
  const file = join(mkdtempSync(join(tmpdir(), 'store-')), 'data.json');
  const store = openStore(file);
  store.rows('goals').push({ title: 'Learn to swim' });
  store.save();

  store.rows('goals').push({ title: 'Learn to dive' });
  vi.mocked(writeFileSync).mockImplementationOnce((target, text) => {
    writeFileSync(target, String(text).slice(0, 20));
    throw new Error('The power went out');
  });
  expect(() => store.save()).toThrow('power');

  const reopened = openStore(file);
  expect(reopened.rows('goals')).toEqual([{ title: 'Learn to swim' }]);
  reopened.save();
  expect(openStore(file).rows('goals')).toHaveLength(1);
});
