import { html } from 'lit-html';
import { remoteSource } from '../../shell/kit/account/remote-source';
import { arrangedRows } from '../../shell/kit/arranged-rows';
import type { Left } from '../../shell/kit/arrangement';
import { t } from '../../shell/kit/language';
import { answerView } from '../../shell/kit/remote-view';
import { facts } from '../../shell/kit/row-texts';
import { emptyNote, listRow } from '../../shell/kit/rows';
import { currentScreen, redrawScreen } from '../../shell/screens';
import type { TextKey } from '../../shell/strings';
import { accountMark } from '../../store/account';
import { type LibraryFile, libraryList } from '../../store/file-library';
import { formatFileSize } from '../../util/file-size';
import { dockSection, renderDockPanel } from '../dock';
import { deleteEverywhere } from './delete-file';
import { fileDeletion } from './file-deletion';

export type DeviceFile = Omit<LibraryFile, 'blob'>;

/** The files that the device keeps, for every place that lists them. */
export const deviceFiles = remoteSource(libraryList, () => {
  if (dockSection === 'files') renderDockPanel();
  if (currentScreen === 'library' || currentScreen === 'photos') redrawScreen();
});

/** Shows what was just added right below its button, which keeps its place. */
export function showAdded(): Promise<unknown> {
  const sameAccount = accountMark();
  return libraryList().then((files) => sameAccount() && deviceFiles.take(files), deviceFiles.load);
}

const rows = arrangedRows<DeviceFile>(deviceFiles.redraw);
const deletion = fileDeletion({
  remove: deleteEverywhere,
  failed: 'fileCopyLeft',
  redraw: deviceFiles.redraw,
  load: deviceFiles.load,
  mayLeave: rows.mayLeave,
});

/** What a place makes of the files, once they are read. */
export function deviceFilesView(draw: (files: DeviceFile[]) => unknown): unknown {
  if (deviceFiles.isNew) void deviceFiles.load();
  const { reply, failure } = deviceFiles;
  if (!reply && !failure) return html`<p class="meta">${t('librarySub')}</p>`;
  return answerView(deviceFiles, { failed: 'genericFailNote' }, draw);
}

export function isMedium({ type }: DeviceFile): boolean {
  return /^(image|video)\//.test(type);
}

/** One row for each file, the newest first. The same file, added twice on a day, shows once. */
export function fileRows(
  files: DeviceFile[],
  empty: TextKey,
  controls: (file: DeviceFile) => unknown[],
  start?: (file: DeviceFile) => unknown,
) {
  const shown = new Map([...files].reverse().map((file) => [dedupeKey(file), file]));
  const newestFirst = files.filter((file) => shown.get(dedupeKey(file)) === file).reverse();
  return rows.view(
    newestFirst,
    (file, left) => fileRow(file, controls(file), start?.(file), left),
    emptyNote(t(empty)),
  );
}

function dedupeKey({ name, size, addedAt }: DeviceFile): string {
  return `${name}|${size}|${addedAt}`;
}

function fileRow(file: DeviceFile, controls: unknown[], start: unknown, left?: Left) {
  const { name, size, addedAt } = file;
  return listRow({
    title: name,
    details: facts(formatFileSize(size), addedAt),
    start,
    controls: [...controls, deletion.button(file)],
    isLeaving: deletion.isRunning(file),
    left,
  });
}
