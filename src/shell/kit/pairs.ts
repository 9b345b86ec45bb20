import { html, nothing, type TemplateResult } from 'lit-html';
import { mixedText } from './mixed-text';

interface Pair {
  label: string;
  /** A text, or a template of several. */
  value: unknown;
  /** The value's id in the page. */
  id?: string;
  /** A line below both. */
  note?: string;
}

/** What is known, line by line: on one side what it is, on the other how much or how. */
export function pairs(rows: Pair[]): TemplateResult {
  return html`<dl class="pairs">${rows.map(
    ({ label, value, id, note }) => html`<div>
      <dt>${mixedText(label)}</dt>
      <dd id=${id ?? nothing}>${typeof value === 'string' ? mixedText(value) : value}</dd>
      ${note ? html`<dd class="meta sub">${mixedText(note)}</dd>` : nothing}
    </div>`,
  )}</dl>`;
}
