import { storedText, storeText } from '../../store/own-texts';
import { sha256Hex } from '../../util/sha256';
import type { TextKey } from '../strings';

/** The PIN belongs to the device: it outlives every account, and the wipe that it guards. */
const WIPE_PIN_KEY = 'bexaro.vorla.v2.wipe-pin';

/** What is wrong with a new PIN. The message is the key of the text that says so. */
export class PinError extends Error {
  declare message: Extract<TextKey, 'wipePinTooShort' | 'wipePinMismatch'>;
}

export function wipePinValid(pin: unknown): boolean {
  return /^[0-9]{4,6}$/.test(String(pin));
}

/** Keeps the digest of a new PIN, and nothing else of it. */
export async function setWipePin(pin: string, confirm: string): Promise<true> {
  if (!wipePinValid(pin)) throw new PinError('wipePinTooShort');
  if (pin !== confirm) throw new PinError('wipePinMismatch');
  const failure = storeText(WIPE_PIN_KEY, sha256Hex(pin));
  if (failure) throw failure.error;
  return true;
}

export function verifyWipePin(pin: string): boolean {
  const digest = storedText(WIPE_PIN_KEY);
  return digest !== '' && digest === sha256Hex(String(pin));
}

export function wipePinHashStored(): boolean {
  return storedText(WIPE_PIN_KEY) !== '';
}
