import { accountMark, onAccountChange } from '../../../store/account';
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
  readonly failure?: { error: unknown } | undefined;
  load: () => Promise<unknown>;
  /** Waits for what was asked for, if anything was: some are read only where an answer got lost. */
  arrival?: () => Promise<unknown> | undefined;
}

/** What may have been made: the texts by which it is known, and who held them before, once the list is known. */
export interface Doubt {
  texts: string[];
  older?: string[];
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

  /** `texts` are those by which the record is known in the list. Plain data, which can wait with what was typed. */
  function doubtAbout(texts: string[]): Doubt {
    return list.reply === undefined ? { texts } : { texts, older: entriesWith(texts) };
  }

  /** Gives the answer, and nothing where that got lost and the record is there. `doubt` then holds what is known of it. */
  async function make<Reply>(
    send: () => Promise<Reply> | undefined,
    doubt: Doubt,
    sent: unknown = doubt.texts,
  ): Promise<Reply | undefined> {
    const key = JSON.stringify(sent);
    const known = doubts.get(key);
    if (known) doubt.older = known.older;
    if (known && !(await list.load())) throw known.error;
    if (wasMade(sent)) return undefined;
    if (list.reply === undefined) {
      // An older record of the same name would pass for this one as soon as the list comes.
      const sameAccount = accountMark();
      if ((await list.arrival?.()) === false || !sameAccount()) throw list.failure?.error;
    }
    doubt.older = known?.older ?? entriesWith(doubt.texts);
    const request = send();
    if (!request) throw new Error('No platform client');
    try {
      const reply = await request;
      doubts.delete(key);
      return reply;
    } catch (error) {
      if (wasRefused(error)) {
        doubt.older = known?.older;
        throw error;
      }
      doubts.set(key, Object.assign(doubt, { error }));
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

  /** An entry that did not hold the texts before. That it has changed since says nothing: another phone may have done that. */
  function isThere({ texts, older = [] }: Doubt): boolean {
    const known = [...older];
    return !list.failure && entriesWith(texts).some((entry) => !takeOut(known, entry));
  }

  function entriesWith(texts: string[]): string[] {
    const entries = entriesIn(list.reply).filter(({ values }) => texts.every((text) => holds(values, text)));
    return entries.map(({ key }) => key);
  }

  return {
    make,
    wasMade,
    doubtAbout,
    /** Takes up one that has waited. */
    doubt: (sent: unknown, doubt: Doubt) => doubt.older && doubts.set(JSON.stringify(sent), doubt),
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

function holds(values: string[], typed: string): boolean {
  return values.some((value) => value.includes(typed));
}

interface Entry {
  /** Its identity; all of its texts where it has none. */
  key: string;
  values: string[];
}

/** Every record anywhere in an answer, as the texts of its own values. */
function entriesIn(answer: unknown): Entry[] {
  if (Array.isArray(answer)) return answer.flatMap(entriesIn);
  if (!isRecord(answer)) return [];
  const all = Object.values(answer);
  const values = all.flat().filter(isPlain).map(String);
  return [{ key: String(answer.id ?? values), values }, ...all.flatMap(entriesIn)];
}

function isPlain(value: unknown): boolean {
  return typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean';
}
