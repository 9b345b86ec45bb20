import { saveFileToDevice, saveToDevice } from '../store/save-to-device';
import { t } from './kit/language';
import { toast } from './kit/toast';

/** Saves a text among the device's downloads and says where. False when it was not saved. */
export function saveText(name: string, text: string): boolean {
  const saved = saveToDevice(name, 'text/plain;charset=utf-8', text);
  if (saved) tellWhere(name);
  return saved;
}

/** Saves a file among the device's downloads, and says where or that it failed. */
export async function saveFile(name: string, file: Blob): Promise<void> {
  if (await saveFileToDevice(name, file)) tellWhere(name);
  else toast(t('voiceSaveFailed'));
}

function tellWhere(name: string): void {
  const folder = window.BexaroNative?.saveFile ? 'downloadsFolder' : 'browserDownloads';
  toast(t('downloadSavedName', { name, where: t(folder) }));
}
