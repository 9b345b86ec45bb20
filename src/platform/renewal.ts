/*
 * Runs work for the signed-in account and, when the platform answers 401, tries to bring the
 * session back before the work gets its one second try. A renewal posts to the refresh endpoint,
 * unless an earlier 404 or 501 marked that as not offered, and then reads the session, because
 * success counts only with a user behind it. What was learned about the endpoint stays in module
 * state until it is cleared.
 */
import { accountMark } from '../store/account';
import { accountWork } from './account-work';
import { messageOf, PlatformError, statusOf } from './platform-error';
import { JSON_HEADERS, ME_TIMEOUT_MS } from './request';
import { readSession } from './session';
import { changeSession } from './session-changes';
import { http } from './transport';

export type SessionRefreshResult = SessionAlive | SessionNotRenewed;

interface SessionAlive {
  ok: true;
  /** The platform renewed the session; else the present one was only found to be alive. */
  refreshed: boolean;
  via: 'refresh-endpoint' | 'me-retry';
  role: string;
  email: string;
  note?: string;
}

interface SessionNotRenewed {
  ok: false;
  refreshed: false;
  reason: 'SESSION_EXPIRED' | 'PLATFORM_UNREACHABLE' | 'REFRESH_FAILED';
  message: string;
  status?: number;
}

const EXPIRED: SessionNotRenewed = {
  ok: false,
  refreshed: false,
  reason: 'SESSION_EXPIRED',
  message: 'انتهت الجلسة — سجّل الدخول من جديد',
};

const UNREACHABLE: SessionNotRenewed = {
  ok: false,
  refreshed: false,
  reason: 'PLATFORM_UNREACHABLE',
  message: 'المنصة غير متاحة — تحقق من الاتصال ثم أعد المحاولة',
};

/** Whether the platform offers renewals; null until the first was tried. */
let endpointState: 'available' | 'unavailable' | null = null;

export function refreshEndpointState(): typeof endpointState {
  return endpointState;
}

export function clearRefreshEndpointCache(): void {
  endpointState = null;
}

/** Does the work; when the session has run out, renews it once and does the work once more. */
export async function withRenewal<Result>(work: () => Promise<Result>): Promise<Result> {
  const sameAccount = accountMark();
  const attempt = accountWork(work);
  try {
    return await attempt();
  } catch (error) {
    // A 401 that arrives after the account has changed belongs to the former one, so renewing and
    // repeating would act for somebody else.
    if (statusOf(error) !== 401 || !sameAccount()) throw error;
    const renewal = await refreshSession();
    // A failure of this second attempt is not caught again, so another 401 goes to the caller and
    // cannot start a loop.
    if (renewal.ok) return attempt();
    // Only `SESSION_EXPIRED` settles the matter; after any other failed renewal the first 401 is
    // marked, as the session may still stand.
    if (error instanceof PlatformError && renewal.reason !== 'SESSION_EXPIRED') error.sessionUnknown = true;
    throw error;
  }
}

/** Renews the session without asking the user. Never rejects. */
export async function refreshSession(): Promise<SessionRefreshResult> {
  if (endpointState === 'unavailable') return refreshViaMeRetry();
  let status: number;
  try {
    const request = { method: 'POST', headers: JSON_HEADERS, body: '{}', timeoutMs: ME_TIMEOUT_MS } as const;
    // Waits its turn behind sign-ins and sign-outs, so awaiting this step from within a
    // `changeSession` callback would wait for itself forever.
    ({ status } = await changeSession(() => http('/api/auth/refresh', request)));
  } catch (error) {
    return { ...UNREACHABLE, message: messageOf(error) || UNREACHABLE.message };
  }
  switch (status) {
    case 200:
      endpointState = 'available';
      return proveSession({ refreshed: true, via: 'refresh-endpoint' });
    // A 401 still proves that the endpoint exists, so the next renewal posts again.
    case 401:
      endpointState = 'available';
      return EXPIRED;
    case 404:
    case 501:
      endpointState = 'unavailable';
      return refreshViaMeRetry();
    case 0:
      return UNREACHABLE;
    default: {
      const message = `تعذّر تجديد الجلسة (HTTP ${status}) — سجّل الدخول من جديد إن استمر الانقطاع`;
      return { ok: false, refreshed: false, reason: 'REFRESH_FAILED', message, status };
    }
  }
}

/** On a platform without renewals, the session may still be alive. */
function refreshViaMeRetry(): Promise<SessionRefreshResult> {
  const note = 'نقطة التجديد غير منشورة على المنصة بعد؛ الجلسة حية بالكوكي الحالي بلا تجديد صريح';
  return proveSession({ refreshed: false, via: 'me-retry', note });
}

async function proveSession(how: Pick<SessionAlive, 'refreshed' | 'via' | 'note'>): Promise<SessionRefreshResult> {
  try {
    const user = await readSession();
    return user ? { ok: true, ...how, role: user.role, email: user.email } : EXPIRED;
  } catch (error) {
    // A 500 here, for example, says nothing about the session, so it counts as unreachable and not
    // as expired.
    return statusOf(error) === 401 ? EXPIRED : UNREACHABLE;
  }
}
