import { html, nothing } from 'lit-html';
import type { TextKey } from '../strings';
import { field } from './field';
import { t } from './language';
import { deleteButton, listRow } from './rows';

interface DraftTexts {
  id: string;
  label: TextKey;
  addLabel: TextKey;
  texts: string[];
  add: (text: string) => void;
  remove: (place: number) => void;
  /** The id of the list in the page. */
  listId?: string;
  /** What stands above the texts. */
  note?: unknown;
}

/** Short texts that are gathered on the device, one after the other, before they are saved together. */
export function draftTexts({ id, label, addLabel, texts, add, remove, listId, note }: DraftTexts) {
  const take = (from: Element) => {
    const input = from.closest('.draft')?.querySelector('input');
    const text = input?.value.trim();
    if (!input || !text) return;
    input.value = '';
    add(text);
  };
  const takeOnEnter = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || event.isComposing || !(event.target instanceof HTMLInputElement)) return;
    // It would send the whole form.
    event.preventDefault();
    take(event.target);
  };
  const rows = texts.map((text, place) => listRow({ title: text, controls: deleteButton(text, () => remove(place)) }));
  return html`<div class="draft" @keydown=${takeOnEnter}>
    ${field({ id, name: `${id}Text`, label: t(label) })}
    <button
      type="button"
      id=${addLabel}
      class="btn"
      @click=${(event: Event) => take(event.currentTarget as Element)}
    >${t(addLabel)}</button>
    <div id=${listId ?? nothing} class="rows">${note}${rows}</div>
  </div>`;
}
