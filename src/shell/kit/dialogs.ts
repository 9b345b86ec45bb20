import { html, nothing } from 'lit-html';
import { isText } from '../../util/text';
import { type Dialog, openDialog } from './dialog';
import { t } from './language';
import { ownSentence } from './mixed-text';

/**
 * Asks yes or no. Whatever closes the dialog without a yes answers no. A yes that can't be undone is `danger`, and red;
 * any other one is not.
 */
export function confirmDialog(
  title: string,
  body: unknown,
  okLabel = t('yes'),
  look: 'main' | 'danger' = 'main',
): Promise<boolean> {
  return new Promise((resolve) => {
    let answer = false;
    openDialog({
      title,
      text: isText(body) ? ownSentence(body) : body,
      content: (dialog) => html`
        <div class="buttons">
          <button class="btn bare" @click=${dialog.close}>${t('cancel')}</button>
          <button class="btn ${look}" @click=${() => {
            answer = true;
            dialog.close();
          }}>${okLabel}</button>
        </div>`,
      onClose: () => resolve(answer),
    });
  });
}

/** Asks before something of the user's is deleted for good. */
export function confirmDelete(): Promise<boolean> {
  return confirmDialog(t('confirmTitle'), t('deleteConfirm'), t('del'), 'danger');
}

/**
 * A form over the screen. Save closes it first; the caller then reads the fields from the dialog that it gets. Whatever
 * else closes it is no save either, but only "Cancel" is meant to give up what was typed.
 */
export function formModal(
  title: string,
  fields: unknown,
  onSubmit: (dialog: HTMLElement) => void,
  onCancel?: (dialog: HTMLElement, isGivenUp: boolean) => void,
): Dialog {
  let saved = false;
  let isGivenUp = false;
  const dialog = openDialog({
    title,
    content: ({ close }) => html`
      <form class="form" @submit=${(event: Event) => {
        event.preventDefault();
        saved = true;
        close();
      }}>
        ${fields}
        <div class="buttons">
          <button type="button" class="btn bare" @click=${() => {
            isGivenUp = true;
            close();
          }}>${t('cancel')}</button>
          <button class="btn main">${t('save')}</button>
        </div>
      </form>`,
    onClose: () => (saved ? onSubmit(dialog.element) : onCancel?.(dialog.element, isGivenUp)),
  });
  return dialog;
}

export function infoModal(title: string, body: unknown): Dialog {
  return openDialog({
    title,
    content: ({ close }) => html`
      <div class="info">${body}</div>
      <div class="buttons"><button class="btn main" @click=${close}>${t('close')}</button></div>`,
  });
}

export interface BlockedCard {
  title?: string;
  /** Why the control can't work now. */
  why?: string;
  /** When it will, or what has to happen first. */
  when?: string;
  /** What works instead, the best first. */
  alternatives?: { label: string; run: () => void }[];
  onClose?: () => void;
}

/** The one answer of a control that can't work now. */
export function showBlockedCard({ title, why, when, alternatives = [], onClose }: BlockedCard): void {
  openDialog({
    title: title || t('blockedTitle'),
    text: why && ownSentence(why),
    content: ({ close }) => html`
      ${when ? html`<p class="meta">${when}</p>` : nothing}
      <div class="buttons">
        <button class="btn bare" @click=${close}>${t('close')}</button>
        ${[...alternatives].reverse().map(
          ({ label, run }) => html`
            <button class="btn ${label === alternatives[0]?.label ? 'main' : ''}" @click=${() => {
              close();
              run();
            }}>${label}</button>`,
        )}
      </div>`,
    ...(onClose && { onClose }),
  });
}
