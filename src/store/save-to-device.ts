import { fileToBase64, toBase64 } from '../util/base64';
import { isRecord, parseJson } from '../util/record';

/**
 * Puts a text among the device's downloads as a file. The host app's answer is final when it can save files; else the
 * browser downloads the file, which counts as saved once it has begun.
 */
export function saveToDevice(name: string, type: string, text: string): boolean {
  try {
    if (!window.BexaroNative?.saveFile) return startDownload(name, new Blob([text], { type }));
    return saveByHost(toBase64(new TextEncoder().encode(text)), name, type);
  } catch {
    return false;
  }
}

/** The same for a file of any kind, which takes its time to be read. */
export async function saveFileToDevice(name: string, file: Blob): Promise<boolean> {
  try {
    if (!window.BexaroNative?.saveFile) return startDownload(name, file);
    return saveByHost(await fileToBase64(file), name, file.type || 'application/octet-stream');
  } catch {
    return false;
  }
}

function saveByHost(base64: string, name: string, type: string): boolean {
  const answer = parseJson(window.BexaroNative?.saveFile?.(base64, name, type) ?? '');
  return isRecord(answer) && answer.ok === true;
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
