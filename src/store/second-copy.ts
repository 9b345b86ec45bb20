import { afterFrame } from '../util/async';
import { objectStore } from '../util/object-store';

/*
 * What the key-value store takes is on disk up to a minute later, and a phone ends apps without asking. So each saved
 * text also goes to an object store, which has it within moments.
 */

const withCopy = objectStore('bexaro-vorla-v2-state', 'state');

export interface SecondCopy {
  /** Raised by each save. */
  mark: number;
  text: string;
}

let newest: SecondCopy | undefined;
let writing = false;

/** Keeps a copy of what was saved, once the frame that shows the change is on screen. */
export function keepSecondCopy(copy: SecondCopy): void {
  newest = copy;
  if (document.hidden) void writeNewest();
  else afterFrame(writeNewest);
}

/** The copy that was kept, if its mark is asked for. */
export async function readSecondCopy(isAskedFor: (mark: number) => boolean): Promise<SecondCopy | undefined> {
  const mark = await (window.secondCopyMark ?? withCopy('readonly', (copy) => copy.get('mark'), 'copy-get-failed'));
  if (mark === undefined || !isAskedFor(mark)) return undefined;
  return { mark, text: await withCopy<string>('readonly', (copy) => copy.get('text'), 'copy-get-failed') };
}

// A hidden page gets no more frames, and may be ended at any moment.
document.addEventListener('visibilitychange', writeNewest);

/** One write at a time. Of what was saved meanwhile, only the newest follows. */
async function writeNewest(): Promise<void> {
  if (writing) return;
  writing = true;
  while (newest) {
    const { mark, text } = newest;
    newest = undefined;
    try {
      await withCopy('readwrite', (copy) => copy.put(text, 'text') && copy.put(mark, 'mark'), 'copy-put-failed');
    } catch {
      // The key-value store has the text too, and tells of its own failures.
    }
  }
  writing = false;
}
