import { html, nothing, type TemplateResult } from 'lit-html';
import type { Field } from './field';

/** Stands between the chosen values of check boxes that share a name. */
export const SEVERAL = ',';

/** Any number of values out of a list, each with its own box. */
export function checkBoxes({ name, label, options = [], start = '', error }: Field): TemplateResult {
  const chosen = start.split(SEVERAL);
  return html`<fieldset class="field checks ${error ? 'bad' : ''}">
    <legend>${label}</legend>
    ${options.map(
      ({ value, label }) => html`<label>
        <input type="checkbox" name=${name} value=${value} ?checked=${chosen.includes(value)}>
        ${label}
      </label>`,
    )}
    ${error ? html`<p class="meta">${error}</p>` : nothing}
  </fieldset>`;
}

/** A single box, which is ticked or not. */
export function tickBox({ id, name, label, error }: Field): TemplateResult {
  return html`<div class="field checks wide ${error ? 'bad' : ''}">
    <label><input type="checkbox" id=${id} name=${name} aria-invalid=${String(Boolean(error))}> ${label}</label>
    ${error ? html`<p class="meta">${error}</p>` : nothing}
  </div>`;
}
