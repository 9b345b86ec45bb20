import { html, nothing, type TemplateResult } from 'lit-html';
import { live } from 'lit-html/directives/live.js';
import { onAccountChange } from '../../store/account';
import { recordsOf } from '../../util/record';
import type { TextKey } from '../strings';
import { act } from './act';
import { busy } from './busy';
import { drawFields, type FormFields, readFields, type Values } from './form-fields';
import { t } from './language';
import type { RemoteSource } from './remote-source';
import { failureNote, loadingSign } from './remote-view';
import { deleteButton, type ListRow, listRow, rowButton } from './rows';
import { toast } from './toast';

/** A button of a row. Its request is followed by a new reading, unless `after` says what else comes of it. */
export interface RowButton {
  label: TextKey;
  send: () => Promise<unknown> | undefined;
  look?: 'main' | 'danger';
  after?: (reply: unknown) => unknown;
}

/** One value of a record out of several, which a tap changes on the account at once. */
export interface RowChoice {
  label: TextKey;
  options: Record<string, TextKey>;
  value: string;
  send: (value: string) => Promise<unknown> | undefined;
}

interface CardForm<Reply, Fields extends FormFields> {
  fields: Fields | ((reply: Reply | undefined) => Fields);
  /** What the fields hold at first. */
  start?: () => Partial<Record<keyof Fields, string>>;
  button: { label: TextKey; id?: string };
  save: (values: Values<Fields>) => Promise<unknown> | undefined;
  /** Looks at the fields together, and gives the text that says what is wrong. */
  check?: (values: Values<Fields>) => TextKey | undefined;
  /** The fields that keep their text after a save. */
  keeps?: (keyof Fields)[];
  /** What stands between the fields and the button. */
  more?: () => unknown;
  /** After a save, beside the fields: a waiting file, say. */
  saved?: () => void;
}

interface RecordCard<Reply, Entry, Fields extends FormFields> {
  title: TextKey;
  sub?: TextKey;
  /** Lines that always stand below the title. */
  notes?: TextKey[];
  /** The id of the list in the page. */
  id: string;
  /** Its own, or one that several cards share. */
  source: RemoteSource<Reply>;
  list: (reply: Reply) => Entry[];
  /** What the reply says beside the list, above it. */
  head?: (reply: Reply) => unknown;
  row: (entry: Entry) => ListRow & { title: string; choice?: RowChoice; buttons?: RowButton[] };
  remove?: (entry: Entry) => Promise<unknown> | undefined;
  form?: CardForm<Reply, Fields>;
  formFirst?: boolean;
  texts: {
    empty: TextKey;
    /** Stands in the list's place when nothing could be read. Without it, a toast tells and the list stays. */
    loadFailed?: TextKey;
    failed: TextKey;
    saved?: TextKey | ((reply: unknown) => TextKey);
    removeFailed?: TextKey;
  };
}

/** The records of one kind that the account keeps: a list, and mostly a form for a new one. */
export function recordCard<Reply, Entry extends { id?: unknown }, Fields extends FormFields = FormFields>(
  card: RecordCard<Reply, Entry, Fields>,
) {
  const { source, texts, form } = card;
  const task = busy(() => source.redraw());
  /** The field that was not taken. */
  let wrong: string | undefined;
  onAccountChange(() => {
    wrong = undefined;
    (document.getElementById(formId()) as HTMLFormElement | null)?.reset();
  });

  async function load(): Promise<void> {
    await source.load();
    if (source.failure && !texts.loadFailed) toast(t(texts.failed));
  }

  function view(): TemplateResult {
    if (source.isNew) void load();
    return html`<section class="card record-card">
      <h2 class="room-sec">${t(card.title)}</h2>
      ${card.sub ? html`<p class="meta note-box">${t(card.sub)}</p>` : nothing}
      ${card.notes?.map((note) => html`<p class="meta sub">${t(note)}</p>`)}
      ${form && card.formFirst ? formView(form) : nothing}
      <div id=${card.id} class="rows">${listView()}</div>
      ${form && !card.formFirst ? formView(form) : nothing}
    </section>`;
  }

  function listView(): unknown {
    const { reply, failure, isLoading } = source;
    if (failure && texts.loadFailed) return failureNote(t(texts.loadFailed), { load, redraw: source.redraw });
    if (reply === undefined) return isLoading ? loadingSign() : nothing;
    const entries = recordsOf(card.list(reply)) as Entry[];
    return html`${card.head?.(reply)}
      ${entries.length ? entries.map(rowView) : html`<p class="meta sub">${t(texts.empty)}</p>`}`;
  }

  function rowView(entry: Entry): TemplateResult {
    const { choice, buttons = [], ...row } = card.row(entry);
    const running = task.isRunning(entry.id);
    const { remove } = card;
    const controls: unknown[] = buttons.map(({ label, look, send, after }) =>
      rowButton(t(label), () => change(entry, send, texts.failed, after), { look, running }),
    );
    if (remove) {
      const drop = () => change(entry, () => remove(entry), texts.removeFailed ?? texts.failed);
      controls.push(deleteButton(row.title, drop, running));
    }
    if (choice) controls.unshift(chooser(entry, choice));
    return listRow({ ...row, controls });
  }

  function chooser(entry: Entry, { label, options, value, send }: RowChoice): TemplateResult {
    const choose = (event: Event) => {
      const chosen = (event.target as HTMLSelectElement).value;
      // A refused choice goes back to what the account holds.
      void act(task, { key: entry.id, send: () => send(chosen), failed: texts.failed }).then(load);
    };
    return html`<select aria-label=${t(label)} @change=${choose}>
      ${Object.entries(options).map(
        ([each, name]) => html`<option value=${each} .selected=${live(each === value)}>${t(name)}</option>`,
      )}
    </select>`;
  }

  function change(
    { id }: Entry,
    send: () => Promise<unknown> | undefined,
    failed: TextKey,
    after: (reply: unknown) => unknown = load,
  ): void {
    void act(task, { key: id, send, failed, after, unanswered: load });
  }

  function formId(): string {
    return `${card.id}Form`;
  }

  function fieldsOf({ fields }: CardForm<Reply, Fields>): Fields {
    return typeof fields === 'function' ? fields(source.reply) : fields;
  }

  function formView(rules: CardForm<Reply, Fields>): TemplateResult {
    const { button, more, start } = rules;
    const running = task.isRunning();
    return html`<form id=${formId()} class="form" novalidate @submit=${(event: SubmitEvent) => submit(rules, event)}>
      ${drawFields(fieldsOf(rules), start?.() as Record<string, string>, wrong)}
      ${more?.()}
      <button id=${button.id ?? `${card.id}Save`} class="btn main primary" aria-disabled=${String(running)}>
        ${t(button.label)}
      </button>
    </form>`;
  }

  function submit({ check, save, keeps, saved, ...rules }: CardForm<Reply, Fields>, event: SubmitEvent): void {
    event.preventDefault();
    const element = event.currentTarget as HTMLFormElement;
    const fields = fieldsOf({ save, ...rules });
    const read = readFields(fields, element);
    wrong = 'refused' in read ? read.refused : undefined;
    const refusal = 'refused' in read ? fields[read.refused]?.wrong : check?.(read.values);
    if ('refused' in read || refusal) {
      toast(t(refusal ?? 'required'));
      source.redraw();
      return;
    }
    const typed = new Map([...new FormData(element)]);
    void act(task, {
      send: () => save(read.values),
      done: texts.saved,
      failed: texts.failed,
      after: () => {
        emptyFields(element, typed, keeps);
        saved?.();
        return load();
      },
      unanswered: load,
    });
  }

  /** What was saved leaves the fields; what was typed since stays. */
  function emptyFields(element: HTMLFormElement, typed: Map<string, unknown>, keeps: (keyof Fields)[] = []): void {
    for (const input of element.elements) {
      if (!(input instanceof HTMLInputElement || input instanceof HTMLTextAreaElement)) continue;
      if (!keeps.includes(input.name) && input.value === typed.get(input.name)) input.value = input.defaultValue;
    }
  }

  return { view, load };
}
