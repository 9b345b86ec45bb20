import { expect, test } from 'vitest';
import { crosswordOf } from './crossword';

const words = ['قمر', 'قلم', 'مطر', 'رمان', 'نهر', 'سماء', 'ماء', 'كتاب', 'بيت', 'تين', 'ليمون', 'نور'].map((word) => ({
  word,
  definition: `معنى ${word}`,
}));

test('every word of the puzzle reads as it was listed and crosses another one, and no letters stand together by chance', () => {
  for (let day = 1; day <= 28; day += 1) {
    const { size, cells, slots, solution } = crosswordOf(words, `2024-02-${String(day).padStart(2, '0')}`);
    expect(slots.length).toBeGreaterThanOrEqual(3);
    const grid = new Map<string, string>();
    for (const { id, dir, row, col, length, clue } of slots) {
      const word = solution.get(id) ?? '';
      expect(clue).toBe(`معنى ${word}`);
      expect(word).toHaveLength(length);
      [...word].forEach((letter, index) => {
        const key = dir === 'down' ? `${row + index} ${col}` : `${row} ${col + index}`;
        expect(grid.get(key) ?? letter).toBe(letter);
        grid.set(key, letter);
      });
    }
    expect(cells.map(({ row, col }) => `${row} ${col}`).sort()).toEqual([...grid.keys()].sort());
    expect(runsIn(grid, size).sort()).toEqual([...solution.values()].sort());
    expect(cells.length).toBeLessThanOrEqual([...solution.values()].join('').length - (slots.length - 1));
  }
});

test('the puzzle stays the same all day, and changes with it', () => {
  expect(crosswordOf([...words].reverse(), '2024-02-01')).toEqual(crosswordOf(words, '2024-02-01'));
  expect(crosswordOf(words, '2024-02-02')).not.toEqual(crosswordOf(words, '2024-02-01'));
});

/** All rows of two letters and more, in both directions. */
function runsIn(grid: Map<string, string>, size: number): string[] {
  const lines = Array.from({ length: size }, (_, line) =>
    Array.from({ length: size }, (__, square) => square).reduce(
      ([across, down], square) => [
        `${across}${grid.get(`${line} ${square}`) ?? ' '}`,
        `${down}${grid.get(`${square} ${line}`) ?? ' '}`,
      ],
      ['', ''],
    ),
  );
  return lines.flat().flatMap((line) => line.split(' ').filter((run) => run.length > 1));
}
