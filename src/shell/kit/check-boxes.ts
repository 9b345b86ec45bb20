import { html, nothing, type TemplateResult } from 'lit-html';
import { type Field, refusalOf } from './field';

/** Stands between the chosen values of check boxes that share a name. */
export const SEVERAL = ',';

/** Any number of values out of a list, each with its own box. */
export function checkBoxes({ id, name, label, options = [], start = '' }: Field): TemplateResult {
  const chosen = start.split(SEVERAL);
  const error = refusalOf(id);
  return html`<fieldset id=${id} aria-describedby=${error ? `${id}Note` : nothing} class="field checks ${error ? 'bad' : ''}">
    <legend>${label}</legend>
    ${options.map(
      ({ value, label }) => html`<label>
        <input type="checkbox" name=${name} value=${value} ?checked=${chosen.includes(value)}>
        ${label}
      </label>`,
    )}
    ${error ? html`<p id="${id}Note" class="meta">${error}</p>` : nothing}
  </fieldset>`;
}

/** A single box, which is ticked or not. */
export function tickBox({ id, name, label }: Field): TemplateResult {
  const error = refusalOf(id);
  return html`<div class="field checks wide ${error ? 'bad' : ''}">
    <label>
      <input
        type="checkbox"
        id=${id}
        name=${name}
        aria-invalid=${String(Boolean(error))}
        aria-describedby=${error ? `${id}Note` : nothing}
      >
      ${label}
    </label>
    ${error ? html`<p id="${id}Note" class="meta">${error}</p>` : nothing}
  </div>`;
}
