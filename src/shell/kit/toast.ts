import { html, nothing, render, type TemplateResult } from 'lit-html';
import { onAccountChange } from '../../store/account';
import { state } from '../../store/live-state';
import { isStateKept, retrySave } from '../../store/persistence';
import { latest } from '../../util/async';
import { guarded } from '../../util/guard';
import type { TextKey } from '../strings';
import { announce } from './announce';
import { cleanToastMsg, isFailureReport } from './failure-text';
import { icon } from './icon';
import { t } from './language';
import { ownSentence } from './mixed-text';

const SHORT_MS = 2600;
/** What has to be read, and may need an answer. */
export const FAILURE_MS = 9000;
const SPLASH_CHECK_MS = 500;
/** Between a toast that waits and what ends above or below it. */
const ROOM_AROUND_PX = 8;

interface Shown {
  text: string;
  action?: Action;
  /** Failures noticed in the background while the toast was still needed. */
  notes: string[];
}

interface Action {
  label: string;
  /** Without it, the button only says that the text was read. */
  run?: (() => void) | undefined;
  /** The screen to which it leads, or `room` with a room's name. Who opens that by another way has answered. */
  leadsTo?: string | undefined;
  /** Runs at any answer, also where the toast is only closed. */
  answered?: (() => void) | undefined;
}

/** Takes a toast back, wherever it stands: what it says is no longer true. */
export type Withdraw = () => void;

/** What waits for an answer, the newest last. Each comes back after any other toast. */
let waiting: Shown[] = [];
let shown: Shown | undefined;
let shownFor = 0;
let hiding: ReturnType<typeof setTimeout> | undefined;
/** Somebody has the focus or a finger on its button. */
let isHeld = false;
/** Where the focus was before. */
let cameFrom: HTMLElement | undefined;
const newest = latest();

/** One short line over the lower part of the screen. A failure report stays longer and waits for an OK. */
export function toast(message: unknown): Withdraw {
  const text = cleanToastMsg(message);
  return isFailureReport(text) ? failToast(text) : show({ text, notes: [] }, SHORT_MS);
}

/** Says that something is saved, once it is. What was told meanwhile is newer, and stays. */
export async function toastSaved(text: TextKey): Promise<void> {
  const isNewest = newest();
  if ((await toastIfUnsaved()) && isNewest()) toast(t(text));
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

let unsaved: Withdraw | undefined;

/** Says that the device could not keep the last change, unless it did so after all. Gives whether it did. */
export async function toastIfUnsaved(): Promise<boolean> {
  const isKept = await isStateKept();
  unsaved?.();
  unsaved = isKept ? undefined : failToast(t('saveLocalFailed'), retrySave);
  return isKept;
}

export function toastAction(
  message: unknown,
  label: string,
  run: () => void,
  duration = SHORT_MS,
  leadsTo?: string,
): Withdraw {
  return show({ text: cleanToastMsg(message), action: { label, run, leadsTo }, notes: [] }, duration || SHORT_MS);
}

/** Adds a line to the toast on view, whose button the user may still need. */
export function toastNote(message: unknown): Withdraw {
  if (!shown) return toast(message);
  const [beside, note] = [shown, cleanToastMsg(message)];
  show(Object.assign(beside, { notes: [...beside.notes, note] }), SHORT_MS);
  return () => {
    beside.notes = beside.notes.filter((other) => other !== note);
    if (beside === shown) draw();
  };
}

/** A failure on a main road: it stays, and offers a way on. */
export function failToast(message: unknown, onRetry?: () => void, label?: string): Withdraw {
  const action = onRetry ? { label: label || t('retry'), run: onRetry } : { label: t('ok') };
  return show({ text: cleanToastMsg(message), action, notes: [] }, FAILURE_MS);
}

/** Something that the user has to have read: it waits until they say so. */
export function toastUntilOk(message: unknown): Withdraw {
  return waitFor(message, { label: t('ok') });
}

/**
 * Something that the user has to know of, and where it leads them: it waits until they go there, or close it. Either way
 * they have `answered`.
 */
export function toastUntilAnswered(
  message: unknown,
  label: string,
  run: () => void,
  leadsTo?: string,
  answered?: () => void,
): Withdraw {
  return waitFor(message, { label, run, leadsTo, answered });
}

function waitFor(message: unknown, action: Action): Withdraw {
  const next = { text: cleanToastMsg(message), action, notes: [] };
  waiting.push(next);
  return show(next, 0);
}

function show(next: Shown, duration: number): Withdraw {
  newest();
  shownFor = duration;
  present(next);
  if (state.settings.accessMode) guarded(() => navigator.vibrate?.(60));
  return () => end(next);
}

function present(next: Shown): void {
  shown = next;
  draw();
  waitAnew();
}

/** With the accessibility mode on, whoever needs long to reach its button has all the time. */
function waitsForAnswer(): boolean {
  return (
    shown !== undefined && (waiting.includes(shown) || (state.settings.accessMode === true && Boolean(shown.action)))
  );
}

function waitAnew(): void {
  clearTimeout(hiding);
  const isOnlyNoted = shown && waiting.includes(shown) && shown.notes.length > 0;
  // Nobody reads it while the phone is in a pocket.
  if (!shown || isHeld || document.hidden || (waitsForAnswer() && !isOnlyNoted)) return;
  // Nobody has read yet what is said behind the splash.
  const isCovered = document.getElementById('splash') !== null;
  hiding = isCovered ? setTimeout(waitAnew, SPLASH_CHECK_MS) : setTimeout(giveWay, shownFor);
}

/** What was noted beside a toast that waits goes, and what gave way to another comes back. */
function giveWay(): void {
  const next = waiting.at(-1);
  if (!next) {
    hide();
    return;
  }
  next.notes = [];
  present(next);
}

function end(ended: Shown): void {
  waiting = waiting.filter((other) => other !== ended);
  if (ended !== shown) return;
  hide();
  if (waiting.length > 0) giveWay();
}

/** Somebody has opened a place. A toast that leads there has its answer. */
export function noteOpened(place: string): void {
  for (const each of new Set([...waiting, ...(shown ? [shown] : [])])) {
    if (each.action?.leadsTo === place) answer(each);
  }
}

function answer(answered: Shown): void {
  end(answered);
  guarded(() => answered.action?.answered?.());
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
onAccountChange(() => {
  waiting = [];
  hide();
});

function draw(): void {
  const surface = document.getElementById('toast');
  if (!surface || !shown) return;
  const { text, action, notes } = shown;
  const waits = waitsForAnswer();
  if (!surface.contains(document.activeElement)) render(nothing, surface);
  render(
    html`<span>${ownSentence([...new Set([text, ...notes])].join(' — '))}</span>
    ${
      action
        ? html`<div class="toast-ways">
            ${toastButton(action.label, shown, action.run)}
            ${action.run && waits ? toastButton(icon('close'), shown) : nothing}
          </div>`
        : nothing
    }`,
    surface,
  );
  surface.classList.add('show');
  surface.classList.toggle('waits', waits);
  if (waits) document.body.style.setProperty('--toast-room', `${surface.offsetHeight + ROOM_AROUND_PX}px`);
  else document.body.style.removeProperty('--toast-room');
}

/** With an icon alone it only closes the toast. */
function toastButton(label: string | TemplateResult, of: Shown, run = () => {}) {
  return html`<button
    class="toast-action"
    aria-label=${typeof label === 'string' ? nothing : t('close')}
    @click=${() => {
      answer(of);
      guarded(run);
    }}
    @focus=${({ relatedTarget }: FocusEvent) => {
      if (relatedTarget instanceof HTMLElement && !relatedTarget.closest('#toast')) cameFrom = relatedTarget;
      hold(true);
    }}
    @blur=${() => hold(false)}
    @pointerdown=${() => hold(true)}
    @pointerup=${() => hold(false)}
    @pointercancel=${() => hold(false)}
  >${label}</button>`;
}

function hold(held: boolean): void {
  isHeld = held;
  waitAnew();
}

// Who moves by keys, or with one switch, is on the way to its button.
document.addEventListener('keydown', waitAnew);
// Who takes up the phone begins to read.
document.addEventListener('visibilitychange', waitAnew);
