import { guarded } from '../util/guard';
import { takeOut } from '../util/list';
import { parseJson, recordsOf } from '../util/record';
import { isText } from '../util/text';
import { onHandOver } from './account';
import { removeText, storedText, storeText } from './own-texts';
import { currentOwnerEmail } from './owner';
import { isInCharge } from './page-in-charge';
import { stateWritten } from './persistence';

/*
 * What somebody has typed and not sent waits for them, when their session ends and when the phone ends the app, which it
 * may do while they look up what they want to write. A guest who signs in goes on with it, and a sign-out or a wipe takes
 * it along.
 */

const KEY = 'bexaro.vorla.typed.v1';
/** What nobody has touched for so long is not missed. */
const KEPT_MS = 7 * 24 * 60 * 60 * 1000;
/** In characters, for all together: the app's state needs the room. */
const ROOM = 100_000;

interface Kept {
  form: string;
  ownerEmail: string;
  /** As JSON. */
  typed: string;
  changedAt: number;
}

interface Form {
  written: () => unknown;
  show: (typed?: string) => void;
}

const forms = new Map<string, Form>();
/** Also that of others, and of forms that nobody has opened yet. */
let kept: Kept[] = [];
let isPutBack = false;

/**
 * `written` gives what stands in a form and was not sent, as plain data; `show` puts what was left there in its place.
 * The name of the form is the same at each start. A password, a PIN or a code is never kept.
 *
 * Gives a function that takes each save. The phone may end the app before it has gone out, so the text stays on the device
 * until the form is emptied: sent once more, it must make nothing twice.
 */
export function keepTyped<Typed>(
  name: string,
  written: () => Typed | undefined,
  show: (typed?: Typed) => void,
): (save?: Promise<unknown>) => void {
  const showText = (typed?: string) => show(typed === undefined ? typed : JSON.parse(typed));
  const form: Form = { written, show: showText };
  forms.set(name, form);
  const left = leftIn(name, currentOwnerEmail());
  if (left) form.show(left.typed);

  return async (save) => {
    // Before the state it would be lost in a sudden end, and after it, saved twice.
    await stateWritten();
    keepNow();
    await save?.catch(() => {});
    await stateWritten();
    keepNow();
  };
}

/** Puts back what stood in the forms when the app ended, and keeps it from now on. */
export function putTypedBack(): void {
  kept = (recordsOf(parseJson(storedText(KEY))) as Partial<Kept>[]).filter(isKept).filter(isFresh);
  isPutBack = true;
  const owner = currentOwnerEmail();
  for (const { form, ownerEmail, typed } of kept) {
    if (ownerEmail === owner) guarded(() => forms.get(form)?.show(typed));
  }
  window.addEventListener('pagehide', keepNow);
  document.addEventListener('visibilitychange', () => document.hidden && keepNow());
}

onHandOver((from, to) => {
  if (from === undefined) {
    kept = [];
    // Also before it was put back, where a start carries out what the phone broke off.
    removeText(KEY);
  } else for (const [name, { written }] of forms) note(name, from, guarded(written));
  const goesOn = from === '' ? kept.filter(({ ownerEmail }) => ownerEmail === '') : [];
  for (const entry of goesOn) {
    const before = leftIn(entry.form, to);
    if (before) takeOut(kept, before);
    entry.ownerEmail = to;
  }
  for (const [name, { show }] of forms) {
    const left = leftIn(name, to);
    if (!left || !goesOn.includes(left)) guarded(() => show(left?.typed));
  }
  store();
});

function keepNow(): void {
  const owner = currentOwnerEmail();
  for (const [name, { written }] of forms) note(name, owner, guarded(written));
  store();
}

function note(form: string, ownerEmail: string, written: unknown): void {
  const typed = JSON.stringify(written);
  const before = leftIn(form, ownerEmail);
  if (before?.typed === typed) return;
  if (before) takeOut(kept, before);
  if (typed !== undefined) kept.push({ form, ownerEmail, typed, changedAt: Date.now() });
}

function leftIn(name: string, owner: string): Kept | undefined {
  return kept.find(({ form, ownerEmail }) => form === name && ownerEmail === owner);
}

function store(): void {
  if (!isPutBack || !isInCharge()) return;
  let room = ROOM;
  const newest = kept.filter(isFresh).sort((one, other) => other.changedAt - one.changedAt);
  const fitting = newest.filter(({ typed }) => {
    const fits = typed.length <= room;
    if (fits) room -= typed.length;
    return fits;
  });
  const text = fitting.length ? JSON.stringify(fitting) : '';
  if (text === storedText(KEY)) return;
  if (text) storeText(KEY, text);
  else removeText(KEY);
}

function isFresh({ changedAt }: Kept): boolean {
  return Date.now() - changedAt < KEPT_MS;
}

function isKept(entry: Partial<Kept>): entry is Kept {
  return isText(entry.form) && isText(entry.ownerEmail) && isText(entry.typed) && Number.isFinite(entry.changedAt);
}
