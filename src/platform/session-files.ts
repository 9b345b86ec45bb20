import { webAddress } from '../util/address';
import { clamp } from '../util/number';
import { foreignHost } from '../util/platform-origin';
import { accountWork } from './account-work';
import { hasNativeTransport } from './host-app';
import { path } from './path';
import { PlatformError, SESSION_ENDED, statusOf } from './platform-error';
import { jsonApi, readList, remove } from './request';
import { bridgeHttp, contentTypeOf, DEFAULT_TIMEOUT_MS, PLATFORM_BASE_URL } from './transport';
import type { UploadedFileRef } from './upload';
import { LONGEST_MS } from './upload-time';

const SHORTEST_LIMIT_MS = 180_000;
/** What a weak network still brings in a second. */
const SLOWEST_BYTES = 32_768;

export interface FileBytesResult {
  base64: string;
  mime: string;
}

/** Keeps a web address among the files of the session. */
export async function uploadLink(url: string): Promise<UploadedFileRef> {
  if (!hasNativeTransport()) throw new PlatformError('NO_NATIVE_TRANSPORT');
  const address = url.trim();
  if (address.startsWith('/') || !webAddress(address, '')) {
    throw new PlatformError('رابط غير صالح — الصيغة https://example.com', 400, { code: 'BAD_LINK' });
  }
  const send = accountWork(() =>
    jsonApi<{ file?: UploadedFileRef }>('/api/vorla/files/link', 'POST', { url: address }),
  );
  const file = (await send())?.file;
  if (!file) throw new PlatformError('تعذّر إرفاق الرابط');
  return file;
}

export function listSessionFiles(): Promise<UploadedFileRef[]> {
  return readList('/api/vorla/files', 'files', DEFAULT_TIMEOUT_MS);
}

/** Whether the platform has confirmed the deletion. Never rejects: the device's own copy goes in any case. */
export async function deleteSessionFile(id: string): Promise<boolean> {
  if (!id) return false;
  try {
    await remove(path`/api/vorla/files/${id}`, DEFAULT_TIMEOUT_MS);
    return true;
  } catch (error) {
    console.error(`[bexaro-attach] server delete unconfirmed id=${id} status=${statusOf(error)}`);
    return false;
  }
}

/**
 * The bytes behind a file's address. Only the host app can fetch them, since it holds the session; so no address of
 * another site may reach it. A file whose size is known has its time.
 */
export async function fetchFileBytes(url: string, size = 0): Promise<FileBytesResult> {
  if (!hasNativeTransport()) throw new PlatformError('NO_NATIVE_TRANSPORT');
  const address = webAddress(url, PLATFORM_BASE_URL);
  if (!address || foreignHost(address)) throw new PlatformError('رابط غير صالح', 400, { code: 'BAD_URL' });
  const limit = clamp((size / SLOWEST_BYTES) * 1000, SHORTEST_LIMIT_MS, LONGEST_MS);
  const answer = await bridgeHttp(address, { method: 'GET', headers: {} }, limit);
  if (answer.status === 401) throw new PlatformError(SESSION_ENDED, 401);
  if (answer.status !== 200 || !answer.bodyBase64) throw new PlatformError('تعذّر تحميل الملف', answer.status);
  return { base64: answer.bodyBase64, mime: contentTypeOf(answer) || 'application/octet-stream' };
}
