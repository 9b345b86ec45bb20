import { html, nothing } from 'lit-html';
import { icon } from '../shell/kit/icon';
import { currentLang, t } from '../shell/kit/language';
import { mixedLines, mixedText, ownSentence } from '../shell/kit/mixed-text';
import { platformAddress } from '../shell/open-address';
import { displayName } from '../shell/role-label';
import type { ChatMessage, Conversation } from '../store/app-state';
import { clockTime } from '../util/time';
import { speech } from '../voice/speech';
import { pendingText } from './countdown';
import { generatedPicture } from './generated-pictures';
import { quoteTextFor, sysTextFor } from './message-text';
import { isThinkingOpen } from './thinking-panels';

/**
 * One message of the conversation; `look` are the classes that its place in the log gives it. Its buttons are marked
 * with `data-tap`; `log-taps.ts` holds what they do.
 */
export function bubble(message: ChatMessage, conversation: Conversation, look: string) {
  const { role } = message;
  if (role !== 'user' && role !== 'bexaro') return sysLine(message);
  const reply = role === 'bexaro';
  const time = clockTime(message.at);
  const foot = [footButton(message), time ? timeLine(time) : nothing];
  const author = reply ? t('cleanBrandName') : displayName();
  return html`<div class="msg ${role} ${look}" role="group" aria-label=${author} data-msg-id=${message.id}>
    ${quote(quoteTextFor(conversation, message))}
    ${message.thinking?.steps.length ? thinkingPanel(message) : nothing}
    <div class="text">${mixedLines(message.text)}</div>
    ${reply ? extras(message) : nothing}
    ${message.status === 'waiting' && !message.refused ? waitingTime(message) : nothing}
    ${foot.some((part) => part !== nothing) ? html`<div class="foot">${foot}</div>` : nothing}
    ${speech.reading === message.id ? metaLine(t('voiceTemporaryTag')) : nothing}
  </div>`;
}

function sysLine(message: ChatMessage) {
  const { errorDetail } = message;
  return html`<p class="msg sys">${ownSentence(sysTextFor(message))}${errorDetail ? [' — ', mixedText(errorDetail)] : nothing}</p>`;
}

function quote(text: string) {
  return text ? html`<blockquote><b>${t('replyingTo')}</b> ${mixedText(text)}</blockquote>` : nothing;
}

function thinkingPanel({ id, thinking }: ChatMessage) {
  const open = isThinkingOpen(id);
  return html`<button class="think" data-tap="think" aria-expanded=${String(open)}>
      ${icon('down', open ? 'open' : '')}<span>${t('thinkingTitle')} · ${thinking?.steps.length}</span>
    </button>
    <ol class="think-steps" ?hidden=${!open}>
      ${thinking?.steps.map(
        ({ label, status }) => html`<li>${status === 'failed' ? '✕' : '✓'} ${mixedText(label)}</li>`,
      )}
    </ol>`;
}

/** What a reply brings beside its text. */
function extras(message: ChatMessage) {
  const { steps, memoryUsedCount, translation } = message;
  return html`
    ${steps?.length ? html`<p class="meta"><b>${t('executionPath')}</b> ${steps.map(pathStep)}</p>` : nothing}
    ${message.media ? generatedMedia(message) : nothing}
    ${memoryUsedCount ? metaLine(`${t('chatMemoryUsed')} (${memoryUsedCount})`) : nothing}
    ${translation?.targetName ? html`<p class="meta">${t('translateModelLabel')} — ${mixedText(translation.targetName)}</p>` : nothing}
    ${message.skillBuildOffer ? skillOffer(message) : nothing}`;
}

/** The path reads in the direction of the page, whatever the language of its steps. */
function pathStep(step: string, place: number) {
  const arrow = currentLang() === 'en' ? '→' : '←';
  return html`${place ? ` ${arrow} ` : nothing}${mixedText(step)}`;
}

function generatedMedia({ id, media }: ChatMessage) {
  if (media?.kind === 'video') {
    const url = platformAddress(media.url);
    return url ? html`<video class="m-attach" src=${url} controls playsinline></video>` : nothing;
  }
  const artwork = media?.source === 'artwork';
  const source = media?.dataUrl || generatedPicture(id);
  const name = t(artwork ? 'chatImageArtwork' : 'chatImageGenerated');
  return html`
    ${source ? html`<img class="m-attach" src=${source} alt=${name}>` : metaLine(t('chatMediaExpired'))}
    ${artwork ? metaLine(name) : nothing}`;
}

function skillOffer({ skillBuildRequested: requested }: ChatMessage) {
  if (requested) {
    return metaLine(`${t('skillBuildPending')}${requested.approvalId ? ` #${requested.approvalId}` : ''}`);
  }
  return html`${metaLine(t('skillBuildOfferNote'))}
    <button class="quiet" data-tap="skillBuild">${t('skillBuildOffer')}</button>`;
}

/** What can be done with the message: listen to a reply, send a waiting one again. */
function footButton(message: ChatMessage) {
  if (message.role === 'bexaro') return message.text.trim() ? listenButton(message) : nothing;
  return message.status === 'waiting' ? html`<button class="quiet" data-tap="resend">${t('resend')}</button>` : nothing;
}

function listenButton({ id }: ChatMessage) {
  const reading = speech.reading === id;
  return html`<button class="quiet" data-tap="listen" aria-pressed=${String(reading)}>
    ${icon(reading ? 'muted' : 'listen')}${t(reading ? 'stopReading' : 'listenReply')}
  </button>`;
}

function timeLine(time: string) {
  return html`<time class="meta">${time}</time>`;
}

function waitingTime(message: ChatMessage) {
  message.waitingSince ??= Date.now();
  const { waitExpired, waitingSince } = message;
  if (waitExpired) return metaLine(t('msgPendingExpired'));
  // Off, or a screen reader says every second of it.
  return html`<p class="meta" aria-live="off" data-wait-since=${waitingSince} .textContent=${pendingText(waitingSince)}></p>`;
}

function metaLine(text: string) {
  return html`<p class="meta">${text}</p>`;
}
