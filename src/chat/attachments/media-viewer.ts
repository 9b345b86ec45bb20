/*
 * Shows one picture or video in a layer over the page, with buttons to close it, to play and pause
 * a video, and to save the file. The variable open holds the whole state: opening fills it, draw
 * renders from it, media events change its state and draw again, and closing empties it. While the
 * layer stands, the page behind is inert, and closing gives the focus back to where it was.
 * Closing also happens through the back button's layers and on a change of account.
 */
import { html, nothing, render } from 'lit-html';
import { layers } from '../../shell/back-button';
import { saveFile } from '../../shell/downloads';
import { busy } from '../../shell/kit/busy';
import { icon } from '../../shell/kit/icon';
import { t } from '../../shell/kit/language';
import { mixedText } from '../../shell/kit/mixed-text';
import { byId } from '../../shell/kit/page';
import { toast } from '../../shell/kit/toast';
import { openForeignFile } from '../../shell/open-address';
import { onAccountChange } from '../../store/account';
import { fromBase64 } from '../../util/base64';

/**
 * Finds the ending before a query or fragment too: "clip.mp4?x=1" is a video, "clip.mp4x" is not.
 */
const VIDEO_NAME = /\.(mp4|webm|mov|m4v)(?:[?#]|$)/i;

interface Viewer {
  layer: HTMLElement;
  source: string;
  label: string;
  isVideo: boolean;
  state: 'loading' | 'shown' | 'failed';
  returnFocusTo: Element | null;
}

let open: Viewer | undefined;
const saving = busy(draw);

/** Shows a picture or a video over the whole screen. */
export function openMediaViewer(source: string, label: string, kind?: 'video' | 'image'): void {
  // Closes an earlier viewer first. That gives the focus back to the page, so the element noted
  // below is not a button of a layer that has gone.
  closeMediaViewer();
  const layer = document.createElement('div');
  layer.id = 'mediaViewer';
  layer.role = 'dialog';
  layer.ariaModal = 'true';
  layer.ariaLabel = label;
  layer.addEventListener('click', ({ target }) => {
    // Only a tap on the bare layer closes it; one on the medium or a button has another target.
    if (target === layer) closeMediaViewer();
  });
  const isVideo = kind ? kind === 'video' : [source, label].some((name) => VIDEO_NAME.test(name));
  // The focused element has to be noted before the page turns inert and the close button takes the
  // focus.
  open = { layer, source, label, isVideo, state: 'loading', returnFocusTo: document.activeElement };
  // Drawn before the focus is set, as the close button does not exist until then.
  draw();
  document.body.append(layer);
  byId('page').inert = true;
  layer.querySelector('button')?.focus();
  if (isVideo) play();
}

/** False when it was not open. */
export function closeMediaViewer(): boolean {
  if (!open) return false;
  const { layer, returnFocusTo } = open;
  // Emptied first, so that late media events and redraws find nothing open.
  open = undefined;
  layer.remove();
  // A dialog that is still open keeps the page inert.
  byId('page').inert = document.querySelector('.modal-wrap') !== null;
  // Only after inert is lifted, since an element inside an inert page can't take the focus.
  if (returnFocusTo instanceof HTMLElement) returnFocusTo.focus({ preventScroll: true });
  return true;
}

function draw(): void {
  if (!open) return;
  const { layer, source, label, isVideo, state } = open;
  const reached = (reachedState: Viewer['state']) => () => {
    // An event of a medium whose viewer was closed or replaced must not change the state of the
    // one open now.
    if (open?.layer !== layer) return;
    open.state = reachedState;
    draw();
  };
  const [shown, failed] = [reached('shown'), reached('failed')];
  render(
    html`
      <button class="tap media-viewer-x" aria-label=${t('close')} @click=${closeMediaViewer}>${icon('close')}</button>
      ${state === 'loading' ? html`<p class="media-viewer-loading">${t('mediaLoading')}</p>` : nothing}
      ${
        isVideo
          ? html`<video src=${source} data-media-kind="video" controls playsinline
              @loadeddata=${shown} @canplay=${shown} @error=${failed}></video>`
          : html`<img src=${source} alt=${label} data-media-kind="image" @load=${shown} @error=${failed}>`
      }
      ${state === 'failed' ? html`<p class="media-viewer-failed">${mixedText(label)} · ${t('attachLoadFailed')}</p>` : nothing}
      <div class="buttons media-viewer-controls">
        ${
          isVideo
            ? html`<button class="btn main" data-media-play="1" @click=${play}>${t('mediaPlay')}</button>
              <button class="btn" data-media-pause="1" @click=${() => video()?.pause()}>${t('mediaPause')}</button>`
            : nothing
        }
        <button class="btn" aria-disabled=${String(saving.isRunning())} @click=${save}>${t('downloadFile')}</button>
      </div>`,
    layer,
  );
}

function video(): HTMLVideoElement | null | undefined {
  return open?.layer.querySelector('video');
}

/** The browser may refuse to play without a tap. */
function play(): void {
  video()
    ?.play()
    .catch(() => {});
}

function save(): void {
  // Kept for the whole saving, which goes on with this medium even if the viewer is closed or
  // another opened meanwhile.
  const viewer = open;
  if (!viewer || openForeignFile(viewer.source)) return;
  void saving.run(async () => {
    const bytes = await bytesAt(viewer.source).catch(() => undefined);
    if (bytes) await saveFile(fileName(viewer.label, bytes.type), bytes);
    else toast(t('attachLoadFailed'));
  });
}

/** What the page holds itself, or a medium that the platform made. */
async function bytesAt(source: string): Promise<Blob | undefined> {
  // These addresses are read within the page; any other is asked of the platform, and without one
  // the result is undefined, which save reports as failed.
  if (/^(blob|data):/.test(source)) return (await fetch(source)).blob();
  const answer = await window.BexaroPlatform?.fetchFileBytes(source);
  return answer && new Blob([fromBase64(answer.base64)], { type: answer.mime });
}

/** A generated picture has a label and no file name. */
function fileName(label: string, type: string): string {
  // "A cat" with image/svg+xml becomes "A cat.svg", an empty label with image/png
  // "attachment.png", and "cat.jpg" stays as it is.
  return /\.\w{2,5}$/.test(label) ? label : `${label || 'attachment'}.${type.replace(/^.*\/|[+;].*$/g, '')}`;
}

layers.viewer = closeMediaViewer;
// What one account had open must not stay on the screen for the next.
onAccountChange(closeMediaViewer);
