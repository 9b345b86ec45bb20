import { textOf } from '../util/text';
import { messageOf, statusOf } from './platform-error';
import { type MeResponse, me } from './session';

const AUTHENTICATOR_TIMEOUT_MS = 60000;

const ADMIN_BADGE = 'أنت داخل كأدمن';
const BADGES = new Map<unknown, string>([
  ['admin', ADMIN_BADGE],
  ['leader', 'أنت داخل كقائد'],
]);

export type Gate =
  | {
      allowed: false;
      reason: string;
      message: string;
      /** That of the platform's answer, where it has not named who asks. */
      status?: number | undefined;
    }
  | {
      allowed: true;
      badge: string;
      user: Pick<NonNullable<MeResponse['user']>, 'id' | 'name' | 'email'>;
      biometric: DeviceCheck;
    };

type DeviceCheck =
  { ok: true; verifiedBy: 'device-local-only'; note: string } | { ok: false; reason: string; message: string };

/** The role as the user reads it; null without a user. */
export function roleBadge(user?: { role?: string } | null): string | null {
  return user ? (BADGES.get(user.role) ?? 'أنت داخل كمستخدم') : null;
}

/** The key of the general welcome or of the owner's own. */
export function greetingKey(): ReturnType<Window['BexaroStore']['greetingKey']> {
  try {
    return window.BexaroStore.greetingKey();
  } catch {
    return 'welcomeTitle';
  }
}

/** Lets only an administrator in, and only once the device has seen who holds it. Never rejects. */
export async function openControlPanel(): Promise<Gate> {
  let user: MeResponse['user'];
  try {
    user = (await me())?.user;
  } catch (error) {
    const message = messageOf(error) || 'سجّل الدخول أولاً';
    return { allowed: false, reason: 'NOT_SIGNED_IN', message, status: statusOf(error) };
  }
  if (!user?.role || !isAdmin(user.role)) {
    const message = `لوحة التحكم للأدمن فقط — دورك الحالي: ${textOf(user?.role) || 'غير معروف'}`;
    return { allowed: false, reason: 'NOT_ADMIN', message };
  }
  const biometric = await checkDevice();
  if (!biometric.ok) return { allowed: false, reason: biometric.reason, message: biometric.message };
  const { id, name, email } = user;
  return { allowed: true, badge: ADMIN_BADGE, user: { id, name, email }, biometric };
}

function isAdmin(role: string): boolean {
  const { canDo } = window.BexaroStore;
  return canDo ? canDo('openAdminPanel', role) : role === 'admin';
}

/** The platform can't verify the answer, so it proves no more than who holds the device. */
async function checkDevice(): Promise<DeviceCheck> {
  if (!navigator.credentials?.get || !window.PublicKeyCredential) {
    const message = 'البصمة غير متاحة على هذا الجهاز — لا يمكن فتح لوحة التحكم منه';
    return { ok: false, reason: 'WEBAUTHN_UNAVAILABLE', message };
  }
  try {
    const assertion = await navigator.credentials.get({
      publicKey: {
        challenge: crypto.getRandomValues(new Uint8Array(32)),
        timeout: AUTHENTICATOR_TIMEOUT_MS,
        userVerification: 'required',
        rpId: location.hostname,
      },
    });
    if (!assertion) throw new Error();
    const note = 'تحقق جهاز محلي فقط — لا نقطة WebAuthn للوحة التحكم على المنصة بعد';
    return { ok: true, verifiedBy: 'device-local-only', note };
  } catch (error) {
    const name = error instanceof DOMException ? error.name : '';
    return { ok: false, reason: 'WEBAUTHN_FAILED', message: `تعذّرت البصمة: ${name || 'أُلغيت أو فشلت'}` };
  }
}
