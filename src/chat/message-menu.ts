/*
 * Shows a sheet of actions for one message and runs the one chosen. The variable open holds the
 * only menu there can be: openMsgMenu fills it, and closeMsgMenu empties it, removes the elements
 * and gives the focus back. Copying and sharing report through the key of a toast text, or
 * undefined when there is nothing to say.
 */
import { html, render } from 'lit-html';
import { layers } from '../shell/back-button';
import { copyText } from '../shell/kit/copy-text';
import { cover } from '../shell/kit/cover';
import { type IconName, icon } from '../shell/kit/icon';
import { t } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import { toast } from '../shell/kit/toast';
import type { TextKey } from '../shell/strings';
import { onAccountChange } from '../store/account';
import type { ChatMessage } from '../store/app-state';
import { renderChat } from './conversation-view';
import { msgDisplayText } from './message-text';
import { setPendingReply } from './pending-reply';
import { toggleSelectMsg } from './selection';

interface MessageAction {
  icon: IconName;
  label: TextKey;
  run: (message: ChatMessage) => void;
}

/**
 * The order here is the order of the buttons. Each key is also the button's data-msg-act, by which
 * a tap finds its action again.
 */
const actions: Record<string, MessageAction> = {
  reply: { icon: 'reply', label: 'msgReply', run: setPendingReply },
  copy: { icon: 'copy', label: 'msgCopy', run: (message) => withText(message, copy) },
  select: {
    icon: 'select',
    label: 'msgSelect',
    run: ({ id }) => {
      toggleSelectMsg(id);
      renderChat();
    },
  },
  share: { icon: 'share', label: 'msgShare', run: (message) => withText(message, share) },
};

/** The open menu: its backdrop, the sheet itself, and what had the focus before. */
let open: { parts: HTMLElement[]; returnFocusTo: Element | null } | undefined;

/** Offers what can be done with a message, in a sheet along the bottom of the screen. */
export function openMsgMenu(message: ChatMessage): void {
  // Besides keeping the ids unique, this puts the focus back first, so the new menu remembers the
  // element from before and not a button about to vanish.
  closeMsgMenu();
  const backdrop = layer('msgMenuBackdrop');
  const menu = layer('msgMenu');
  menu.role = 'menu';
  // Lets a script focus the sheet without making it a tab stop.
  menu.tabIndex = -1;
  menu.ariaLabel = t('msgMenu');
  // The finger whose long press brought the menu ends its tap here. Only a new press means the menu.
  let pressed = false;
  const onPress = () => {
    pressed = true;
  };
  const onTap = (event: MouseEvent) => {
    // Clicks from the keyboard or a script have a detail of 0 and need no press before them.
    if (event.detail > 0 && !pressed) return;
    const name = (event.target as Element).closest<HTMLElement>('[data-msg-act]')?.dataset.msgAct;
    // A tap between the buttons leaves the sheet open, while one on the backdrop closes it.
    if (!name && event.currentTarget === menu) return;
    // Closing comes first because it moves the focus back. After the action it would take the
    // focus from the composer, where a reply has just put it.
    closeMsgMenu();
    if (name) actions[name]?.run(message);
  };
  for (const part of [backdrop, menu]) {
    part.addEventListener('pointerdown', onPress);
    part.addEventListener('click', onTap);
    part.addEventListener('contextmenu', (event) => event.preventDefault());
  }
  menu.addEventListener('keydown', onKey);
  render(
    Object.entries(actions).map(
      ([name, action]) =>
        html`<button role="menuitem" data-msg-act=${name}>${icon(action.icon)}${t(action.label)}</button>`,
    ),
    menu,
  );
  open = { parts: [backdrop, menu], returnFocusTo: document.activeElement };
  document.body.append(backdrop, menu);
  cover('menu', byId('page').children);
  menu.focus({ preventScroll: true });
}

/** False when none was open. */
export function closeMsgMenu(): boolean {
  if (!open) return false;
  const { parts, returnFocusTo } = open;
  // Emptied before the elements go, so a second call during the removal finds nothing to do.
  open = undefined;
  for (const part of parts) part.remove();
  cover('menu', []);
  if (returnFocusTo instanceof HTMLElement) returnFocusTo.focus({ preventScroll: true });
  return true;
}

layers.menu = closeMsgMenu;
onAccountChange(closeMsgMenu);

function layer(id: string): HTMLElement {
  const element = document.createElement('div');
  element.id = id;
  return element;
}

/**
 * With the sheet itself focused, place is -1: down goes to the first button, up to the last. Both
 * wrap around: with four buttons, down from index 3 gives 4 % 4 = 0, and up from 0 gives at(-1),
 * the last.
 */
function onKey({ key, currentTarget }: KeyboardEvent): void {
  const items = [...(currentTarget as Element).querySelectorAll('button')];
  const place = items.indexOf(document.activeElement as HTMLButtonElement);
  if (key === 'ArrowDown') items[(place + 1) % items.length]?.focus();
  if (key === 'ArrowUp') items.at(Math.max(place, 0) - 1)?.focus();
}

function withText(message: ChatMessage, run: (text: string) => Promise<TextKey | undefined>): void {
  const text = msgDisplayText(message);
  if (!text) toast(t('msgNothingToCopy'));
  else void run(text).then((outcome) => outcome && toast(t(outcome)));
}

async function copy(text: string): Promise<TextKey> {
  return (await copyText(text)) ? 'msgCopied' : 'copyFailed';
}

async function share(text: string): Promise<TextKey | undefined> {
  // Without a share sheet the text is copied instead, and the toast tells which of the two
  // happened.
  if (!navigator.share) return (await copyText(text)) ? 'msgShareUnavailable' : 'copyFailed';
  // A sheet that the user closes again is no failure.
  await navigator.share({ text }).catch(() => {});
  return undefined;
}
