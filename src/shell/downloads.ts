import { registeredDownload, startDownload } from '../store/link-downloads';
import { handToHost, hasNativeSave, saveFileToDevice, saveToDevice } from '../store/save-to-device';
import { t } from './kit/language';
import { toast } from './kit/toast';

const PLAIN_TEXT = 'text/plain;charset=utf-8';

/** Saves a text among the device's downloads and says where. False when it was not saved. */
export function saveText(name: string, text: string): boolean {
  const saved = downloadText(name, text);
  if (saved) downloadSavedToast(name);
  return saved;
}

export function downloadText(name: string, text: string): boolean {
  // A host that answers with nonsense may not save files at all.
  return saveToDevice(name, PLAIN_TEXT, text) ?? startDownload(name, new Blob([text], { type: PLAIN_TEXT }));
}

/** Saves a file among the device's downloads, and says where or that it failed. */
export async function saveFile(name: string, file: Blob): Promise<void> {
  tellOutcome(name, await saveFileToDevice(name, file));
}

/** The host app gives back the address of a download that it could not fetch itself. An address of nobody's says nothing. */
export async function handleBlobDownload(address: string): Promise<void> {
  const download = registeredDownload(address);
  if (!download) return;
  const { filename, blob } = download;
  tellOutcome(filename, (await handToHost(filename, blob))?.ok);
}

export function downloadSavedToast(name: string): void {
  const folder = hasNativeSave() ? 'downloadsFolder' : 'browserDownloads';
  toast(t('downloadSavedName', { name, where: t(folder) }));
}

function tellOutcome(name: string, saved: boolean | undefined): void {
  if (saved) downloadSavedToast(name);
  else toast(t('voiceSaveFailed'));
}
