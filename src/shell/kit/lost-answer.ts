import { onAccountChange } from '../../store/account';
import { takeOut } from '../../util/list';
import { isRecord } from '../../util/record';
import { isRefusal, isSignedOut } from '../../util/refusal';
import { wasRefused } from './act';

/*
 * When the answer to a change got lost, only the account knows whether it was made. What it shows before and after the
 * change tells.
 */

interface Answer {
  readonly reply?: unknown;
  readonly failure?: unknown;
}

/** A list of the account, in which what is made stands afterwards. */
export interface MadeIn extends Answer {
  load: () => Promise<unknown>;
}

/**
 * For what makes a record at each tap. Without an answer the list is read before anything is said; as long as it doesn't
 * show the record, a further try reads it again before it sends anything.
 */
export function makingOnce(list: MadeIn) {
  /** The records that may have been made, by what was sent. */
  const doubts = new Map<string, { isMade: () => boolean; error: unknown }>();
  onAccountChange(() => doubts.clear());

  /**
   * `texts` are those by which the record is known in the list. Gives the answer, and nothing where that got lost and the
   * record is there.
   */
  async function make<Reply>(
    send: () => Promise<Reply> | undefined,
    texts: string[],
    sent: unknown = texts,
  ): Promise<Reply | undefined> {
    const key = JSON.stringify(sent);
    const doubt = doubts.get(key);
    if (doubt && !(await list.load())) throw doubt.error;
    if (doubt?.isMade()) {
      doubts.delete(key);
      return undefined;
    }
    const isMade = doubt?.isMade ?? recordWatch(list, texts);
    const request = send();
    if (!request) throw new Error('No platform client');
    try {
      const reply = await request;
      doubts.delete(key);
      return reply;
    } catch (error) {
      if (wasRefused(error)) throw error;
      doubts.set(key, { isMade, error });
      await list.load();
      if (!isMade()) throw error;
      doubts.delete(key);
      return undefined;
    }
  }

  /** Whether what was sent turns out to have been made, since the list was read again. */
  function wasMade(sent: unknown): boolean {
    const key = JSON.stringify(sent);
    return doubts.get(key)?.isMade() === true && doubts.delete(key);
  }

  return { make, wasMade, forget: () => doubts.clear() };
}

/**
 * Takes note of what the account shows before a record is saved. Gives whether it shows the record afterwards: an entry
 * that did not stand there like that before, and holds what was typed.
 */
function recordWatch(source: Answer, typed: string[]): () => boolean {
  const before = entriesIn(source.reply).map(String);
  return () => {
    const known = [...before];
    const added = source.failure ? [] : entriesIn(source.reply).filter((entry) => !takeOut(known, String(entry)));
    return added.some((entry) => typed.every((text) => holds(entry, text)));
  };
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
