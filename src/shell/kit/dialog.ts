import { html, nothing, render } from 'lit-html';
import { afterFrame } from '../../util/async';
import { guarded } from '../../util/guard';
import { uid } from '../../util/id';
import { icon } from './icon';
import { t } from './language';
import { ownSentence } from './mixed-text';
import { byId } from './page';
import { isWriting, onWritingEnd } from './writing';

export interface Dialog {
  readonly element: HTMLElement;
  /** Removes the dialog; what waits for it is told by `onClose`, exactly once and however it closes. */
  close(): void;
  /** Draws what it holds anew. */
  redraw(): void;
  /** Closes the dialog for a user who wants out of it; one that needs an answer stays. */
  dismiss(): void;
}

interface DialogOptions {
  title: string;
  /** What the dialog's buttons answer; a screen reader says it with the title. */
  text?: unknown;
  /** What stands below that. */
  content: (dialog: Dialog) => unknown;
  onClose?: () => void;
  /** A ✕ beside the title, for a dialog that has no buttons of its own. */
  closeInHead?: boolean;
  /** Only the dialog's own buttons lead out of it. */
  needsAnswer?: boolean;
  /** What Back and Escape do where a tap beside the dialog does nothing. */
  onBack?: () => void;
}

/** The open dialogs, the newest last. */
const layers: Dialog[] = [];

/** Opens a dialog over whatever is shown. A tap beside it closes it. */
export function openDialog({ title, text, content, onClose, closeInHead, needsAnswer, onBack }: DialogOptions): Dialog {
  const returnFocusTo = document.activeElement;
  const element = document.createElement('div');
  element.className = 'modal-wrap';
  const textId = uid();
  const dialog: Dialog = {
    element,
    close() {
      const place = layers.indexOf(dialog);
      if (place < 0) return;
      layers.splice(place, 1);
      element.remove();
      allowOnlyTop();
      if (returnFocusTo instanceof HTMLElement) returnFocusTo.focus();
      if (onClose) guarded(onClose);
      // What the answer leads to comes first.
      afterFrame(openWaiting);
    },
    redraw() {
      render(
        html`<div
          class="modal"
          role="dialog"
          aria-modal="true"
          aria-label=${title}
          aria-describedby=${text ? textId : nothing}
        >
          <header>
            <h2 tabindex="-1">${ownSentence(title)}</h2>
            ${closeInHead ? html`<button class="tap" aria-label=${t('close')} @click=${dialog.close}>${icon('close')}</button>` : nothing}
          </header>
          ${text ? html`<p id=${textId}>${text}</p>` : nothing}
          ${content(dialog)}
        </div>`,
        element,
      );
    },
    dismiss() {
      if (onBack) onBack();
      else if (!needsAnswer) dialog.close();
    },
  };
  element.addEventListener('click', (event) => {
    if (event.target === element && !onBack) dialog.dismiss();
  });
  dialog.redraw();
  document.body.append(element);
  layers.push(dialog);
  allowOnlyTop();
  element.querySelector('h2')?.focus();
  return dialog;
}

/** What nobody has asked for, until it disturbs nobody. */
const waiting: (() => void)[] = [];

/**
 * For a dialog that no tap has asked for: it opens once nobody writes and no other one is open, or it would lie under a
 * finger that means something else. Gives what `open` does.
 */
export function whenUndisturbed<Outcome>(open: () => Outcome | Promise<Outcome>): Promise<Outcome> {
  return new Promise((resolve) => {
    waiting.push(() => resolve(open()));
    openWaiting();
  });
}

function openWaiting(): void {
  while (waiting.length > 0 && layers.length === 0 && !isWriting()) waiting.shift()?.();
}
onWritingEnd(openWaiting);

/** Closes every dialog from outside: whoever waits on one is answered as if it had been cancelled. */
export function closeDialogs(): void {
  for (const dialog of [...layers].reverse()) dialog.close();
}

/** Leads out of the dialog on top; false when none is open. */
export function closeTopDialog(): boolean {
  const top = layers.at(-1);
  top?.dismiss();
  return top !== undefined;
}

/** Taps and the keyboard reach the newest dialog alone. */
function allowOnlyTop(): void {
  byId('page').inert = layers.length > 0;
  for (const [place, layer] of layers.entries()) layer.element.inert = place < layers.length - 1;
}
