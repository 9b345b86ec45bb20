import { storedText, storeText } from '../../store/own-texts';
import { toBase64 } from '../../util/base64';

/** Which credential of the device's authenticator stands for its owner. Like the PIN, it belongs to the device. */
const WIPE_WEBAUTHN_KEY = 'bexaro.vorla.v2.wipe-webauthn';
const TIMEOUT_MS = 60000;
const ES256 = -7;
const RS256 = -257;

/** Whether the page can ask an authenticator. Whether the device has one shows only at the enrolment. */
export function webauthnAvailable(): boolean {
  try {
    const { credentials } = navigator;
    return 'PublicKeyCredential' in window && Boolean(credentials.create) && Boolean(credentials.get);
  } catch {
    return false;
  }
}

export function wipeWebauthnEnrolled(): boolean {
  return storedText(WIPE_WEBAUTHN_KEY) !== '';
}

/** Lets the device's authenticator know its owner from now on. Never rejects. */
export async function enrolWebauthn(): Promise<boolean> {
  if (!webauthnAvailable()) return false;
  try {
    const credential = await navigator.credentials.create({
      publicKey: {
        challenge: randomBytes(32),
        rp: { name: 'Bexaro Vorla' },
        user: { id: randomBytes(16), name: 'bexaro-wipe-gate', displayName: 'Bexaro wipe gate' },
        pubKeyCredParams: [ES256, RS256].map((alg) => ({ type: 'public-key', alg })),
        authenticatorSelection: {
          authenticatorAttachment: 'platform',
          userVerification: 'required',
          // The control panel asks for any credential of this app, which the authenticator must find by itself. Some
          // can't keep one, and those still guard the wipe.
          residentKey: 'preferred',
        },
        timeout: TIMEOUT_MS,
      },
    });
    const id = credential instanceof PublicKeyCredential ? credential.rawId : undefined;
    if (!id?.byteLength) return false;
    return !storeText(WIPE_WEBAUTHN_KEY, b64urlEncode(new Uint8Array(id)));
  } catch {
    return false;
  }
}

/** Whether the device's owner is there now. What counts is that the authenticator says so. Never rejects. */
export async function verifyWebauthn(): Promise<boolean> {
  const id = storedText(WIPE_WEBAUTHN_KEY);
  if (!id || !webauthnAvailable()) return false;
  try {
    const assertion = await navigator.credentials.get({
      publicKey: {
        challenge: randomBytes(32),
        allowCredentials: [{ type: 'public-key', id: b64urlDecode(id) }],
        userVerification: 'required',
        timeout: TIMEOUT_MS,
      },
    });
    return assertion !== null;
  } catch {
    return false;
  }
}

function randomBytes(count: number): Uint8Array<ArrayBuffer> {
  return crypto.getRandomValues(new Uint8Array(count));
}

function b64urlEncode(bytes: Uint8Array): string {
  return toBase64(bytes).replaceAll('+', '-').replaceAll('/', '_').replaceAll('=', '');
}

function b64urlDecode(text: string): Uint8Array<ArrayBuffer> {
  const base64 = text.replaceAll('-', '+').replaceAll('_', '/');
  return Uint8Array.from(atob(base64), (char) => char.charCodeAt(0));
}
