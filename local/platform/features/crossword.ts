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
const LONGEST = 10;

type Place = Pick<CrosswordSlot, 'dir' | 'row' | 'col'>;

/** The puzzle that the words give on a day; on the next one it is another. */
export function crosswordOf(words: ListedWord[], date: string): Crossword {
  const order = ({ word }: ListedWord) => createHash('sha256').update(`${date} ${word}`).digest('hex');
  const shuffled = [...words].sort((one, other) => order(one).localeCompare(order(other)));
  const letters = new Map<string, string>();
  const placed: (Place & ListedWord)[] = [];

  for (const entry of shuffled) {
    const place = placeFor(entry.word, letters);
    if (!place || placed.length === LONGEST) continue;
    for (const { key, letter } of squaresOf(place, entry.word)) letters.set(key, letter);
    placed.push({ ...place, ...entry });
  }
  return numbered(placed, letters);
}

/** Where the word crosses most of the others, or any free place. */
function placeFor(word: string, letters: Map<string, string>): Place | undefined {
  let best: Place | undefined;
  let most = -1;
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
  for (const [index, { key, letter }] of squaresOf(place, word).entries()) {
    const there = letters.get(key);
    if (there === letter) crossings += 1;
    else if (there || !isFree(index, -1) || !isFree(index, 1)) return -1;
  }
  // A word that lies wholly on others would be a part of one.
  return crossings < word.length ? crossings : -1;
}

function numbered(placed: (Place & ListedWord)[], letters: Map<string, string>): Crossword {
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
