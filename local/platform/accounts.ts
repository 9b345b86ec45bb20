import { createHash, randomBytes, randomUUID, scrypt, timingSafeEqual } from 'node:crypto';
import type { Provider } from '../../src/platform/browser-sign-in';
import { DAY_MS } from '../../src/util/time';
import { isCurrentCode } from './one-time-codes';
import { Refusal } from './refusal';
import type { Store } from './store';

export interface Account {
  id: string;
  email: string;
  name: string;
  businessName: string;
  role: 'client' | 'admin' | 'viewer';
  /** Its devices may read what it shares, and change nothing. */
  readOnly?: boolean;
  password: string;
  /** Signing in also takes the code that an authenticator app makes of this. */
  totpSecret?: string | undefined;
  /** Where the account signs in, when it was opened through the browser. */
  provider?: Provider;
}

interface Session {
  /** The hash of the token, so that the file opens no session to its reader. */
  token: string;
  account: string;
  expiresAt: number;
}

export interface Credentials {
  email: string;
  password: string;
}

export const SESSION_SECONDS = 30 * 24 * 3600;

const FAILURES_TO_LOCK = 5;
const FAILURES_TO_REFUSE = 20;
const LOCK_MS = 15 * 60_000;

/** The accounts and their sessions. Every change is on the disk when its operation ends. */
export interface Accounts {
  register(fields: Credentials & { name: string; businessName: string }): Promise<Account>;
  /** Proves the password and the two-step code; after repeated failures the account is locked for a while. */
  signIn(proof: Credentials & { totp: string }): Promise<Account>;
  /** The account of somebody whom a provider knows, opened at their first sign-in. */
  ofProvider(provider: Provider, person: Pick<Account, 'email' | 'name'>): Promise<Account>;
  /** Makes sure that this account exists, with this role and this password. */
  keep(fields: Omit<Account, 'id'>): Promise<void>;
  openSession(account: Account): string;
  ofSession(token: string): Account | undefined;
  /** Makes the session last its full time again. */
  renewSession(token: string): void;
  /** Whether that is due: once a day is enough. */
  isWorthRenewing(token: string): boolean;
  endSession(token: string): void;
}

export function openAccounts(store: Store): Accounts {
  const failures = new Map<string, { count: number; last: number }>();

  const byEmail = (email: string) => store.rows<Account>('accounts').find((account) => account.email === email);

  const sessionOf = (token: string) => {
    const hash = hashToken(token);
    return store.rows<Session>('sessions').find((row) => row.token === hash && row.expiresAt > Date.now());
  };

  async function add(fields: Omit<Account, 'id'>): Promise<Account> {
    const account = { id: randomUUID(), ...fields, password: await hashPassword(fields.password) };
    // Looked up after the slow hash: two registrations of one address may run side by side.
    if (byEmail(account.email)) throw new Refusal(409, 'هذا البريد مسجّل من قبل', 'This email is already registered');
    store.rows<Account>('accounts').push(account);
    store.save();
    return account;
  }

  function countFailure(account: Account): void {
    const earlier = failures.get(account.id)?.count ?? 0;
    failures.set(account.id, { count: earlier + 1, last: Date.now() });
  }

  function refuseLocked(account: Account): void {
    const failed = failures.get(account.id);
    if (!failed || failed.count < FAILURES_TO_LOCK) return;
    if (Date.now() - failed.last > LOCK_MS) {
      failures.delete(account.id);
      return;
    }
    failed.count += 1;
    if (failed.count > FAILURES_TO_REFUSE)
      throw new Refusal(
        429,
        'محاولات كثيرة — انتظر قليلًا ثم أعد المحاولة',
        'Too many attempts — wait a little, then try again',
      );
    throw new Refusal(
      423,
      'الحساب مقفل مؤقتًا — حاول مرة أخرى بعد ربع ساعة',
      'The account is locked for now — try again in a quarter of an hour',
    );
  }

  return {
    register: (fields) => add({ ...fields, role: 'client' }),

    async signIn({ email, password, totp }) {
      const account = byEmail(email);
      if (account) {
        refuseLocked(account);
        // Before the slow check, or of many guesses at once most would be checked.
        countFailure(account);
      }
      if (!account || !(await isPassword(password, account.password))) {
        throw new Refusal(401, 'البريد أو كلمة السر غير صحيحة', 'Wrong email or password');
      }
      if (account.totpSecret && !isCurrentCode(account.totpSecret, totp)) {
        throw new Refusal(
          401,
          'أدخل رمز التحقق بخطوتين من تطبيق المصادقة',
          'Enter the two-step code from your authenticator app',
        );
      }
      failures.delete(account.id);
      return account;
    },

    async ofProvider(provider, { email, name }) {
      const account = byEmail(email);
      if (!account) {
        const password = randomBytes(32).toString('hex');
        return add({ email, name, password, provider, businessName: '', role: 'client' });
      }
      if (account.provider !== provider)
        throw new Refusal(409, 'هذا البريد مسجّل بكلمة سر', 'This email is registered with a password');
      return account;
    },

    async keep(fields) {
      const { role, password } = fields;
      const email = fields.email.toLowerCase();
      const account = byEmail(email);
      if (!account) {
        await add({ ...fields, email });
        return;
      }
      if (account.role === role && (await isPassword(password, account.password))) return;
      Object.assign(account, fields, { email, password: await hashPassword(password) });
      store.remove<Session>('sessions', (session) => session.account === account.id);
      store.save();
    },

    openSession(account) {
      const token = randomBytes(32).toString('base64url');
      const now = Date.now();
      store.remove<Session>('sessions', (session) => session.expiresAt <= now);
      store.rows<Session>('sessions').push({ token: hashToken(token), account: account.id, expiresAt: sessionEnd() });
      store.save();
      return token;
    },

    ofSession(token) {
      const session = sessionOf(token);
      return session && store.rows<Account>('accounts').find((account) => account.id === session.account);
    },

    renewSession(token) {
      const session = sessionOf(token);
      if (!session) return;
      session.expiresAt = sessionEnd();
      store.save();
    },

    isWorthRenewing(token) {
      const session = sessionOf(token);
      return session !== undefined && sessionEnd() - session.expiresAt >= DAY_MS;
    },

    endSession(token) {
      const hash = hashToken(token);
      store.remove<Session>('sessions', (session) => session.token === hash);
      store.save();
    },
  };
}

/** The account, for a change that it asks for. */
export function writing(account: Account): Account {
  if (account.readOnly) throw new Refusal(403, 'هذا الحساب للقراءة فقط', 'This account is for reading only');
  return account;
}

function sessionEnd(): number {
  return Date.now() + SESSION_SECONDS * 1000;
}

function hashToken(token: string): string {
  return createHash('sha256').update(token).digest('hex');
}

async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(16);
  return `${salt.toString('hex')}:${(await derive(password, salt)).toString('hex')}`;
}

async function isPassword(password: string, stored: string): Promise<boolean> {
  const [salt = '', hash = ''] = stored.split(':');
  return timingSafeEqual(await derive(password, Buffer.from(salt, 'hex')), Buffer.from(hash, 'hex'));
}

function derive(password: string, salt: Buffer): Promise<Buffer> {
  return new Promise((resolve, reject) => {
    scrypt(password, salt, 32, (error, key) => (error ? reject(error) : resolve(key)));
  });
}
