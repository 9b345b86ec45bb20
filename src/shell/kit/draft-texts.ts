import { html, type TemplateResult } from 'lit-html';
import type { TextKey } from '../strings';
import { field } from './field';
import { t } from './language';
import { deleteButton, listRow, rowList } from './rows';

/* Short texts that are gathered on the device, one after the other, before they are saved together. */

interface TextAdder {
  id: string;
  label: TextKey;
  addLabel: TextKey;
  add: (text: string) => void;
}

/** The field for one more of them. */
export function textAdder({ id, label, addLabel, add }: TextAdder): TemplateResult {
  const take = () => takeDraft(id).forEach(add);
  const takeOnEnter = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || event.isComposing || !(event.target instanceof HTMLInputElement)) return;
    // It would send the whole form.
    event.preventDefault();
    take();
  };
  return html`<div class="draft" @keydown=${takeOnEnter}>
    ${field({ id, name: `${id}Text`, label: t(label) })}
    <button
      type="button"
      id=${addLabel}
      class="btn"
      @click=${take}
    >${t(addLabel)}</button>
  </div>`;
}

/** What stands in the field and was not added yet, if anything does: who saves means that too. */
export function draftIn(id: string): string[] {
  const text = (document.getElementById(id) as HTMLInputElement | null)?.value.trim();
  return text ? [text] : [];
}

/** The same, out of the field. */
export function takeDraft(id: string): string[] {
  const texts = draftIn(id);
  if (texts.length) {
    const input = document.getElementById(id) as HTMLInputElement;
    input.value = '';
    // Its form keeps what was typed, and would put it back beside the added text.
    input.dispatchEvent(new Event('input', { bubbles: true }));
  }
  return texts;
}

export function draftRows(texts: string[], remove: (place: number) => void): TemplateResult {
  const row = (text: string, place: number) =>
    listRow({ title: text, controls: deleteButton(text, () => remove(place)) });
  return rowList(texts, row, (text) => text);
}
