import { expect, test } from 'vitest';
import { opening } from './account/opening-reads';
import { arrangement } from './arrangement';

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
