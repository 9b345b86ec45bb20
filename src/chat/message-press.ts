import type { ChatMessage } from '../store/app-state';
import { activeConversation } from '../store/conversations';
import { openMsgMenu } from './message-menu';

const LONG_PRESS_MS = 550;

let longPressTimer: ReturnType<typeof setTimeout> | undefined;
/** A long press has opened no menu. It is no tap either. */
let hasMarked = false;

/** Opens a message's menu by a long press, with a finger or the mouse, and by a right click. */
export function wireMsgPress(log: HTMLElement): void {
  log.addEventListener('pointerdown', startPress);
  log.addEventListener('pointermove', ({ pointerType, movementX, movementY }) => {
    // A mouse tells of moves that are none.
    if (pointerType !== 'mouse' || movementX || movementY) cancelLongPress();
  });
  // Wherever the finger lifts: the message may have moved away from under it.
  for (const event of ['pointerup', 'pointercancel']) window.addEventListener(event, cancelLongPress, true);
  log.addEventListener('contextmenu', (event) => {
    const message = pressedMessage(event.target);
    // A phone reports a long press this way too, sometimes before its time has passed.
    cancelLongPress();
    if (!message) return;
    event.preventDefault();
    openMsgMenu(message);
  });
}

/** Opens the menu of the message in which an element stands. */
export function openMenuOf(element: Element): void {
  const message = messageAt(element);
  if (message) openMsgMenu(message);
}

/** Whether a tap on a selected message belongs to the marking of its words: it begins or ends that. */
export function isOfMarking(): boolean {
  const begins = hasMarked;
  hasMarked = false;
  return begins || getSelection()?.isCollapsed === false;
}

function startPress({ target, button }: PointerEvent): void {
  cancelLongPress();
  hasMarked = false;
  if (button !== 0) return;
  const message = pressedMessage(target);
  longPressTimer = setTimeout(() => {
    if (message) openMsgMenu(message);
    else hasMarked = true;
  }, LONG_PRESS_MS);
}

function cancelLongPress(): void {
  clearTimeout(longPressTimer);
}

/** The message whose menu a long press means. In a field the same press pastes, and in a selected message it marks a word. */
function pressedMessage(target: EventTarget | null): ChatMessage | undefined {
  const pressed = target as Element;
  return pressed.closest('input, select, .msg-selected') ? undefined : messageAt(pressed);
}

function messageAt(element: Element): ChatMessage | undefined {
  const messageId = element.closest<HTMLElement>('[data-msg-id]')?.dataset.msgId;
  return activeConversation()?.messages.find(({ id }) => id === messageId);
}
