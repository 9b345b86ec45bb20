import { fileToBase64, toBase64 } from '../util/base64';
import { isRecord, parseJson } from '../util/record';
import { textOf } from '../util/text';
import { startDownload } from './link-downloads';

/** What the host app says of a file that it was given to save. */
export interface SaveFileResult {
  ok: boolean;
  /** Names the saved file to the host's `openFile`; empty without one. */
  uri: string;
}

const REFUSED: SaveFileResult = { ok: false, uri: '' };

export function hasNativeSave(): boolean {
  return typeof window.BexaroNative?.saveFile === 'function';
}

/** Lets the host app save a file. Nothing without such a host, and when its answer can't be read. */
export function saveViaBridge(base64: string, name: string, type: string): SaveFileResult | undefined {
  if (!hasNativeSave()) return undefined;
  try {
    const text = window.BexaroNative?.saveFile?.(base64, name, type || 'application/octet-stream');
    const answer = text ? parseJson(text) : REFUSED;
    return isRecord(answer) ? { ok: answer.ok === true, uri: textOf(answer.uri) } : undefined;
  } catch {
    return REFUSED;
  }
}

/**
 * Puts a text among the device's downloads as a file, and tells whether it is there. The host app's answer is final when
 * it can save files, and undefined when it can't be read; else the browser downloads the file, which counts as saved
 * once it has begun.
 */
export function saveToDevice(name: string, type: string, text: string): boolean | undefined {
  if (!hasNativeSave()) return startDownload(name, new Blob([text], { type }));
  return saveViaBridge(toBase64(new TextEncoder().encode(text)), name, type)?.ok;
}

/** The same for a file of any kind, which takes its time to be read. */
export async function saveFileToDevice(name: string, file: Blob): Promise<boolean> {
  if (!hasNativeSave()) return startDownload(name, file);
  return (await handToHost(name, file))?.ok ?? false;
}

/** Lets the host app save a file of any kind. One that can't be read is not saved. */
export async function handToHost(name: string, file: Blob): Promise<SaveFileResult | undefined> {
  try {
    return saveViaBridge(await fileToBase64(file), name, file.type);
  } catch {
    return REFUSED;
  }
}
