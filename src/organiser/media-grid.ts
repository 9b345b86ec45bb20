import { html, nothing } from 'lit-html';
import { ref } from 'lit-html/directives/ref.js';
import { repeat } from 'lit-html/directives/repeat.js';
import { attachBlobUrl, localBlobUrlFor } from '../chat/attachments/file-addresses';
import { openMediaViewer } from '../chat/attachments/media-viewer';
import { icon } from '../shell/kit/icon';
import { t } from '../shell/kit/language';
import { mixedText } from '../shell/kit/mixed-text';
import { formatFileSize } from '../util/file-size';
import { type DeviceFile, deviceFiles } from './library/device-files';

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
        deviceFiles.redraw();
      });
    }
  },
  { rootMargin: '100px' },
);

export function mediaGrid(media: DeviceFile[]) {
  return html`<div class="media-grid">${repeat(media, ({ id }) => id, tile)}</div>`;
}

function tile(file: DeviceFile) {
  return html`<figure>
    ${mediaTile(file)}
    <figcaption class="meta">${mixedText(file.name)} · <bdi>${formatFileSize(file.size)}</bdi></figcaption>
  </figure>`;
}

/** The small picture of a photo or video. A tap shows it whole. */
export function mediaTile({ id, name, type }: DeviceFile) {
  const address = attachBlobUrl(id);
  const isVideo = type.startsWith('video/');
  const watch = (element?: Element) => element && !settled.has(id) && inView.observe(element);
  const view = () => address && openMediaViewer(address, name, isVideo ? 'video' : 'image');
  return html`<button class="media-tile" data-lib-id=${id} aria-label=${name} @click=${view} ${ref(watch)}>
    ${address || settled.has(id) ? nothing : html`<span class="meta">${t('mediaLoading')}</span>`}
    ${address && (isVideo ? html`<video src=${address} muted playsinline preload="metadata"></video>` : html`<img src=${address} alt="">`)}
    ${isVideo ? html`<span class="media-badge">${icon('watch')}</span>` : nothing}
  </button>`;
}
