import { html, nothing } from 'lit-html';
import { t } from '../shell/kit/language';
import { rowButton } from '../shell/kit/rows';

interface SuggestionCard {
  id: string;
  /** What a screen reader calls it. */
  name: string;
  text: unknown;
  /** Further lines below the text. */
  lines?: string[];
  /** Buttons that lead on from here. */
  wayOn: unknown;
  dismiss: () => void;
  isLeaving: boolean;
  /** It waits for the user's word. */
  awaits?: boolean;
  onTap?: () => void;
}

/** Something that the assistant proposes: its text, the way on, and the way to be rid of it. */
export function suggestionCard({
  id,
  name,
  text,
  lines = [],
  wayOn,
  dismiss,
  isLeaving,
  awaits = false,
  onTap,
}: SuggestionCard) {
  return html`<article class="card paper ${awaits ? 'awaits' : ''} ${isLeaving ? 'leaving' : ''}" data-suggestion=${id} aria-label=${name} @click=${onTap ?? nothing}>
    <b>${text}</b>
    ${lines.map((line) => html`<p class="meta">${line}</p>`)}
    <div class="buttons start" @click=${(tap: Event) => tap.stopPropagation()}>
      ${wayOn}${rowButton(t('profIdeasDismiss'), dismiss, { running: isLeaving, of: name })}
    </div>
  </article>`;
}
