import { html, nothing, render } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import { icon } from '../../shell/kit/icon';
import { t } from '../../shell/kit/language';
import { mixedText, ownSentence } from '../../shell/kit/mixed-text';
import { byId } from '../../shell/kit/page';
import { onRedraw } from '../../shell/redraw';
import { textOf } from '../../util/text';
import { attachStatusText, LINK_TYPE } from './attachment-view';
import { onPendingChange, type PendingAttachment, pendingAttachments } from './pending-attachments';
import { shownMedia } from './shown-media';
import { removePendingAttachment, retryAttachmentUpload } from './uploads';

/** Shows above the composer what was attached and waits for a turn. */
export function renderAttachPreview(): void {
  render(
    repeat(pendingAttachments, ({ attach }) => attach.pendingUid, card),
    byId('attachPreview'),
  );
}

function card({ message, attach }: PendingAttachment) {
  const uid = attach.pendingUid ?? '';
  const failed = message.status === 'failed';
  return html`<div class="attach-card" data-uid=${uid}>
    ${thumbnail(attach)}
    <p class="grow">
      <span class="name">${mixedText(textOf(attach.serverFile?.name) || attach.name)}</span>
      <span class="meta upload ${message.status}">${ownSentence(attachStatusText(message))}</span>
    </p>
    ${failed ? html`<button class="tap" aria-label=${t('retry')} @click=${() => retryAttachmentUpload(uid)}>${icon('cycle')}</button>` : nothing}
    <button class="tap" aria-label=${t('attachPreviewRemove')} @click=${() => removePendingAttachment(uid)}>
      ${icon('close')}
    </button>
  </div>`;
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

onPendingChange(renderAttachPreview);
onRedraw(renderAttachPreview);
