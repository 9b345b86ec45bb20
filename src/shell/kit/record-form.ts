import { keepTyped } from '../../store/account';
import type { TextKey } from '../strings';
import type { Dialog } from './dialog';
import { formModal } from './dialogs';
import { refuse, refuseNothing } from './field';
import {
  drawFields,
  type FormFields,
  noteAmounts,
  type Refused,
  readFields,
  type Typed,
  typedIn,
  type Values,
} from './form-fields';
import { t, worded } from './language';
import { newRowWatch } from './new-row';
import { tellUnseen, toast } from './toast';
import { noteFailure, takeBackFailure } from './told-failure';

/** What was typed into forms and neither taken yet nor given up, by form and record, and the field because of which it was not. */
let typedBefore = new Map<string, { typed: Typed; refusal?: Refused }>();
/** The newest form. It belongs to the account that opened it. */
let shown: Dialog | undefined;
keepTyped(
  () => {
    // What stands there is theirs too.
    shown?.close();
    return typedBefore.size ? typedBefore : undefined;
  },
  (left = new Map()) => {
    typedBefore = left;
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
 * Asks for a record's fields over the screen. Nothing is accepted while one of them is wrong: opened again, the form
 * still holds what was typed, and leads to that field. Who accepts the fields with a request gives whether that worked:
 * if not, the form still holds them too. So it does when a tap beside it has closed it, which people mean for the
 * keyboard; only "Cancel" gives it up.
 */
export function recordForm<Fields extends FormFields>(
  title: TextKey,
  fields: Fields,
  accept: (values: Values<Fields>) => unknown,
  { start = {}, note, about }: More = {},
): void {
  const key = JSON.stringify([title, about, start]);
  const before = typedBefore.get(key);
  /** What the fields held when the form opened. */
  let begun: Typed = {};
  const open = () => {
    const content = [note, drawFields(fields, { title: t(title), start: before?.typed ?? start })];
    shown = formModal(t(title), content, submit, leave);
    begun = typedIn(formIn(shown.element));
  };
  if (before?.refusal) {
    const { refused, wrong, wants = wrong ?? fields[refused]?.wants ?? 'required' } = before.refusal;
    refuse(refused, wants, open);
  } else open();

  function leave(dialog: HTMLElement, isGivenUp: boolean): void {
    const typed = typedIn(formIn(dialog));
    refuseNothing();
    if (isGivenUp) typedBefore.delete(key);
    else if (JSON.stringify(typed) !== JSON.stringify(begun)) typedBefore.set(key, { typed });
  }

  async function submit(dialog: HTMLElement): Promise<void> {
    const form = formIn(dialog);
    const typed = typedIn(form);
    const read = readFields(fields, form, start);
    refuseNothing();
    if ('refused' in read) {
      typedBefore.set(key, { typed, refusal: read });
      noteFailure(toast(worded(read.wrong ?? fields[read.refused]?.wrong ?? 'required')), key);
      return;
    }
    takeBackFailure(key);
    const sent = { typed };
    typedBefore.set(key, sent);
    const showNewRow = newRowWatch();
    const tell = tellUnseen();
    const outcome = accept(read.values);
    showNewRow();
    const isTaken = !(outcome instanceof Promise) || (await outcome) !== false;
    if (!isTaken) return;
    tell(Object.values(typed).find(Boolean) ?? '');
    void noteAmounts(fields, typed);
    // Meanwhile somebody else, or a further try, may have typed there.
    if (typedBefore.get(key) === sent) typedBefore.delete(key);
  }
}

function formIn(dialog: HTMLElement): HTMLFormElement {
  return dialog.querySelector('form') as HTMLFormElement;
}
