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

test('what is to be done again comes into view where what is over is folded away, and else keeps its place', () => {
  const bread = { id: 'خبز', bought: true };
  const { halves } = arrangement({ isOver: ({ bought }: typeof bread) => bought });
  opening(() => {});
  expect(halves([bread])).toEqual([[], [bread]]);
  const again = { ...bread, bought: false };
  expect(halves([again])).toEqual([[], [again]]);
  expect(halves([again], true)).toEqual([[again], []]);
});
