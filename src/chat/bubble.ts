import { html, nothing } from 'lit-html';
import { readableReason } from '../shell/kit/failure-text';
import { icon } from '../shell/kit/icon';
import { t } from '../shell/kit/language';
import { mixedLines, mixedText, ownSentence } from '../shell/kit/mixed-text';
import { displayName } from '../shell/role-label';
import type { ChatMessage, Conversation } from '../store/app-state';
import { momentOf } from '../store/sync/sync-identity';
import { clockTime } from '../util/time';
import { speech } from '../voice/speech';
import { attachmentView, retryButton, uploadLine } from './attachments/attachment-view';
import { pendingText } from './countdown';
import { quoteTextFor, sysTextFor } from './message-text';
import { chatControls, connectCard, connectLabelForNeed, failureCard } from './reply-cards';
import { executionPath, metaLine, replyExtras, skillOffer } from './reply-extras';
import { type ShownText, shownText } from './shown-text';
import { thinkingPanel } from './thinking-panels';

interface Place {
  conversation: Conversation;
  /** The classes that the message has by its place in the log. */
  look: string;
  /** What the user had asked for. */
  question: () => ChatMessage | undefined;
}

/** One message of the conversation. `log-taps.ts` holds what its buttons do. */
export function bubble(message: ChatMessage, place: Place) {
  if (message.role === 'user') return spoken(message, place, displayName(), { text: message.text, connects: [] });
  if (message.role === 'bexaro') return spoken(message, place, t('cleanBrandName'), shownText(message, message.text));
  return sysLine(message, place);
}

/** What one of the two said. */
function spoken(message: ChatMessage, { conversation, look, question }: Place, author: string, shown: ShownText) {
  const { id, role, steps, thinking } = message;
  const isReply = role === 'bexaro';
  return html`<div class="msg ${role} ${look}" role="group" aria-label=${author} data-msg-id=${id}>
    ${quote(quoteTextFor(conversation, message))}
    ${isReply && thinking?.steps.length ? thinkingPanel(id, thinking.steps) : nothing}
    ${message.attach ? nothing : html`<div class="text">${mixedLines(wordsOf(shown))}</div>`}
    ${cardsOf(shown, question)}
    ${isReply ? chatControls(message) : nothing}
    ${steps?.length ? executionPath(steps) : nothing}
    ${message.attach ? attachmentView(message.attach) : nothing}
    ${isReply ? replyExtras(message) : nothing}
    ${message.status && message.status !== 'sent' ? uploadLine(message) : nothing}
    ${message.status === 'waiting' && !message.refused ? waitingTime(message) : nothing}
    ${foot(message, shown)}
    ${speech.reading === id ? metaLine(t('voiceTemporaryTag')) : nothing}
    ${isReply && message.skillBuildOffer ? skillOffer(message) : nothing}
  </div>`;
}

/** What a screen reader says of a message when it comes: nothing of one's own. */
export function saidText(message: ChatMessage): string {
  if (message.role === 'user') return '';
  const shown = message.role === 'bexaro' ? shownText(message, message.text) : sysText(message);
  // Of some replies only buttons are left.
  return wordsOf(shown).trim() || shown.connects.map(({ need }) => connectLabelForNeed(need)).join('\n');
}

function sysText(message: ChatMessage): ShownText {
  const { errorDetail } = message;
  return shownText(message, `${sysTextFor(message)}${errorDetail ? ` — ${readableReason(errorDetail)}` : ''}`);
}

function sysLine(message: ChatMessage, { question }: Place) {
  const shown = sysText(message);
  return html`<div class="msg sys" data-sys-id=${message.id}>${ownSentence(wordsOf(shown))}${cardsOf(shown, question)}</div>`;
}

function wordsOf({ text, failure }: ShownText): string {
  return failure?.kind === 'failed' ? t('failUnknownNote', { name: failure.noun }) : text;
}

function cardsOf({ connects, failure }: ShownText, question: Place['question']) {
  return failure ? failureCard(failure, question()) : connects.length ? connects.map(connectCard) : nothing;
}

function quote(text: string) {
  return text ? html`<blockquote><b>${t('replyingTo')}</b> ${mixedText(text)}</blockquote>` : nothing;
}

/** What can be done with the message, listen to a reply or send one of the user's again, and when it was written. */
function foot(message: ChatMessage, { text }: ShownText) {
  // As on all phones, whatever this one's clock says. Of the oldest only the day is known.
  const time = clockTime(message.at && momentOf(message.createdAt));
  const button =
    message.role === 'bexaro' ? text.trim() && listenButton(message) : (retryButton(message) ?? resendButton(message));
  return html`<div class="foot ${button || time ? '' : 'bare'}">
    ${button || nothing}
    <button class="menu-door" data-msg-menu aria-haspopup="menu" aria-label=${t('msgMenu')}>
      <svg class="icon"><use href="#icon-tools"></use></svg>
    </button>
    ${time ? html`<time class="meta">${time}</time>` : nothing}
  </div>`;
}

function resendButton({ id, status }: ChatMessage) {
  return status === 'waiting' && html`<button class="quiet" data-resend-msg=${id}>${t('resend')}</button>`;
}

function listenButton({ id }: ChatMessage) {
  const reading = speech.reading === id;
  return html`<button class="quiet" data-listen-msg=${id} aria-pressed=${String(reading)}>
    ${icon(reading ? 'muted' : 'listen')}${t(reading ? 'stopReading' : 'listenReply')}
  </button>`;
}

function waitingTime(message: ChatMessage) {
  message.waitingSince ??= Date.now();
  const { role, waitExpired, waitingSince } = message;
  if (role !== 'user') return metaLine(t('msgPending'));
  if (waitExpired) return metaLine(t('msgPendingExpired'));
  return html`<p class="meta" data-wait-since=${waitingSince} .textContent=${pendingText(waitingSince)}></p>`;
}
