import { html } from 'lit-html';
import { onPendingChange } from '../chat/attachments/pending-attachments';
import { openAttachment } from '../chat/attachments/save-attachment';
import { refreshSessionFiles } from '../chat/attachments/session-files';
import type { UploadedFileRef } from '../platform/upload';
import { comesBack } from '../shell/kit/account/opening-reads';
import { arrangedRows } from '../shell/kit/arranged-rows';
import type { Left } from '../shell/kit/arrangement';
import { t } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import { remoteView } from '../shell/kit/remote-view';
import { facts } from '../shell/kit/row-texts';
import { emptyNote, listRow, rowButton } from '../shell/kit/rows';
import { tabs } from '../shell/kit/tabs';
import { touchMark } from '../shell/kit/touch-mark';
import { formatFileSize } from '../util/file-size';
import { dockSection, panels, renderDockPanel } from './dock';
import { deleteFromAccount } from './library/delete-file';
import { type DeviceFile, deviceFiles, deviceFilesView, fileRows, isMedium, showAdded } from './library/device-files';
import { fileDeletion } from './library/file-deletion';
import { mediaGrid } from './media-grid';
import { accountPins, localPinFor } from './space-pins';
import { pinButton, spaceView } from './space-view';

const dockFilesTab = tabs({ files: 'filesTab', media: 'mediaTab', space: 'spaceTab' }, renderDockPanel);
const sessionFiles = remoteView({
  read() {
    const isBack = comesBack();
    return refreshSessionFiles().catch((error: unknown) => {
      // An older list could name files that are gone. Who comes back before the network keeps it until the second try.
      if (!isBack) sessionFiles.source.forget();
      throw error;
    });
  },
  content: sessionRows,
  guestNote: 'attachNeedLogin',
  failed: 'sessionFilesFailed',
  loading: 'loadingSessionFiles',
  redraw: renderDockPanel,
});
const accountRows = arrangedRows<UploadedFileRef>(renderDockPanel);
const deletion = fileDeletion<UploadedFileRef>({
  remove: deleteFromAccount,
  failed: 'accountFileLeft',
  redraw: renderDockPanel,
  load: sessionFiles.load,
  mayLeave: accountRows.mayLeave,
});

panels.files.onOpen = () => {
  void deviceFiles.load();
  void sessionFiles.load();
  void accountPins.load();
};
panels.files.content = () => html`
  ${dockFilesTab.bar()}
  ${dockFilesTab.current === 'space' ? html`<h3>${t('spaceTab')}</h3>${spaceView()}` : filesView()}`;

let isStillHere = () => false;

// An upload from here takes the way of every attachment.
function pickFile(): void {
  isStillHere = touchMark();
  byId('attachInput').click();
}
onPendingChange(() => {
  if (dockSection !== 'files') return;
  void (isStillHere() ? showAdded() : deviceFiles.load());
  void sessionFiles.load();
});

function filesView() {
  return html`
    <button class="btn main wide" @click=${pickFile}>${t('dockUploadFile')}</button>
    ${deviceFilesView(drawDeviceFiles)}
    <h3>${t('sessionFiles')}</h3>
    ${sessionFiles.view()}`;
}

function drawDeviceFiles(files: DeviceFile[]) {
  if (dockFilesTab.current === 'files') return fileRows(files, 'noFiles', deviceButtons);
  const media = files.filter(isMedium).reverse();
  return media.length ? mediaGrid(media) : emptyNote(t('noMedia'));
}

function deviceButtons({ id, name }: DeviceFile) {
  return [
    rowButton(t('openFile'), () => openAttachment(id, ''), { of: name }),
    pinButton('localfile', id, name, localPinFor('localfile', id) !== undefined),
  ];
}

function sessionRows(files: UploadedFileRef[]): unknown {
  return accountRows.view(files, sessionRow, emptyNote(t('noFiles')));
}

function sessionRow(file: UploadedFileRef, left?: Left) {
  const { id, name, mime, size } = file;
  return listRow({
    title: name,
    details: facts(mime, formatFileSize(size)),
    controls: [
      rowButton(t('downloadFile'), () => openAttachment('', String(id)), { of: name }),
      pinButton('file', id, name, localPinFor('file', id) !== undefined),
      deletion.button(file),
    ],
    isLeaving: deletion.isRunning(file),
    left,
  });
}
