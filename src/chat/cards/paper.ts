import { html, nothing } from 'lit-html';
import { type Marks, marked } from '../../shell/kit/marks';
import { mixedLines } from '../../shell/kit/mixed-text';

/** A line of a paper: what it is called, and its text. Without a text there is no line. */
export type PaperField = [label: string, text: unknown];

interface Paper {
  /** What it is about, first and in bold. */
  title: PaperField;
  fields?: PaperField[];
  /** Where it stands. */
  meta?: unknown;
  warning?: unknown;
  /** Choosers and fields for the answer. */
  answer?: unknown;
  buttons?: PaperButton[];
  /** It waits for the user's word. */
  awaits?: boolean;
}

export interface PaperButton {
  label: string;
  run: () => void;
  look?: string;
  /** What it does is under way. */
  running?: boolean;
  marks?: Marks;
}

/** Whatever asks for the user's word: a question, an approval paper, a request of the platform, an expert's task. */
export function paper({ title, fields = [], meta, warning, answer, buttons = [], awaits = false }: Paper) {
  const name = String(title[1]);
  return html`<article class="card paper ${awaits ? 'awaits' : ''}" aria-label=${name}>
    ${paperFields([title])}${paperFields(fields)}
    ${meta ? html`<p class="meta">${meta}</p>` : nothing}
    ${warning ?? nothing}${answer ?? nothing}
    ${buttons.length ? html`<div class="buttons start">${buttons.map((button) => paperButton(button, name))}</div>` : nothing}
  </article>`;
}

function paperButton({ label, run, look = '', running = false, marks }: PaperButton, of: string) {
  return html`<button
    class="btn ${look} ${running ? 'is-disabled' : ''}"
    aria-disabled=${String(running)}
    aria-label="${label}: ${of}"
    ${marked(marks)}
    @click=${run}
  >${label}</button>`;
}

export function paperFields(fields: PaperField[]) {
  return fields
    .filter(([, text]) => text !== undefined && text !== null && text !== '')
    .map(
      ([label, text]) => html`<div class="paper-field">
        ${label ? html`<span class="meta">${label}</span>` : nothing}
        <div>${mixedLines(String(text))}</div>
      </div>`,
    );
}
