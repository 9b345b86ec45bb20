/*
 * Turns a message's attachment into lit-html templates: the medium, link or file itself, the line
 * on its upload, and the retry button. The attachment's type picks the shape, and a picture or
 * video that can't be shown in place falls back to the file chip. Nothing is remembered here:
 * which address a medium has, and whether loading it failed, is asked of shownMedia at each
 * drawing. File chips and the retry button carry ids in data attributes and no handler of their
 * own, while links and media handle their events here.
 */
import { html, nothing } from 'lit-html';
import { ref } from 'lit-html/directives/ref.js';
import { readableReason } from '../../shell/kit/failure-text';
import { type IconName, icon } from '../../shell/kit/icon';
import { t } from '../../shell/kit/language';
import { mixedText, ownSentence } from '../../shell/kit/mixed-text';
import { openAddress, platformAddress } from '../../shell/open-address';
import type { TextKey } from '../../shell/strings';
import type { ChatMessage, MessageAttachmentRef } from '../../store/app-state';
import { textOf } from '../../util/text';
import { onMediaFailure, pictureInView, shownMedia } from './shown-media';

export const LINK_TYPE = 'text/uri-list';

/**
 * A status without an entry gives an empty text in attachStatusText, and uploadLine then draws no
 * line at all.
 */
const UPLOAD_STATES = new Map<ChatMessage['status'], TextKey>([
  ['local', 'attachLocalNote'],
  ['uploading', 'attachUploading'],
  ['uploaded', 'attachUploaded'],
  ['failed', 'attachUploadFailed'],
  ['need-login', 'attachNeedLogin'],
]);

/** The picture, the video, the link or the file that a message stands for. */
export function attachmentView(attach: MessageAttachmentRef) {
  // The type noted with the attachment wins; the platform's mime counts where that is missing or
  // empty.
  const { type, serverFile } = attach;
  return html`<div class="m-attach">${viewOf(attach, type || textOf(serverFile?.mime))}</div>`;
}

function viewOf(attach: MessageAttachmentRef, kind: string) {
  if (/^(image|video)\//.test(kind)) return mediaView(attach, kind.startsWith('image/'));
  return kind === LINK_TYPE ? linkChip(attach) : chip('files', attach.name, sizeLabel(attach.size), attach);
}

/** How the upload fares, below the message. */
export function uploadLine(message: ChatMessage) {
  const { status, attach } = message;
  // Must come before the general text, which would otherwise report a plain failure and not say
  // that the time for a retry is over.
  if (status === 'failed' && attach?.retryExpired) return line(t('attachRetryExpired'), 'failed');
  // Deleted since.
  if (status === 'uploaded' && !attach?.serverFile) return nothing;
  const text = attachStatusText(message);
  return text ? line(text, status) : nothing;
}

/** Nothing where trying again is of no use. */
export function retryButton(message: ChatMessage) {
  if (!mayTryAgain(message)) return undefined;
  return html`<button class="quiet" data-retry-attach=${message.attach?.pendingUid}>${t('retry')}</button>`;
}

export function mayTryAgain({ status, attach }: ChatMessage): boolean {
  return status === 'failed' && attach?.pendingUid !== undefined && !attach.retryExpired && !attach.refused;
}

/** The state of an upload, and why it failed where that is known. */
export function attachStatusText({ status, errorDetail }: ChatMessage): string {
  const key = UPLOAD_STATES.get(status);
  if (!key) return '';
  // An errorDetail left over from an earlier try stays unseen under any status but failed.
  return status === 'failed' && errorDetail ? `${t(key)} — ${readableReason(errorDetail)}` : t(key);
}

function line(text: string, look = '') {
  return html`<p class="meta upload ${look}">${ownSentence(text)}</p>`;
}

/** Its element stays through every redraw, so a video plays on. */
function mediaView(attach: MessageAttachmentRef, isPicture: boolean) {
  const { name, libraryId, serverFile } = attach;
  // This chip gets no attachment, so it carries no ids. The chips further down pass it on, and a
  // tap there can still save the file.
  if (!libraryId && !serverFile) return chip('files', name, t('attachNoSource'));
  const { address, isElsewhere, failed } = shownMedia(attach);
  if (failed) return chip('files', name, t('attachLoadFailed'), attach);
  // Nobody has asked for so much.
  if (isElsewhere && !isPicture) return chip('files', name, sizeLabel(attach.size), attach);
  // An attribute set to nothing is left out by lit-html, so the element has no src at all until
  // there is an address.
  const source = address || nothing;
  const device = libraryId || nothing;
  const platform = serverFile?.id ?? nothing;
  const tried = isElsewhere ? '1' : nothing;
  const onError = () => onMediaFailure(attach);
  // The media element is drawn even without an address, with the loading line after it. When the
  // address comes, the same template only gains its src. Where the medium is elsewhere, the
  // loading line is also what pictureInView gets as its element; videos from elsewhere have
  // already become chips above.
  return html`${
    isPicture
      ? html`<img src=${source} alt=${name} data-lib-id=${device} data-server-id=${platform}
          data-fail-bound="1" data-fallback-tried=${tried} @error=${onError}>`
      : html`<video src=${source} aria-label=${name} controls playsinline data-lib-id=${device} data-server-id=${platform}
          data-fail-bound="1" data-fallback-tried=${tried} @error=${onError}></video>`
  }${address ? nothing : html`<p class="meta m-attach-loading" ${isElsewhere ? ref(pictureInView(attach)) : nothing}>${t('attachLoading')}</p>`}`;
}

/** A tap saves the file, from whichever copy there is; without any, it does nothing. */
function chip(look: IconName, name: string, more: string, copies?: MessageAttachmentRef) {
  return html`<button
    class="attach-chip"
    data-attach-id=${copies ? (copies.libraryId ?? '') : nothing}
    data-server-id=${copies?.serverFile?.id ?? nothing}
  >${icon(look)}<span>${mixedText(name)} · <bdi>${more}</bdi></span></button>`;
}

function linkChip({ name, serverFile }: MessageAttachmentRef) {
  // The platform's address comes first; until there is one, the attachment's name serves as the
  // address.
  const target = platformAddress(textOf(serverFile?.url) || name);
  const label = textOf(serverFile?.name) || name;
  const open = (event: Event) => {
    // The browser follows the href itself unless openAddress reports that it has dealt with the
    // address.
    if (openAddress(target)) event.preventDefault();
  };
  return html`<a class="attach-chip" href=${target ?? nothing} target="_blank" rel="noopener noreferrer" @click=${open}>
    ${icon('link')}<span>${mixedText(label)}</span>
  </a>`;
}

function sizeLabel(size: number): string {
  // Exactly 1024 still reads "1024 B", 1536 is rounded to "2 KB", and a size that is missing or
  // not a number reads "0 B".
  return size > 1024 ? `${Math.round(size / 1024)} KB` : `${size || 0} B`;
}
