import { type Account, type Accounts, SESSION_SECONDS } from './accounts';
import { browserSignInRoutes } from './browser-sign-in';
import { type Reader, readFields, text, trimmed, written } from './fields';
import { Refusal } from './refusal';
import type { Reply, Route } from './route';

export const SESSION_COOKIE = 'kq_session';

export function signInRoutes(accounts: Accounts): Route[] {
  const opened = (account: Account) => signedIn(accounts.openSession(account), account.role);
  return [
    ...browserSignInRoutes(accounts, opened),
    {
      method: 'POST',
      path: '/api/auth/register',
      async handle({ body }) {
        const { name, businessName, ...credentials } = readFields(body, {
          name: trimmed(100),
          email,
          password: text(1000),
          businessName: written,
        });
        if (!name || !businessName)
          throw new Refusal(400, 'الاسم واسم النشاط مطلوبان', 'The name and the business name are required');
        if (!/^[^\s@]+@[^\s@]+$/.test(credentials.email))
          throw new Refusal(400, 'اكتب بريدًا صحيحًا', 'Write a valid email');
        if (credentials.password.length < 8)
          throw new Refusal(400, 'كلمة السر 8 أحرف على الأقل', 'The password needs at least 8 characters');
        const account = await accounts.register({ ...credentials, name, businessName });
        return { ...opened(account), status: 201 };
      },
    },
    {
      method: 'POST',
      path: '/api/auth/login',
      async handle({ body }) {
        return opened(await accounts.signIn(readFields(body, { email, password: text(1000), totp: trimmed(10) })));
      },
    },
    {
      method: 'POST',
      path: '/api/auth/refresh',
      handle({ account, token }) {
        const { role } = account();
        accounts.renewSession(token);
        return signedIn(token, role);
      },
    },
    {
      method: 'POST',
      path: '/api/auth/logout',
      handle({ token }) {
        accounts.endSession(token);
        return { body: { ok: true }, cookie: sessionCookie('', 0) };
      },
    },
  ];
}

/** Who uses the app stays signed in: the app looks at the account at each start, and that renews the session. */
export function renewedByUse(accounts: Accounts, route: Route): Route {
  if (route.path !== '/api/auth/me') return route;
  return {
    ...route,
    async handle(call) {
      const reply = await route.handle(call);
      if (!accounts.isWorthRenewing(call.token)) return reply;
      accounts.renewSession(call.token);
      return { ...reply, cookie: sessionCookie(call.token, SESSION_SECONDS) };
    },
  };
}

function signedIn(token: string, role: string): Reply {
  return { body: { ok: true, role }, cookie: sessionCookie(token, SESSION_SECONDS) };
}

function sessionCookie(token: string, seconds: number): string {
  return `${SESSION_COOKIE}=${token}; Path=/; HttpOnly; SameSite=Lax; Max-Age=${seconds}`;
}

const email: Reader<string> = (value, name) => trimmed(254)(value, name).toLowerCase();
