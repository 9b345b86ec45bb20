import { inConversation } from '../shell/back-button';
import { confirmDialog } from '../shell/kit/dialogs';
import { t } from '../shell/kit/language';
import { mixedLines } from '../shell/kit/mixed-text';
import { byId } from '../shell/kit/page';
import { onRedraw } from '../shell/redraw';
import { state } from '../store/live-state';
import { shouldConfirmSend } from '../voice/access-profiles';
import { awaitsDictation, endDictation } from '../voice/dictation';
import { composerInput } from './composer-field';
import { renderChat } from './conversation-view';
import { sendMessage } from './turn';

/** Sends a text; in access mode, when the user wants it so, only after a yes. */
export async function requestSend(text: string, options?: { fromButton: boolean }): Promise<void> {
  const asks = shouldConfirmSend() && text.trim() !== '';
  const question = mixedLines(text);
  if (!asks || (await confirmDialog(t('accessConfirmTitle'), question, t('send')))) sendMessage(text, options);
}

export function sendComposed(): void {
  if (awaitsDictation()) return;
  endDictation();
  void requestSend(composerInput().value);
}

/** Enter sends only when the user chose so; with Shift it always begins a new line. */
export function onComposerKey(event: KeyboardEvent): void {
  if (event.key !== 'Enter' || event.shiftKey || event.isComposing || state.settings.enterSends === false) return;
  event.preventDefault();
  sendComposed();
}

/** Lets the toasts keep clear of the composer and the panel below it, however high they grow. */
export function watchComposerHeight(): void {
  const parts = [byId('composerWrap'), byId('dockPanel')];
  // Set on the toast alone: from the root it would make the browser style the whole page anew.
  const { style, classList } = byId('toast');
  const observer = new ResizeObserver(() => {
    const { scrollHeight, clientHeight } = byId('screen-home');
    // A screen that scrolls has them anywhere.
    const scrolls = scrollHeight > clientHeight;
    const height = scrolls ? 0 : parts.reduce((sum, { offsetHeight }) => sum + offsetHeight, 0);
    style.setProperty('--composer-height', `${height}px`);
    classList.toggle('over-scrolled', scrolls);
  });
  for (const part of parts) observer.observe(part);
}

/** Gives the conversation the whole screen, or takes it back. */
export function toggleFullscreen(): void {
  showFullscreen(!isFullscreen());
  composerInput().focus();
}

function showFullscreen(on: boolean): void {
  document.body.classList.toggle('chat-fullscreen', on);
  byId('fullscreenBtn').setAttribute('aria-pressed', String(on));
  labelFullscreen();
  renderChat();
}

function isFullscreen(): boolean {
  return document.body.classList.contains('chat-fullscreen');
}

/** The keyboard stays as it is. */
inConversation.fullscreen = () => {
  const isOpen = isFullscreen();
  if (isOpen) showFullscreen(false);
  return isOpen;
};

function labelFullscreen(): void {
  const on = isFullscreen();
  const button = byId('fullscreenBtn');
  button.title = t(on ? 'chatFullscreenExit' : 'chatFullscreen');
  button.setAttribute('aria-label', button.title);
  button.querySelector('use')?.setAttribute('href', on ? '#icon-restore' : '#icon-fullscreen');
}

onRedraw(labelFullscreen);
