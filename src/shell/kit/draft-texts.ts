import { html } from 'lit-html';
import type { TextKey } from '../strings';
import { field } from './field';
import { t } from './language';
import { deleteButton, listRow } from './rows';

interface DraftTexts {
  id: string;
  label: TextKey;
  addLabel: TextKey;
  texts: string[];
  change: (texts: string[]) => void;
  /** What stands between the field and its button, unless it is the texts alone. */
  list?: (rows: unknown[]) => unknown;
}

/** Short texts that are gathered on the device, one after the other, before they are saved together. */
export function draftTexts({ id, label, addLabel, texts, change, list = (rows) => rows }: DraftTexts) {
  const add = (from: Element) => {
    const input = from.closest('.draft')?.querySelector('input');
    const text = input?.value.trim();
    if (!input || !text) return;
    input.value = '';
    change([...texts, text]);
  };
  const addOnEnter = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || event.isComposing || !(event.target instanceof HTMLInputElement)) return;
    // It would send the whole form.
    event.preventDefault();
    add(event.target);
  };
  const rows = texts.map((text, place) =>
    listRow({ title: text, controls: deleteButton(text, () => change(texts.filter((_, other) => other !== place))) }),
  );
  return html`<div class="draft" @keydown=${addOnEnter}>
    ${field({ id, name: `${id}Text`, label: t(label) })}
    ${list(rows)}
    <button
      type="button"
      id=${addLabel}
      class="btn"
      @click=${(event: Event) => add(event.currentTarget as Element)}
    >${t(addLabel)}</button>
  </div>`;
}
