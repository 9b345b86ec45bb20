import { currentOwnerEmail } from '../store/owner';

/* What stands in a field and was not sent belongs to who wrote it, as records do. */

type TextField = HTMLInputElement | HTMLTextAreaElement;

const TEXT_FIELDS = 'textarea, input:not([type="checkbox"], [type="radio"], [type="file"])';

/** Whose texts an ended session has left: they wait for that account to sign in again. */
const left = new WeakMap<TextField, string>();

// Who writes over all that stands in a field begins a text of their own.
document.addEventListener('beforeinput', ({ target }) => {
  if (!(target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement)) return;
  const { value, selectionStart, selectionEnd } = target;
  if (value.slice(selectionStart ?? 0, selectionEnd ?? 0) === value) left.delete(target);
});

/** Settles whose the texts are when the account has changed. What a guest wrote goes along with who signs in. */
export function handTextsOver(previousEmail: string): void {
  const owner = currentOwnerEmail();
  for (const field of typedFields()) {
    const writer = left.get(field) ?? previousEmail;
    if (!writer) continue;
    left.set(field, writer);
    if (owner && owner !== writer) empty(field);
  }
}

/** Whose text stands in a field. */
export function writerOf(field: TextField): string {
  return left.get(field) ?? currentOwnerEmail();
}

/** Puts a text into a field in which it stood before the app ended, unless somebody else uses the app now. */
export function putBack(field: TextField, text: string, writer: string): void {
  const owner = currentOwnerEmail();
  if (writer && owner && writer !== owner) return;
  field.value = text;
  if (writer) left.set(field, writer);
}

export function forgetTexts(): void {
  for (const field of typedFields()) empty(field);
}

function typedFields(): TextField[] {
  const fields = [...document.querySelectorAll<TextField>(TEXT_FIELDS)];
  return fields.filter(({ value, defaultValue }) => value !== defaultValue);
}

function empty(field: TextField): void {
  field.value = field.defaultValue;
  left.delete(field);
}
