import { html, nothing, render } from 'lit-html';
import { state } from '../../store/live-state';
import { retrySave, storage } from '../../store/persistence';
import { guarded } from '../../util/guard';
import type { TextKey } from '../strings';
import { cleanToastMsg, isFailureReport } from './failure-text';
import { t } from './language';
import { ownSentence } from './mixed-text';

const SHORT_MS = 2600;
const FAILURE_MS = 9000;
/** As long as a timer can wait. */
const UNTIL_OK_MS = 2 ** 31 - 1;

interface Shown {
  text: string;
  action?: { label: string; run: () => void };
  /** Failures noticed in the background while the toast was still needed. */
  notes: string[];
}

let shown: Shown | undefined;
let hiding: ReturnType<typeof setTimeout> | undefined;

/** One short line over the lower part of the screen. A failure report stays longer and waits for an OK. */
export function toast(message: unknown): void {
  const text = cleanToastMsg(message);
  if (isFailureReport(text)) failToast(text);
  else show({ text, notes: [] }, SHORT_MS);
}

/** Says that something is saved, unless it is not. */
export function toastSaved(text: TextKey): void {
  if (storage.lastSaveOk) toast(t(text));
  else toastUnsaved();
}

/** The device could not keep the last change. */
export function toastUnsaved(): void {
  failToast(t('saveLocalFailed'), retrySave);
}

export function toastAction(message: unknown, label: string, run: () => void, duration = SHORT_MS): void {
  show({ text: cleanToastMsg(message), action: { label, run }, notes: [] }, duration || SHORT_MS);
}

/** Adds a line to the toast on view, whose button the user may still need. */
export function toastNote(message: unknown): void {
  if (!shown) toast(message);
  else show({ ...shown, notes: [...shown.notes, cleanToastMsg(message)] }, SHORT_MS);
}

/** A failure on a main road: it stays, and offers a way on. */
export function failToast(message: unknown, onRetry?: () => void, label?: string): void {
  toastAction(message, onRetry ? label || t('retry') : t('ok'), onRetry ?? (() => {}), FAILURE_MS);
}

/** Something that the user has to have read: it stays until they say so. */
export function toastUntilOk(message: unknown): void {
  toastAction(message, t('ok'), () => {}, UNTIL_OK_MS);
}

function show(next: Shown, duration: number): void {
  shown = next;
  draw();
  if (state.settings.accessMode) guarded(() => navigator.vibrate?.(60));
  clearTimeout(hiding);
  hiding = setTimeout(hide, duration);
}

function hide(): void {
  clearTimeout(hiding);
  shown = undefined;
  document.getElementById('toast')?.classList.remove('show');
}

function draw(): void {
  const surface = document.getElementById('toast');
  if (!surface || !shown) return;
  const { text, action, notes } = shown;
  render(
    html`<span>${ownSentence([text, ...notes].join(' — '))}</span>
    ${
      action
        ? html`<button class="toast-action" @click=${() => {
            hide();
            guarded(action.run);
          }}>${action.label}</button>`
        : nothing
    }`,
    surface,
  );
  surface.classList.add('show');
}
