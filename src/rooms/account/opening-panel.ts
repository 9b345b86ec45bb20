import { html, nothing } from 'lit-html';
import { t } from '../../shell/kit/language';
import { redrawScreen } from '../../shell/screens';
import type { TextKey } from '../../shell/strings';
import { onAccountChange } from '../../store/account';

/** A part of the room that a button shows and hides. Each showing reads it anew, and so does the next opening of the room. */
export function openingPanel(button: TextKey, load: () => unknown = () => {}) {
  let isOpen = false;
  onAccountChange(() => {
    isOpen = false;
  });
  const flip = () => {
    isOpen = !isOpen;
    if (isOpen) load();
    redrawScreen();
  };
  return {
    /** At each opening of the room. */
    load: () => isOpen && load(),
    button: () =>
      html`<button id=${button} class="btn" aria-expanded=${String(isOpen)} aria-controls="${button}Panel" @click=${flip}>${t(button)}</button>`,
    panel: (content: () => unknown) =>
      html`<div id="${button}Panel" class="stack" ?hidden=${!isOpen}>${isOpen ? content() : nothing}</div>`,
  };
}
