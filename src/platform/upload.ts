import { fileToBase64 } from '../util/base64';
import { isRecord, parseJson } from '../util/record';
import { accountWork } from './account-work';
import {
  baseType,
  inferMimeFromName,
  isTextType,
  platformType,
  UPLOAD_MAX_BYTES,
  UPLOAD_TEXT_MAX_BYTES,
  uploadableMime,
  verifyFileSignature,
} from './file-types';
import { hasNativeTransport } from './host-app';
import { path } from './path';
import { PlatformError, SESSION_ENDED } from './platform-error';
import { hostRequest } from './request';
import { PLATFORM_BASE_URL } from './transport';
import { withUploadTime } from './upload-time';

const SHORTEST_LIMIT_MS = 180_000;

/** A file as the platform keeps it. */
export interface UploadedFileRef {
  id: string;
  name: string;
  mime: string;
  size: number;
  created_at: string;
  /** The address of its bytes: a path on the platform, or the address that a link leads to. */
  url: string;
}

/** Sends a file to the platform. One that the platform would refuse never leaves the device. */
export async function uploadFile(
  file: Blob,
  name: string,
  type = '',
  conversationId?: string,
): Promise<UploadedFileRef> {
  if (!hasNativeTransport()) throw new PlatformError('NO_NATIVE_TRANSPORT');
  const mime = platformType(type) || inferMimeFromName(name);
  const refusal = uploadCheck(file, name, mime);
  if (refusal) throw refusal;
  const send = accountWork(sendFile);
  if ((await verifyFileSignature(file, mime)) === false) {
    throw new PlatformError('محتوى الملف لا يطابق نوعه المعلن', 415, { code: 'SIGNATURE_MISMATCH' });
  }
  const bytes = await fileToBase64(file).catch(() => {
    throw new PlatformError('read-failed');
  });
  const to = path`/api/vorla/files${{ name: name || 'file', conversation_id: conversationId || undefined }}`;
  return send(to, bytes, mime);
}

/** Why the platform would refuse the file, as far as its name, type and size tell; null when they tell nothing. */
export function uploadCheck(file: Blob | undefined, name: string, type = ''): PlatformError | null {
  const mime = baseType(type) || inferMimeFromName(name);
  const size = file?.size ?? 0;
  if (!uploadableMime(mime)) {
    return new PlatformError('نوع الملف غير مدعوم من المنصة', 415, { code: 'UNSUPPORTED_TYPE' });
  }
  if (file && size === 0) return new PlatformError('الملف فارغ، أو لم يعد على الجهاز', 400, { code: 'EMPTY_FILE' });
  if (size > UPLOAD_MAX_BYTES) return new PlatformError('حجم الملف يتجاوز 80 ميغا', 413, { code: 'TOO_LARGE' });
  if (isTextType(mime) && size > UPLOAD_TEXT_MAX_BYTES) {
    return new PlatformError('حد الملف النصي للتحليل 100000 بايت', 413, { code: 'TEXT_TOO_LARGE' });
  }
  return null;
}

async function sendFile(to: string, bodyBase64: string, mime: string): Promise<UploadedFileRef> {
  const request = { method: 'POST', headers: { 'Content-Type': mime }, bodyBase64 } as const;
  const refusals = { failed: 'تعذّر الرفع', signedOut: SESSION_ENDED };
  const { bodyText } = await withUploadTime(bodyBase64, SHORTEST_LIMIT_MS, (limit) =>
    hostRequest(PLATFORM_BASE_URL + to, request, limit, refusals),
  );
  const reply = parseJson(bodyText);
  const stored = isRecord(reply) && isRecord(reply.file) ? reply.file : {};
  if (!stored.id) throw new PlatformError('لم يصل مرجع الملف');
  return stored as unknown as UploadedFileRef;
}
