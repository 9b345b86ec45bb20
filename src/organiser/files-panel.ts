import { html } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import { onPendingChange } from '../chat/attachments/pending-attachments';
import { openAttachment } from '../chat/attachments/save-attachment';
import { refreshSessionFiles } from '../chat/attachments/session-files';
import type { UploadedFileRef } from '../platform/upload';
import { confirmDelete } from '../shell/kit/dialogs';
import { t } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import { remoteSource } from '../shell/kit/remote-source';
import { remoteView } from '../shell/kit/remote-view';
import { deleteButton, emptyNote, listRow, rowButton } from '../shell/kit/rows';
import { tabs } from '../shell/kit/tabs';
import { toast } from '../shell/kit/toast';
import { type LibraryFile, libraryDelete, libraryList } from '../store/file-library';
import { formatFileSize } from '../util/file-size';
import { dockSection, panels, renderDockPanel } from './dock';
import { mediaGrid } from './media-grid';
import { accountPins, localPinFor } from './space-pins';
import { pinButton, spaceView } from './space-view';

export type DeviceFile = Omit<LibraryFile, 'blob'>;

const dockFilesTab = tabs({ files: 'filesTab', media: 'mediaTab', space: 'spaceTab' }, renderDockPanel);
const deviceFiles = remoteSource(libraryList, renderDockPanel);
const sessionFiles = remoteView({
  read: refreshSessionFiles,
  content: sessionRows,
  guestNote: 'attachNeedLogin',
  failed: 'sessionFilesFailed',
  redraw: renderDockPanel,
});

panels.files.onOpen = () => {
  void deviceFiles.load();
  void sessionFiles.load();
  void accountPins.load();
};
panels.files.content = () => html`
  ${dockFilesTab.bar()}
  ${dockFilesTab.current === 'space' ? html`<h3>${t('spaceTab')}</h3>${spaceView()}` : filesView()}`;

// An upload from here takes the way of every attachment.
onPendingChange(() => {
  if (dockSection === 'files') panels.files.onOpen?.();
});

function filesView() {
  return html`
    <button class="btn main wide" @click=${() => byId('attachInput').click()}>${t('dockUploadFile')}</button>
    ${deviceView()}
    <h3>${t('sessionFiles')}</h3>
    ${sessionFiles.view()}`;
}

function deviceView() {
  if (deviceFiles.isNew) void deviceFiles.load();
  const { reply, failure } = deviceFiles;
  if (!reply) return failure ? emptyNote(t('noFiles')) : html`<p class="meta">${t('librarySub')}</p>`;
  if (dockFilesTab.current === 'media') {
    const media = reply.filter(({ type }) => /^(image|video)\//.test(type));
    return media.length ? mediaGrid(media) : emptyNote(t('noMedia'));
  }
  const files = withoutRepeats(reply);
  return files.length
    ? html`<div class="rows">${repeat(files, ({ id }) => id, deviceRow)}</div>`
    : emptyNote(t('noFiles'));
}

/** The same file, added twice on a day, shows once. */
export function withoutRepeats(files: DeviceFile[]): DeviceFile[] {
  const keys = files.map(({ name, size, addedAt }) => `${name}|${size}|${addedAt}`);
  return files.filter((_, place) => keys.indexOf(keys[place] ?? '') === place);
}

function deviceRow({ id, name, size, addedAt }: DeviceFile) {
  return listRow({
    title: name,
    details: `${formatFileSize(size)} · ${addedAt}`,
    controls: [
      rowButton(t('openFile'), () => openAttachment(id, '')),
      pinButton('localfile', id, name, localPinFor('localfile', id) !== undefined),
      deleteButton(name, () => dropFile(id)),
    ],
  });
}

async function dropFile(id: string): Promise<void> {
  if (!(await confirmDelete())) return;
  const isGone = await libraryDelete(id).catch(() => false);
  if (isGone) toast(t('fileDeleted'));
  await deviceFiles.load();
}

function sessionRows(files: UploadedFileRef[]) {
  return files.length ? html`<div class="rows">${files.map(sessionRow)}</div>` : emptyNote(t('noFiles'));
}

function sessionRow({ id, name, mime, size }: UploadedFileRef) {
  return listRow({
    title: name,
    details: `${mime} · ${formatFileSize(size)}`,
    controls: [
      rowButton(t('downloadFile'), () => openAttachment('', String(id))),
      pinButton('file', id, name, localPinFor('file', id) !== undefined),
    ],
  });
}
