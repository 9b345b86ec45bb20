import { render } from 'lit-html';
import { mixedText } from '../shell/kit/mixed-text';
import { byId } from '../shell/kit/page';
import { onAccountChange } from '../store/account';
import type { ChatMessage, MessageExtras } from '../store/app-state';
import { composerInput } from './composer-field';
import { msgDisplayText, quoteSnippet } from './message-text';

/** The message that the next one answers, quoted above the composer. */
let pendingReply: { id: string; text: string } | undefined;

export function setPendingReply(message: ChatMessage): void {
  pendingReply = { id: message.id, text: msgDisplayText(message) };
  drawQuote();
  composerInput().focus();
}

export function clearPendingReply(): void {
  pendingReply = undefined;
  drawQuote();
}

/** What the next message says of the one that it answers; with it the quote has done its part. */
export function takePendingReply(): MessageExtras {
  if (!pendingReply) return {};
  const { id, text } = pendingReply;
  clearPendingReply();
  return { replyTo: id, replyText: quoteSnippet(text) };
}

function drawQuote(): void {
  byId('replyQuote').hidden = !pendingReply;
  render(mixedText(quoteSnippet(pendingReply?.text ?? '')), byId('replyQuoteText'));
}

onAccountChange(clearPendingReply);
