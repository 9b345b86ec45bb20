import { html, nothing } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import { icon } from '../../shell/kit/icon';
import { t } from '../../shell/kit/language';
import { mixedText, ownSentence } from '../../shell/kit/mixed-text';
import { activeConversation } from '../../store/conversations';
import { textOf } from '../../util/text';
import { drawHomeStrip, homeStrips } from '../home-strips';
import { attachStatusText, LINK_TYPE, mayTryAgain } from './attachment-view';
import { onPendingChange, type PendingAttachment, pendingAttachments } from './pending-attachments';
import { shownMedia } from './shown-media';
import { removePendingAttachment, retryAttachmentUpload } from './uploads';

/** The cards of the files that could not be uploaded stand open. */
let unfolded = false;

/** What was attached and waits for a turn, above the composer. What could not be uploaded folds into one line. */
homeStrips.attachPreview = () => {
  const failed = pendingAttachments.filter(hasFailed);
  const others = pendingAttachments.filter((entry) => !hasFailed(entry));
  unfolded &&= failed.length > 0;
  return html`
    ${failed.length ? foldButton(failed.length) : nothing}
    ${repeat([...(unfolded ? failed : []), ...others], ({ attach }) => attach.pendingUid, card)}`;
};

function hasFailed({ message }: PendingAttachment): boolean {
  return message.status === 'failed';
}

function foldButton(count: number) {
  const turn = () => {
    unfolded = !unfolded;
    draw();
  };
  return html`<button class="strip-fold upload failed" aria-expanded=${String(unfolded)} @click=${turn}>
    ${t('attachNotUploaded', { n: count })}${icon('down', unfolded ? 'open' : '')}
  </button>`;
}

function card(entry: PendingAttachment) {
  const { message, attach } = entry;
  const uid = attach.pendingUid ?? '';
  const name = textOf(attach.serverFile?.name) || attach.name;
  return html`<article class="attach-card" aria-label=${name} data-uid=${uid}>
    ${thumbnail(attach)}
    <p class="grow">
      <span class="name">${mixedText(name)}</span>
      <span class="meta upload ${message.status}">${ownSentence(stateOf(entry))}</span>
    </p>
    ${mayTryAgain(message) ? html`<button class="tap" aria-label="${t('retry')}: ${name}" @click=${() => retryAttachmentUpload(uid)}>${icon('cycle')}</button>` : nothing}
    <button class="tap" aria-label="${t('attachPreviewRemove')}: ${name}" @click=${() => removePendingAttachment(uid)}>
      ${icon('close')}
    </button>
  </article>`;
}

/** A file goes with the questions of its own conversation alone. In another one its card says where it is. */
function stateOf({ conversation, message }: PendingAttachment): string {
  const state = attachStatusText(message);
  if (conversation === activeConversation()) return state;
  const place = t('attachElsewhere', { title: conversation.title || t('newChat') });
  return message.status === 'uploaded' ? place : `${place} — ${state}`;
}

function thumbnail(attach: PendingAttachment['attach']) {
  if (attach.type.startsWith('image/')) {
    return html`<img class="thumb" src=${shownMedia(attach).address || nothing} alt=${attach.name}>`;
  }
  const ending = attach.name.slice(attach.name.lastIndexOf('.') + 1);
  const isLink = attach.type === LINK_TYPE;
  const badge = isLink || ending.length > 4 ? icon(isLink ? 'link' : 'files') : ending.toUpperCase();
  return html`<span class="thumb" aria-hidden="true">${badge}</span>`;
}

function draw(): void {
  drawHomeStrip('attachPreview');
}

onPendingChange(draw);
