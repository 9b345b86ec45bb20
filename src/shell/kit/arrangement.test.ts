import { expect, test } from 'vitest';
import { arrangement } from './arrangement';
import { opening } from './opening-reads';

test('what a tap takes out keeps its place until the next opening, also where nothing was drawn since the last one', () => {
  const [bread, milk, tea] = ['خبز', 'حليب', 'شاي'];
  const { halves, mayLeave } = arrangement<string | undefined>({});
  halves([bread, milk, tea]);
  opening(() => {});
  mayLeave(milk, 'deleted');
  expect(halves([bread, tea])).toEqual([[bread, milk, tea], []]);
  opening(() => {});
  expect(halves([bread, tea])).toEqual([[bread, tea], []]);
});
