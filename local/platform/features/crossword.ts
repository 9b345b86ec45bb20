import { createHash } from 'node:crypto';
import type { CrosswordPuzzle, CrosswordSlot } from '../../../src/platform/endpoints/play';

export interface ListedWord {
  word: string;
  definition: string;
}

export interface Crossword extends Pick<CrosswordPuzzle, 'size' | 'cells' | 'slots'> {
  /** The letters of each slot, by its id. */
  solution: Map<string, string>;
}

const SIZE = 11;
const MOST_WORDS = 10;
/** Some orders of the words leave room for few of them. */
const TRIES = 12;

type Place = Pick<CrosswordSlot, 'dir' | 'row' | 'col'>;

/** The puzzle that the words give on a day; on the next one it is another. */
export function crosswordOf(words: ListedWord[], date: string): Crossword {
  let best: Grid = { placed: [], letters: new Map() };
  for (let turn = 0; turn < TRIES && best.placed.length < MOST_WORDS; turn += 1) {
    const grid = gridOf(shuffled(words, `${date} ${turn}`));
    if (grid.placed.length > best.placed.length) best = grid;
  }
  return numbered(best);
}

interface Grid {
  placed: (Place & ListedWord)[];
  letters: Map<string, string>;
}

/** Lays the words one across the other, as long as one fits. */
function gridOf(words: ListedWord[]): Grid {
  const letters = new Map<string, string>();
  const placed: Grid['placed'] = [];
  const waiting = new Set(words);
  const next = () => {
    for (const entry of waiting) {
      const place = placeFor(entry.word, letters);
      if (place) return { place, entry };
    }
    return undefined;
  };

  for (let found = next(); found && placed.length < MOST_WORDS; found = next()) {
    const { place, entry } = found;
    waiting.delete(entry);
    for (const { key, letter } of squaresOf(place, entry.word)) letters.set(key, letter);
    placed.push({ ...place, ...entry });
  }
  return { placed, letters };
}

function shuffled(words: ListedWord[], seed: string): ListedWord[] {
  const order = new Map(words.map(({ word }) => [word, createHash('sha256').update(`${seed} ${word}`).digest('hex')]));
  const placeOf = ({ word }: ListedWord) => order.get(word) ?? '';
  return [...words].sort((one, other) => placeOf(one).localeCompare(placeOf(other)));
}

/** Where the word crosses most of the others. The first one lies in the middle, so that there is room around it. */
function placeFor(word: string, letters: Map<string, string>): Place | undefined {
  const middle = (SIZE - 1) / 2;
  if (letters.size === 0) return { dir: 'across', row: middle, col: middle - Math.floor(word.length / 2) };
  let best: Place | undefined;
  let most = 0;
  for (let row = 0; row < SIZE; row += 1) {
    for (let col = 0; col < SIZE; col += 1) {
      for (const dir of ['across', 'down'] as const) {
        const crossings = crossingsAt({ dir, row, col }, word, letters);
        if (crossings <= most) continue;
        most = crossings;
        best = { dir, row, col };
      }
    }
  }
  return best;
}

/** How many letters the word would share there; -1 where it doesn't fit or would touch another one's side. */
function crossingsAt(place: Place, word: string, letters: Map<string, string>): number {
  const { dir, row, col } = place;
  const [down, right] = dir === 'down' ? [1, 0] : [0, 1];
  const isFree = (away: number, aside: number) =>
    !letters.has(keyOf(row + down * away + right * aside, col + right * away + down * aside));
  if (row + down * word.length > SIZE || col + right * word.length > SIZE) return -1;
  if (!isFree(-1, 0) || !isFree(word.length, 0)) return -1;
  let crossings = 0;
  let isCrossed = false;
  for (const [index, { key, letter }] of squaresOf(place, word).entries()) {
    const there = letters.get(key);
    // Two shared squares in a row lie along another word, not across it.
    if (there ? there !== letter || isCrossed : !isFree(index, -1) || !isFree(index, 1)) return -1;
    isCrossed = there !== undefined;
    if (isCrossed) crossings += 1;
  }
  return crossings;
}

function numbered({ placed, letters }: Grid): Crossword {
  const starts = [...new Set(placed.map(({ row, col }) => keyOf(row, col)))].sort(inReadingOrder);
  const numberAt = (row: number, col: number) => starts.indexOf(keyOf(row, col)) + 1;
  const slots = placed.map(({ word, definition, dir, row, col }) => {
    const number = numberAt(row, col);
    return { id: `${number}-${dir}`, number, dir, row, col, length: word.length, clue: definition };
  });
  return {
    size: SIZE,
    slots: slots.sort((one, other) => one.number - other.number),
    cells: [...letters.keys()].sort(inReadingOrder).map((key) => {
      const [row = 0, col = 0] = key.split(' ').map(Number);
      return { row, col, number: numberAt(row, col) || null };
    }),
    solution: new Map(placed.map(({ word, dir, row, col }) => [`${numberAt(row, col)}-${dir}`, word])),
  };
}

function squaresOf({ dir, row, col }: Place, word: string): { key: string; letter: string }[] {
  return [...word].map((letter, index) => ({
    key: dir === 'down' ? keyOf(row + index, col) : keyOf(row, col + index),
    letter,
  }));
}

function keyOf(row: number, col: number): string {
  return `${row} ${col}`;
}

function inReadingOrder(one: string, other: string): number {
  const [[row = 0, col = 0], [otherRow = 0, otherCol = 0]] = [one, other].map((key) => key.split(' ').map(Number)) as [
    number[],
    number[],
  ];
  return row - otherRow || col - otherCol;
}
