import { html, nothing, render } from 'lit-html';
import { onAccountChange } from '../../store/account';
import { state } from '../../store/live-state';
import { isStateKept, retrySave } from '../../store/persistence';
import { latest } from '../../util/async';
import { guarded } from '../../util/guard';
import type { TextKey } from '../strings';
import { announce } from './announce';
import { cleanToastMsg, isFailureReport } from './failure-text';
import { t } from './language';
import { ownSentence } from './mixed-text';

const SHORT_MS = 2600;
const FAILURE_MS = 9000;
const SPLASH_CHECK_MS = 500;
/** As long as a timer can wait. */
const UNTIL_OK_MS = 2 ** 31 - 1;

interface Shown {
  text: string;
  action?: { label: string; run: () => void };
  /** Failures noticed in the background while the toast was still needed. */
  notes: string[];
}

let shown: Shown | undefined;
let shownFor = 0;
let hiding: ReturnType<typeof setTimeout> | undefined;
/** Somebody has the focus or a finger on its button. */
let isHeld = false;
/** Where the focus was before. */
let cameFrom: HTMLElement | undefined;
const newest = latest();

/** One short line over the lower part of the screen. A failure report stays longer and waits for an OK. */
export function toast(message: unknown): void {
  const text = cleanToastMsg(message);
  if (isFailureReport(text)) failToast(text);
  else show({ text, notes: [] }, SHORT_MS);
}

/** Says that something is saved, once it is. What was told meanwhile is newer, and stays. */
export function toastSaved(text: TextKey): void {
  const isNewest = newest();
  void isStateKept().then((isKept) => {
    if (!isKept) toastUnsaved();
    else if (isNewest()) toast(t(text));
  });
}

/**
 * Before a change that shows by itself. The result says it to who does not see it, as soon as it is kept, unless a toast
 * has said something of it.
 */
export function tellUnseen(): (name: string) => void {
  const before = shown;
  return async (name) => {
    if ((await isStateKept()) && (!shown || shown === before)) announce([t('saved'), name].filter(Boolean).join(': '));
  };
}

/** Says that the device could not keep the last change, unless it did so after all. */
export async function toastIfUnsaved(): Promise<void> {
  if (!(await isStateKept())) toastUnsaved();
}

function toastUnsaved(): void {
  failToast(t('saveLocalFailed'), retrySave);
}

export function toastAction(message: unknown, label: string, run: () => void, duration = SHORT_MS): void {
  show({ text: cleanToastMsg(message), action: { label, run }, notes: [] }, duration || SHORT_MS);
}

/** Adds a line to the toast on view, whose button the user may still need. */
export function toastNote(message: unknown): void {
  if (!shown) toast(message);
  else {
    const mustBeRead = shownFor === UNTIL_OK_MS;
    show({ ...shown, notes: [...shown.notes, cleanToastMsg(message)] }, mustBeRead ? UNTIL_OK_MS : SHORT_MS);
  }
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
  newest();
  shown = next;
  shownFor = duration;
  draw();
  if (state.settings.accessMode) guarded(() => navigator.vibrate?.(60));
  waitAnew();
}

/** With the accessibility mode on, whoever needs long to reach its button has all the time. */
function waitsForAnswer(): boolean {
  return state.settings.accessMode === true && shown?.action !== undefined;
}

function waitAnew(): void {
  clearTimeout(hiding);
  if (!shown || isHeld || waitsForAnswer()) return;
  // Nobody has read yet what is said behind the splash.
  const isCovered = document.getElementById('splash') !== null;
  hiding = isCovered ? setTimeout(waitAnew, SPLASH_CHECK_MS) : setTimeout(hide, shownFor);
}

function hide(): void {
  clearTimeout(hiding);
  shown = undefined;
  isHeld = false;
  const surface = document.getElementById('toast');
  if (!surface) return;
  const hadFocus = surface.contains(document.activeElement);
  surface.classList.remove('show', 'waits');
  document.body.style.removeProperty('--toast-room');
  // Empty, so that the next text is said even when it is the same.
  render(nothing, surface);
  if (hadFocus && cameFrom?.isConnected) cameFrom.focus();
}

// What was said to one person, and what its button does, is not the next one's.
onAccountChange(hide);

function draw(): void {
  const surface = document.getElementById('toast');
  if (!surface || !shown) return;
  const { text, action, notes } = shown;
  if (!surface.contains(document.activeElement)) render(nothing, surface);
  render(
    html`<span>${ownSentence([...new Set([text, ...notes])].join(' — '))}</span>
    ${
      action
        ? html`<button
            class="toast-action"
            @click=${() => {
              hide();
              guarded(action.run);
            }}
            @focus=${({ relatedTarget }: FocusEvent) => {
              if (relatedTarget instanceof HTMLElement) cameFrom = relatedTarget;
              hold(true);
            }}
            @blur=${() => hold(false)}
            @pointerdown=${() => hold(true)}
            @pointerup=${() => hold(false)}
            @pointercancel=${() => hold(false)}
          >${action.label}</button>`
        : nothing
    }`,
    surface,
  );
  surface.classList.add('show');
  surface.classList.toggle('waits', waitsForAnswer());
  if (waitsForAnswer()) document.body.style.setProperty('--toast-room', `${surface.offsetHeight}px`);
}

function hold(held: boolean): void {
  isHeld = held;
  waitAnew();
}

// Who moves by keys, or with one switch, is on the way to its button.
document.addEventListener('keydown', waitAnew);
