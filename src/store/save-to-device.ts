import { toBase64 } from '../util/base64';
import { isRecord, parseJson } from '../util/record';

/**
 * Puts a text among the device's downloads as a file. The host app's answer is final when it can save files; else the
 * browser downloads the file, which counts as saved once it has begun.
 */
export function saveToDevice(name: string, type: string, text: string): boolean {
  try {
    const host = window.BexaroNative;
    if (!host?.saveFile) return startDownload(name, new Blob([text], { type }));
    const answer = parseJson(host.saveFile(toBase64(new TextEncoder().encode(text)), name, type));
    return isRecord(answer) && answer.ok === true;
  } catch {
    return false;
  }
}

function startDownload(name: string, file: Blob): true {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(file);
  link.download = name;
  link.hidden = true;
  document.body.append(link);
  link.click();
  setTimeout(() => {
    URL.revokeObjectURL(link.href);
    link.remove();
  }, 500);
  return true;
}
