import { onAccountChange } from '../../store/account';
import type { TextKey } from '../strings';
import { formModal } from './dialogs';
import { drawFields, type FormFields, readFields, type Typed, typedIn, type Values } from './form-fields';
import { t } from './language';
import { toast } from './toast';

/** What was typed into forms that did not take it, by form and record. Opened again, they still hold it. */
const refused = new Map<string, Typed>();
onAccountChange(() => refused.clear());

/** Asks for a record's fields over the screen. Nothing is accepted while one of them is wrong. */
export function recordForm<Fields extends FormFields>(
  title: TextKey,
  fields: Fields,
  accept: (values: Values<Fields>) => void,
  { start = {}, note }: { start?: Typed; note?: unknown } = {},
): void {
  const key = JSON.stringify([title, start]);
  formModal(t(title), [note, drawFields(fields, refused.get(key) ?? start)], (dialog) => {
    const form = dialog.querySelector('form') as HTMLFormElement;
    const read = readFields(fields, form);
    if ('refused' in read) {
      refused.set(key, typedIn(form));
      toast(t(fields[read.refused]?.wrong ?? 'required'));
      return;
    }
    refused.delete(key);
    accept(read.values);
  });
}
