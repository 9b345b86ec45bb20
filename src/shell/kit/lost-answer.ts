import { isRecord } from '../../util/record';

/*
 * When the answer to a change got lost, only the account knows whether it was made. What it shows before and after the
 * change tells.
 */

interface Answer {
  readonly reply?: unknown;
  readonly failure?: unknown;
}

/**
 * Takes note of what the account shows before a record is saved. Gives whether it shows the record afterwards: an entry
 * that did not stand there like that before, and holds what was typed.
 */
export function recordWatch(source: Answer, typed: string[]): () => boolean {
  const before = new Set(entriesIn(source.reply).map(String));
  return () =>
    !source.failure &&
    entriesIn(source.reply).some((entry) => !before.has(String(entry)) && typed.every((text) => holds(entry, text)));
}

function holds(entry: string[], typed: string): boolean {
  return entry.some((value) => value.includes(typed));
}

/** Every record anywhere in an answer, as the texts of its own values. */
function entriesIn(answer: unknown): string[][] {
  if (Array.isArray(answer)) return answer.flatMap(entriesIn);
  if (!isRecord(answer)) return [];
  const values = Object.values(answer);
  return [values.flat().filter(isPlain).map(String), ...values.flatMap(entriesIn)];
}

function isPlain(value: unknown): boolean {
  return typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean';
}
