import { isRecord, parseJson } from '../util/record';
import { t } from './kit/language';
import { toast } from './kit/toast';

const TYPE = 'text/plain;charset=utf-8';

/** Saves a text among the device's downloads and says where. False when it was not saved. */
export function saveText(name: string, text: string): boolean {
  const host = window.BexaroNative;
  try {
    if (host?.saveFile) {
      const answer = parseJson(host.saveFile(toBase64(text), name, TYPE));
      if (!isRecord(answer) || answer.ok !== true) return false;
    } else downloadLink(name, text);
  } catch {
    return false;
  }
  toast(t('downloadSavedName', { name, where: t(host?.saveFile ? 'downloadsFolder' : 'browserDownloads') }));
  return true;
}

function toBase64(text: string): string {
  return btoa(Array.from(new TextEncoder().encode(text), (byte) => String.fromCharCode(byte)).join(''));
}

function downloadLink(name: string, text: string): void {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(new Blob([text], { type: TYPE }));
  link.download = name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), 500);
}
