import { onAccountChange } from '../../../store/account';
import { takeOut } from '../../../util/list';
import { isRecord } from '../../../util/record';
import { isRefusal, isSignedOut } from '../../../util/refusal';
import { wasRefused } from './act';

/*
 * When the answer to a change got lost, only the account knows whether it was made. What it shows before and after the
 * change tells.
 */

/** A list of the account, in which what is made stands afterwards. */
export interface MadeIn {
  readonly reply?: unknown;
  readonly failure?: unknown;
  load: () => Promise<unknown>;
}

/** What may have been made: the texts by which it is known, and what held them before. */
export interface Doubt {
  texts: string[];
  before: string[];
  error?: unknown;
}

/**
 * For what makes a record at each tap. Without an answer the list is read before anything is said; as long as it doesn't
 * show the record, a further try reads it again before it sends anything.
 */
export function makingOnce(list: MadeIn) {
  /** By what was sent. */
  const doubts = new Map<string, Doubt>();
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
    const known = doubts.get(key);
    if (known && !(await list.load())) throw known.error;
    if (wasMade(sent)) return undefined;
    const doubt = known ?? doubtAbout(texts);
    const request = send();
    if (!request) throw new Error('No platform client');
    try {
      const reply = await request;
      doubts.delete(key);
      return reply;
    } catch (error) {
      if (wasRefused(error)) throw error;
      doubts.set(key, { ...doubt, error });
      await list.load();
      if (!wasMade(sent)) throw error;
      return undefined;
    }
  }

  /** Whether what was sent turns out to have been made, since the list was read again. */
  function wasMade(sent: unknown): boolean {
    const key = JSON.stringify(sent);
    const doubt = doubts.get(key);
    return doubt !== undefined && isThere(doubt) && doubts.delete(key);
  }

  function doubtAbout(texts: string[]): Doubt {
    return { texts, before: entriesWith(texts) };
  }

  /** An entry that did not stand there like that before. */
  function isThere({ texts, before }: Doubt): boolean {
    const known = [...before];
    return !list.failure && entriesWith(texts).some((entry) => !takeOut(known, entry));
  }

  function entriesWith(texts: string[]): string[] {
    const entries = entriesIn(list.reply).filter((entry) => texts.every((text) => holds(entry, text)));
    return entries.map(String);
  }

  return {
    make,
    wasMade,
    /** For what is about to be sent, should no answer ever come. */
    doubtAbout,
    /** Plain data, which can wait with what was typed until `doubt` takes it up again. */
    doubtOf: (sent: unknown) => doubts.get(JSON.stringify(sent)),
    doubt: (sent: unknown, doubt: Doubt) => doubts.set(JSON.stringify(sent), doubt),
    forget: () => doubts.clear(),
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
