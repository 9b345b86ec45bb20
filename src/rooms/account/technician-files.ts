/*
 * Shows the files of the account's library in three sections and opens or downloads them. One
 * remote source holds the reply, and the view sorts it by mime type at each drawing. Files kept on
 * the platform are read as bytes, others are opened by their address. Thumbnails fill in lazily: a
 * photo nearing the view is read, its address is put into pictures, and a redraw places it in the
 * image.
 */
import { html, nothing } from 'lit-html';
import { ref } from 'lit-html/directives/ref.js';
import { platformBytes, serverBlobUrlFor } from '../../chat/attachments/file-addresses';
import { openMediaViewer } from '../../chat/attachments/media-viewer';
import type { UploadedFileRef } from '../../platform/upload';
import { saveFile } from '../../shell/downloads';
import { act, KnownFailure } from '../../shell/kit/account/act';
import { remoteSource } from '../../shell/kit/account/remote-source';
import { busy } from '../../shell/kit/busy';
import { t } from '../../shell/kit/language';
import { mixedText } from '../../shell/kit/mixed-text';
import { loadingSign } from '../../shell/kit/remote-view';
import { emptyNote, listRow, rowButton, rowList } from '../../shell/kit/rows';
import { toast } from '../../shell/kit/toast';
import { openAddress } from '../../shell/open-address';
import { redrawScreen } from '../../shell/screens';
import type { TextKey } from '../../shell/strings';
import { onAccountChange } from '../../store/account';
import { textOf } from '../../util/text';

const source = remoteSource(() => window.BexaroPlatform?.fetchVorlaFiles(), redrawScreen);
/**
 * Keyed by file id, so only the button of the file being downloaded shows as running.
 */
const downloading = busy(redrawScreen);
/** The pictures whose bytes were read, by their file. */
const pictures = new Map<string, string>();
// The addresses belong to the account that read them, so none may be shown to the next one.
onAccountChange(() => pictures.clear());

/** The diagrams, documents and photos in the account's library. */
export const technicianFiles = {
  // Waits for the source to settle, then tells a failure by toast, since the sections themselves
  // have no words for it.
  async load(): Promise<void> {
    await source.load();
    if (source.failure) toast(t('techFailed'));
  },
  view: () => {
    const files = source.reply;
    // The same images feed two sections, diagrams as plain rows and photos with thumbnails. A file
    // that is neither an image nor a PDF appears in no section.
    const images = files?.filter(({ mime }) => textOf(mime).startsWith('image/'));
    const documents = files?.filter(({ mime }) => mime === 'application/pdf');
    return html`<p class="meta">${t('techSub')} ${t('techSentOnly')}</p>
      ${section('techDiagrams', 'techEmptyDiagrams', images)}
      ${section('techDocs', 'techEmptyDocs', documents)}
      ${section('techPhotosTitle', 'techEmptyPhotos', images, thumbnail)}`;
  },
};

function section(
  title: TextKey,
  empty: TextKey,
  files?: UploadedFileRef[],
  start?: (file: UploadedFileRef) => unknown,
) {
  // Missing files mean that no reply is there, so the section shows the loading sign or stays
  // blank. An empty array is a real answer and gets the empty note.
  const none = source.isLoading ? loadingSign() : nothing;
  const rows = files?.length ? rowList(files, (file) => fileRow(file, start)) : emptyNote(t(empty));
  return html`<h3>${t(title)}</h3><div id=${title}>${files ? rows : none}</div>`;
}

function fileRow(file: UploadedFileRef, start?: (file: UploadedFileRef) => unknown) {
  // The download button is left out for rows with a thumbnail and for files that lie elsewhere.
  return listRow({
    title: html`<button class="quiet" @click=${() => open(file)}>${mixedText(file.name)}</button>`,
    start: start?.(file),
    controls:
      isOnPlatform(file) && !start
        ? rowButton(t('techDownload'), () => download(file), { running: downloading.isRunning(file.id), of: file.name })
        : undefined,
  });
}

/** The bytes lie behind the session; any other address leads elsewhere. */
function isOnPlatform({ url }: UploadedFileRef): boolean {
  return textOf(url).startsWith('/vorla-files/');
}

/**
 * Chooses by place, then by type: an outside address is opened, a platform image goes to the
 * viewer, and any other platform file is downloaded. An outside file without an address does
 * nothing.
 */
async function open(file: UploadedFileRef): Promise<void> {
  if (!isOnPlatform(file)) {
    if (file.url && !openAddress(file.url)) toast(t('techFailed'));
  } else if (file.mime.startsWith('image/')) {
    // A copy goes in, so fields set on it don't reach the file in the loaded reply.
    const address = await serverBlobUrlFor({ ...file });
    if (address) openMediaViewer(address, file.name, 'image');
    else toast(t('techFailed'));
  } else download(file);
}

function download(file: UploadedFileRef): void {
  void act(downloading, {
    key: file.id,
    send: async () => {
      // No bytes becomes a KnownFailure, which keeps act from going on to save an empty file.
      const bytes = await platformBytes({ ...file });
      if (!bytes) throw new KnownFailure('techFailed');
      await saveFile(file.name || 'file', bytes);
    },
    failed: 'techFailed',
  });
}

/** Of many photos only those near the view are read. */
const inView = new IntersectionObserver(
  (seen) => {
    for (const { target, isIntersecting } of seen) {
      if (!isIntersecting) continue;
      // One sighting is enough; without this, scrolling back and forth would start the same read
      // again.
      inView.unobserve(target);
      // The id in the page is text, so the file's own id is turned into text before comparing.
      const file = source.reply?.find(({ id }) => String(id) === (target as HTMLElement).dataset.fileId);
      if (file) void showPicture(file);
    }
  },
  { rootMargin: '100px' },
);

/**
 * Reads one photo for its thumbnail. A photo that can't be read keeps its empty image without any
 * toast, as nobody asked for it by a click.
 */
async function showPicture(file: UploadedFileRef): Promise<void> {
  const address = await serverBlobUrlFor({ ...file });
  if (!address) return;
  pictures.set(file.id, address);
  redrawScreen();
}

function thumbnail(file: UploadedFileRef) {
  const address = pictures.get(file.id);
  // Lit calls a ref with undefined when the element goes, hence the first check. The function is
  // new at each drawing, so it is called again each time: observing twice is harmless, and a photo
  // with no address yet gets another chance.
  const watch = (element?: Element) => element && !address && isOnPlatform(file) && inView.observe(element);
  return html`<img class="thumbnail" data-file-id=${file.id} src=${address ?? nothing} alt=${file.name} ${ref(watch)}>`;
}
