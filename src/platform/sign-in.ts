import { noteSignIn } from '../store/account';
import { PlatformError } from './platform-error';
import { jsonApi } from './request';
import { pushRole, readSession } from './session';

const LOGIN_TIMEOUT_MS = 30000;

interface SignedIn<Role> {
  ok: true;
  /** In the platform's words. */
  role: Role;
}

/** Opens a session with a password and, when the account asks for one, a two-step code. */
export async function login(email: string, password: string, totp = ''): Promise<SignedIn<string | null>> {
  const body = { email: email.trim().toLowerCase(), password, totp: totp || undefined };
  const reply = await jsonApi<{ role?: string }>('/api/auth/login', 'POST', body, LOGIN_TIMEOUT_MS);
  const role = reply?.role || null;
  noteSignIn();
  pushRole({ role: role ?? 'user', name: '', email });
  return { ok: true, role };
}

/** Opens an account, which counts only once its session is seen to stand. */
export async function register(
  name: string,
  email: string,
  password: string,
  businessName: string,
): Promise<SignedIn<string>> {
  const body = { name: name.trim(), email: email.trim().toLowerCase(), password, businessName: businessName.trim() };
  await jsonApi('/api/auth/register', 'POST', body, LOGIN_TIMEOUT_MS);
  noteSignIn();
  const user = await readSession();
  if (!user) throw new PlatformError('أُنشئ الحساب لكن الجلسة لم تصل إلى التطبيق بعد — سجّل الدخول', 401);
  return { ok: true, role: user.role };
}
