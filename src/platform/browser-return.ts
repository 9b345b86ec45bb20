import { recordsOf } from '../util/record';
import { textOf } from '../util/text';
import { type Provider, type SignInMode, takePending } from './browser-sign-in';
import { endpoints } from './endpoints';
import { messageOf, statusOf } from './platform-error';
import { me, openSession, readSession, type SignedInUser, whoIsThere } from './session';
import { changeSession } from './session-changes';

/** What the link brings with which the browser comes back to the app. */
export interface OAuthReturnParams {
  /** "ok", "cancelled", "totp_required", or "resumed" when the user came back by themselves. */
  result?: string;
  error?: string;
  /** Exchanged for a session, once. */
  code?: string;
}

export type OAuthReturnResult = { checked: false } | ({ checked: true } & Road & (Proven | Failed));

interface Road {
  /** Null when no sign-in was started in this page. */
  mode: SignInMode | null;
  provider: Provider;
  /** The return ends the linking of a Google account's data. */
  linkReturn: boolean;
}

interface Proven {
  ok: true;
  role: string;
  name: string;
  hadSession: boolean;
  previousEmail: string;
  /** Whether the same account is still signed in; null when nobody was. */
  sessionPreserved: boolean | null;
  /** The linked Google accounts, after a link. */
  accounts?: unknown[];
  accountsRefreshed?: boolean;
}

interface Failed {
  ok: false;
  reason: string;
  message: string;
  hadSession?: boolean;
  previousEmail?: string;
  sessionPreserved?: boolean | null;
}

const PROVIDER_NAMES: Record<Provider, string> = { google: 'Google', facebook: 'Facebook', github: 'GitHub' };

const TRY_AGAIN = 'تعذّر إكمال الدخول — أعد المحاولة';
const NOT_EXCHANGED = 'فشل تبادل الرمز مع المنصة — أعد المحاولة';
/** What the platform's codes for a failed sign-in mean. */
const ERROR_MESSAGES = new Map([
  ['disabled', 'تسجيل الدخول من Google غير مفعّل على المنصة'],
  ['state', NOT_EXCHANGED],
  ['token', NOT_EXCHANGED],
  ['norefresh', TRY_AGAIN],
  ['session', TRY_AGAIN],
]);

const UNREACHABLE = {
  reason: 'PLATFORM_UNREACHABLE',
  message: 'المنصة غير متاحة — تحقق من الاتصال ثم أعد المحاولة',
};

/**
 * Ends what was started in the browser. Nothing counts as signed in before the platform has named who is, and a session
 * that was lost on the way is told, never acted upon. Never rejects.
 */
export async function checkPendingGoogleReturn(params?: OAuthReturnParams): Promise<OAuthReturnResult> {
  const pending = takePending();
  const mode = pending.googleMode ?? pending.provider?.mode ?? null;
  const provider = pending.provider?.provider ?? 'google';
  const linkReturn = pending.googleConnect;
  if (!mode && !linkReturn && !params) return { checked: false };
  const road = { mode, provider, linkReturn };
  const outcome = failureInBrowser(params, provider) ?? (await sessionAfter(params, road));
  return { checked: true, ...road, ...outcome };
}

/** What went wrong before the browser came back. */
function failureInBrowser({ result, error }: OAuthReturnParams = {}, provider: Provider): Failed | undefined {
  const name = PROVIDER_NAMES[provider];
  const failed = (suffix: string, message: string) =>
    ({ ok: false, reason: reasonOf(provider, suffix), message }) as const;
  if (error === 'cancelled' || error === 'denied' || result === 'cancelled') {
    return failed('CANCELLED', `أُلغي الدخول بواسطة ${name}`);
  }
  const known = ERROR_MESSAGES.get(textOf(error));
  if (known) return failed('FAILED', known.replaceAll('Google', name));
  if (result !== 'totp_required') return undefined;
  return failed(
    'TOTP_REQUIRED',
    `التحقق بخطوتين مفعّل على حسابك — دخول ${name} من التطبيق غير مكتمل بعد لهذه الحالة؛ استخدم الدخول بكلمة السر`,
  );
}

async function sessionAfter({ result, code }: OAuthReturnParams = {}, road: Road): Promise<Proven | Failed> {
  const before = await snapshot(me);
  if (!code) return proveSession(me, before, road, result);
  return changeSession(async () => {
    try {
      await openSession('/api/auth/mobile-exchange', { code });
    } catch (error) {
      return notExchanged(error, before, road.provider);
    }
    return proveSession(whoIsThere, before, road, result);
  });
}

/** Who is signed in at this moment; anything but a clear answer counts as nobody. */
async function snapshot(ask: typeof me): Promise<{ email: string } | undefined> {
  const user = await ask().then(
    (reply) => reply?.user,
    () => undefined,
  );
  return user?.role ? { email: textOf(user.email) } : undefined;
}

type Before = Awaited<ReturnType<typeof snapshot>>;

async function notExchanged(error: unknown, before: Before, provider: Provider): Promise<Failed> {
  const failure = { ok: false, hadSession: before !== undefined, sessionPreserved: null } as const;
  if (statusOf(error) === 0) return { ...failure, ...UNREACHABLE };
  if (statusOf(error) === 404) {
    const message = 'نقطة تبادل الجلسة غير منشورة بعد على المنصة (الطلب #90) — جرّب الدخول بالبريد.';
    return { ...failure, reason: reasonOf(provider, 'NOT_PUBLISHED'), message };
  }
  const reason = reasonOf(provider, 'SESSION_NOT_RECEIVED');
  const message = `انتهت صلاحية رمز الدخول أو استُخدم من قبل — أعد تسجيل الدخول بواسطة ${PROVIDER_NAMES[provider]}`;
  if (!before) return { ...failure, reason, message };
  const after = await snapshot(whoIsThere);
  if (!before.email || after?.email !== before.email) return sessionLost(before);
  return {
    ...failure,
    reason,
    message: `${message}؛ وبقيت جلستك السابقة كما هي`,
    previousEmail: before.email,
    sessionPreserved: true,
  };
}

async function proveSession(
  ask: typeof me,
  before: Before,
  { provider, linkReturn }: Road,
  result?: string,
): Promise<Proven | Failed> {
  let user: SignedInUser | undefined;
  try {
    user = await readSession(ask);
  } catch (error) {
    if (before) return sessionLost(before);
    const failure = { ok: false, hadSession: false, sessionPreserved: null } as const;
    if (statusOf(error) === 0) return { ...failure, ...UNREACHABLE };
    if (statusOf(error) !== 401) {
      const message = messageOf(error) || 'فشل تبادل الرمز — أعد المحاولة';
      return { ...failure, reason: reasonOf(provider, 'FAILED'), message };
    }
  }
  if (!user) return before ? sessionLost(before) : noSession(provider, result);
  const proven = {
    ok: true,
    role: user.role,
    name: user.name,
    hadSession: before !== undefined,
    previousEmail: before?.email ?? '',
    sessionPreserved: before ? before.email !== '' && before.email === user.email : null,
  } as const;
  return linkReturn ? { ...proven, ...(await linkedAccounts()) } : proven;
}

async function linkedAccounts(): Promise<Pick<Proven, 'accounts' | 'accountsRefreshed'>> {
  try {
    return { accounts: recordsOf((await endpoints.googleStatus())?.accounts), accountsRefreshed: true };
  } catch {
    return { accounts: [], accountsRefreshed: false };
  }
}

function noSession(provider: Provider, result?: string): Failed {
  const message =
    result === 'ok'
      ? 'اكتمل الدخول في المتصفح، لكن الجلسة لم تنتقل إلى التطبيق بعد — يلزم تحديث من المنصة لاستلام الجلسة'
      : 'لم تصل الجلسة إلى التطبيق بعد — إن أكملت الدخول في المتصفح فالمنصة تحتاج تحديثاً لاستلام الجلسة؛ ويمكنك إنشاء حساب بالبريد من الأسفل';
  const reason = reasonOf(provider, 'SESSION_NOT_RECEIVED');
  return { ok: false, reason, message, hadSession: false, sessionPreserved: null };
}

function sessionLost({ email }: NonNullable<Before>): Failed {
  return {
    ok: false,
    reason: 'SESSION_LOST_ON_RETURN',
    message: 'اكتمل الربط في المتصفح، لكن جلستك السابقة انتهت أثناء العودة — سجّل الدخول من جديد',
    hadSession: true,
    previousEmail: email,
    sessionPreserved: false,
  };
}

function reasonOf(provider: Provider, suffix: string): string {
  return `${provider === 'google' ? 'GOOGLE' : 'PROVIDER'}_${suffix}`;
}
