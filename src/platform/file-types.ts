export const UPLOAD_MAX_BYTES = 80 * 1024 * 1024;
export const UPLOAD_TEXT_MAX_BYTES = 100000;

interface FileType {
  extensions: string[];
  /** The platform reads the whole text, so it must be short. */
  isText?: true;
  /** Whether a file that begins so can be of this type, the bytes given as characters. */
  begins?: (start: string) => boolean;
}

const startsWith = (letters: string) => (start: string) => start.startsWith(letters);
const isRiff = (kind: string) => (start: string) => start.startsWith('RIFF') && start.startsWith(kind, 8);
const isMp4 = (start: string) => start.startsWith('ftyp', 4);
const isZip = startsWith('PK\x03\x04');
const OFFICE = 'application/vnd.openxmlformats-officedocument';

/** The types that the platform takes. */
const TYPES = new Map<string, FileType>([
  ['image/png', { extensions: ['png'], begins: startsWith('\x89PNG\r\n\x1a\n') }],
  ['image/jpeg', { extensions: ['jpg', 'jpeg'], begins: startsWith('\xff\xd8\xff') }],
  ['image/webp', { extensions: ['webp'], begins: isRiff('WEBP') }],
  ['image/gif', { extensions: ['gif'], begins: startsWith('GIF8') }],
  ['image/avif', { extensions: ['avif'], begins: (start) => isMp4(start) && start.startsWith('avif', 8) }],
  ['video/mp4', { extensions: ['mp4'], begins: isMp4 }],
  ['video/webm', { extensions: ['webm'], begins: startsWith('\x1a\x45\xdf\xa3') }],
  ['video/quicktime', { extensions: ['mov'], begins: isMp4 }],
  ['audio/mpeg', { extensions: ['mp3'], begins: (start) => start.startsWith('ID3') || /^\xff[\xe0-\xff]/.test(start) }],
  ['audio/wav', { extensions: ['wav'], begins: isRiff('WAVE') }],
  ['audio/x-wav', { extensions: [], begins: isRiff('WAVE') }],
  ['audio/ogg', { extensions: ['ogg'], begins: startsWith('OggS') }],
  ['audio/mp4', { extensions: ['m4a'] }],
  ['text/plain', { extensions: ['txt'], isText: true }],
  ['text/markdown', { extensions: ['md'], isText: true }],
  ['text/csv', { extensions: ['csv'], isText: true }],
  ['model/gltf-binary', { extensions: ['glb'] }],
  ['model/gltf+json', { extensions: ['gltf'] }],
  ['application/pdf', { extensions: ['pdf'], begins: startsWith('%PDF') }],
  [`${OFFICE}.spreadsheetml.sheet`, { extensions: ['xlsx'], begins: isZip }],
  [`${OFFICE}.wordprocessingml.document`, { extensions: ['docx'], begins: isZip }],
  ['application/json', { extensions: ['json'], isText: true }],
]);

/** Enough of a file to tell its type. */
const START_BYTES = 16;

export function uploadableMime(type: string): boolean {
  return TYPES.has(baseType(type));
}

export function isTextType(type: string): boolean {
  return TYPES.get(baseType(type))?.isText === true;
}

/** The type that a file's name tells, or an empty text. */
export function inferMimeFromName(name: string): string {
  const extension = /\.([^.]+)$/.exec(name)?.[1]?.toLowerCase() ?? '';
  const known = [...TYPES].find(([, { extensions }]) => extensions.includes(extension));
  return known?.[0] ?? '';
}

/** Whether the file's first bytes are of its type; null when they prove nothing. */
export async function verifyFileSignature(file: Blob | undefined, type: string): Promise<boolean | null> {
  const { begins } = TYPES.get(baseType(type)) ?? {};
  if (!begins || !file) return null;
  try {
    const bytes = new Uint8Array(await file.slice(0, START_BYTES).arrayBuffer());
    if (bytes.length < 4) return null;
    const start = String.fromCharCode(...bytes);
    if (begins(start)) return true;
    return [...TYPES.values()].some((other) => other.begins?.(start)) ? false : null;
  } catch {
    return null;
  }
}

/** The type without its parameters, as the tables name it. */
export function baseType(type: string): string {
  return platformType(type).replace(/;.*/s, '').trim().toLowerCase();
}

/** The type as the platform calls it: web views have a name of their own for what the phone's recorder makes. */
export function platformType(type: string): string {
  return type.replace(/^\s*audio\/x-m4a\b/i, 'audio/mp4');
}
