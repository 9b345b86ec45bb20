import { PlatformError } from './platform-error';
import { knowOwner, openSession, pushRole, readSession, whoIsThere } from './session';
import { changeSession } from './session-changes';
import { forgetSignOut } from './sign-out';

const LOGIN_TIMEOUT_MS = 30000;

interface SignedIn<Role> {
  ok: true;
  /** In the platform's words. */
  role: Role;
}

/** Opens a session with a password and, when the account asks for one, a two-step code. */
export function login(email = '', password = '', totp = ''): Promise<SignedIn<string | null>> {
  return changeSession(async () => {
    const body = { email: email.trim().toLowerCase(), password, totp: totp || undefined };
    const reply = await openSession<{ role?: string }>('/api/auth/login', body, LOGIN_TIMEOUT_MS);
    const role = reply?.role || null;
    pushRole({ role: role ?? 'user', name: '', email });
    return { ok: true, role };
  });
}

/** Opens an account, which counts only once its session is seen to stand. */
export function register(
  name: string,
  email: string,
  password: string,
  businessName: string,
): Promise<SignedIn<string>> {
  return changeSession(async () => {
    const body = { name: name.trim(), email: email.trim().toLowerCase(), password, businessName: businessName.trim() };
    // An earlier try may have opened the account, and only its answer was lost.
    const opened = await knowOwner(whoIsThere).catch(() => undefined);
    if (opened?.email === body.email) {
      forgetSignOut();
      return { ok: true, role: opened.role };
    }
    await openSession('/api/auth/register', body, LOGIN_TIMEOUT_MS);
    const user = await readSession(whoIsThere);
    if (!user) throw new PlatformError('أُنشئ الحساب لكن الجلسة لم تصل إلى التطبيق بعد — سجّل الدخول', 401);
    return { ok: true, role: user.role };
  });
}
