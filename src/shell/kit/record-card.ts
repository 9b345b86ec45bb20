import { html, nothing, type TemplateResult } from 'lit-html';
import { onHandOver } from '../../store/account';
import { recordsOf } from '../../util/record';
import type { TextKey } from '../strings';
import { typedOnNewest } from './account/typed-on-newest';
import { type CardHead, cardSection } from './card-section';
import { type EntryForm, entryForm } from './entry-form';
import type { FormFields, Typed, Values } from './form-fields';
import { t } from './language';
import { ownSentence } from './mixed-text';
import { type RecordList, recordList } from './record-list';
import { rowButton, titleText } from './rows';

interface RecordCard<Reply, Entry, Fields extends FormFields>
  extends Omit<CardHead, 'notes'>,
    RecordList<Reply, Entry> {
  form: Omit<EntryForm<Fields>, 'save'> & {
    /** With the record that is being changed, where `edit` lets one into the form. */
    save: (values: Values<Fields>, edited?: Entry) => Promise<unknown> | undefined;
  };
  /** The label of a row's button that puts the record into the form, and what the fields then hold. */
  edit?: { label: TextKey; fill: (entry: Entry) => Typed };
  texts: RecordList<Reply, Entry>['texts'] & { saved: TextKey | ((reply: unknown) => TextKey) };
}

/**
 * The records of one kind that the account keeps, and the form for a new one. A card of another make is put together from
 * the same parts, as `rooms/life/inbox.ts` is.
 */
export function recordCard<Reply, Entry extends { id?: unknown }, Fields extends FormFields>(
  card: RecordCard<Reply, Entry, Fields>,
) {
  const { source, texts, edit } = card;
  const { redraw } = source;
  let editedId: unknown;
  let savedId: unknown;
  /** What the form showed of that record at first. */
  let shown: Typed = {};

  const list = recordList({ ...card, row: edit ? editableRow(edit) : card.row });
  const form = entryForm(
    { ...card.form, save, isOfRecord: () => editedId !== undefined, onSaved: endEdit },
    { texts, source, redraw, ...(card.reload && { reload: card.reload }) },
  );
  // Not before the form was asked what of its text waits.
  onHandOver(() => {
    editedId = undefined;
  });
  const cancel = () => {
    editedId = undefined;
    form.clear();
    redraw();
  };

  function save(values: Values<Fields>): Promise<unknown> | undefined {
    savedId = editedId;
    return edit && edited() ? saveEdited(values, edit.fill) : card.form.save(values);
  }

  async function saveEdited(values: Values<Fields>, fill: NonNullable<typeof edit>['fill']): Promise<unknown> {
    const { fields } = card.form;
    const newest = () => {
      const entry = edited();
      return entry && fill(entry);
    };
    const whole = await typedOnNewest(values, {
      fields: typeof fields === 'function' ? fields() : fields,
      shown,
      source,
      newest,
      failed: texts.failed,
    });
    return card.form.save(whole, edited());
  }

  function endEdit(): void {
    // Another one may be in the form by now.
    if (editedId === savedId) editedId = undefined;
  }

  function editableRow({ label, fill }: NonNullable<typeof edit>): typeof card.row {
    return (entry) => {
      const row = card.row(entry);
      const begin = () => {
        editedId = entry.id;
        shown = fill(entry);
        form.fill(shown);
        redraw();
      };
      return { ...row, controls: rowButton(t(label), begin, { of: row.title }) };
    };
  }

  /** One that was deleted meanwhile is made anew. */
  function edited(): Entry | undefined {
    const entries = source.reply === undefined ? [] : (recordsOf(card.list(source.reply)) as Entry[]);
    return editedId === undefined ? undefined : entries.find(({ id }) => id === editedId);
  }

  function editNote() {
    const entry = edited();
    if (!entry) return nothing;
    return html`<p class="note edit-note" role="status">
      ${ownSentence(t('editsRecord', { name: titleText(card.row(entry).title) }))} ${rowButton(t('cancel'), cancel)}
    </p>`;
  }

  function view(): TemplateResult {
    return cardSection(card, [list.view(), editNote(), form.view()]);
  }

  return { view, load: list.load };
}
