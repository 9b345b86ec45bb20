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
