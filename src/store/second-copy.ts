import { afterFrame } from '../util/async';
import { objectStore } from '../util/object-store';

/*
 * What the key-value store takes is on disk minutes later, and a phone ends apps without asking. So the state and all the
 * rest of that store also go to an object store, which has them within moments.
 */

const withCopy = objectStore('bexaro-vorla-v2-copy', 'state');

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
let writing = false;

/** Keeps a copy of what was saved, once the frame that shows the change is on screen. */
export function keepSecondCopy(copy: NewCopy): void {
  newest = { ...copy, text: copy.text ?? newest?.text };
  if (document.hidden) void writeNewest();
  else afterFrame(writeNewest);
}

/** The copy that was kept, if its mark is asked for. */
export async function readSecondCopy(isAskedFor: (mark: number) => boolean): Promise<SecondCopy | undefined> {
  const mark = await (window.secondCopyMark ?? read<number | undefined>('mark'));
  if (mark === undefined || !isAskedFor(mark)) return undefined;
  return { mark, text: await read('text'), others: await read('others') };
}

function read<Value>(name: string): Promise<Value> {
  return withCopy('readonly', (copy) => copy.get(name), 'copy-get-failed');
}

// A hidden page gets no more frames, and may be ended at any moment.
document.addEventListener('visibilitychange', writeNewest);

/** One write at a time. Of what was saved meanwhile, only the newest follows. */
async function writeNewest(): Promise<void> {
  if (writing) return;
  writing = true;
  while (newest) {
    const copy = newest;
    newest = undefined;
    try {
      await withCopy('readwrite', (kept) => write(copy, kept), 'copy-put-failed');
    } catch {
      // The key-value store has the text too, and tells of its own failures.
    }
  }
  writing = false;
}

function write({ mark, text, others }: NewCopy, kept: IDBObjectStore): IDBRequest {
  kept.put(others(), 'others');
  if (text !== undefined) kept.put(text, 'text');
  return kept.put(mark, 'mark');
}
