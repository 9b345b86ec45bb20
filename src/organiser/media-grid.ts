import { html, nothing } from 'lit-html';
import { ref } from 'lit-html/directives/ref.js';
import { repeat } from 'lit-html/directives/repeat.js';
import { attachBlobUrl, localBlobUrlFor } from '../chat/attachments/file-addresses';
import { openMediaViewer } from '../chat/attachments/media-viewer';
import { icon } from '../shell/kit/icon';
import { t } from '../shell/kit/language';
import { mixedText } from '../shell/kit/mixed-text';
import type { LibraryFile } from '../store/file-library';
import { formatFileSize } from '../util/file-size';
import { renderDockPanel } from './dock';

type Medium = Omit<LibraryFile, 'blob'>;

/** The files whose bytes were asked for, and are there or will never be. */
const settled = new Set<string>();

/** Of many photos only those near the view are read. */
const inView = new IntersectionObserver(
  (tiles) => {
    for (const { target, isIntersecting } of tiles) {
      if (!isIntersecting) continue;
      inView.unobserve(target);
      const id = (target as HTMLElement).dataset.libId ?? '';
      void localBlobUrlFor(id).then(() => {
        settled.add(id);
        renderDockPanel();
      });
    }
  },
  { rootMargin: '100px' },
);

export function mediaGrid(media: Medium[]) {
  return html`<div class="media-grid">${repeat(media, ({ id }) => id, tile)}</div>`;
}

function tile({ id, name, type, size }: Medium) {
  const address = attachBlobUrl(id);
  const isVideo = type.startsWith('video/');
  const watch = (element?: Element) => element && !settled.has(id) && inView.observe(element);
  const view = () => address && openMediaViewer(address, name, isVideo ? 'video' : 'image');
  return html`<figure>
    <button class="media-tile" data-lib-id=${id} aria-label=${name} @click=${view} ${ref(watch)}>
      ${address || settled.has(id) ? nothing : html`<span class="meta">${t('mediaLoading')}</span>`}
      ${address && (isVideo ? html`<video src=${address} muted playsinline preload="metadata"></video>` : html`<img src=${address} alt="">`)}
      ${isVideo ? html`<span class="media-badge">${icon('watch')}</span>` : nothing}
    </button>
    <figcaption class="meta">${mixedText(name)} · <bdi>${formatFileSize(size)}</bdi></figcaption>
  </figure>`;
}
