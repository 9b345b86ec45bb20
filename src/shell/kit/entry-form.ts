import { html, type TemplateResult } from 'lit-html';
import { ref } from 'lit-html/directives/ref.js';
import { accountMark, onAccountChange } from '../../store/account';
import { wait } from '../../util/async';
import type { TextKey } from '../strings';
import { act, KnownFailure } from './act';
import { busy } from './busy';
import { drawFields, type FormFields, readFields, type Typed, typedIn, type Values } from './form-fields';
import { t } from './language';
import { toast } from './toast';

/** A platform may answer between the two taps, and some forms keep what was typed. */
const DOUBLE_TAP_MS = 400;

export interface EntryForm<Fields extends FormFields> {
  /** Its label, and its id in the page. */
  button: TextKey;
  /** A function where the fields depend on what was read, such as the names to choose from. */
  fields: Fields | (() => Fields);
  /** What the fields hold at first. */
  start?: () => { [Name in keyof Fields]?: string };
  /** Looks at the fields together, and gives the text that says what is wrong. */
  check?: (values: Values<Fields>) => TextKey | undefined;
  save: (values: Values<Fields>) => Promise<unknown> | undefined;
  /** The fields that keep their text after a save. */
  keeps?: (keyof Fields)[];
}

interface Surroundings {
  texts: { saved?: TextKey | ((reply: unknown) => TextKey); failed: TextKey };
  /** Reads anew what the form has changed. */
  reload?: () => unknown;
  redraw: () => void;
}

/** A form that stands open in a card and sends what is typed as one change on the account. */
export function entryForm<Fields extends FormFields>(form: EntryForm<Fields>, { texts, reload, redraw }: Surroundings) {
  const { button, start, check, save, keeps = [] } = form;
  const id = `${button}Form`;
  const element = () => document.getElementById(id) as HTMLFormElement | null;
  const task = busy(redraw);
  let wrong: string | undefined;
  /** What was typed into the fields. It is there again when the room is left and opened anew. */
  let kept: Typed = {};
  onAccountChange(() => {
    wrong = undefined;
    kept = {};
    element()?.reset();
  });
  const keep = () => {
    const inputs = [...(element()?.elements ?? [])].filter((input) => 'value' in input && 'name' in input);
    const changed = inputs.filter((input) => !('defaultValue' in input) || input.value !== input.defaultValue);
    kept = Object.fromEntries(changed.map(({ name, value }) => [name, String(value)]));
  };
  // The fields are drawn after their form.
  const restore = (drawn?: Element) => drawn && queueMicrotask(() => write(kept));

  function view(): TemplateResult {
    const running = task.isRunning();
    return html`<form id=${id} class="form entry-form" novalidate ${ref(restore)} @input=${keep} @submit=${submit}>
      ${drawFields(fieldsNow(), { start: start?.() as Typed, wrong, prefix: `${id}-`, redraw })}
      <button
        id=${button}
        class="btn main primary ${running ? 'is-disabled' : ''}"
        aria-disabled=${String(running)}
      >${t(button)}</button>
    </form>`;
  }

  function fieldsNow(): Fields {
    return typeof form.fields === 'function' ? form.fields() : form.fields;
  }

  function submit(event: SubmitEvent): void {
    event.preventDefault();
    if (task.isRunning()) return;
    const place = event.currentTarget as HTMLFormElement;
    const fields = fieldsNow();
    const read = readFields(fields, place);
    wrong = 'refused' in read ? read.refused : undefined;
    const refusal = 'refused' in read ? fields[read.refused]?.wrong : check?.(read.values);
    if ('refused' in read || refusal) {
      if (refusal) toast(t(refusal));
      redraw();
      return;
    }
    const typed = typedIn(place);
    const { values } = read;
    void act(task, {
      send: () => sendWhole(fields, values),
      done: texts.saved,
      failed: texts.failed,
      after: () => {
        empty(fields, values, typed);
        void reload?.();
        return wait(DOUBLE_TAP_MS);
      },
      unanswered: reload,
    });
  }

  async function sendWhole(fields: Fields, values: Values<Fields>): Promise<unknown> {
    const sameAccount = accountMark();
    for (const [name, { held, read }] of Object.entries(fields)) {
      await held?.whole?.();
      if (held) Object.assign(values, { [name]: read('') });
    }
    const request = sameAccount() ? save(values) : undefined;
    if (!request) throw new KnownFailure(texts.failed);
    return request;
  }

  /** What was saved leaves the fields; what was typed since stays. */
  function empty(fields: Fields, saved: Values<Fields>, typed: Typed): void {
    for (const [name, { held }] of Object.entries(fields)) {
      const input = element()?.elements.namedItem(name);
      const isText = input instanceof HTMLInputElement || input instanceof HTMLTextAreaElement;
      if (held) held.drop(saved[name]);
      else if (isText && !keeps.includes(name) && input.value === typed[name]) input.value = input.defaultValue;
    }
    if (element()) keep();
    else for (const name of Object.keys(kept)) if (!keeps.includes(name) && kept[name] === typed[name]) kept[name] = '';
  }

  /** Puts the texts of a record into the fields, and leads there. */
  function fill(texts: Typed): void {
    write(texts);
    keep();
    element()?.querySelector('input')?.focus();
  }

  function write(texts: Typed): void {
    for (const [name, text] of Object.entries(texts)) {
      const input = element()?.elements.namedItem(name);
      if (input && 'value' in input) input.value = text;
    }
  }

  return { view, fill };
}
