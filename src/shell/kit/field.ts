import { html, noChange, nothing, type TemplateResult } from 'lit-html';
import { live } from 'lit-html/directives/live.js';
import { repeat } from 'lit-html/directives/repeat.js';
import { typedEmail } from '../../util/email';
import { typedCode, typedFigures } from '../../util/number';
import { withoutUnseen } from '../../util/text';
import { noteFailure, takeBackFailure } from './account/told-failure';
import { icon } from './icon';
import { t, type Wording, worded } from './language';
import { toast } from './toast';

/** What each type of field asks of the keyboard, and which way its text runs. */
const types = {
  text: { type: 'text', inputmode: 'text', dir: 'auto' },
  // The browser's own field for them makes another domain of a comma at the end.
  email: { type: 'text', inputmode: 'email', dir: 'ltr' },
  password: { type: 'password', inputmode: 'text', dir: 'ltr' },
  code: { type: 'text', inputmode: 'numeric', dir: 'ltr' },
  // Some shops print letters in theirs.
  barcode: { type: 'text', inputmode: 'text', dir: 'ltr' },
  // A number field would drop Arabic digits, and make 125 of "12,5".
  amount: { type: 'text', inputmode: 'decimal', dir: 'ltr' },
  date: { type: 'date', inputmode: 'none', dir: 'ltr' },
  time: { type: 'time', inputmode: 'none', dir: 'ltr' },
  moment: { type: 'datetime-local', inputmode: 'none', dir: 'ltr' },
  link: { type: 'text', inputmode: 'url', dir: 'ltr' },
  // A day or a time, where no picker is wanted: no number pad has all signs, and "4:30 م" runs from right to left.
  figures: { type: 'text', inputmode: 'text', dir: 'auto' },
  pin: { type: 'password', inputmode: 'numeric', dir: 'ltr' },
} as const;

export interface Field {
  id: string;
  /** What the form's data calls it. */
  name: string;
  label: string;
  /** Only heard, where what stands above the field says the same. */
  quiet?: boolean;
  /** `long` has several lines. A field with `options` is a choice, whatever its type. */
  type?: keyof typeof types | 'long';
  options?: readonly { value: string; label: string }[];
  autocomplete?: AutoFill;
  /** What the field holds when it is first drawn. */
  start?: string;
  /** What it holds at every drawing. Without it, what stands in the field is the user's. */
  shown?: string | undefined;
  placeholder?: string;
  /** Whether it holds a sentence, and needs the line to itself. */
  wide?: boolean | undefined;
  /** The language of the choices, where it is always the same. */
  lang?: 'ar';
  hint?: string;
  /** What is wrong with the text; it takes the hint's place. */
  error?: string | undefined;
}

/**
 * What was meant by the text in a field: where it is read as something, the signs that nobody sees don't count. What is
 * only kept stays as it was written, and a password as it was typed.
 */
export function meantIn(type: Field['type'], typed: string): string {
  if (type === 'password') return typed;
  if (type === undefined || type === 'text' || type === 'long') return typed.trim();
  if (type === 'link') return withoutUnseen(typed);
  if (type === 'email') return typedEmail(typed);
  return type === 'code' || type === 'barcode' || type === 'pin' ? typedCode(typed) : typedFigures(typed);
}

/** The field whose text was not taken, and what it wants. */
let refused: { id: string; wants: Wording } | undefined;

/** Leads to a field whose text was not taken. It says what it wants, until somebody writes there. */
export function refuse(id: string, wants: Wording, draw: () => void): void {
  refused = { id, wants };
  draw();
  const place = document.getElementById(id);
  (place?.matches('fieldset') ? place.querySelector('input') : place)?.focus();
}

/** The same, with a toast that says it to who looks elsewhere. */
export function refuseAloud(id: string, wants: Wording, draw: () => void): void {
  noteFailure(toast(worded(wants)), id);
  refuse(id, wants, draw);
}

/** What is wrong with a text of which only the beginning would be kept. */
export function tooLong(text: string, most: number): Wording | undefined {
  return text.length > most ? () => t('tooLong', { n: text.length, m: most }) : undefined;
}

/** What is there is taken now, or somebody else is to write it. */
export function refuseNothing(): void {
  if (refused) takeBackFailure(refused.id);
  refused = undefined;
}

document.addEventListener('input', ({ target }) => {
  if (refused && (target as Element).closest(`#${CSS.escape(refused.id)}`)) refuseNothing();
});

export function refusalOf(id: string): string | undefined {
  return refused?.id === id ? worded(refused.wants) : undefined;
}

/** One field of a form below its label. It keeps what is typed through every redraw. */
export function field(rules: Field): TemplateResult {
  const { id, label, quiet, type, hint, error = refusalOf(id), wide } = rules;
  const note = error || hint;
  // Some labels were written to stand in the field, with dots at their end.
  const called = label.replace(/…$/, '');
  return html`<div class="field ${error ? 'bad' : ''} ${wide ? 'wide' : ''} ${type === 'long' ? 'long' : ''}">
    <label for=${id} class=${quiet ? 'spoken' : ''}>${called}</label>
    <span class="box ${type === 'password' ? 'pw-wrap' : ''}">
      ${control({ ...rules, error }, note ? `${id}Note` : nothing)}
      ${type === 'password' ? [eye(false), eye(true)] : nothing}
    </span>
    ${note ? html`<p id="${id}Note" class="meta">${note}</p>` : nothing}
  </div>`;
}

function control(rules: Field, note: unknown) {
  const { id, name, type = 'text', options, autocomplete = 'off', start = '', shown, placeholder, lang, error } = rules;
  const invalid = String(Boolean(error));
  if (options) {
    return html`<select
      id=${id}
      name=${name}
      lang=${lang ?? nothing}
      dir=${lang ? 'rtl' : nothing}
      aria-invalid=${invalid}
      aria-describedby=${note}
    >
      ${repeat(
        options,
        // The chosen one stays chosen when another leaves the list.
        ({ value }) => value,
        ({ value, label }) =>
          html`<option
            value=${value}
            ?selected=${value === start}
            .selected=${shown === undefined ? noChange : live(value === shown)}
          >${label}</option>`,
      )}
    </select>`;
  }
  if (type === 'long') {
    return html`<textarea
      id=${id}
      name=${name}
      dir="auto"
      autocomplete=${autocomplete}
      placeholder=${placeholder ?? nothing}
      aria-invalid=${invalid}
      aria-describedby=${note}
      .defaultValue=${start}
      .value=${shown === undefined ? noChange : live(shown)}
    ></textarea>`;
  }
  const { type: inputType, inputmode, dir } = types[type];
  return html`<input
    id=${id}
    name=${name}
    type=${inputType}
    data-pw-toggle=${type === 'password' ? '1' : nothing}
    inputmode=${inputmode}
    dir=${dir}
    autocomplete=${autocomplete}
    autocapitalize=${type === 'link' || type === 'email' ? 'off' : nothing}
    placeholder=${placeholder ?? nothing}
    aria-invalid=${invalid}
    aria-describedby=${note}
    .defaultValue=${start}
    .value=${shown === undefined ? noChange : live(shown)}
  >`;
}

/** For a place that is left: whoever opens it next finds no password there, and no code. */
export function emptySecrets(place: HTMLElement): void {
  const secrets = '[type="password"], [data-pw-toggle], [autocomplete="one-time-code"]';
  for (const input of place.querySelectorAll<HTMLInputElement>(secrets)) {
    input.value = '';
    if (input.dataset.pwToggle) input.type = 'password';
  }
}

/** Shows the password or hides it again. The field's own type is the only record of that: the styles pick the eye. */
function eye(shown: boolean): TemplateResult {
  return html`<button
    type="button"
    class="tap pw-toggle"
    aria-pressed=${String(shown)}
    aria-label=${t(shown ? 'hidePassword' : 'showPassword')}
    @click=${flipPassword}
  >${icon(shown ? 'hide' : 'show')}</button>`;
}

function flipPassword(event: Event): void {
  const input = (event.currentTarget as HTMLElement).parentElement?.querySelector('input');
  if (!input) return;
  input.type = input.type === 'password' ? 'text' : 'password';
  input.focus();
}
