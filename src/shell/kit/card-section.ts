import { html, nothing, type TemplateResult } from 'lit-html';
import type { TextKey } from '../strings';
import { t } from './language';

export interface CardHead {
  /** Not where the screen's own heading says it. */
  title?: TextKey;
  sub?: TextKey;
  /** Lines that always stand below. */
  notes?: TextKey[];
}

/** One of the cards that make up a room. */
export function cardSection({ title, sub, notes = [] }: CardHead, content: unknown): TemplateResult {
  return html`<section class="card room-card" role=${title ? 'group' : nothing} aria-label=${title ? t(title) : nothing}>
    ${title ? html`<h2 class="room-sec">${t(title)}</h2>` : nothing}
    ${sub ? html`<p class="meta note-box">${t(sub)}</p>` : nothing}
    ${notes.map((note) => html`<p class="meta sub">${t(note)}</p>`)}
    ${content}
  </section>`;
}
