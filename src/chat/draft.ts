import { putBack, writerOf } from '../shell/typed-texts';
import { onHandOver } from '../store/account';
import { removeText, storedText, storeText } from '../store/own-texts';
import { isInCharge } from '../store/page-in-charge';
import { stateWritten } from '../store/persistence';
import { isRecord, parseJson } from '../util/record';
import { textOf } from '../util/text';
import { composerInput } from './composer-field';

/*
 * What stands in the composer and was not sent. The phone may end the app while somebody looks up what they want to
 * write, so the device keeps it: when the keys have rested, and when the page goes out of sight.
 */

const DRAFT_KEY = 'bexaro.vorla.draft.v1';
const REST_MS = 1000;

let resting: ReturnType<typeof setTimeout> | undefined;

/** Puts back what was being written when the app ended, and keeps what is written from now on. */
export function keepDraft(): void {
  const draft = parseJson(storedText(DRAFT_KEY));
  if (isRecord(draft)) putBack(composerInput(), textOf(draft.text), textOf(draft.ownerEmail));
  composerInput().addEventListener('input', () => {
    clearTimeout(resting);
    resting = setTimeout(keepNow, REST_MS);
  });
  window.addEventListener('pagehide', keepNow);
  document.addEventListener('visibilitychange', () => document.hidden && keepNow());
}

/** Empties the composer when its own text was sent; a text from elsewhere leaves the user's draft alone. */
export function emptyComposer(sentText: string): void {
  const input = composerInput();
  if (input.value.trim() !== sentText) return;
  input.value = '';
  queueMicrotask(forgetSent);
}

/** Together with the message's own writing: before it, a sudden end would take both, and after it, send the text twice. */
async function forgetSent(): Promise<void> {
  await stateWritten();
  keepNow();
}

function keepNow(): void {
  clearTimeout(resting);
  const input = composerInput();
  const draft = input.value.trim() ? JSON.stringify({ text: input.value, ownerEmail: writerOf(input) }) : '';
  if (draft === storedText(DRAFT_KEY) || !isInCharge()) return;
  if (draft) storeText(DRAFT_KEY, draft);
  else removeText(DRAFT_KEY);
}

onHandOver((from) => {
  // A sign-out or a wipe takes it along.
  if (from === undefined) composerInput().value = '';
  keepNow();
});
