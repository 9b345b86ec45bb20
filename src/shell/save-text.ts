import { saveToDevice } from '../store/save-to-device';
import { t } from './kit/language';
import { toast } from './kit/toast';

/** Saves a text among the device's downloads and says where. False when it was not saved. */
export function saveText(name: string, text: string): boolean {
  if (!saveToDevice(name, 'text/plain;charset=utf-8', text)) return false;
  const folder = window.BexaroNative?.saveFile ? 'downloadsFolder' : 'browserDownloads';
  toast(t('downloadSavedName', { name, where: t(folder) }));
  return true;
}
