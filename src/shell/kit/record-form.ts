import { keepTyped } from '../../store/account';
import type { TextKey } from '../strings';
import type { Dialog } from './dialog';
import { formModal } from './dialogs';
import { drawFields, type FormFields, readFields, type Typed, typedIn, type Values } from './form-fields';
import { t } from './language';
import { toast } from './toast';

/** What was typed into forms and not taken yet, by form and record. Opened again, they still hold it. */
let typedBefore = new Map<string, Typed>();
/** The newest form. It belongs to the account that opened it. */
let shown: Dialog | undefined;
keepTyped(
  () => (typedBefore.size ? typedBefore : undefined),
  (left = new Map()) => {
    typedBefore = left;
    shown?.close();
  },
);

interface More {
  /** What the fields hold at first. */
  start?: Typed;
  note?: unknown;
  /** The id of the record that the form is about, where each record has such a form. */
  about?: string;
}

/**
 * Asks for a record's fields over the screen. Nothing is accepted while one of them is wrong. Who accepts them with a
 * request gives whether that worked: if not, the form still holds them.
 */
export function recordForm<Fields extends FormFields>(
  title: TextKey,
  fields: Fields,
  accept: (values: Values<Fields>) => unknown,
  { start = {}, note, about }: More = {},
): void {
  const key = JSON.stringify([title, about, start]);
  shown = formModal(t(title), [note, drawFields(fields, { start: typedBefore.get(key) ?? start })], async (dialog) => {
    const form = dialog.querySelector('form') as HTMLFormElement;
    const typed = typedIn(form);
    typedBefore.set(key, typed);
    const read = readFields(fields, form);
    if ('refused' in read) {
      toast(t(fields[read.refused]?.wrong ?? 'required'));
      return;
    }
    const outcome = accept(read.values);
    const isTaken = !(outcome instanceof Promise) || (await outcome) !== false;
    // Meanwhile somebody else, or a further try, may have typed there.
    if (isTaken && typedBefore.get(key) === typed) typedBefore.delete(key);
  });
}
