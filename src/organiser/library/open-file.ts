import { downloadSavedToast, saveFile } from '../../shell/downloads';
import { busy } from '../../shell/kit/busy';
import { t } from '../../shell/kit/language';
import { rowButton } from '../../shell/kit/rows';
import { toast } from '../../shell/kit/toast';
import { libraryGet } from '../../store/file-library';
import { registerBlobDownload } from '../../store/link-downloads';
import { handToHost, hasNativeSave } from '../../store/save-to-device';
import { isHarmlessInBrowser } from '../../util/media-type';
import { quietly } from '../../util/quietly';
import { type DeviceFile, deviceFiles } from './device-files';

const OPEN_MS = 60_000;

/** A long film takes its time, and a second tap would save it twice. */
const task = busy(deviceFiles.redraw);

/** What the library and the photos offer for a file. */
export function fileButtons({ id, name }: DeviceFile): unknown[] {
  const running = task.isRunning(id);
  const withContent = (use: (name: string, content: Blob) => Promise<void>) =>
    task.run(async () => {
      const file = await libraryGet(id).catch(() => null);
      if (file?.blob) await use(file.name, file.blob);
    }, id);
  return [
    rowButton(t('openFile'), () => withContent(openFile), { running, of: name }),
    rowButton(t('downloadFile'), () => withContent(saveFile), { running, of: name }),
  ];
}

/** The device's own viewer shows what the host app has saved; a browser shows what does no harm there. */
async function openFile(name: string, content: Blob): Promise<void> {
  if (hasNativeSave()) await openByHost(name, content);
  else if (isHarmlessInBrowser(content.type)) openInWindow(name, content);
  else await saveFile(name, content);
}

async function openByHost(name: string, content: Blob): Promise<void> {
  const saved = await handToHost(name, content);
  if (!saved?.ok || !saved.uri) {
    toast(t('voiceSaveFailed'));
    return;
  }
  // Where no app of the device shows such files, this is all that happens.
  downloadSavedToast(name);
  quietly(() => window.BexaroNative?.openFile?.(saved.uri));
}

function openInWindow(name: string, content: Blob): void {
  const address = URL.createObjectURL(content);
  registerBlobDownload(address, content, name);
  window.open(address, '_blank', 'noopener');
  setTimeout(() => URL.revokeObjectURL(address), OPEN_MS);
}
