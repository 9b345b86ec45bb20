import { sha256Hex } from './sha256';

/** A new local id: the time and seven random characters. */
export function uid(): string {
  const random = Array.from({ length: 7 }, () => Math.floor(Math.random() * 36).toString(36));
  // Joined, since the engine writes a state as text three times as slowly when it holds a newly concatenated one.
  return ['id', Date.now().toString(36), random.join('')].join('-');
}

/** A new version 4 UUID, from the cryptographic source when there is one. */
export function uuid(): string {
  const bytes = randomBytes();
  bytes[6] = ((bytes[6] ?? 0) & 0x0f) | 0x40;
  bytes[8] = ((bytes[8] ?? 0) & 0x3f) | 0x80;
  const hex = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
  return [hex.slice(0, 8), hex.slice(8, 12), hex.slice(12, 16), hex.slice(16, 20), hex.slice(20)].join('-');
}

/** A UUID that is the same wherever it is made of the same text. */
export function uuidOf(text: string): string {
  const digits = sha256Hex(encodeURIComponent(text));
  const parts = [digits.slice(0, 8), digits.slice(8, 12), `4${digits.slice(13, 16)}`, `8${digits.slice(17, 20)}`];
  return [...parts, digits.slice(20, 32)].join('-');
}

function randomBytes(): Uint8Array {
  const bytes = new Uint8Array(16);
  try {
    return crypto.getRandomValues(bytes);
  } catch {
    return bytes.map(() => Math.floor(Math.random() * 256));
  }
}
