import { recordsOf } from '../util/record';
import { isRefusedSignIn } from '../util/refusal';
import { textOf, textsOf } from '../util/text';
import { awaitReturn, type Provider, type SignInMode, takeStart } from './browser-sign-in';
import { endpoints } from './endpoints';
import { messageOf, statusOf } from './platform-error';
import { knowOwner, me, openSession, readSession, type SignedInUser, whoIsThere } from './session';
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
  /** Null when no sign-in was started. */
  mode: SignInMode | null;
  provider: Provider;
  /** The return ends the linking of a Google account's data. */
  linkReturn: boolean;
  /** What the link asked for. */
  need: string;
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
  /** Whether one of them now has what was asked for. */
  linked?: boolean;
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
  const { start, stillCounts } = takeStart(params?.result);
  if (!start && !params) return { checked: false };
  const { mode = null, provider = 'google', need } = start ?? {};
  const road = { mode, provider, linkReturn: need !== undefined, need: need ?? '' };
  const outcome = failureInBrowser(params, provider) ?? (await sessionAfter(params, road, stillCounts));
  // The same link may be followed once more.
  if (start && !outcome.ok && outcome.reason === UNREACHABLE.reason && stillCounts()) awaitReturn(start);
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

async function sessionAfter(
  { result, code }: OAuthReturnParams = {},
  road: Road,
  stillCounts: () => boolean,
): Promise<Proven | Failed> {
  // An earlier try may have opened the session, and only its answer came too late.
  if (await knowOwner().catch(() => undefined)) return proveSession(me, undefined, road, result);
  const before = await snapshot(me);
  // Whoever links their data stays who they are, whichever account the browser has come back with.
  if (!code || (road.linkReturn && before !== NOBODY)) return proveSession(me, before, road, result);
  return changeSession(async () => {
    if (!stillCounts()) return proveSession(whoIsThere, before, road, result);
    try {
      await openSession('/api/auth/mobile-exchange', { code });
    } catch (error) {
      // Perhaps only the answer was lost, and the code opens nothing a second time.
      const after = isRefusedSignIn(error) ? undefined : await snapshot(whoIsThere);
      if (!after || after.email === before?.email) return notExchanged(error, before, road.provider);
    }
    return proveSession(whoIsThere, before, road, result);
  });
}

/** The platform has said that nobody is signed in; a failed request is no such answer. */
const NOBODY = null;

/** Who is signed in at this moment; undefined where that can't be told. */
async function snapshot(ask: typeof me): Promise<{ email: string } | typeof NOBODY | undefined> {
  try {
    const user = (await ask())?.user;
    return user?.role ? { email: textOf(user.email) } : NOBODY;
  } catch (error) {
    return statusOf(error) === 401 ? NOBODY : undefined;
  }
}

type Before = Awaited<ReturnType<typeof snapshot>>;

async function notExchanged(error: unknown, before: Before, provider: Provider): Promise<Failed> {
  const failure = { ok: false, hadSession: Boolean(before), sessionPreserved: null } as const;
  // The code may still be good: the platform has not said no to it.
  if (!isRefusedSignIn(error)) return { ...failure, ...UNREACHABLE };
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
  { provider, linkReturn, need }: Road,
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
    hadSession: Boolean(before),
    previousEmail: before?.email ?? '',
    sessionPreserved: before ? before.email !== '' && before.email === user.email : null,
  } as const;
  return linkReturn ? { ...proven, ...(await linkedAccounts(need)) } : proven;
}

async function linkedAccounts(need: string): Promise<Pick<Proven, 'accounts' | 'accountsRefreshed' | 'linked'>> {
  try {
    const accounts = recordsOf((await endpoints.googleStatus())?.accounts);
    const asked = need.split(',').filter(Boolean);
    const linked = accounts.some(({ needs }) => asked.every((one) => textsOf(needs).includes(one)));
    return { accounts, accountsRefreshed: true, linked };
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
