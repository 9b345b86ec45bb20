import { keepTyped } from '../../store/kept-typed';
import type { TextKey } from '../strings';
import { noteFailure, takeBackFailure } from './account/told-failure';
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

/** A form between its openings, and while it is open. */
interface WaitingForm {
  /** What was typed and neither taken yet nor given up, and the field because of which it was not. */
  before?: { typed: Typed; refusal?: Refused } | undefined;
  /** It belongs to the account that opened it. */
  dialog?: Dialog | undefined;
  leavesWith: ReturnType<typeof keepTyped>;
}

/** By form and record. */
const waitingForms = new Map<string, WaitingForm>();

function waitingForm(key: string): WaitingForm {
  const known = waitingForms.get(key);
  if (known) return known;
  const form: WaitingForm = { leavesWith: () => {} };
  waitingForms.set(key, form);
  form.leavesWith = keepTyped(
    key,
    () => form.before?.typed,
    (typed?: Typed) => {
      form.dialog?.close();
      form.before = typed && { typed };
    },
  );
  return form;
}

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
  const waiting = waitingForm(key);
  const { before } = waiting;
  const open = () => {
    const content = [note, drawFields(fields, { title: t(title), start: before?.typed ?? start })];
    const dialog = formModal(t(title), content, submit, leave);
    dialog.element.addEventListener('input', () => {
      waiting.before = { typed: typedIn(formIn(dialog.element)) };
    });
    waiting.dialog = dialog;
  };
  if (before?.refusal) {
    const { refused, wrong, wants = wrong ?? fields[refused]?.wants ?? 'required' } = before.refusal;
    refuse(refused, wants, open);
  } else open();

  function leave(_: HTMLElement, isGivenUp: boolean): void {
    waiting.dialog = undefined;
    refuseNothing();
    if (isGivenUp) waiting.before = undefined;
  }

  function submit(dialog: HTMLElement): void {
    waiting.dialog = undefined;
    const form = formIn(dialog);
    const typed = typedIn(form);
    const read = readFields(fields, form, start);
    refuseNothing();
    if ('refused' in read) {
      waiting.before = { typed, refusal: read };
      noteFailure(toast(worded(read.wrong ?? fields[read.refused]?.wrong ?? 'required')), key);
      return;
    }
    takeBackFailure(key);
    waiting.leavesWith(take(read.values, typed));
  }

  async function take(values: Values<Fields>, typed: Typed): Promise<void> {
    const sent = { typed };
    waiting.before = sent;
    const showNewRow = newRowWatch();
    const tell = tellUnseen();
    const outcome = accept(values);
    showNewRow();
    const isTaken = !(outcome instanceof Promise) || (await outcome) !== false;
    if (!isTaken) return;
    tell(Object.values(typed).find(Boolean) ?? '');
    void noteAmounts(fields, typed);
    // Meanwhile somebody else, or a further try, may have typed there.
    if (waiting.before === sent) waiting.before = undefined;
  }
}

function formIn(dialog: HTMLElement): HTMLFormElement {
  return dialog.querySelector('form') as HTMLFormElement;
}
