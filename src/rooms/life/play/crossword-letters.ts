import type { CrosswordPuzzle, CrosswordSlot } from '../../../platform/endpoints/play';
import { isRecord, recordsOf } from '../../../util/record';
import { textOf } from '../../../util/text';

/* Where the letters of the slots stand in the grid. A square is known by its row and column. */

export function squareAt(row: number, col: number): string {
  return `${row},${col}`;
}

/** The letters that the account keeps, by their squares. A blank stands for an empty one. */
export function savedLetters({ slots, progress }: Pick<CrosswordPuzzle, 'slots' | 'progress'>): Map<string, string> {
  const filled = bySlot(progress?.filled);
  const letters = recordsOf(slots).flatMap((slot) => {
    const saved = [...textOf(filled.get(slot.id))];
    return squaresOf(slot).map((square, place) => [square, (saved[place] ?? '').trim()] as const);
  });
  return new Map(letters.filter(([, letter]) => letter));
}

/** What to send of the slots in which something stands, each letter at its place. */
export function answersOf(slots: CrosswordSlot[], letterAt: (square: string) => string): Record<string, string> {
  const answers = recordsOf(slots).map((slot) => {
    const letters = squaresOf(slot).map((square) => letterAt(square) || ' ');
    return [slot.id, letters.join('').trimEnd()] as const;
  });
  return Object.fromEntries(answers.filter(([, letters]) => letters));
}

/** Whether each square is right or wrong. Where two slots cross, the later one decides, also without a verdict. */
export function marksOf(slots: CrosswordSlot[], correct: unknown): Map<string, unknown> {
  const verdicts = bySlot(correct);
  return new Map(
    recordsOf(slots).flatMap((slot) => squaresOf(slot).map((square) => [square, verdicts.get(slot.id)] as const)),
  );
}

/** The names come from the platform. */
function bySlot(values: unknown): Map<string, unknown> {
  return new Map(Object.entries(isRecord(values) ? values : {}));
}

export function squaresOf({ dir, row, col, length }: CrosswordSlot): string[] {
  return Array.from({ length }, (_, step) => (dir === 'down' ? squareAt(row + step, col) : squareAt(row, col + step)));
}
