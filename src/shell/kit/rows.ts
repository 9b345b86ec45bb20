import { html, nothing, type TemplateResult } from 'lit-html';
import type { DirectiveResult } from 'lit-html/directive.js';
import { repeat } from 'lit-html/directives/repeat.js';
import { isRecord } from '../../util/record';
import type { TextKey } from '../strings';
import type { Left } from './arrangement';
import { growing } from './growing';
import { keepHeight } from './held-view';
import { type IconName, icon } from './icon';
import { t } from './language';
import { type Marks, marked } from './marks';
import { mixedText, ownSentence } from './mixed-text';
import { dashed } from './row-texts';

/** A text that people wrote, or a sentence of the app's own (see `ownSentence`). */
type Line = string | TemplateResult | DirectiveResult | undefined;

/** A name, or a name and what is said of it. */
export type Title = string | string[];

/** A title where it is said, or stands in a sentence. */
export function titleText(title: Title): string {
  return [title].flat().filter(Boolean).join(' — ');
}

export interface ListRow {
  title: Line | Title;
  /** The lines below the title. */
  details?: Line | Line[];
  icon?: IconName;
  /** A mark before the texts: a colour, a tick. */
  start?: unknown;
  /** What stands at the row's end: a badge, a time, a button. */
  end?: unknown;
  /** Buttons and choosers, which may need a line of their own. */
  controls?: unknown;
  /** Further classes. */
  look?: string;
  marks?: Marks;
  onTap?: () => void;
  /** Whether it is the chosen one, where a tap chooses. */
  chosen?: boolean;
  /** A screen reader says the title alone, where all lines together would be too much. */
  brief?: boolean;
  /** It is being deleted, and stays in its place until it has gone. */
  isLeaving?: boolean;
  /** It has left the list, and keeps its place until that is opened again. */
  left?: Left | undefined;
}

const LEFT = { deleted: 'rowDeleted', moved: 'rowMoved' } as const satisfies Record<Left, TextKey>;

/** What is heard of a row that is struck out or faded. */
export function leftNote(left?: Left) {
  return left ? html`<span class="spoken"> ${t(LEFT[left])}</span>` : nothing;
}

/** The classes of what leaves its list, or has left it and keeps its place. */
export function leavingLook(left?: Left, isLeaving = false): string {
  return left ? `left ${left}` : isLeaving ? 'leaving' : '';
}

/** One line of a list; a row that leads somewhere is a button, beside its controls if it has any. */
export function listRow({
  title,
  details = [],
  icon: name,
  start,
  end,
  controls,
  look = '',
  marks,
  onTap,
  chosen,
  brief = false,
  isLeaving = false,
  left,
}: ListRow): TemplateResult {
  const lines = [details].flat().filter(Boolean);
  const content = html`
    ${name ? icon(name) : nothing}${start ?? nothing}
    <span class="grow lr-t">
      <b>${Array.isArray(title) ? dashed(...title) : drawLine(title)}${leftNote(left)}</b>
      ${lines.map((line) => html`<span class="meta sub" aria-hidden=${brief || nothing}>${drawLine(line)}</span>`)}
    </span>
    ${end ?? nothing}`;
  if (onTap && !controls)
    return html`<button
      class="row list-row ${look}"
      aria-pressed=${chosen === undefined ? nothing : String(chosen)}
      ${marked(marks)}
      @click=${onTap}
    >${content}</button>`;
  return html`<div class="row list-row ${look} ${leavingLook(left, isLeaving)}" ${marked(marks)}>
    ${onTap ? opener(onTap, content, left) : content}
    ${controls ? html`<span class="controls">${controls}</span>` : nothing}
  </div>`;
}

/** A row that has left its list leads nowhere, and is as high as before. */
function opener(onTap: () => void, content: TemplateResult, left?: Left) {
  return left
    ? html`<span class="grow row-open">${content}</span>`
    : html`<button class="grow row-open" @click=${onTap}>${content}</button>`;
}

/** Rows below each other. What is known by a key keeps its row, and the focus in it, while others come and go. */
export function rowList<Entry>(
  entries: readonly Entry[],
  row: (entry: Entry, place: number) => unknown,
  keyOf: (entry: Entry, place: number) => unknown = idOrPlace,
): TemplateResult {
  const rows = (shown: readonly Entry[]) => repeat(shown, keyOf, (entry, place) => html`<li>${row(entry, place)}</li>`);
  return html`<ul class="rows">${growing(entries, rows)}</ul>`;
}

function idOrPlace(entry: unknown, place: number): unknown {
  return isRecord(entry) && entry.id !== undefined ? entry.id : place;
}

function drawLine(line: Line) {
  return typeof line === 'string' ? mixedText(line) : line;
}

interface RowButton {
  look?: 'main' | 'danger' | undefined;
  /** What it does is under way. */
  running?: boolean;
  /** The title of the row, without which the label alone would not say what the button is for. */
  of?: Title;
  /** The name that it has at other times, which lends it its width. */
  other?: string | undefined;
  marks?: Marks | undefined;
}

type IconButton = Pick<RowButton, 'running' | 'marks'>;

/** A button among the controls of a row. */
export function rowButton(label: string, run: () => void, { look, running = false, of, other, marks }: RowButton = {}) {
  const tap = ({ currentTarget }: Event) => {
    const row = (currentTarget as Element).closest<HTMLElement>('.list-row');
    if (row) keepHeight(row);
    run();
  };
  return html`<button
    type="button"
    class="btn small ${look ?? ''} ${running ? 'is-disabled' : ''}"
    aria-disabled=${String(running)}
    aria-label=${of ? `${label}: ${titleText(of)}` : nothing}
    data-other=${other ?? nothing}
    ${marked(marks)}
    @click=${running ? nothing : tap}
  >${other ? html`<span>${ownSentence(label)}</span>` : ownSentence(label)}</button>`;
}

/** One that is only an icon; `name` is what a screen reader says. */
export function iconButton(sign: IconName, name: string, run: () => void, { running = false, marks }: IconButton = {}) {
  return html`<button
    type="button"
    class="tap ${running ? 'is-disabled' : ''}"
    aria-disabled=${String(running)}
    aria-label=${name}
    ${marked(marks)}
    @click=${running ? nothing : run}
  >${icon(sign)}</button>`;
}

export function deleteButton(title: string, run: () => void, running = false, marks?: Marks) {
  return iconButton('trash', `${t('del')}: ${title}`, run, { running, marks });
}

/** What stands where there is nothing yet. */
export function emptyNote(text: string): TemplateResult {
  return html`<p class="empty">${text}</p>`;
}

/** The same where a button leads on. */
export function wayOn(text: string, label: string, go: () => void): TemplateResult {
  return html`<div class="empty way-on">
    <p>${text}</p>
    <button type="button" class="btn small" @click=${go}>${label}</button>
  </div>`;
}

/** How many things wait for the user; nothing when none do. */
export function countBadge(count: number): TemplateResult | typeof nothing {
  return count > 0 ? html`<span class="badge warn">${count}</span>` : nothing;
}
