import type { ChatMessage } from '../store/app-state';
import { activeConversation } from '../store/conversations';
import { openMsgMenu } from './message-menu';

const LONG_PRESS_MS = 550;

let longPressTimer: ReturnType<typeof setTimeout> | undefined;

/** Opens a message's menu by a long press, with a finger or the mouse, and by a right click. */
export function wireMsgPress(log: HTMLElement): void {
  for (const event of ['touchstart', 'mousedown']) log.addEventListener(event, startPress, { passive: true });
  for (const event of ['touchend', 'touchmove', 'touchcancel', 'mouseup'])
    log.addEventListener(event, cancelLongPress, { passive: true });
  log.addEventListener('mousemove', ({ movementX, movementY }) => {
    if (movementX || movementY) cancelLongPress();
  });
  log.addEventListener('contextmenu', (event) => {
    const message = messageAt(event.target);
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

function startPress(event: Event): void {
  cancelLongPress();
  const message = messageAt(event.target);
  if (!message || (event instanceof MouseEvent && event.button !== 0)) return;
  longPressTimer = setTimeout(() => openMsgMenu(message), LONG_PRESS_MS);
}

function cancelLongPress(): void {
  clearTimeout(longPressTimer);
}

function messageAt(target: EventTarget | null): ChatMessage | undefined {
  const pressed = target as Element;
  // In a field the same press pastes.
  if (pressed.closest('input, select')) return undefined;
  const messageId = pressed.closest<HTMLElement>('[data-msg-id]')?.dataset.msgId;
  return activeConversation()?.messages.find(({ id }) => id === messageId);
}
