import { html, type TemplateResult } from 'lit-html';
import type { TextKey } from '../strings';
import { type IconName, icon } from './icon';
import { t } from './language';

let areFormsFolded = false;

/** Draws a place of several forms: each opens at a button, and stays open as long as the place. */
export function withFoldedForms<Drawn>(draw: () => Drawn): Drawn {
  areFormsFolded = true;
  try {
    return draw();
  } finally {
    areFormsFolded = false;
  }
}

interface Folding {
  /** Of the form in the page. */
  id: string;
  /** What its button says, such as "Add a meal". */
  opener: TextKey;
  /** What the form is for, where it adds nothing. */
  icon?: IconName | undefined;
  redraw: () => void;
}

/** The button at which a form opens in a place of several. Elsewhere the form stands open. */
export function folding({ id, opener, icon: sign = 'add', redraw }: Folding) {
  let isOpen = false;

  /** Leads into the first field. */
  function open(): void {
    isOpen = true;
    redraw();
    document.getElementById(id)?.querySelector<HTMLElement>('input, textarea, select')?.focus();
  }

  return {
    open,
    /** Follows the form, to close it with its place. */
    watch(form: Element | undefined): void {
      if (!form) isOpen = false;
    },
    /** What was typed there is always in view. */
    isFolded: (holdsText = false) => areFormsFolded && !isOpen && !holdsText,
    button: (): TemplateResult => html`<button
      type="button"
      id="${id}Open"
      class="btn opener"
      aria-expanded="false"
      @click=${open}
    >${icon(sign)}${t(opener)}</button>`,
  };
}

/** Brings a field into focus, also where its form is still closed. */
export function openField(field: HTMLElement): void {
  const form = field.closest('[hidden]');
  if (form) document.getElementById(`${form.id}Open`)?.click();
  field.focus();
}
