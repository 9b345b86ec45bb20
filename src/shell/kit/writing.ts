import { listeners } from '../../util/listeners';

/*
 * Somebody writes while a text field has the focus, and a moment longer: the keyboard leaves after the focus. Until then
 * the page stays as it was, or it would move within the tap that took the focus away.
 */

/** Where no keyboard leaves, the view never grows. */
const KEYBOARD_LEAVES_MS = 500;

const pause = listeners();
/** Runs when nobody writes any more. */
export const onWritingEnd = pause.add;

/** Known from the first change on: to measure it at the start would lay out a page that is still to be drawn. */
let viewHeight = Number.POSITIVE_INFINITY;
/** Without a keyboard, when somebody began to write. */
let wholeHeight = 0;
let leaving: ReturnType<typeof setTimeout> | undefined;

export function isWriting(): boolean {
  return document.body.classList.contains('writing');
}

/** Whether the view has become lower since somebody began to write. */
export function isKeyboardOpen(): boolean {
  return isWriting() && innerHeight < wholeHeight;
}

document.addEventListener('focusin', ({ target }) => {
  const field = target as Element;
  if (!field.matches(':read-write')) return;
  if (!isWriting()) wholeHeight = innerHeight;
  clearTimeout(leaving);
  document.body.classList.add('writing');
  document.body.classList.toggle('writing-in-panel', field.closest('#dockPanel') !== null);
  document.body.classList.toggle('writing-message', field.matches('#composerInput'));
});

document.addEventListener('focusout', () => {
  clearTimeout(leaving);
  leaving = setTimeout(end, KEYBOARD_LEAVES_MS);
});

window.addEventListener('resize', () => {
  const hasGrown = innerHeight > viewHeight;
  viewHeight = innerHeight;
  if (hasGrown) end();
});

function end(): void {
  if (!isWriting() || document.activeElement?.matches(':read-write')) return;
  clearTimeout(leaving);
  document.body.classList.remove('writing', 'writing-in-panel', 'writing-message');
  pause.tell();
}
