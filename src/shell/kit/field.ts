import { html, nothing, type TemplateResult } from 'lit-html';
import { icon } from './icon';
import { t } from './language';

/** What each type of field asks of the keyboard, and which way its text runs. */
const types = {
  text: { type: 'text', inputmode: 'text', dir: 'auto' },
  email: { type: 'email', inputmode: 'email', dir: 'ltr' },
  password: { type: 'password', inputmode: 'text', dir: 'ltr' },
  code: { type: 'text', inputmode: 'numeric', dir: 'ltr' },
} as const;

export interface Field {
  id: string;
  /** What the form's data calls it. */
  name: string;
  label: string;
  type?: keyof typeof types;
  autocomplete: AutoFill;
  hint?: string;
  /** What is wrong with the text; it takes the hint's place. */
  error?: string | undefined;
}

/** One field of a form below its label. It keeps what is typed through every redraw. */
export function field({ id, name, label, type = 'text', autocomplete, hint, error }: Field): TemplateResult {
  const note = error || hint;
  const { type: inputType, inputmode, dir } = types[type];
  return html`<div class="field ${error ? 'bad' : ''}">
    <label for=${id}>${label}</label>
    <span class="box ${type === 'password' ? 'pw-wrap' : ''}">
      <input
        id=${id}
        name=${name}
        type=${inputType}
        inputmode=${inputmode}
        dir=${dir}
        autocomplete=${autocomplete}
        aria-invalid=${String(Boolean(error))}
        aria-describedby=${note ? `${id}Note` : nothing}
      >
      ${type === 'password' ? [eye(false), eye(true)] : nothing}
    </span>
    ${note ? html`<p id="${id}Note" class="meta">${note}</p>` : nothing}
  </div>`;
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
