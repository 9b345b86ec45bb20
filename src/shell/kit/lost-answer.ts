import { isRecord } from '../../util/record';
import { isRefusal, isSignedOut } from '../../util/refusal';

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

/** What a change brings; nothing where its answer got lost and the account, asked by `isMade`, shows it all the same. */
export async function unlessMade<Reply>(
  request: Promise<Reply>,
  isMade: () => Promise<boolean>,
): Promise<Reply | undefined> {
  try {
    return await request;
  } catch (error) {
    if (isRefusal(error) || !(await isMade().catch(() => false))) throw error;
    return undefined;
  }
}

/**
 * For a change that does no harm twice, such as a value that is set: without an answer it is sent once more, and the
 * second answer tells. No later change may go out in between.
 */
export async function withSecondTry<Reply>(send: () => Promise<Reply>): Promise<Reply> {
  try {
    return await send();
  } catch (error) {
    if (isRefusal(error) || isSignedOut(error)) throw error;
    return send();
  }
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
