import { html, nothing, type TemplateResult } from 'lit-html';
import { type IconName, icon } from './icon';
import { mixedText } from './mixed-text';

interface ListRow {
  title: string;
  details?: string;
  icon?: IconName;
  /** What stands at the row's end: a badge, a time, a button. */
  end?: unknown;
  onTap?: () => void;
}

/** One line of a list; a row that leads somewhere is a button. */
export function listRow({ title, details, icon: name, end, onTap }: ListRow): TemplateResult {
  const content = html`
    ${name ? icon(name) : nothing}
    <span class="grow">
      <b>${mixedText(title)}</b>
      ${details ? html`<span class="meta">${mixedText(details)}</span>` : nothing}
    </span>
    ${end ?? nothing}`;
  return onTap
    ? html`<button class="row" @click=${onTap}>${content}</button>`
    : html`<div class="row">${content}</div>`;
}

/** What stands where there is nothing yet. */
export function emptyNote(text: string): TemplateResult {
  return html`<p class="empty">${text}</p>`;
}

/** How many things wait for the user; nothing when none do. */
export function countBadge(count: number): TemplateResult | typeof nothing {
  return count > 0 ? html`<span class="badge warn">${count}</span>` : nothing;
}
