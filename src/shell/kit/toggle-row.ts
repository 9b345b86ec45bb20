import { html, nothing, type TemplateResult } from 'lit-html';
import { live } from 'lit-html/directives/live.js';
import { save } from '../../store/persistence';
import type { TextKey } from '../strings';
import { t } from './language';

/** A labelled switch over one setting; a tap changes it and saves the state. */
export function toggleRow(
  label: TextKey,
  details: TextKey | null,
  get: () => boolean,
  set: (on: boolean) => void,
): TemplateResult {
  const flip = (event: Event) => {
    const on = !get();
    set(on);
    (event.currentTarget as HTMLElement).setAttribute('aria-checked', String(on));
    save();
  };
  return html`<label class="toggle-row">
    <span class="grow tr-t"><b>${t(label)}</b>${details ? html`<span class="meta">${t(details)}</span>` : nothing}</span>
    <button class="switch" role="switch" aria-checked=${live(String(get()))} aria-label=${t(label)} @click=${flip}></button>
  </label>`;
}
