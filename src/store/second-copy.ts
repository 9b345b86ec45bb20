import { wait } from '../util/async';
import { objectStore } from '../util/object-store';
import { writeFirst } from './fetched-files';

/*
 * What the key-value store takes is on disk minutes later, and a phone ends apps without asking. So the state and all the
 * rest of that store also go to an object store, which has them within moments, and has more room.
 */

const withCopy = objectStore('bexaro-vorla-v2-copy', 'state');

/** An object store that hasn't taken a copy by then may never answer, and is asked anew for the next one. */
const ANSWER_WITHIN_MS = 10_000;

export interface SecondCopy {
  /** Raised by each save. */
  mark: number;
  /** Missing until the first save. */
  text?: string;
  /** What else the key-value store holds. */
  others: Record<string, string>;
}

interface NewCopy {
  mark: number;
  /** Without one, the text that was kept before stays. */
  text?: string;
  others: () => SecondCopy['others'];
}

let newest: NewCopy | undefined;
/** The newest text, until the object store has confirmed it. */
let unconfirmed: string | undefined;
/** The object store has confirmed a text since the start. */
let hasConfirmed = false;
let writing: Promise<void> | undefined;
let askedAt = 0;

export function keepSecondCopy(copy: NewCopy): void {
  newest = { ...copy, text: copy.text ?? newest?.text };
  if (writing && Date.now() - askedAt < ANSWER_WITHIN_MS) return;
  const round = writeNewest().finally(() => {
    if (writing === round) writing = undefined;
  });
  writing = round;
}

/** Whether the object store is known to have the text that was saved last. */
export function isTextCopied(): boolean {
  return hasConfirmed && unconfirmed === undefined && !newest;
}

/** Whether the object store has the newest text. */
export async function hasSecondCopy(): Promise<boolean> {
  await Promise.race([writing, wait(ANSWER_WITHIN_MS)]);
  return unconfirmed === undefined;
}

/** The copy that was kept, if its mark is asked for. */
export async function readSecondCopy(isAskedFor: (mark: number) => boolean): Promise<SecondCopy | undefined> {
  const mark = (await window.secondCopyMark) ?? (await read<number | undefined>('mark'));
  if (mark === undefined || !isAskedFor(mark)) return undefined;
  return { mark, text: await read('text'), others: await read('others') };
}

function read<Value>(name: string): Promise<Value> {
  return withCopy('readonly', (copy) => copy.get(name), 'copy-get-failed');
}

/** One write at a time. Of what was saved meanwhile, only the newest follows. */
async function writeNewest(): Promise<void> {
  while (newest) {
    const copy = { ...newest, text: newest.text ?? unconfirmed };
    newest = undefined;
    unconfirmed = copy.text;
    askedAt = Date.now();
    try {
      await writeFirst(() => withCopy('readwrite', (kept) => write(copy, kept), 'copy-put-failed'));
      unconfirmed = undefined;
      hasConfirmed ||= copy.text !== undefined;
    } catch {
      // The key-value store has the text too, or tells that it hasn't.
    }
  }
}

function write({ mark, text, others }: NewCopy, kept: IDBObjectStore): IDBRequest {
  kept.put(others(), 'others');
  if (text !== undefined) kept.put(text, 'text');
  return kept.put(mark, 'mark');
}
